using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;

namespace Varnolo.Players.Profiles;

// What the player owns and uses.
public sealed partial class PlayerProfile
{
    /// <summary>The items that all players have.</summary>
    public WareInventory DefaultInventory { get; internal set; } = new();

    /// <summary>The wares that players can own only once: cosmetics and stones.</summary>
    public WareInventory Inventory { get; set; } = new();

    /// <summary>The owned wares that the player uses, such as their stones. What the avatar wears is in <see cref="CurrentLook"/>.</summary>
    public WareInventory EquippedInventory { get; set; } = new();

    /// <summary>Wares with a count: boosts, perks and shards.</summary>
    public MultiWareInventory MultiWareInventory
    {
        get;
        set
        {
            if (field != null)
            {
                field.OnMultiwareItemAmountChanged -= RaisePowerupAmountChanged;
                field.MultiWareAppeared -= EquipNewPowerup;
            }
            field = value;
            field.OnMultiwareItemAmountChanged += RaisePowerupAmountChanged;
            field.MultiWareAppeared += EquipNewPowerup;
        }
    }

    /// <summary>The wares without a count that the player hasn't looked at yet.</summary>
    public WareInventory UndiscoveredInventory { get; set; } = new();

    /// <summary>The wares with a count that the player hasn't looked at yet.</summary>
    public WareInventory UndiscoveredMultiWareInventory { get; set; } = new();

    /// <summary>Gives the player a ware. If they didn't own it yet, the menus mark it as new.</summary>
    public void AddWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) UndiscoveredInventory.AddWare(ware);
        Inventory.AddWare(ware);
    }

    /// <summary>Gives the player some of a ware. If they never had any, the menus mark it as new.</summary>
    public void AddMultiWare(MultiWare multiWare)
    {
        if (!MultiWareInventory.HasMultiWare(multiWare)) UndiscoveredMultiWareInventory.AddWare(multiWare.Ware!);
        MultiWareInventory.AddMultiWare(multiWare);
    }

    public bool IsWareEquipped(Ware ware) => Look.HasLookContent(ware) ? CurrentLook?.IsEquipped(ware) == true : EquippedInventory.HasWare(ware);

    /// <summary>Equips a ware. Does nothing if the player doesn't own it.</summary>
    public void EquipWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) return;
        if (Look.HasLookContent(ware)) CurrentLook?.Equip(ware);
        else EquippedInventory.AddWare(ware);
    }

    /// <summary>Unequips a ware. Throws if the player doesn't own it.</summary>
    public void UnequipWare(Ware ware)
    {
        if (!Inventory.HasWare(ware)) throw new InvalidOperationException("Player does not have ware");
        if (Look.HasLookContent(ware)) CurrentLook?.Unequip(ware);
        else EquippedInventory.RemoveWare(ware);
    }

    public override Ball[] GetBalls()
    {
        // Players who haven't chosen a stone use the default one.
        var equippedBalls = EquippedInventory.GetItemsFromWares<Ball>();
        return [.. equippedBalls.Count > 0 ? equippedBalls : DefaultInventory.GetItemsFromWares<Ball>()];
    }
}
