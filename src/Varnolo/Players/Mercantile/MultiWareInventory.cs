using Newtonsoft.Json;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Utilities;

namespace Varnolo.Players.Mercantile;

/// <summary>Wares with a count: boosts, perks and shards. Each ware has a single entry, whatever tags it was added with.</summary>
public sealed class MultiWareInventory : Inventory
{
    /// <summary>An entry as it is saved.</summary>
    public sealed record SerializedItem(
        [property: JsonProperty("id")] string ID,
        [property: JsonProperty("amount")] int Amount,
        [property: JsonProperty("tag")] string? Tag);

    public MultiWareInventory() { }

    /// <summary>Creates the inventory from saved entries. Unknown IDs are ignored.</summary>
    public MultiWareInventory(IEnumerable<SerializedItem> items, AssetRepository assets) => MultiItems.AddRange(
        from item in items
        let ware = assets.GetStageasset<Ware>(item.ID)
        where ware != null
        select new MultiWare(item.Tag, ware, item.Amount));

    /// <summary>
    /// Raised with the entry and its new amount, once the inventory contains it. Comes before <see cref="Inventory.InventoryUpdated"/> if something was added,
    /// and after it if something was removed.
    /// </summary>
    public event Action<MultiWare>? OnMultiwareItemAmountChanged;

    /// <summary>
    /// Raised for a new entry, after <see cref="OnMultiwareItemAmountChanged"/> and before <see cref="Inventory.InventoryUpdated"/>.
    /// </summary>
    internal event Action<MultiWare>? MultiWareAppeared;

    public List<MultiWare> MultiItems { get; } = [];

    public void AddInventory(MultiWareInventory other)
    {
        foreach (var item in other.MultiItems.ToArray()) AddMultiWare(item);
    }

    public void AddMultiWare(MultiWare multiWare)
    {
        var index = IndexOf(multiWare.Ware);
        if (index < 0)
        {
            MultiItems.Add(multiWare);
            OnMultiwareItemAmountChanged.Raise(multiWare, nameof(MultiWareInventory));
            MultiWareAppeared.Raise(multiWare, nameof(MultiWareInventory));
        }
        else
        {
            SetAmount(index, MultiItems[index].Amount.Plus(multiWare.Amount));
            OnMultiwareItemAmountChanged.Raise(MultiItems[index], nameof(MultiWareInventory));
        }
        UpdateInventory();
    }

    /// <summary>
    /// Removes the amount, or everything if there is less. With
    /// <paramref name="abortIfPartialRemoval"/>, nothing is removed if there is less.
    /// </summary>
    public bool RemoveMultiWare(MultiWare multiWare, bool abortIfPartialRemoval = false, bool removeIfEmpty = false)
    {
        var index = IndexOf(multiWare.Ware);
        if (index < 0) return false;
        if (abortIfPartialRemoval && MultiItems[index].Amount < multiWare.Amount) return false;

        var remaining = SetAmount(index, (MultiItems[index].Amount - multiWare.Amount).Above(0));
        if (removeIfEmpty && remaining.Amount == 0) MultiItems.RemoveAt(index);
        UpdateInventory();
        OnMultiwareItemAmountChanged.Raise(remaining, nameof(MultiWareInventory));
        return true;
    }

    public void RemoveMultiWaresOfAnyAmount(IEnumerable<MultiWare> multiWares, bool removeIfEmpty = false)
    {
        foreach (var multiWare in multiWares) RemoveMultiWareOfAnyAmount(multiWare, removeIfEmpty);
    }

    /// <summary>
    /// Removes everything that the player has of a ware. The amount that is passed doesn't matter.
    /// </summary>
    /// <param name="removeIfEmpty">
    /// Whether to remove the entry. Otherwise, it stays with an amount of 0, and <see cref="Inventory.InventoryUpdated"/> isn't raised.
    /// </param>
    public void RemoveMultiWareOfAnyAmount(MultiWare multiWare, bool removeIfEmpty = false)
    {
        if (removeIfEmpty)
        {
            if (MultiItems.RemoveAll(item => item.Ware == multiWare.Ware) > 0) UpdateInventory();
        }
        else
        {
            for (var i = 0; i < MultiItems.Count; i++)
                if (MultiItems[i].Ware == multiWare.Ware) SetAmount(i, 0);
        }
        OnMultiwareItemAmountChanged.Raise(multiWare with { Amount = 0 }, nameof(MultiWareInventory));
    }

    /// <summary>Removes all entries with an amount of 0.</summary>
    public void Trim() => MultiItems.RemoveAll(static item => item.Amount == 0);

    /// <summary>Whether the inventory has an entry for the ware, even with an amount of 0.</summary>
    public bool HasMultiWare(MultiWare multiWare) => IndexOf(multiWare.Ware) >= 0;

    /// <summary>Returns the entry for the ware, or an empty one if there is none.</summary>
    public MultiWare GetMultiWareWithWare(Ware? ware) => MultiItems.Find(item => item.Ware == ware);

    public List<T> GetMultiWareContents<T>() where T : class => [.. MultiItems.Select(static item => item.Ware?.GetContent<T>()).OfType<T>()];

    /// <summary>Returns the entry for the ware with this content, or an empty one if there is none.</summary>
    public MultiWare GetMultiWareWithContent<T>(T content) where T : class => MultiItems.Find(item => item.Ware?.GetContent<T>() == content);

    public int GetMultiWareIndexWithContent<T>(T content) where T : class => MultiItems.FindIndex(item => item.Ware?.GetContent<T>() == content);

    public List<MultiWare> GetMultiWaresWithContent<T>() where T : class => MultiItems.FindAll(static item => item.Ware?.HasContent<T>() == true);

    private int IndexOf(Ware? ware) => MultiItems.FindIndex(item => item.Ware == ware);

    private MultiWare SetAmount(int index, int amount) => MultiItems[index] = MultiItems[index] with { Amount = amount };
}
