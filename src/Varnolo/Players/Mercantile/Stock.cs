using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>A catalogue of wares of one kind. Without a tag it takes every kind.</summary>
public sealed class Stock(string tag, WareInventory inventory) : Stageasset
{
    public string Tag { get; } = tag;
    public WareInventory Inventory { get; } = inventory;

    public bool CanHaveWare(Ware ware) => CanHaveWare(ware.Tag);

    public bool CanHaveWare(string tag) => string.IsNullOrWhiteSpace(Tag) || string.Equals(Tag, tag, StringComparison.InvariantCultureIgnoreCase);

    /// <summary>The wares of a player that fit into the stock and are not in it.</summary>
    public List<Ware> GetStockableWares(WareInventory inventory) => inventory.GetUnstockedWares(Inventory).FindAll(CanHaveWare);

    public void AddStockableWares(WareInventory inventory)
    {
        foreach (var ware in GetStockableWares(inventory)) Inventory.AddWare(ware);
    }
}

/// <summary>Lists as sets that keep their order.</summary>
public static class MercU
{
    /// <summary>What the first list has and the second lacks.</summary>
    public static List<T> Exclude<T>(List<T> list1, List<T> list2) => list1.FindAll(item => !list2.Contains(item));

    public static List<T> Intersect<T>(List<T> list1, List<T> list2) => list1.FindAll(list2.Contains);

    /// <summary>The whole first list, then what it lacks of the second, once.</summary>
    public static List<T> Union<T>(List<T> list1, List<T> list2)
    {
        List<T> union = [.. list1];
        foreach (var item in list2)
            if (!union.Contains(item)) union.Add(item);
        return union;
    }

    public static T[] CastArray<T>(object?[] array) => [.. array.Cast<T>()];
}
