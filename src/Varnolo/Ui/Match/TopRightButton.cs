using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Match;

/// <summary>Opens the settings when the button above the map is tapped.</summary>
public sealed partial class TopRightButton : MenuTouchable
{
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial UIService UIService { get; }

    public override void Touch()
    {
        base.Touch();
        OnTapSettings();
    }

    public void OnTapSettings()
    {
        TrackingManager.LogSettingsOpen("top_right_button");
        UIService.ShowPopup(PopupMenu.SettingsPopup);
    }
}
