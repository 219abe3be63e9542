/*
 * Starts the board's controllers one after another and then hands the board to BoardViewService.
 * The service can't switch views until the view controller is registered, so that happens last,
 * when everything it would show is ready.
 */
using Stagix;
using Varnolo.Boards.Announcements;
using Varnolo.Boards.Effects;
using Varnolo.Boards.Stones;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Boards;

/// <summary>Initialises the parts of the board in order, and registers the board with its service.</summary>
internal sealed partial class BoardViewController : StageletServiceReceiver
{
    [Injected] private partial BoardViewService BoardViewService { get; }

    public required TransitionData TransitionData { get; init; }
    /// <summary>
    /// Keys that Start looks up in TransitionData: On is used when the board appears, Off when it's
    /// hidden.
    /// </summary>
    public ViewTransition BoardTransitionOn { get; init; } = ViewTransition.Bounce;
    public ViewTransition BoardTransitionOff { get; init; } = ViewTransition.Fade;

    public required BoardController BoardController { get; init; }
    public required StoneEntityAgentController StoneEntityAgentController { get; init; }
    public required TransformShakeController ShakeController { get; init; }
    public required VFXController VfxController { get; init; }
    public required AnnouncementUIController AnnouncementUIController { get; init; }
    public required MatchTurnsAnimation MatchTurnsAnimation { get; init; }
    public required RoundScoreView RoundScoreView { get; init; }

    /// <summary>
    /// Nothing can await an async void method, so exceptions must be caught here. If one Init
    /// fails, the later ones are skipped and nothing is registered, so the board stays unknown to
    /// the service.
    /// </summary>
    protected override async void Start()
    {
        try
        {
            await BoardController.Init();
            // Runs after the board's Init, because this controller was constructed with that
            // board.
            await StoneEntityAgentController.Init();
            await ShakeController.Init();
            await VfxController.Init();
            await AnnouncementUIController.Init();
            await MatchTurnsAnimation.Init();
            await RoundScoreView.Init();
            var visibility = new ViewController<BoardView>(Node.AllBelow<IView<BoardView>>(), BoardView.Hide);
            // Comes before the view controller, so that the service already knows the board once
            // it can show it.
            BoardViewService.RegisterBoardController(BoardController);
            BoardViewService.RegisterBoardviewController(
                visibility, TransitionData.GetTransition(BoardTransitionOn), TransitionData.GetTransition(BoardTransitionOff));
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[BoardViewController] Error during Start initialization");
        }
    }
}
