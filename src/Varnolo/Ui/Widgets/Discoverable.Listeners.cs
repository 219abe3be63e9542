using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Widgets;

/// <summary>Lets other code announce that the player has discovered something. The game doesn't use this yet.</summary>
public sealed partial class Discoverable : Discoverable.DiscoveryListener
{
    public interface DiscoveryListener
    {
        void OnDiscovery(Discoverable discoverable);
    }

    private readonly List<DiscoveryListener> _discoveryListeners = [];

    public void AddDiscoveryListener(DiscoveryListener listener) => _discoveryListeners.AddUnique(listener);

    public void RemoveDiscoveryListener(DiscoveryListener listener) => _discoveryListeners.Remove(listener);

    /// <summary>Announces a discovery to the listeners.</summary>
    public void TriggerDiscoveryListeners()
    {
        foreach (var listener in _discoveryListeners.ToArray()) listener.OnDiscovery(this);
    }

    /// <summary>Passes on the first discovery that another component announces, and then stops listening to it.</summary>
    public void OnDiscovery(Discoverable discoverable)
    {
        discoverable.RemoveDiscoveryListener(this);
        TriggerDiscoveryListeners();
    }
}
