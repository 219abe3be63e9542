namespace Varnolo.Match.Older;

public enum VictoryType
{
    TargetReached,
    Difference,

    /// <summary>One side has no stones left.</summary>
    EmptyRow,
}

/// <summary>The result of a game, determined when a turn begins. While play goes on, there is none.</summary>
/// <param name="Winner">The side that has won, or null for a tie.</param>
public readonly record struct BoardVerdict(int? Winner, VictoryType Type)
{
    /// <summary>A player who has this many stones more than the opponent wins, however far away the target is.</summary>
    public const int WinningLead = 30;

    public bool IsTie => Winner == null;

    /// <param name="target">The number of stones in a store that wins, or 0 for no target.</param>
    /// <param name="difference">The lead that wins, or 0 for none.</param>
    public static BoardVerdict? Judge(BoardState state, int target, int difference = WinningLead) =>
        Judge(state.ToCounts(), target, difference);

    internal static BoardVerdict? Judge(int[] stones, int target, int difference = WinningLead)
    {
        var one = stones[BoardRing.StoreOf(0)];
        var two = stones[BoardRing.StoreOf(1)];
        VictoryType? type =
            target > 0 && Math.Max(one, two) >= target ? VictoryType.TargetReached
            : difference > 0 && Math.Abs(one - two) >= difference ? VictoryType.Difference
            : IsEmpty(stones, 0) || IsEmpty(stones, 1) ? VictoryType.EmptyRow
            : null;
        return type is { } reached ? new(one == two ? null : one > two ? 0 : 1, reached) : null;
    }

    internal static bool IsEmpty(int[] stones, int side) => !stones.AsSpan(side * BoardState.Side, BoardState.Pits).ContainsAnyExcept(0);
}
