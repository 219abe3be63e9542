using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>Counted things call nobody by themselves; their badge asks its other providers whenever their number changes.</summary>
internal sealed partial class InventoryDiscoverer : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    public override bool HasUndiscovered() => false;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Follow(CharacterManager.Player.MultiWareInventory);
}

/// <summary>Knows nothing itself, and has its badge ask the others whenever it comes into view.</summary>
internal sealed class UndiscoveredHouser(Discoverable discoverable) : Stagelet, Discoverable.UndiscoveredProvider
{
    public bool HasUndiscovered() => false;

    protected override void Awake() => discoverable.AddProvider(this);

    protected override void OnEnable() => discoverable.UpdateDiscovery();
}
