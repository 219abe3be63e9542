using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Ui.Menus;

/// <summary>Reports which panel a button has opened, and from where. Belongs on the button's node.</summary>
internal sealed partial class PanelAnalyticsComponent(string panelId, string locationName) : StageletServiceReceiver, IPointerClick
{
    [Injected] private partial ITrackingManager TrackingManager { get; }

    public void OnPointerClick(Pointer pointer) => OnTap();

    public void OnTap() => TrackingManager.LogPanelOpen(panelId, locationName);
}
