using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>A button at the side of the map that leads to an event or an offer. It knows when there is something to offer.</summary>
public abstract class AccessPointBase : StageletServiceReceiver
{
    /// <summary>Shows or hides its node.</summary>
    public abstract void TryShowAccessPoint();
}
