using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Ui.Match;

/// <summary>The menu of a match. It surrounds the board, which has its own scene.</summary>
public sealed partial class BoardMenu : View, IView<GameMenu>, IMoveListener
{
    private readonly Pause _pause = new();

    [Injected] private partial UIService UIService { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial ISignalService SignalService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial GameModeManager GameModeManager { get; }

    private bool _isHudSet;

    public BoardMenu()
    {
        Content = new Stagenode("Around the board")
        {
            Grid.At("Level", 936, 448, 112, 80, new MatchLevelDisplay { IsCovered = () => _pause.IsPaused }, new BesideBoard()),
            Grid.At("Chapter", 944, 1276, 96, 96, new ChapterSign(() => Content!), new BesideBoard()),
            Grid.At("Turn clock", Grid.Margin, 860, 64, 640, new TimedTurnsDisplay { PlayerLeft = PauseUnlessCovered }, new BesideBoard()),
            Grid.At("Line", 310, 236, 460, 80, new ReconnectingDisplay(), new AboveBoard()),
            Grid.At("Silence", 130, 236, 640, 80, new WaitingForOpponentDisplay(), new AboveBoard()),
            Grid.At("Last chance", 310, 236, 640, 80, new DuelForfeitDisplay(), new AboveBoard()),
            Grid.At("Pause", 944, 344, 96, 96, _pause, new BesideBoard()),
        }.Fill();
        OnDismiss = GoBackOneStep;
    }

    public GameMenu ViewType => GameMenu.Board;

    public string MoveListenerType { get; set; } = MoveType.All;

    public bool IsBusy => false;

    public override void Init()
    {
        base.Init();
        BoardGameService.RegisterMoveListener(this);
        Stage.Scenes.FindFirst<BoardGameSFX>()?.Init();
    }

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MoveType)
        {
            case MoveType.StartMatch when !_isHudSet:
                SetHUD();
                _isHudSet = true;
                break;
            case MoveType.EndMatch:
                _isHudSet = false;
                break;
        }
    }

    /// <summary>Opens the pause menu, unless a popup is open. A popup already pauses the level.</summary>
    private void PauseUnlessCovered()
    {
        if (UIService.CurrentPopup == PopupMenu.None) _pause.PauseForAbsence();
    }

    /// <summary>Closes the pause menu if it is open. Otherwise deselects a boost or, if none is selected, opens the pause menu.</summary>
    private void GoBackOneStep()
    {
        if (_pause.IsPaused)
        {
            _pause.CloseDropDownMenu();
            return;
        }
        if (GameModeManager.CurrentGameMode?.Board.TryDeselectPowerup() == true) return;
        if (BoardGameService.SelectedBoost == null) _pause.ShowDropDownMenu();
        else SignalService.Emit(new CancelBoostSignal { SourceView = nameof(BoardMenu) });
    }

    /// <summary>Always fades, because the menu surrounds a board that doesn't move and must not slide across it.</summary>
    public override void SetAnimationClips(Clip? onClip, Clip? offClip)
    {
        var (_, fadeIn, fadeOut) = ViewTransitions.Default.GetTransition(ViewTransition.Fade);
        base.SetAnimationClips(fadeIn, fadeOut);
    }

    /// <summary>Hides the map's bars. This can't wait until the match starts, because a lesson may come first.</summary>
    protected override void EnableView()
    {
        base.EnableView();
        if (!_isHudSet) SetBars(BottomBarState.None, TopBarState.None, LeftSideMenu.None);
    }

    protected override void BeginLeaving() => SetBars(BottomBarState.None, TopBarState.None, LeftSideMenu.None);

    /// <summary>Shows the bars that the match needs, for its boosts and stars.</summary>
    private void SetHUD()
    {
        if (BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters is not { } match) return;
        var hasStars = match.Metadata is PvEMatchMetadata level && level.SagaLevel >= Features.GetFeatureNumber("rankingUnlock");
        SetBars(
            HasBoost(match.PlayerMatchInventory) ? BottomBarState.Boosts : BottomBarState.None,
            hasStars ? TopBarState.StarBar : TopBarState.None,
            HasBoost(match.OpponentMatchInventory) ? LeftSideMenu.OpponentBoosts : LeftSideMenu.None);
    }

    private void SetBars(BottomBarState bottom, TopBarState top, LeftSideMenu left)
    {
        UIService.SetBottomBar(bottom);
        UIService.SetTopPanel(top);
        UIService.GoToLeftSideMenu(left, ViewTransition.SlideLeft, overlap: true);
    }

    private static bool HasBoost(MatchInventory? inventory) => inventory?.Items?.Any(static item => BoostRule.Find(item.Id) != null) == true;
}
