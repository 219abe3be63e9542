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
        // The step waits until the map is open, because the star chest is there. The map's background is empty, but active whenever the map is open.
        var mapBackground = UIController.Node.GetBelow<NoneBackground>();
        StarChestAwait.WaitingObject = mapBackground?.Content;
        dependencyResolver.GetDependency<IUiReferenceStoreService>().SetUiReferenceStore(this);
    }
}
