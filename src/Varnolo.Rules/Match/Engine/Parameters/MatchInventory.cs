/*
 * Looks up item counts by id in list order, where the first match wins and a missing list or id
 * counts as zero.
 */
namespace Varnolo.Match.Engine;

/// <summary>The boosts and tokens that a player brings into a match.</summary>
public sealed class MatchInventory
{
    public List<MatchInventoryItem>? Items { get; set; }

    public MatchInventoryItem? Find(string? id)
    {
        if (Items == null) return null;
        foreach (var item in Items)
            if (item.Id == id) return item;
        return null;
    }

    public int CountOf(string id) => Find(id)?.Count ?? 0;

    /// <summary>
    /// Copies the items too, so that changing a Count in the clone leaves this inventory alone.
    /// </summary>
    internal MatchInventory Clone() => new() { Items = Items?.ConvertAll(static item => new MatchInventoryItem { Id = item.Id, Count = item.Count }) };
}

public sealed class MatchInventoryItem
{
    public string? Id { get; set; }
    public int Count { get; set; }
}
