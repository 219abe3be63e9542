using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tutorial;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Navigation;

namespace Varnolo.App;

/// <summary>Gives <see cref="UiReferenceStoreService"/> access to the objects of the main scene, which contains this component.</summary>
internal sealed class UiReferenceStore : StageletServiceReceiver, IUiReferenceStore
{
    public required UIController UIController { get; init; }

    public OnboardStep VictoryStep { get; } = new();
    public OnboardStep AvatarStep { get; } = new();
    public OnboardStep CosmeticsButtonStep { get; } = new();
    public OnboardStep CosmeticsHomeAwait { get; } = new();
    public OnboardAwaitStagenode StarChestAwait { get; } = new();

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        // The star chest is on the map, so wait until that is open.
        StarChestAwait.WaitingObject = FindMapBackground();
        dependencyResolver.GetDependency<IUiReferenceStoreService>().SetUiReferenceStore(this);
    }

    /// <summary>Returns the map's background. It's empty, but active whenever the map is open.</summary>
    private Stagenode? FindMapBackground() => UIController.Node.GetBelow<NoneBackground>()?.Content;
}
