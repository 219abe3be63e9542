using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;

namespace Varnolo.Boards;

/// <summary>Shows the board while a match runs, and on request.</summary>
public sealed partial class BoardViewService(bool autoInitialize) : BaseService(autoInitialize), IBoardViewService, IMoveListener
{
    /// <summary>How long the board stays visible after a match, in seconds, if no other screen covers it.</summary>
    private const float MaxSecondsAfterMatch = 1;

    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial UIService UIService { get; }

    private ViewController<BoardView>? _boardViewController;
    private TransitionDataSet _showingTransition, _hidingTransition;
    private float _secondsUntilHidden;

    public event Action? OnSlotsReady;

    public BoardController? BoardController { get; private set; }

    public bool ActiveMatch { get; private set; }

    public string MoveListenerType => MoveType.All;

    /// <summary>Whether the board of the running match is still appearing.</summary>
    public bool IsBusy => ActiveMatch && _boardViewController is { IsTransitioning: true, CurrentView: BoardView.Show };

    protected override async Task OnInitialize()
    {
        await Hooks.Initialize();
        await VarnoloCoreService.Initialize();
        Hooks.OnUpdate += Update;
        VarnoloCoreService.RegisterMoveListener(this);
        Own(new Subscription(() => Hooks.OnUpdate -= Update), new Subscription(() => VarnoloCoreService.UnregisterMoveListener(this)));
    }

    public void RegisterBoardController(BoardController boardController)
    {
        BoardController = boardController;
        boardController.OnSlotsReady += () => OnSlotsReady?.Invoke();
    }

    /// <summary>Registers the controller that shows and hides the board. Only the first one is used.</summary>
    public void RegisterBoardviewController(ViewController<BoardView> boardViewController, TransitionDataSet transitionOn, TransitionDataSet transitionOff)
    {
        if (_boardViewController != null) return;
        _boardViewController = boardViewController;
        _showingTransition = transitionOn;
        _hidingTransition = transitionOff;
    }

    public void ShowBoard()
    {
        _secondsUntilHidden = 0;
        SwitchTo(BoardView.Show, _showingTransition);
    }

    public void HideBoard() => SwitchTo(BoardView.Hide, _hidingTransition);

    public Stagenode? FindSlot(int index) => BoardController?.GetSlotAgent(index).Node;

    public void OnMove(ProcessedMove processedMove)
    {
        switch (processedMove.MoveType)
        {
            case MoveType.StartMatch:
                ActiveMatch = true;
                ShowBoard();
                break;
            case MoveType.EndMatch:
                ActiveMatch = false;
                if (UIService.CurrentMenu == GameMenu.Board) _secondsUntilHidden = MaxSecondsAfterMatch;
                else HideBoard();
                break;
        }
    }

    /// <summary>Replaces one view by the other. Both play their clips at the same time, not one after the other.</summary>
    private void SwitchTo(BoardView view, TransitionDataSet transition) =>
        _boardViewController?.Show(view, transition.OnClip, transition.OffClip, immediate: true);

    private void Update(float seconds)
    {
        if (_secondsUntilHidden > 0)
        {
            _secondsUntilHidden -= seconds;
            if (UIService.CurrentMenu != GameMenu.Board && !UIService.IsMenuTransitioning)
            {
                // Another screen already covers the board, so a transition would be invisible.
                _secondsUntilHidden = 0;
                SwitchTo(BoardView.Hide, transition: default);
            }
            else if (_secondsUntilHidden <= 0) HideBoard();
        }
        _boardViewController?.UpdateViewController();
    }
}
