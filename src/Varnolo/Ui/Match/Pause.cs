using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Streaks;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Match;

/// <summary>The pause button of a match, and the menu that drops down from it with settings and quitting.</summary>
internal sealed partial class Pause : StageletServiceReceiver
{
    private static readonly Clip Drop = new(
        new(ClipProperty.Y, Curve.Between(60, 0, .25f, Curve.Settle)),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .12f)));

    /// <summary>In front of everything else beside the board.</summary>
    private const int Layer = 2;

    private const float Width = 488, Top = -56, Row = 120, Line = 60, Foot = 64;

    private readonly ClipPlayer _motion = new(Drop);
    private readonly Label _trophiesLost = new(Typography.Plain) { Fit = TextFit.Shrink };
    private readonly Stagenode _free = new("Free", Rect.Around(0, Row, 432, 56)) { new Label(Phrases.PauseGiveUp, Typography.Plain) { Fit = TextFit.Shrink } };
    private readonly Stagenode _life = Price("Life", TreasureArt.Heart, new(Phrases.PauseLife, Typography.Plain) { Fit = TextFit.Shrink });
    private readonly Stagenode _streak = Price("Streak", TreasureArt.Flame, new(Phrases.PauseStreak, Typography.Plain) { Fit = TextFit.Shrink }), _trophies;
    private readonly Stagenode _button, _dropDown, _choices, _question, _shade;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IBoardGameService? BoardGameService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial OnlineStakes Stakes { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    private bool _closesWindow;

    public Pause()
    {
        _button = new RoundButton(IconArt.Pause, ToggleDropDownMenu).In(Rect.Around(0, 0, 96, 96));
        _choices = new Stagenode("Choices")
        {
            new SideButton(Phrases.SettingsTitle, OnTapSettings) { Sign = IconArt.Settings }.In(Rect.Around(0, Row / 2, 400, 88)),
            new SideButton(Phrases.PauseQuit, OnTapQuitGame) { Sign = IconArt.Close }.In(Rect.Around(0, -Row / 2, 400, 88)),
        }.Fill();
        _trophies = Price("Trophies", LeagueArt.Trophy, _trophiesLost);
        _question = new Stagenode("Question")
        {
            _free,
            _life,
            _streak,
            _trophies,
            // It is in the place where QUIT was, so a double tap does no harm.
            new SideButton(Phrases.PausePlayOn, CloseDropDownMenu).In(Rect.Around(0, 0, 400, 88)),
            new SideButton(Phrases.PauseQuit, Quit) { Sign = IconArt.Close }.In(Rect.Around(0, -Row, 400, 88)),
        }.Fill();
        _shade = new("Shade") { new FillsWindow(), new Picture(SlabArt.Shade), new Cover(CloseDropDownMenu), new Dialog.BackHandler(CloseDropDownMenu) };
        _dropDown = new("Drop-down")
        {
            _shade,
            new Stagenode("Panel")
            {
                new Group(), _motion, new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)) { CatchesInput = true }, _choices, _question,
            }.Fill(),
        };
    }

    /// <summary>Whether the player has opened the menu.</summary>
    public bool IsPaused
    {
        get;
        private set
        {
            field = value;
            BoardGameService?.IsPaused = value;
        }
    }

    public void ToggleDropDownMenu()
    {
        if (IsPaused) CloseDropDownMenu();
        else ShowDropDownMenu();
    }

    public void ShowDropDownMenu()
    {
        if (!IsPaused) Open(isAsking: false);
    }

    public void CloseDropDownMenu()
    {
        if (!IsPaused) return;
        IsPaused = _closesWindow = _shade.Active = false;
        _motion.Play(speed: -2, ended: _ => _dropDown.Active = IsPaused);
    }

    public void TogglePause() => ToggleDropDownMenu();

    public void PauseGame() => ShowDropDownMenu();

    public void ResumeGame() => CloseDropDownMenu();

    public void OnTapSettings()
    {
        if (!IsPaused) return;
        CloseDropDownMenu();
        TrackingManager.LogSettingsOpen("pause_menu");
        UIService.ShowPopup(PopupMenu.SettingsPopup);
    }

    public void OnTapQuitGame()
    {
        if (IsPaused) Ask(true);
    }

    /// <summary>Gives up without asking.</summary>
    public void OnEventTapQuitGame() => GiveUp();

    private static Stagenode Price(string name, Sprite sign, Label words) => new(name, Rect.Around(0, Row, 432, 56))
    {
        new Stagenode("Sign", Rect.Around(-168, 0, 56, 56)) { new Picture(sign) },
        new Stagenode("Words", Rect.Around(40, 0, 320, 56)) { words },
    };

    private void Open(bool isAsking)
    {
        IsPaused = _dropDown.Active = true;
        _shade.Active = _closesWindow;
        _dropDown.Order = _closesWindow ? Dialog.Layer + 1 : Layer;
        Ask(isAsking);
        _motion.Play();
    }

    /// <summary>
    /// Closing the window gives up the match, as QUIT does. The game asks first, but closing the window again confirms it. The
    /// question is in front of everything else, which stays open in case the player stays: a match may be waiting for an answer.
    /// </summary>
    private bool AskBeforeClosing()
    {
        if (_closesWindow || !GameModeManager.IsInGame) return false;
        _closesWindow = true;
        Open(isAsking: true);
        // The window may be hidden, as the player can also close it from the taskbar.
        Stage.BringToFront();
        return true;
    }

    /// <summary>Also true when the menu is shown on its own, without a game.</summary>
    private bool HasMatch => GameModeManager is not { IsInGame: false };

    /// <summary>Whether something is at stake against another player, on either of the two boards.</summary>
    private bool IsDuel => GameModeManager.IsGameType(GameType.PvP)
        || GameModeManager.CurrentGameMode == null
            && BoardGameService?.VarnoloCoreService?.LastGameMatchData?.MatchParameters.Metadata is PvPMatchMetadata { PvPType: PvPType.PvP };

    private bool CostsLife => GameModeManager.CurrentLevel is { } level ? !Lives.IsLevelSafe(level) : IsDuel && !Lives.IsInfinite;

    private int TrophiesAtStake => IsDuel && PvPService.GetDuel() is { CostsTrophies: true } duel
        ? -Stakes.ForeseeOutcome(isWon: false, duel.OpponentProfile?.Trophies ?? 0).Trophies
        : 0;

    private void Ask(bool isAsking)
    {
        var height = (isAsking ? 3 : 2) * Row + Foot;
        _dropDown.Size = new(Width, height);
        _dropDown.Position = new(-196, Top - height / 2);
        _choices.Active = !isAsking;
        _question.Active = isAsking;
        if (!isAsking) return;
        var trophies = TrophiesAtStake;
        _life.Active = CostsLife;
        _streak.Active = Streaks.HasWinsAtStake;
        _trophies.Active = trophies > 0;
        _trophiesLost.Phrase = Phrases.PauseTrophies(trophies);
        Stagenode[] costs = [.. new[] { _life, _streak, _trophies }.Where(static cost => cost.Active)];
        _free.Active = costs.Length == 0;
        for (var i = 0; i < costs.Length; i++) costs[i].Position = new(0, Row + ((costs.Length - 1) / 2f - i) * Line);
    }

    private void Quit()
    {
        if (!IsPaused) return;
        var closesWindow = _closesWindow;
        CloseDropDownMenu();
        GiveUp();
        if (closesWindow) Stage.Quit();
    }

    private void GiveUp()
    {
        if (GameModeManager.CurrentGameMode is { } game)
        {
            game.QuitGame();
            return;
        }
        SignalService.Emit(new AbortMatchSignal
        {
            SourceView = "PauseMenu",
            PlayerId = BoardGameService?.VarnoloCoreService?.LastGameMatchData?.MatchParameters.PlayerId,
            AbortReason = "User quit game",
        });
    }

    protected override void Awake()
    {
        base.Awake();
        _dropDown.Active = false;
        Node.Add(_dropDown);
        Node.Add(_button);
    }

    /// <summary>A tap on the covered board also ends the pause. The menu may appear before there is a match to pause.</summary>
    protected override void Update()
    {
        if (HasMatch) _button.Active = true;
        if (BoardGameService?.IsPaused == false) CloseDropDownMenu();
    }

    protected override void OnEnable()
    {
        Stage.Closing += AskBeforeClosing;
        _button.Active = HasMatch;
    }

    protected override void OnDisable()
    {
        Stage.Closing -= AskBeforeClosing;
        IsPaused = _closesWindow = _dropDown.Active = false;
    }
}
