using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Widgets;

/// <summary>
/// Shows its node, usually a <see cref="Badge"/>, while a provider has something the player hasn't looked at. It can also listen to another component of its
/// kind, and passes on the next notification to its own listeners.
/// </summary>
public sealed class Discoverable : Stagelet, Discoverable.DiscoveryListener
{
    /// <summary>Knows whether there is something that the player hasn't looked at.</summary>
    public interface UndiscoveredProvider
    {
        bool HasUndiscovered();

        /// <summary>The number to show on a badge.</summary>
        int CountUndiscovered() => HasUndiscovered() ? 1 : 0;
    }

    /// <summary>Called by <see cref="TriggerDiscoveryListeners"/>.</summary>
    public interface DiscoveryListener
    {
        void OnDiscovery(Discoverable discoverable);
    }

    private readonly List<UndiscoveredProvider> _providers = [];
    private readonly List<DiscoveryListener> _discoveryListeners = [];
    private int _count;

    public bool IsUndiscovered => _count > 0;

    /// <summary>Adds this component to the node that it should show and hide.</summary>
    public Stagenode On(Stagenode node)
    {
        node.Add(this);
        Show(_count);
        return node;
    }

    public void AddProvider(UndiscoveredProvider provider) => _providers.AddUnique(provider);

    /// <summary>Asks all providers again.</summary>
    public void UpdateDiscovery() => Show(_providers.Sum(static provider => provider.CountUndiscovered()));

    public void UpdateDiscovery(UndiscoveredProvider provider)
    {
        AddProvider(provider);
        UpdateDiscovery();
    }

    /// <summary>Sets the state without querying the providers.</summary>
    public void SetUndiscovered(bool isUndiscovered) => Show(isUndiscovered ? 1 : 0);

    /// <summary>Asks a single provider, which needn't be one of this component's own.</summary>
    public bool ContainsUndiscovered(UndiscoveredProvider provider) => provider.HasUndiscovered();

    public void AddDiscoveryListener(DiscoveryListener listener) => _discoveryListeners.AddUnique(listener);

    public void RemoveDiscoveryListener(DiscoveryListener listener) => _discoveryListeners.Remove(listener);

    public void TriggerDiscoveryListeners()
    {
        foreach (var listener in _discoveryListeners.ToArray()) listener.OnDiscovery(this);
    }

    /// <summary>Passes on another component's notification, and stops listening to that component.</summary>
    public void OnDiscovery(Discoverable discoverable)
    {
        discoverable.RemoveDiscoveryListener(this);
        TriggerDiscoveryListeners();
    }

    private void Show(int count)
    {
        _count = count;
        if (!IsOnNode) return;
        Node.Active = count > 0;
        Node.Get<Badge>()?.Count = count;
    }
}
