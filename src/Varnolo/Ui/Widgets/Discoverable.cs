using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Widgets;

/// <summary>Shows its node, usually a <see cref="Badge"/>, while a provider has something the player hasn't looked at.</summary>
public sealed class Discoverable : Stagelet, Discoverable.DiscoveryListener
{
    public interface UndiscoveredProvider
    {
        bool HasUndiscovered();

        /// <summary>The number to show on a badge.</summary>
        int CountUndiscovered() => HasUndiscovered() ? 1 : 0;
    }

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

    public void UpdateDiscovery() => Show(_providers.Sum(static provider => provider.CountUndiscovered()));

    public void UpdateDiscovery(UndiscoveredProvider provider)
    {
        AddProvider(provider);
        UpdateDiscovery();
    }

    /// <summary>Sets the state without querying the providers.</summary>
    public void SetUndiscovered(bool isUndiscovered) => Show(isUndiscovered ? 1 : 0);

    /// <summary>Whether the given provider has something new. It needn't be one of this component's providers.</summary>
    public bool ContainsUndiscovered(UndiscoveredProvider provider) => provider.HasUndiscovered();

    public void AddDiscoveryListener(DiscoveryListener listener) => _discoveryListeners.AddUnique(listener);

    public void RemoveDiscoveryListener(DiscoveryListener listener) => _discoveryListeners.Remove(listener);

    public void TriggerDiscoveryListeners()
    {
        foreach (var listener in _discoveryListeners.ToArray()) listener.OnDiscovery(this);
    }

    /// <summary>Forwards another component's notification to this component's listeners, and stops listening to the other component.</summary>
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
