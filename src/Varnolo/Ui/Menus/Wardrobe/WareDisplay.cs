using Varnolo.Art.Avatars;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Widgets;
using Varnolo.Ui.Widgets.Touchables;

namespace Varnolo.Ui.Menus.Wardrobe;

/// <summary>The tile of a ware. Tapping it puts the ware on or takes it off. If the player doesn't own the ware, they can only try it on.</summary>
internal sealed class WareDisplay(Ware ware, Card card, PlayerProfile player) : MenuTouchable, Discoverable.UndiscoveredProvider
{
    /// <summary>Raised when the player has put the ware on or taken it off.</summary>
    public event Action<Ware>? OnEquip, OnUnequip;

    /// <summary>Raised when the player taps a ware that they don't own.</summary>
    public event Action<Ware>? OnPreview;

    public Ware Ware => ware;
    public Card Card => card;
    public bool IsOwned => player.Inventory.HasWare(ware);

    /// <summary>Whether the ware is a part that every avatar needs, such as a nose. It can only be replaced, not taken off.</summary>
    private bool IsNeeded => AvatarSpaces.Needed.Contains(ware.GetContent<AvatarComponent>()?.Space);

    public override void Touch()
    {
        base.Touch();
        OnTapPreview();
    }

    public void OnTapPreview()
    {
        DiscoverWare();
        if (IsOwned) ToggleEquipWare();
        else OnPreview?.Invoke(ware);
    }

    public void DiscoverWare()
    {
        if (HasUndiscovered()) player.UndiscoveredInventory.RemoveWare(ware);
        card.IsNew = false;
    }

    public void ToggleEquipWare()
    {
        if (!player.IsWareEquipped(ware)) EquipWare();
        else if (!IsNeeded) UnEquipWare();
    }

    public void EquipWare()
    {
        player.EquipWare(ware);
        OnEquip?.Invoke(ware);
    }

    public void UnEquipWare()
    {
        player.UnequipWare(ware);
        OnUnequip?.Invoke(ware);
    }

    public bool HasUndiscovered() => player.UndiscoveredInventory.HasWare(ware);

    /// <param name="defaultEquipped">Whether the player uses no ware of this kind. The default one is then marked as in use.</param>
    public void UpdateDisplay(bool defaultEquipped)
    {
        card.IsInUse = player.IsWareEquipped(ware) || defaultEquipped && player.DefaultInventory.HasWare(ware);
        card.IsNew = HasUndiscovered();
    }
}
