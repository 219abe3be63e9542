using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>A button at the side of the map that leads to an event or an offer.</summary>
public abstract class AccessPointBase : StageletServiceReceiver
{
    /// <summary>Shows its node if there is something to offer, and hides it otherwise.</summary>
    public abstract void TryShowAccessPoint();
}
