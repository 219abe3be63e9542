using Newtonsoft.Json;
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Utilities;

namespace Varnolo.Players.Mercantile;

/// <summary>How many boosts, perks and shards a player has. Each ware has a single entry, whatever tags it was added with.</summary>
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

    /// <summary>Raised after the amount of a ware has changed, with the new amount.</summary>
    public event Action<MultiWare>? OnMultiwareItemAmountChanged;

    /// <summary>Raised after a ware has been added for the first time.</summary>
    internal event Action<MultiWare>? MultiWareAppeared;

    /// <summary>The entries, in the order in which the player first got each ware.</summary>
    public List<MultiWare> MultiItems { get; } = [];

    /// <summary>Adds the amount to the ware's entry. If there is none yet, this becomes its entry.</summary>
    public void AddMultiWare(MultiWare multiWare)
    {
        var index = IndexOf(multiWare.Ware);
        if (index < 0)
        {
            MultiItems.Add(multiWare);
            RaiseAmountChanged(multiWare);
            MultiWareAppeared.Raise(multiWare, nameof(MultiWareInventory));
        }
        else
        {
            SetAmount(index, MultiItems[index].Amount.Plus(multiWare.Amount));
            RaiseAmountChanged(MultiItems[index]);
        }
        RaiseUpdated();
    }

    /// <summary>Removes an amount of a ware. Returns false if nothing was removed.</summary>
    /// <param name="abortIfPartialRemoval">Whether to remove nothing if there is less than this amount. Otherwise, the rest is removed.</param>
    /// <param name="removeIfEmpty">Whether to remove the entry with the last item. Otherwise, it stays with an amount of 0.</param>
    public bool RemoveMultiWare(MultiWare multiWare, bool abortIfPartialRemoval = false, bool removeIfEmpty = false)
    {
        var index = IndexOf(multiWare.Ware);
        if (index < 0) return false;
        if (abortIfPartialRemoval && MultiItems[index].Amount < multiWare.Amount) return false;

        var remaining = SetAmount(index, (MultiItems[index].Amount - multiWare.Amount).Above(0));
        if (removeIfEmpty && remaining.Amount == 0) MultiItems.RemoveAt(index);
        RaiseUpdated();
        RaiseAmountChanged(remaining);
        return true;
    }

    /// <summary>Removes a ware's entry, and with it everything that the player has of the ware.</summary>
    internal void RemoveEntry(Ware ware)
    {
        MultiItems.RemoveAll(item => item.Ware == ware);
        RaiseUpdated();
        RaiseAmountChanged(ware.OfAmount(0));
    }

    /// <summary>Whether the inventory has an entry for the ware, even with an amount of 0.</summary>
    public bool HasMultiWare(MultiWare multiWare) => IndexOf(multiWare.Ware) >= 0;

    /// <summary>Returns the entry for the ware, or an empty one if there is none.</summary>
    public MultiWare GetMultiWareWithWare(Ware? ware) => MultiItems.Find(item => item.Ware == ware);

    public List<T> GetMultiWareContents<T>() where T : class => [.. MultiItems.Select(static item => item.Ware?.GetContent<T>()).OfType<T>()];

    /// <summary>Returns the entry for the ware with this content, or an empty one if there is none.</summary>
    public MultiWare GetMultiWareWithContent<T>(T content) where T : class => MultiItems.Find(item => item.Ware?.GetContent<T>() == content);

    public List<MultiWare> GetMultiWaresWithContent<T>() where T : class => MultiItems.FindAll(static item => item.Ware?.HasContent<T>() == true);

    private int IndexOf(Ware? ware) => MultiItems.FindIndex(item => item.Ware == ware);

    private MultiWare SetAmount(int index, int amount) => MultiItems[index] = MultiItems[index] with { Amount = amount };

    internal void RaiseAmountChanged(MultiWare item) => OnMultiwareItemAmountChanged.Raise(item, nameof(MultiWareInventory));
}
