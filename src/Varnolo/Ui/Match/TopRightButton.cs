/*
 * A tap runs the inherited touch handling, then OnTapSettings, which logs the opening before it
 * requests the popup.
 */
using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Match;

/// <summary>The button above the map that opens the settings.</summary>
public sealed partial class TopRightButton : MenuTouchable
{
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial UIService UIService { get; }

    public override void Touch()
    {
        base.Touch();
        OnTapSettings();
    }

    /// <summary>
    /// Calling this directly opens and logs the settings too, but skips the base class's touch
    /// handling.
    /// </summary>
    public void OnTapSettings()
    {
        TrackingManager.LogSettingsOpen("top_right_button");
        UIService.ShowPopup(PopupMenu.SettingsPopup);
    }
}
