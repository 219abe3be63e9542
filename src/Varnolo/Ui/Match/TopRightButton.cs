using Varnolo.Core.Services;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Match;

/// <summary>Opens the settings.</summary>
public sealed class TopRightButton : MenuTouchable
{
    private ITrackingManager _trackingManager = null!;
    private UIService _uiService = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _trackingManager);
        dependencyResolver.Inject(out _uiService);
    }

    public override void Touch()
    {
        base.Touch();
        OnTapSettings();
    }

    public void OnTapSettings()
    {
        _trackingManager.LogSettingsOpen("top_right_button");
        _uiService.ShowPopup(PopupMenu.SettingsPopup);
    }
}
