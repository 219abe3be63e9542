using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Widgets;

/// <summary>Shows its node, usually a <see cref="Badge"/>, while there is something that the player hasn't looked at. Its providers know this.</summary>
public sealed partial class Discoverable : Stagelet
{
    /// <summary>Knows whether there is something that the player hasn't looked at.</summary>
    public interface UndiscoveredProvider
    {
        bool HasUndiscovered();

        /// <summary>The number to show on a badge.</summary>
        int CountUndiscovered() => HasUndiscovered() ? 1 : 0;
    }

    private readonly List<UndiscoveredProvider> _providers = [];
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

    /// <summary>Shows how much is new, according to all providers.</summary>
    public void UpdateDiscovery() => Show(_providers.Sum(static provider => provider.CountUndiscovered()));

    /// <summary>Like <see cref="UpdateDiscovery()"/>, but first adds a provider, unless it was added before.</summary>
    public void UpdateDiscovery(UndiscoveredProvider provider)
    {
        AddProvider(provider);
        UpdateDiscovery();
    }

    /// <summary>Shows or hides the node without asking the providers.</summary>
    public void SetUndiscovered(bool isUndiscovered) => Show(isUndiscovered ? 1 : 0);

    private void Show(int count)
    {
        _count = count;
        if (!IsOnNode) return;
        Node.Active = count > 0;
        Node.Get<Badge>()?.Count = count;
    }
}
