namespace Varnolo.Match.Engine;

/// <summary>Fills in the data of a boost move: who pays what for it.</summary>
public static class BoostMoves
{
    private static readonly BoostHandler Handler = new();

    /// <summary>Null for what is no boost.</summary>
    public static BoostMoveData? Create(string? boostType, string? playerId, int targetSlot, MatchParameters parameters)
    {
        return CreateEmpty(boostType) is not { } data ? null : data with
        {
            PlayerId = playerId,
            BoostType = boostType,
            InventoryChangeData = new() { PlayerId = playerId, InventoryType = boostType, InventoryChangeAmount = -1 },
            PlayerStoreSlot = BoardStateOperations.GetStoreSlotIndex(BoardStateOperations.GetBoardSideForPlayer(playerId, parameters)),
            TargetSlot = targetSlot,
            Cost = GetCost(boostType!, parameters),
        };
    }

    /// <summary>Whether the match would take it, were it the player's turn.</summary>
    public static bool CanPlay(BoardStateData board, MatchData match, BoostMoveData? boost) => Handler.CanPlay(board, match, boost);

    internal static BoostMoveData? CreateEmpty(string? boostType) => BoostRule.Find(boostType)?.CreateMove();

    /// <summary>The board as this boost would leave it, for a look ahead. The stones that pay for it are drawn by lot each time.</summary>
    /// <returns>The same board when nobody can pay for the boost.</returns>
    public static BoardStateData Foresee(BoardStateData board, BoostMoveData boost) =>
        DestroyRandomStones.CanPlay(board, boost.PlayerStoreSlot, boost.Cost) ? BoostHandler.Apply(board, boost) : board;

    /// <summary>The stones that either side pays. Taking one is always free.</summary>
    public static int GetCost(string boostType, MatchParameters parameters) =>
        boostType == BoostType.TakeOne ? 0 : Math.Max(0, BoostModifier.Find(parameters)?.GetBoostCost(boostType) ?? 1);
}
