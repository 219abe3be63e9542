/*
 * Hosts the star bar and drives it: Init subscribes its controller to the moves, which set the
 * fill's target, and UpdateView then animates towards it.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Match.Stars;

/// <summary>The bar beside the board that shows how many stars the player has won so far.</summary>
internal sealed partial class StarBarView : View, IView<TopBarState>
{
    private readonly StarProgressionController _starProgressionController;

    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial IStarScoringConfigProvider StarScoring { get; }

    public StarBarView()
    {
        // Passed as a function so that the controller reads the current visibility whenever it is
        // asked whether it is busy; a hidden bar doesn't delay the match.
        _starProgressionController = new() { IsShown = () => IsShowing };
        Content = new Stagenode("Beside the board") { _starProgressionController.Build() }.Fill();
    }

    public TopBarState ViewType => TopBarState.StarBar;

    public override void Init()
    {
        base.Init();
        _starProgressionController.Init(BoardGameService, StarScoring);
    }

    protected override void UpdateView() => _starProgressionController.Advance();

    protected override void DisableView()
    {
        // Jumps to the target and celebrates the stars reached, so that disabling leaves no
        // animation half done.
        _starProgressionController.CompleteAllAnimations();
        base.DisableView();
    }
}
