using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Menus;

/// <summary>Counted items never show a badge themselves, but a change of their number makes the badge check its other providers.</summary>
internal sealed partial class InventoryDiscoverer : Discoverer
{
    [Injected] private partial CharacterManager CharacterManager { get; }

    public override bool HasUndiscovered() => false;

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Follow(CharacterManager.Player.MultiWareInventory);
}

/// <summary>Has nothing to discover itself, but makes its badge check the other providers whenever it becomes visible.</summary>
internal sealed class UndiscoveredHouser(Discoverable discoverable) : Stagelet, Discoverable.UndiscoveredProvider
{
    public bool HasUndiscovered() => false;

    protected override void Awake() => discoverable.AddProvider(this);

    protected override void OnEnable() => discoverable.UpdateDiscovery();
}
