namespace Varnolo.Match.Engine;

/// <summary>Creates the data of boost moves, including who pays and how much.</summary>
public static class BoostMoves
{
    private static readonly BoostHandler Handler = new();

    /// <summary>Creates the data of a boost move, or returns null if the type isn't a boost.</summary>
    public static BoostMoveData? Create(string? boostType, string? playerId, int targetSlot, MatchParameters parameters)
    {
        if (CreateEmpty(boostType) is not { } data) return null;
        var ownSide = BoardStateOperations.GetBoardSideForPlayer(playerId, parameters);
        return data with
        {
            PlayerId = playerId,
            BoostType = boostType,
            InventoryChangeData = new() { PlayerId = playerId, InventoryType = boostType, InventoryChangeAmount = -1 },
            PlayerStoreSlot = BoardStateOperations.GetStoreSlotIndex(ownSide),
            TargetSlot = targetSlot,
            Cost = GetCost(boostType!, parameters),
        };
    }

    /// <summary>Whether the match would accept the boost if it were the player's turn.</summary>
    public static bool CanPlay(BoardStateData board, MatchData match, BoostMoveData? boost) => Handler.CanPlay(board, match, boost);

    internal static BoostMoveData? CreateEmpty(string? boostType) => BoostRule.Find(boostType)?.CreateMove();

    /// <summary>Previews the board after a boost. The stones that pay for it are chosen at random each time.</summary>
    /// <returns>The same board if the player can't pay for the boost.</returns>
    public static BoardStateData Preview(BoardStateData board, BoostMoveData boost) =>
        DestroyRandomStones.CanPlay(board, boost.PlayerStoreSlot, boost.Cost) ? BoostHandler.Apply(board, boost) : board;

    /// <summary>Returns a boost's price in stones, which is the same for both players. <see cref="BoostType.TakeOne"/> is always free.</summary>
    public static int GetCost(string boostType, MatchParameters parameters) =>
        boostType == BoostType.TakeOne ? 0 : Math.Max(0, BoostModifier.Find(parameters)?.GetBoostCost(boostType) ?? 1);
}
