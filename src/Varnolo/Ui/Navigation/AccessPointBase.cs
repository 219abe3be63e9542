using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>A way from the map to an event or an offer, at the side of the screen. It knows when it has something to offer.</summary>
public abstract class AccessPointBase : StageletServiceReceiver
{
    /// <summary>Shows or hides its node.</summary>
    public abstract void TryShowAccessPoint();
}
