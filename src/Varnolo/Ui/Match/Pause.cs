using System.Numerics;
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

/// <summary>The pause button of a match, and its drop-down menu with the settings and a quit button.</summary>
internal sealed partial class Pause : StageletServiceReceiver
{
    /// <summary>What the drop-down menu shows.</summary>
    private enum Menu
    {
        Closed,
        Choices,

        /// <summary>Asks whether to give up the match.</summary>
        Question,

        /// <summary>Asks the same in front of everything else, because the player wants to close the window.</summary>
        WindowQuestion,
    }

    private static readonly Clip Drop = new(
        new ClipTrack(ClipProperty.Y, Curve.Between(60, 0, .25f, Curve.Settle)),
        new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, .12f)));

    /// <summary>The drawing order of the menu, in front of everything else around the board.</summary>
    private const int Layer = 2;

    /// <summary>The place of the menu's centre and top edge relative to the button, in canvas pixels.</summary>
    private const float X = -196, Top = -56;

    private const float Width = 488, RowHeight = 120, CostHeight = 60, BottomMargin = 64;

    /// <summary>
    /// How long the player must wait before closing the window again confirms that they want to quit, in seconds. Holding Alt+F4 or double-clicking the
    /// window's button closes it several times.
    /// </summary>
    private const double MinConfirmInterval = 1;

    private readonly ClipPlayer _motion = new(Drop);
    private readonly DropDownPlace _place = new();
    private readonly Label _trophyText = new(Typography.Plain) { Fit = TextFit.Shrink };
    private readonly Stagenode _noCost = new("Free", Rect.Around(0, RowHeight, 432, 56))
    {
        new Label(Phrases.PauseGiveUp, Typography.Plain) { Fit = TextFit.Shrink },
    };

    private readonly Stagenode _lifeCost = BuildCost("Life", TreasureArt.Heart, new(Phrases.PauseLife, Typography.Plain) { Fit = TextFit.Shrink });
    private readonly Stagenode _streakCost = BuildCost("Streak", TreasureArt.Flame, new(Phrases.PauseStreak, Typography.Plain) { Fit = TextFit.Shrink });
    private readonly RoundButton _pauseButton;
    private readonly Stagenode _trophyCost, _button, _dropDown, _choices, _question, _shade;

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IBoardGameService? BoardGameService { get; }
    [Injected] private partial ITutorialService? TutorialService { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial OnlineStakes Stakes { get; }
    [Injected] private partial IStreakFusionService Streaks { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }

    private Menu _menu;
    private double _lastCloseTime;

    public Pause()
    {
        _pauseButton = new(IconArt.Pause, ToggleDropDownMenu);
        _button = _pauseButton.In(Rect.Around(0, 0, 96, 96));
        _choices = new Stagenode("Choices")
        {
            new SideButton(Phrases.SettingsTitle, OnTapSettings) { Icon = IconArt.Settings }.In(Rect.Around(0, RowHeight / 2, 400, 88)),
            new SideButton(Phrases.PauseQuit, OnTapQuitGame) { Icon = IconArt.Close }.In(Rect.Around(0, -RowHeight / 2, 400, 88)),
        }.Fill();
        _trophyCost = BuildCost("Trophies", LeagueArt.Trophy, _trophyText);
        _question = new Stagenode("Question")
        {
            _noCost,
            _lifeCost,
            _streakCost,
            _trophyCost,
            // This button appears where QUIT was, so that a double tap does no harm.
            new SideButton(Phrases.PausePlayOn, CloseDropDownMenu).In(Rect.Around(0, 0, 400, 88)),
            new SideButton(Phrases.PauseQuit, Quit) { Icon = IconArt.Close }.In(Rect.Around(0, -RowHeight, 400, 88)),
        }.Fill();
        _shade = new("Shade")
        {
            new FillsWindow(),
            new Picture(SlabArt.Shade),
            new Cover(CloseDropDownMenu),
            new Dialog.BackHandler(CloseDropDownMenu),
        };
        _dropDown = new("Drop-down")
        {
            _place,
            _shade,
            new Stagenode("Panel")
            {
                new Group(), _motion, new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)) { CatchesInput = true }, _choices, _question,
            }.Fill(),
        };
    }

    /// <summary>Whether the menu is open. The match is paused for as long.</summary>
    public bool IsPaused => _menu != Menu.Closed;

    public void ToggleDropDownMenu()
    {
        if (IsPaused) CloseDropDownMenu();
        else ShowDropDownMenu();
    }

    /// <summary>Opens the menu, unless a lesson is waiting for a move. Players can still close the window then.</summary>
    public void ShowDropDownMenu()
    {
        if (!IsPaused && !IsInLesson) Open(Menu.Choices);
    }

    /// <summary>Opens the menu because the player has left while the time for their turn is running. Even a lesson waits then.</summary>
    public void PauseForAbsence()
    {
        if (!IsPaused) Open(Menu.Choices);
    }

    public void CloseDropDownMenu()
    {
        if (!IsPaused) return;
        SetMenu(Menu.Closed);
        _motion.Play(speed: -2, ended: _ => _dropDown.Active = IsPaused);
    }

    public void OnTapSettings()
    {
        if (!IsPaused) return;
        CloseDropDownMenu();
        TrackingManager.LogSettingsOpen("pause_menu");
        UIService.ShowPopup(PopupMenu.SettingsPopup);
    }

    /// <summary>Asks whether to give up the match.</summary>
    public void OnTapQuitGame()
    {
        if (_menu != Menu.Choices) return;
        _menu = Menu.Question;
        ShowContent();
    }

    private static Stagenode BuildCost(string name, Sprite icon, Label label) => new(name, Rect.Around(0, RowHeight, 432, 56))
    {
        new Stagenode("Sign", Rect.Around(-168, 0, 56, 56)) { new Picture(icon) },
        new Stagenode("Words", Rect.Around(40, 0, 320, 56)) { label },
    };

    private void Open(Menu menu)
    {
        _dropDown.Active = true;
        _dropDown.Order = menu == Menu.WindowQuestion ? Dialog.Layer + 1 : Layer;
        SetMenu(menu);
        ShowContent();
        _motion.Play();
    }

    /// <summary>Pauses the match if the menu is open, and continues it otherwise.</summary>
    private void SetMenu(Menu menu)
    {
        _menu = menu;
        _shade.Active = menu == Menu.WindowQuestion;
        BoardGameService?.IsPaused = IsPaused;
    }

    /// <summary>
    /// Asks for confirmation before the window closes, because that gives up the match. Closing the window again confirms it. An open popup is covered rather
    /// than closed, because the match may be waiting for the player's choice there.
    /// </summary>
    private bool AskBeforeClosing()
    {
        if (!GameModeManager.IsInGame || HasWon) return false;
        var sinceLastClose = Stage.Clock.RealTime - _lastCloseTime;
        _lastCloseTime = Stage.Clock.RealTime;
        if (_menu == Menu.WindowQuestion) return sinceLastClose < MinConfirmInterval;
        Open(Menu.WindowQuestion);
        // The window may be hidden, as the player can also close it from the taskbar.
        Stage.BringToFront();
        return true;
    }

    /// <summary>Whether to show the pause button: during a match, and if the button is shown on its own, without any services.</summary>
    private bool ShowsButton => GameModeManager == null || GameModeManager.IsInGame;

    /// <summary>Whether the match is on the older of the two boards. Only matches there have a game mode.</summary>
    private bool IsOnOlderBoard => GameModeManager.CurrentGameMode != null;

    /// <summary>The parameters of a match on the newer board. Null on the older one.</summary>
    private MatchParameters? MatchParameters => BoardGameService?.VarnoloCoreService?.LastGameMatchData?.MatchParameters;

    /// <summary>Whether the player has already won, and the board is only still showing that. Leaving then costs nothing.</summary>
    private bool HasWon => GameModeManager.CurrentGameMode is { Board: var olderBoard }
        ? olderBoard.Victor is { } victor && victor == olderBoard.GetPlayerControlledPlayer()
        : BoardGameService?.VarnoloCoreService?.LastGameMatchData.IsWonBy(MatchParameters?.PlayerId) == true;

    /// <summary>Whether this is a match against another player with something at stake, on either of the two boards.</summary>
    private bool IsDuel => IsOnOlderBoard
        ? GameModeManager.IsGameType(GameType.PvP)
        : MatchParameters?.Metadata is PvPMatchMetadata { PvPType: PvPType.PvP };

    /// <summary>Whether a lesson is waiting for the player's next move on the board.</summary>
    private bool IsInLesson => TutorialService?.GetTutorialSessionState()?.HasPendingInGameSteps == true;

    private bool CostsLife => GameModeManager.CurrentLevel is { } level ? !Lives.IsLevelSafe(level) : IsDuel && !Lives.IsInfinite;

    /// <summary>The number of trophies that the player loses by giving up.</summary>
    private int TrophiesAtStake
    {
        get
        {
            if (!IsDuel || PvPService.GetDuel() is not { CostsTrophies: true } duel) return 0;
            var outcome = Stakes.PredictOutcome(isWon: false, duel.OpponentProfile?.Trophies ?? 0);
            return -outcome.Trophies;
        }
    }

    private void ShowContent()
    {
        var isAsking = _menu != Menu.Choices;
        _dropDown.Size = new(Width, (isAsking ? 3 : 2) * RowHeight + BottomMargin);
        _place.Rebuild();
        _choices.Active = !isAsking;
        _question.Active = isAsking;
        if (isAsking) ShowCosts();
    }

    /// <summary>Shows what giving up costs, one line for each kind of loss.</summary>
    private void ShowCosts()
    {
        var trophies = TrophiesAtStake;
        _lifeCost.Active = CostsLife;
        _streakCost.Active = Streaks.HasWinsAtStake;
        _trophyCost.Active = trophies > 0;
        _trophyText.Phrase = Phrases.PauseTrophies(trophies);
        Stagenode[] costs = [.. new[] { _lifeCost, _streakCost, _trophyCost }.Where(static cost => cost.Active)];
        _noCost.Active = costs.Length == 0;
        var top = RowHeight + (costs.Length - 1) / 2f * CostHeight;
        for (var i = 0; i < costs.Length; i++) costs[i].Position = new(0, top - i * CostHeight);
    }

    private void Quit()
    {
        if (!IsPaused) return;
        var isClosingWindow = _menu == Menu.WindowQuestion;
        CloseDropDownMenu();
        // This settles the match even if the window is closing, so the player loses what is at stake now, not at the next start.
        GiveUp();
        if (isClosingWindow) Stage.Quit();
    }

    /// <summary>Gives up the match without asking for confirmation.</summary>
    internal void GiveUp()
    {
        if (GameModeManager.CurrentGameMode is { } gameOnOlderBoard)
        {
            gameOnOlderBoard.QuitGame();
            return;
        }
        SignalService.Emit(new AbortMatchSignal
        {
            SourceView = "PauseMenu",
            PlayerId = MatchParameters?.PlayerId,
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

    /// <summary>Closes the menu if a tap on the covered board has ended the pause, and shows the button once there is a match.</summary>
    protected override void Update()
    {
        if (ShowsButton) _button.Active = true;
        _pauseButton.IsInteractable = IsPaused || !IsInLesson;
        if (BoardGameService?.IsPaused == false) CloseDropDownMenu();
    }

    protected override void OnEnable()
    {
        Stage.Closing += AskBeforeClosing;
        _button.Active = ShowsButton;
    }

    protected override void OnDisable()
    {
        Stage.Closing -= AskBeforeClosing;
        _dropDown.Active = false;
        SetMenu(Menu.Closed);
    }

    /// <summary>
    /// Places the menu below its button. In a wide window, the question before the window closes is in the middle instead, and as large as a popup.
    /// </summary>
    private sealed class DropDownPlace : Layout
    {
        private bool IsInMiddle => Node.Order != Layer && Stage.View.Visible.IsWide;

        protected override void AddToHash(ref HashCode hash)
        {
            hash.Add(IsInMiddle);
            hash.Add(Node.Parent!.World);
            hash.Add(Node.Size);
        }

        protected override void Arrange()
        {
            Node.Position = new(X, Top - Node.Size.Y / 2);
            Node.Scale = Vector2.One;
            if (IsInMiddle)
            {
                Node.WorldPosition = default;
                Node.WorldScale = new(PopupPlace.UsualScale);
            }
            Node.ArtScale = Node.Scale.X;
        }
    }
}
