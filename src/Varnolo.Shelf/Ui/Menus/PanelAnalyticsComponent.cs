using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Ui.Menus;

/// <summary>Belongs on a button that opens a panel. Reports which panel was opened, and from where.</summary>
internal sealed partial class PanelAnalyticsComponent(string panelId, string locationName) : StageletServiceReceiver, IPointerClick
{
    [Injected] private partial ITrackingManager TrackingManager { get; }

    public void OnPointerClick(Pointer pointer) => OnTap();

    public void OnTap() => TrackingManager.LogPanelOpen(panelId, locationName);
}
