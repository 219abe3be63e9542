using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>Reports nothing as undiscovered itself, but makes its badge check the other providers when counted items change.</summary>
internal sealed partial class InventoryDiscoverer : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    public override bool HasUndiscovered() => false;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Follow(CharacterManager.Player.MultiWareInventory);
}

/// <summary>Reports nothing as undiscovered itself, but makes its badge check the other providers whenever it becomes visible.</summary>
internal sealed class UndiscoveredHouser(Discoverable discoverable) : Stagelet, Discoverable.UndiscoveredProvider
{
    public bool HasUndiscovered() => false;

    protected override void Awake() => discoverable.AddProvider(this);

    protected override void OnEnable() => discoverable.UpdateDiscovery();
}
