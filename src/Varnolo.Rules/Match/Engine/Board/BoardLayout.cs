namespace Varnolo.Match.Engine;

public static class BoardLayoutType
{
    public const string Classic = "Classic";
    public const string Custom = "Custom";
    public const string Random = "Random";
    public const string Distributed = "Distributed";
}

/// <summary>Defines how many stones a new board has in each slot.</summary>
public abstract class BoardLayout(string type)
{
    public string? Type { get; set; } = type;
}

/// <summary>The same number of stones in every pit.</summary>
public sealed class ClassicBoardLayout(int stonesPerSlot) : BoardLayout(BoardLayoutType.Classic)
{
    public int StonesPerSlot { get; set; } = stonesPerSlot;
}

/// <summary>A separate number for each of the 14 slots, including the stores.</summary>
public sealed class CustomBoardLayout(int[]? slotStoneCounts) : BoardLayout(BoardLayoutType.Custom)
{
    public int[]? SlotStoneCounts { get; set; } = slotStoneCounts;
}

/// <summary>A random number in every pit, within inclusive limits.</summary>
public sealed class RandomBoardLayout(int minStoneCount, int maxStoneCount) : BoardLayout(BoardLayoutType.Random)
{
    public int MinStoneCount { get; set; } = minStoneCount;
    public int MaxStoneCount { get; set; } = maxStoneCount;
}

/// <summary>A fixed number of stones, each of which lands in a random pit.</summary>
public sealed class DistributedBoardLayout(int totalStones) : BoardLayout(BoardLayoutType.Distributed)
{
    public int TotalStones { get; } = totalStones;
}
