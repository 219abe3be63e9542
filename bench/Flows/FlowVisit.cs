using Gallery;
using Stagix;
using Varnolo.App;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Debug;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Diagnostics;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Visits;
using Varnolo.Economy.Ads;
using Varnolo.Economy.Chests;
using Varnolo.Economy.StandIns;
using Varnolo.Languages;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Players;
using Varnolo.Tests;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Results.Chests;

namespace Bench.Flows;

/// <summary>
/// A simulated player with their own data folder. Frames don't advance while the game works in the background, so the same seed leads to
/// the same actions, except that file access may take a frame more or less.
/// </summary>
sealed class FlowVisit : IDisposable
{
    /// <summary>Timeouts for a save and for everything else, such as an opponent's turn, in seconds of game time.</summary>
    private const double SaveTimeout = 10, WaitTimeout = 90;

    /// <summary>How long a change takes to reach the disk, in seconds: it is saved in the next frame, and writing it may take one more.</summary>
    private const double SaveDelay = 3.5 / 60;

    /// <summary>How long players look at the screen before they do something, at most, in seconds.</summary>
    private const float UsualDelay = 1.5f, HastyDelay = .2f;

    /// <summary>Buttons that leave the game or delete the player's save.</summary>
    private static readonly string[] AvoidedButtons = ["PRIVACY", "TERMS", "DELETE", "SUPPORT"];

    private readonly FlowPlayer _player;
    private readonly int _seed;
    private readonly string _folder;
    private readonly Faults _faults;
    private readonly System.Random _random;
    private readonly Offers _offers = new();
    private readonly Accounts _accounts;
    private readonly ProgressRules _progressRules;
    private readonly List<Stagenode> _buttons = [];
    private HeadlessHost _host = null!;
    private int _steps;
    private double _time, _lastCorrectTime, _lastChangeTime;
    private bool _isOpen;

    public FlowVisit(FlowPlayer player, int level, int seed, string folder, Faults faults)
    {
        _player = player;
        _seed = seed;
        _folder = folder;
        _faults = faults;
        _random = new(seed);
        _accounts = new(_offers, ReportFault) { IsPlaying = static () => IsPlaying };
        _progressRules = new(_accounts, ReportFault);
        if (level == 0) Start();
        else Start($"level {level}", player.StartCheats);
        Wait(2);
        _accounts.Accept();
    }

    private static GameMenu Menu => GameServices.Find<UIService>()?.CurrentMenu ?? GameMenu.None;

    private static bool IsPlaying => RunningMatch.IsOnOlderBoard || GameServices.Find<IBoardGameService>() is { IsMatchRunning: true };

    /// <summary>Whether a level's introduction is being shown, before its board appears.</summary>
    private static bool IsReading => Menu == GameMenu.Board && !IsPlaying;

    private bool IsChestShown => _host.Stage.Scenes.FindFirst<GachaBoxOpenDisplay>()?.IsShowingGachaBoxOpening == true;

    /// <summary>Whether nothing covers the menu.</summary>
    private bool IsFree => GameServices.Find<UIService>()?.CurrentPopup == PopupMenu.None && !Dialog.IsOpen && !IsChestShown;

    /// <summary>Performs one action after a short wait.</summary>
    public void ActOnce()
    {
        _steps++;
        Varnolo.Core.Utilities.Random.InitState(_seed + _steps);
        ThreadSafeRandom.InitState(_seed + _steps);
        WaitUpTo(_player.IsHasty && !IsOneIn(3) ? HastyDelay : UsualDelay);
        Compare();
        // Crash more often during a level's introduction, because few levels have one.
        if (IsOneIn(_player.Crashes && IsReading ? 2 : _player.LeavesEvery)) Leave();
        else if (Menu == GameMenu.Board && IsFree && IsPlaying && !IsOneIn(3)) EndMatch();
        else if (Menu == GameMenu.Saga && IsFree && IsOneIn(40)) Cheat($"clock {_random.Next(1, 30)}h");
        else if (Menu != GameMenu.Board && IsOneIn(15)) GoBack();
        else Press();
        // The last action may have quit the game.
        if (_host.Stage.IsQuitting) Restart();
    }

