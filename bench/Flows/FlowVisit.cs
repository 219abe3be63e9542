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
        Start(level == 0 ? "" : $", level {level}, {player.StartCheats}");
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
        Wait(_player.IsHasty && _random.Next(3) > 0 ? .2f * _random.NextSingle() : 1.5f * _random.NextSingle());
        Compare();
        // Crash more often during a level's introduction, because few levels have one.
        if (_random.Next(_player.Crashes && IsReading ? 2 : _player.LeavesEvery) == 0)
        {
            if (_player.Crashes) Crash();
            else Restart();
        }
        else if (Menu == GameMenu.Board && IsFree && IsPlaying && _random.Next(3) > 0) Cheat(_random.Next(6) < 2 * _player.Losses ? "lose" : "win");
        else if (Menu == GameMenu.Saga && IsFree && _random.Next(40) == 0) Cheat($"clock {_random.Next(1, 30)}h");
        else if (Menu != GameMenu.Board && _random.Next(15) == 0)
        {
            Note("Escape");
            _host.Stage.Input.GoBack();
            Step();
        }
        else Press();
        // The last action may have quit the game.
        if (_host.Stage.IsQuitting) Restart();
    }

    public override string ToString() =>
        $"{_steps} steps, {_progressRules.Levels} levels, {_accounts.Purchases} purchases, {_accounts.Chests} chests, "
        + $"level {RunningGame.Get<PlayerState>().NextLevel}";

    public void Dispose() => _host.Dispose();

    /// <param name="cheats">Additional cheats. The cheat that selects the board is always included, because it only lasts until the program closes.</param>
    private void Start(string cheats = "")
    {
        var tools = new TesterTools();
        tools.TakeOption("--cheat", $"board {_player.Board}{cheats}");
        GameOptions.Current = new(Tools: tools, Language: Locale.English);
        _host = new(dataFolder: _folder);
        _host.Stage.Scenes.Show("Game", Game.Build());
        WaitFor(() => RunningGame.HasMenus(_host) && GameServices.Find<UIService>() != null, "the menus");
        Run(static () => Task.WhenAll(
            RunningGame.Get<GameEvent>().Initialize(), RunningGame.Get<IBoardGameService>().Initialize(), RunningGame.Get<GachaManager>().Initialize()));
        var answers = GameServices.Find<StandInAnswers>()!;
        answers.Advert = _random.Next(4) == 0 ? AdOutcome.Skipped : AdOutcome.Completed;
        answers.Store = _player.Buys && _random.Next(4) == 0 ? StoreAnswer.Buy : StoreAnswer.Cancel;
        _accounts.Open();
        _progressRules.Open();
        GameServices.Find<GameEvent>()!.OnLevelSettled += _ => _accounts.BeginLevel();
        // Quitting can end a level and grant its reward. Record the promised reward now, because it's no longer listed once the program has closed.
        GameServices.Find<IStagixHooksProvider>()!.OnApplicationQuitEvent += UpdateTracking;
        _isOpen = true;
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
            Wait(1.5f * _random.NextSingle());
        }
        while (_time - _lastChangeTime < SaveDelay) Step();
        Replay.WaitForBackgroundWork();
        Note("the game crashes");
        var disk = Directory.CreateDirectory($"{_folder}-disk").FullName;
        foreach (var file in Directory.EnumerateFiles(_folder, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(disk, Path.GetRelativePath(_folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
        _isOpen = false;
        GameServices.Find<IStagixHooksProvider>()!.OnApplicationQuitEvent -= UpdateTracking;
        _progressRules.Close(crashes: true);
        _host.Dispose();
        TestFolder.Delete(_folder);
        Directory.Move(disk, _folder);
        Start();
    }

    private void Press()
    {
        for (var since = _time; ; Step())
        {
            SimpleSoaker.ScanForOnScreenButtons(_host.Stage, _buttons);
            _buttons.RemoveAll(static button => Array.Exists(AvoidedButtons, Element.Of(button).Text.Contains));
            if (_buttons.Count > 0) break;
            if (_time - since < WaitTimeout) continue;
            var picture = Path.Combine(Path.GetTempPath(), $"flows-{_seed}-{_steps}.png");
            _host.SavePicture(picture);
            ReportFault($"DEAD END, see {picture}");
            Restart();
            return;
        }
        var button = Choose();
        Tap(button);
        if (!_player.IsHasty || _random.Next(2) == 0) return;
        Wait(_random.Next(1, 8) / 60f);
        Tap(_random.Next(2) == 0 ? button : _buttons[_random.Next(_buttons.Count)]);
    }

    private Stagenode Choose()
    {
        if (_random.Next(_player.IgnoresChoiceEvery) > 0 && _player.Wants(Menu))
            foreach (var name in _player.Choice)
                if (Find(name) is { } button) return button;
        // Often press the main button, because purely random presses would never get far.
        if (_random.Next(2) == 0 && Menu == GameMenu.Saga && (Find("OPEN") ?? Find("PLAY")) is { } mainButton) return mainButton;
        return _buttons[_random.Next(_buttons.Count)];
    }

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
        if (_accounts.Update() | _progressRules.Check()) _lastChangeTime = _time;
    }

    /// <summary>
    /// Reports items that are missing or surplus. The difference must last, because rewards that are being saved or shown may not have been recorded yet.
    /// </summary>
    private void Compare()
    {
        var difference = _accounts.Compare(isAtRest: Menu != GameMenu.GameOver && !Dialog.IsOpen && !IsChestShown);
        if (difference == "") _lastCorrectTime = _time;
        if (_time - _lastCorrectTime < SaveTimeout) return;
        ReportFault(difference);
        _accounts.Accept();
        _lastCorrectTime = _time;
    }

    private void Note(string step) => _faults.AddStep($"{ScreenState.Now.Screen}: {step}");

    private void ReportFault(string fault) => _faults.Report($"{fault} (flows {_player.Name} 10 {_seed}, step {_steps})");
}
