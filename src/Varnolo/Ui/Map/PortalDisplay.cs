using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.Ui.Map;

/// <summary>The way out of the map. It opens beyond the last level, and says there that more will come.</summary>
public sealed partial class PortalDisplay(PopupDisplay levelsComingSoon) : StageletServiceReceiver, ButtonAnimatable.StatusProvider
{
    [Injected] private partial PlayerState PlayerState { get; }

    public ButtonAnimatable.Status GetStatus() => PlayerState.NextLevel > MapPlaces.MaxLevel ? ButtonAnimatable.Status.Normal : ButtonAnimatable.Status.Disabled;

    public void OnTapPortal()
    {
        if (GetStatus() == ButtonAnimatable.Status.Normal) levelsComingSoon.Display();
    }
}
