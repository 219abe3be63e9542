namespace Varnolo.Match.Engine;

public static class BoardLayoutType
{
    public const string Classic = "Classic";
    public const string Custom = "Custom";
    public const string Random = "Random";
    public const string Distributed = "Distributed";
}

/// <summary>Says how many stones lie where when a board is built.</summary>
public abstract class BoardLayout(string type)
{
    public string? Type { get; set; } = type;
}

/// <summary>The same number in every pit.</summary>
public sealed class ClassicBoardLayout(int stonesPerSlot) : BoardLayout(BoardLayoutType.Classic)
{
    public int StonesPerSlot { get; set; } = stonesPerSlot;
}

/// <summary>A number for each of the 14 slots, stores included.</summary>
public sealed class CustomBoardLayout(int[]? slotStoneCounts) : BoardLayout(BoardLayoutType.Custom)
{
    public int[]? SlotStoneCounts { get; set; } = slotStoneCounts;
}

/// <summary>A number between two others in every pit, both included.</summary>
public sealed class RandomBoardLayout(int minStoneCount, int maxStoneCount) : BoardLayout(BoardLayoutType.Random)
{
    public int MinStoneCount { get; set; } = minStoneCount;
    public int MaxStoneCount { get; set; } = maxStoneCount;
}

/// <summary>A total, dropped stone by stone into any pits.</summary>
public sealed class DistributedBoardLayout(int totalStones) : BoardLayout(BoardLayoutType.Distributed)
{
    public int TotalStones { get; } = totalStones;
}
