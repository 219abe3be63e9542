using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Ui.Menus;

/// <summary>On a button that opens a panel: reports which, and from where.</summary>
public sealed class PanelAnalyticsComponent(string panelId, string locationName) : StageletServiceReceiver, Stagix.IPointerClick
{
    private ITrackingManager _trackingManager = null!;

    public void OnPointerClick(Stagix.Pointer pointer) => OnTap();

    public void OnTap() => _trackingManager.LogPanelOpen(panelId, locationName);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _trackingManager);
}
