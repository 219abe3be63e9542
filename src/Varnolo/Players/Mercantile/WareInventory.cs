using Varnolo.Config;

namespace Varnolo.Players.Mercantile;

/// <summary>An inventory of wares without a count.</summary>
public sealed class WareInventory : Inventory
{
    /// <summary>The tag of inventories that contain what an avatar wears. They keep only one piece for each part of the body.</summary>
    internal const string EquippedTag = "equipped";

    private Wallet? _wallet;

    public WareInventory() { }

    /// <summary>Creates a copy, including duplicates.</summary>
    public WareInventory(WareInventory inventory)
    {
        Wares.AddRange(inventory.Wares);
        Tag = inventory.Tag;
    }

    /// <summary>Creates the inventory from the IDs of its wares. Unknown IDs are ignored.</summary>
    public WareInventory(IEnumerable<string> ids, AssetRepository assets) => Wares.AddRange(ids.Select(assets.GetStageasset<Ware>).OfType<Ware>());

    public List<Ware> Wares { get; } = [];

    public static WareInventory Make(IEnumerable<Ware> wares)
    {
        var inventory = new WareInventory();
        inventory.Wares.AddRange(wares);
        return inventory;
    }

    public void AddInventory(WareInventory? inventory)
    {
        foreach (var ware in inventory?.Wares.ToArray() ?? []) AddWare(ware);
    }

    /// <summary>Adds the ware, unless the inventory already contains it.</summary>
    public void AddWare(Ware ware)
    {
        if (!Wares.Contains(ware))
        {
            Wares.Add(ware);
            ware.GetFilter()?.OnAddWare(ware, this);
        }
        RaiseUpdated();
    }

    public void RemoveWare(Ware ware)
    {
        Wares.Remove(ware);
        RaiseUpdated();
    }

    public bool HasWare(Ware? ware) => ware != null && Wares.Contains(ware);

    public bool HasWare(Predicate<Ware> condition) => Wares.Exists(condition);

    public List<T> GetItemsFromWares<T>() where T : class => [.. Wares.Select(static ware => ware.GetContent<T>()).OfType<T>()];

    public List<Ware> GetWares<T>() where T : class => Wares.FindAll(static ware => ware.HasContent<T>());

    /// <summary>Returns the player's wares that aren't in the stock.</summary>
    public List<Ware> GetUnstockedWares(WareInventory stock) => Wares.FindAll(ware => !stock.Wares.Contains(ware));

    /// <summary>Sets the wallet that pays for purchases.</summary>
    public WareInventory Using(Wallet wallet)
    {
        _wallet = wallet;
        return this;
    }

    /// <summary>Buys the ware. Returns false if the player can't afford it.</summary>
    public bool Buy(Ware ware)
    {
        if (_wallet == null) throw new InvalidOperationException("Wallet not specified");
        if (!_wallet.SpendCurrency(ware.Price).Successful) return false;
        AddWare(ware);
        return true;
    }
}
