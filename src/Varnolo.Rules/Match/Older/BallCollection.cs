namespace Varnolo.Match.Older;

/// <summary>Stones of one kind in one slot.</summary>
public readonly record struct BallCollection
{
    public const string Pebble = "Pebble";

    public BallCollection(string? stoneName, int count)
    {
        StoneName = string.IsNullOrEmpty(stoneName) ? Pebble : stoneName;
        Count = count;
    }

    public string StoneName { get; }
    public int Count { get; }

    /// <summary>Whether there are no stones in any of the collections.</summary>
    public static bool IsNullOrEmpty(BallCollection[]? collections) => collections == null || !Array.Exists(collections, static balls => balls.Count > 0);

    /// <summary>Combines two sets of stones. The kinds keep the order in which they arrived.</summary>
    public static BallCollection[]? MergeCollections(BallCollection[]? first, BallCollection[]? second)
    {
        if (IsNullOrEmpty(first)) return second;
        if (IsNullOrEmpty(second)) return first;
        List<BallCollection> merged = [.. first!];
        foreach (var balls in second!)
        {
            var index = merged.FindIndex(other => other.StoneName == balls.StoneName);
            if (index < 0) merged.Add(balls);
            else merged[index] = new(balls.StoneName, merged[index].Count + balls.Count);
        }
        return [.. merged];
    }
}

/// <summary>A pit or a store. Its collections are null after a move has emptied it.</summary>
public readonly record struct BoardStateSlot(BallCollection[]? BallCollections)
{
    public BoardStateSlot(BallCollection balls) : this([balls]) { }

    public int CountStones()
    {
        var count = 0;
        foreach (var balls in BallCollections ?? []) count += balls.Count;
        return count;
    }

    internal BoardStateSlot Plus(BoardStateSlot added) => new(BallCollection.MergeCollections(BallCollections, added.BallCollections));

    /// <summary>Returns the slot without this number of stones, which are taken one kind at a time.</summary>
    internal BoardStateSlot Take(int count, out BoardStateSlot taken)
    {
        List<BallCollection> remaining = [];
        List<BallCollection> removed = [];
        foreach (var balls in BallCollections ?? [])
        {
            var removedCount = Math.Clamp(count, 0, balls.Count);
            if (removedCount > 0) removed.Add(new BallCollection(balls.StoneName, removedCount));
            if (removedCount < balls.Count) remaining.Add(new BallCollection(balls.StoneName, balls.Count - removedCount));
            count -= removedCount;
        }
        taken = FromList(removed);
        return FromList(remaining);
    }

    private static BoardStateSlot FromList(List<BallCollection> collections) => new(collections.Count == 0 ? null : [.. collections]);
}