    public override string ToString() =>
        $"{_steps} steps, {_progressRules.Levels} levels, {_accounts.Purchases} purchases, {_accounts.Chests} chests, "
        + $"level {RunningGame.Get<PlayerState>().NextLevel}";

    public void Dispose() => _host.Dispose();

    /// <param name="cheats">Additional cheats. The cheat that selects the board is always included, because it only lasts until the program closes.</param>
    private void Start(params string[] cheats)
    {
        var tools = new TesterTools();
        tools.TakeOption("--cheat", string.Join(", ", [$"board {_player.Board}", .. cheats]));
        GameOptions.Current = new(Tools: tools, Language: Locale.English);
        _host = new(1280, 720, _folder);
        _host.Stage.Scenes.Show("Game", Game.Build());
        WaitFor(() => RunningGame.HasMenus(_host) && GameServices.Find<UIService>() != null, "the menus");
        Run(static () => Task.WhenAll(
            RunningGame.Get<GameEvent>().Initialize(), RunningGame.Get<IBoardGameService>().Initialize(), RunningGame.Get<GachaManager>().Initialize()));
        var answers = GameServices.Find<StandInAnswers>()!;
        answers.Advert = IsOneIn(4) ? AdOutcome.Skipped : AdOutcome.Completed;
        answers.Store = _player.Buys && IsOneIn(4) ? StoreAnswer.Buy : StoreAnswer.Cancel;
        _accounts.Open();
        _progressRules.Open();
        GameServices.Find<GameEvent>()!.OnLevelSettled += _ => _accounts.BeginLevel();
        // Quitting can end a level and grant its reward. Record the promised reward now, because it's no longer listed once the program has closed.
        GameServices.Find<IStagixHooksProvider>()!.OnApplicationQuitEvent += UpdateTracking;
        _isOpen = true;
    }

    private void Leave()
    {
        if (_player.Crashes) Crash();
        else Restart();
    }

    private void Restart()
    {
        Note("the game ends");
        _isOpen = false;
        _progressRules.Close(crashes: false);
        _host.Dispose();
        UpdateTracking();
        Start();
    }

    /// <summary>Restarts the game from what is on the disk now. Nothing is saved first, unlike when quitting.</summary>
    private void Crash()
    {
        if (!IsReading)
        {
            Press();
            WaitUpTo(UsualDelay);
        }
        while (_time - _lastChangeTime < SaveDelay) Step();
        Replay.WaitForBackgroundWork();
        Note("the game crashes");
        // The game still saves when it is disposed, so restore these files afterwards.
        var filesAtCrash = $"{_folder}-disk";
        CopyFolder(_folder, filesAtCrash);
        _isOpen = false;
        GameServices.Find<IStagixHooksProvider>()!.OnApplicationQuitEvent -= UpdateTracking;
        _progressRules.Close(crashes: true);
        _host.Dispose();
        TestFolder.Delete(_folder);
        Directory.Move(filesAtCrash, _folder);
        Start();
    }

