using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>Updates a badge when the player's items change. Never reports anything as undiscovered itself.</summary>
internal sealed partial class InventoryDiscoverer : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    public override bool HasUndiscovered() => false;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Follow(CharacterManager.Player.MultiWareInventory);
}

/// <summary>Updates a badge whenever this component becomes visible. Never reports anything as undiscovered itself.</summary>
internal sealed class UndiscoveredHouser(Discoverable discoverable) : Stagelet, Discoverable.UndiscoveredProvider
{
    public bool HasUndiscovered() => false;

    protected override void Awake() => discoverable.AddProvider(this);

    protected override void OnEnable() => discoverable.UpdateDiscovery();
}
