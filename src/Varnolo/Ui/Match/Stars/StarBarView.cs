using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Ui.Navigation;

namespace Varnolo.Ui.Match.Stars;

/// <summary>The bar beside the board that shows how many stars the level is worth so far.</summary>
public sealed class StarBarView : View, IView<TopBarState>
{
    private readonly StarProgressionController _starProgressionController;
    private IFeaturesConfigProvider _featuresConfigProvider = null!;

    public StarBarView()
    {
        _starProgressionController = new() { IsShown = () => IsShowing };
        Content = new Stagenode("Star bar") { Grid.At("Stars", 956, 480, 104, 720, _starProgressionController) }.Fill();
    }

    public TopBarState ViewType => TopBarState.StarBar;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _featuresConfigProvider);

    public override void Init()
    {
        // What follows the match has to be awake before it is first seen.
        Content!.Active = true;
        base.Init();
        if (_featuresConfigProvider.GetFeatureState("boardRebuild")) _starProgressionController.Init();
    }

    protected override void UpdateView() => _starProgressionController.UpdateController();

    protected override void DisableView()
    {
        _starProgressionController.CompleteAllAnimations();
        base.DisableView();
    }
}
