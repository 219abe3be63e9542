using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Online;
using Varnolo.Ui.Match;
using Varnolo.Ui.Menus.Inventories;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Pages;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Online;

/// <summary>Shown while the game looks for an opponent. A frame shows changing faces until an opponent is found, and then their face.</summary>
internal sealed partial class PvPMatchMakingMenu : OnlineMenu
{
    private const float SecondsToShowOpponent = 1;

    /// <summary>The opponent's frame. It's built with the rest of the menu each time that opens.</summary>
    private OnlineLoaderDisplay _loader = null!;

    /// <summary>When the next menu opens. Only set while this one shows the opponent that has been found.</summary>
    private double? _leaveTime;

    private bool IsShowingOpponent => _leaveTime != null;

    [Injected] private partial IPvPService PvPService { get; }
    [Injected] private partial MatchmakingManager MatchmakingManager { get; }

    public PvPMatchMakingMenu() => OnDismiss = OnCancelFindMatch;

    public override GameMenu ViewType => GameMenu.PvPMatchMaking;

    protected override bool IsWaiting => true;

    public override void Init()
    {
        OnTransitionOnCompleted += StartSearch;
        base.Init();
        PvPService.SubscribeToMatchFound(TransitionState);
    }

    protected override void EnableView()
    {
        _leaveTime = null;
        base.EnableView();
    }

    protected override void UpdateView()
    {
        if (!IsShowingOpponent || Stage.Clock.Time < _leaveTime) return;
        _leaveTime = null;
        UIService.GoToMenu(GameMenu.PvPMatchFound);
    }

    protected override IEnumerable<Stagenode> Build()
    {
        _loader = new();
        return
        [
            BuildLarge(
                middle: 862,
                Grid.At("Title", 96, 300, 888, 128, new Label(Phrases.DuelSearching, Typography.Bold(FontSize.Action)) { Fit = TextFit.Shrink })),
            BuildLarge(
                middle: 974,
                // Don't mirror this for right-to-left languages. The player must be on the same side as on the board.
                new Stagenode("Sides")
                {
                    Grid.At("Own", 70, 640, 380, 380, new Picture(Faces.Of("You", Palette.Player))),
                    Grid.At("Own name", 40, 1040, 440, 72, new Label(CombinedText.Untranslated(Player.Username), Typography.Plain) { Fit = TextFit.Shrink }),
                    Grid.At("Versus", 460, 760, 160, 140, new Label(Phrases.DuelVersus, Typography.Bold(FontSize.Action))),
                    _loader.In(Grid.Box(630, 640, 380, 380)),
                }.Fill(),
                BuildWait(),
                BuildCancelButton()),
        ];
    }

    /// <summary>Builds the cancel button, which disappears once an opponent has been found.</summary>
    private Stagenode BuildCancelButton()
    {
        var searching = new Page();
        var found = new Page();
        // Opens the "locked" page when a search begins, and the other one when it ends.
        var pageSwitch = new MatchFindingLockerDisplay(MatchmakingManager) { Locked = searching, Unlocked = found };
        return new("Way out", Grid.Box(340, 1440, 400, 96))
        {
            new Book { DefaultPage = found },
            pageSwitch,
            new Stagenode("Searching") { searching, new SideButton(Phrases.ButtonCancel, OnCancelFindMatch).In(Rect.Around(0, 0, 400, 96)) }.Fill(),
            new Stagenode("Found") { found }.Fill(),
        };
    }

    /// <summary>Builds the animated stones and the clock below them, which are visible during the search.</summary>
    private Stagenode BuildWait()
    {
        var clock = new Label(Typography.Plain);
        var parts = new AnimatedDisplayer { ShowAnimation = Motions.Pop };
        return new("Wait", Grid.Box(396, 1200, 288, 180))
        {
            // Shows the parts and starts the clock when a search begins, and hides them when it ends.
            new PaginationMatchmakingDisplay(MatchmakingManager) { AnimatedDisplayers = [parts] },
            new Stagenode("Parts")
            {
                parts,
                new Stagenode("Stones", Rect.Around(0, 40, 288, 100)) { new WaitingStones() },
                new Stagenode("Clock", Rect.Around(0, -56, 288, 64)) { clock, new TransientCounterDisplay { CounterText = clock } },
            }.Fill(),
        };
    }

    /// <summary>Starts to look for an opponent. Called when the menu has appeared.</summary>
    private void StartSearch()
    {
        // The player may have just left a room for a match with a friend. If the friend joined it at that moment, they are the opponent.
        if (!IsShowingOpponent) PvPService.StartFindMatch();
    }

    private void OnCancelFindMatch()
    {
        // Don't cancel once an opponent has been found, because they would be left waiting.
        if (IsShowingOpponent) return;
        PvPService.CancelFindMatch();
        UIService.GoToMenu(GameMenu.Pvp);
    }

    /// <summary>Shows the opponent's face for a moment. The next menu follows.</summary>
    private void TransitionState()
    {
        if (UIService.CurrentMenu != ViewType) return;
        _loader.StopAt(PvPService.GetDuel().OpponentProfile?.Username ?? "");
        _leaveTime = Stage.Clock.Time + SecondsToShowOpponent;
    }
}
