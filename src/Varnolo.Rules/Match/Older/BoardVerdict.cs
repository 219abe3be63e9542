namespace Varnolo.Match.Older;

public enum VictoryType
{
    TargetReached,
    Difference,

    /// <summary>One side has no stones left.</summary>
    EmptyRow,
}

/// <summary>The result of a game, determined at the start of each turn. There is none while the game continues.</summary>
/// <param name="Winner">The side that has won, or null for a tie.</param>
public readonly record struct BoardVerdict(int? Winner, VictoryType Type)
{
    /// <summary>The lead, in stones, with which a player wins even if they are far from the target.</summary>
    public const int WinningLead = 30;

    public bool IsTie => Winner == null;

    /// <param name="target">The number of stones that a player needs in their store to win, or 0 for no target.</param>
    /// <param name="difference">The lead that wins, or 0 for none.</param>
    public static BoardVerdict? Judge(BoardState state, int target, int difference = WinningLead) =>
        Judge(state.ToCounts(), target, difference);

    internal static BoardVerdict? Judge(int[] stones, int target, int difference = WinningLead)
    {
        var store1 = stones[BoardRing.StoreOf(0)];
        var store2 = stones[BoardRing.StoreOf(1)];
        var leader = FindLeader(store1, store2);
        if (target > 0 && Math.Max(store1, store2) >= target) return new(leader, VictoryType.TargetReached);
        if (difference > 0 && Math.Abs(store1 - store2) >= difference) return new(leader, VictoryType.Difference);
        if (IsEmpty(stones, 0) || IsEmpty(stones, 1)) return new(leader, VictoryType.EmptyRow);
        return null;
    }

    private static int? FindLeader(int store1, int store2)
    {
        if (store1 == store2) return null;
        return store1 > store2 ? 0 : 1;
    }

    /// <summary>Whether a side has no stones in its pits.</summary>
    internal static bool IsEmpty(int[] stones, int side) => !stones.AsSpan(BoardRing.FirstPitOf(side), BoardState.PitsPerSide).ContainsAnyExcept(0);
}
