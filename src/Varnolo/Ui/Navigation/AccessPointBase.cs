using Varnolo.Core.Services;

namespace Varnolo.Ui.Navigation;

/// <summary>A button above the map that opens an event or offer.</summary>
public abstract class AccessPointBase : StageletServiceReceiver
{
    /// <summary>Shows the access point if it has something to offer, and hides it otherwise.</summary>
    public abstract void TryShowAccessPoint();
}