    private static void CopyFolder(string source, string target)
    {
        Directory.CreateDirectory(target);
        foreach (var file in Directory.EnumerateFiles(source, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(target, Path.GetRelativePath(source, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }

    /// <summary>Ends the match as often in a defeat as this kind of player loses.</summary>
    private void EndMatch() => Cheat(_random.Next(3) < _player.LossesInThree ? "lose" : "win");

    private void GoBack()
    {
        Note("Escape");
        _host.Stage.Input.GoBack();
        Step();
    }

    /// <summary>Presses a button. Hasty players often press it twice, or another one right after it.</summary>
    private void Press()
    {
        if (!WaitForButtons())
        {
            var picture = Path.Combine(Path.GetTempPath(), $"flows-{_seed}-{_steps}.png");
            _host.SavePicture(picture);
            ReportFault($"DEAD END, see {picture}");
            Restart();
            return;
        }
        var button = ChooseButton();
        Tap(button);
        if (!_player.IsHasty || IsOneIn(2)) return;
        Wait(_random.Next(1, 8) / 60f);
        Tap(IsOneIn(2) ? button : PickButton());
    }

    /// <summary>Waits until there is at least one button to press. Returns false if none appears in time.</summary>
    private bool WaitForButtons()
    {
        var since = _time;
        while (true)
        {
            SimpleSoaker.ScanForOnScreenButtons(_host.Stage, _buttons);
            _buttons.RemoveAll(static button => Array.Exists(AvoidedButtons, Element.Of(button).Text.Contains));
            if (_buttons.Count > 0) return true;
            if (_time - since >= WaitTimeout) return false;
            Step();
        }
    }

    private Stagenode ChooseButton()
    {
        if (!IsOneIn(_player.IgnoresPreferenceEvery) && _player.HasPreferenceIn(Menu))
        {
            var preferred = _player.PreferredButtons.Select(Find).FirstOrDefault(static button => button != null);
            if (preferred != null) return preferred;
        }
        // Often press the main button, because purely random presses would never get far.
        var mainButton = IsOneIn(2) && Menu == GameMenu.Saga ? Find("OPEN") ?? Find("PLAY") : null;
        return mainButton ?? PickButton();
    }

    private Stagenode PickButton() => _buttons[_random.Next(_buttons.Count)];

    private Stagenode? Find(string name) => _buttons.Find(button => button.Name == name || Element.Of(button).Text.Split(" | ").Contains(name));

    private void Tap(Stagenode button)
    {
        if (button is not { IsDestroyed: false, ActiveInTree: true }) return;
        var text = Element.Of(button).Text;
        Note($"{button.Parent?.Name}/{button.Name} {text}");
        // Include inactive labels, because a card that has just opened may still be fading them in.
        var cardText = string.Join(' ', button.Parent!.AllBelow<Label>(onlyActive: false).Select(Element.EnglishOf));
        _offers.Add(text, cardText, hasAdvert: button.AllBelow<Picture>().Any(static picture => picture.Sprite == MenuIcons.Film));
        var position = button.ToWorld(button.Rect.Center);
        _host.Stage.Input.Press(position);
        Step();
        _host.Stage.Input.Release(position);
        Step();
    }

    private void Cheat(string cheat)
    {
        Note(cheat);
        Run(() => CheatBook.Call(cheat));
    }

    private void Run(Func<Task> work)
    {
        Task? task = null;
        _host.Stage.MainThread.Post(() => task = work());
        WaitFor(() => task?.IsCompleted == true, "an action to finish");
        task!.GetAwaiter().GetResult();
    }

    private void WaitFor(Func<bool> condition, string what)
    {
        for (var since = _time; !condition(); Step())
            if (_time - since > WaitTimeout) throw new TimeoutException($"Timed out after {WaitTimeout} s while waiting for {what}");
    }

    private void WaitUpTo(float maxSeconds) => Wait(maxSeconds * _random.NextSingle());

    private void Wait(float seconds)
    {
        for (var end = _time + seconds; _time < end;) Step();
    }

    private void Step()
    {
        Replay.WaitForBackgroundWork();
        ((StageTime)GameClock.Source).Advance(HeadlessHost.FrameTime);
        _time += HeadlessHost.FrameTime;
        _host.Step();
        if (_isOpen) UpdateTracking();
    }

    private void UpdateTracking()
    {
        var havePossessionsChanged = _accounts.Update();
        var hasProgressChanged = _progressRules.Check();
        if (havePossessionsChanged || hasProgressChanged) _lastChangeTime = _time;
    }

    /// <summary>
    /// Reports items that are missing or surplus. The difference must last, because rewards that are being saved or shown may not have been recorded yet.
    /// </summary>
    private void Compare()
    {
        var isAtRest = Menu != GameMenu.GameOver && !Dialog.IsOpen && !IsChestShown;
        var differences = _accounts.FindDifferences(isAtRest);
        if (differences.Count == 0)
        {
            _lastCorrectTime = _time;
            if (isAtRest) _accounts.Settle();
        }
        if (_time - _lastCorrectTime < SaveTimeout) return;
        ReportFault(string.Join(", ", differences));
        _accounts.Accept();
        _lastCorrectTime = _time;
    }

    private bool IsOneIn(int count) => _random.Next(count) == 0;

    private void Note(string step) => _faults.AddStep($"{ScreenState.Now.Screen}: {step}");

    private void ReportFault(string fault) => _faults.Report($"{fault} (flows {_player.Name} 10 {_seed}, step {_steps})");
}
