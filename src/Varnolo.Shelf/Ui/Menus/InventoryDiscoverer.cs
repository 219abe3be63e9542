using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>Updates a badge when the player's items change. The badge's other providers decide whether it's visible.</summary>
internal sealed partial class InventoryDiscoverer : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    /// <summary>Always false, which leaves the decision to the other providers.</summary>
    public override bool HasUndiscovered() => false;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Follow(CharacterManager.Player.MultiWareInventory);
}

/// <summary>Updates a badge whenever this component becomes visible. The badge's other providers decide whether it's visible.</summary>
internal sealed class UndiscoveredHouser(Discoverable discoverable) : Stagelet, Discoverable.UndiscoveredProvider
{
    /// <inheritdoc cref="InventoryDiscoverer.HasUndiscovered"/>
    public bool HasUndiscovered() => false;

    protected override void Awake() => discoverable.AddProvider(this);

    protected override void OnEnable() => discoverable.UpdateDiscovery();
}
