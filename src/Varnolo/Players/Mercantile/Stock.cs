using Stagix;

namespace Varnolo.Players.Mercantile;

/// <summary>A catalogue of wares with a certain tag, or of any wares if the stock has no tag.</summary>
public sealed class Stock(string tag, WareInventory inventory) : Stageasset
{
    public string Tag { get; } = tag;
    public WareInventory Inventory { get; } = inventory;

    public bool CanHaveWare(Ware ware) => CanHaveWare(ware.Tag);

    public bool CanHaveWare(string tag) => string.IsNullOrWhiteSpace(Tag) || string.Equals(Tag, tag, StringComparison.InvariantCultureIgnoreCase);

    /// <summary>Returns the player's wares that could be in the stock but aren't.</summary>
    /// <param name="owned">The player's inventory.</param>
    public List<Ware> GetStockableWares(WareInventory owned) => owned.GetUnstockedWares(stock: Inventory).FindAll(CanHaveWare);
}

/// <summary>Set operations on lists of merchandise. Unlike those of LINQ, they keep duplicates in the first list.</summary>
public static class MercU
{
    /// <summary>Returns the items of the first list that aren't in the second.</summary>
    public static List<T> Exclude<T>(List<T> list1, List<T> list2) => list1.FindAll(item => !list2.Contains(item));

    public static List<T> Intersect<T>(List<T> list1, List<T> list2) => list1.FindAll(list2.Contains);

    /// <summary>Returns the first list, followed by the items of the second that aren't in it, without duplicates.</summary>
    public static List<T> Union<T>(List<T> list1, List<T> list2)
    {
        List<T> union = [.. list1];
        foreach (var item in list2)
            if (!union.Contains(item)) union.Add(item);
        return union;
    }

    public static T[] CastArray<T>(object?[] array) => [.. array.Cast<T>()];
}
