/*
 * Picks the class of the move data by the boost type, then fills in the fields that all kinds
 * share. The cost and the use of one item are only recorded here; neither board nor inventory
 * changes.
 */
namespace Varnolo.Match.Engine;

/// <summary>Fills in the data of a boost move: who pays what for it.</summary>
public static class BoostMoves
{
    /// <summary>Null for what is no boost.</summary>
    public static BoostMoveData? Create(string? boostType, string? playerId, int targetSlot, int cost, MatchParameters parameters)
    {
        BoostMoveData? data = boostType switch
        {
            BoostType.Incinerate => new IncinerateMoveData(),
            BoostType.BackOne => new BackOneMoveData(),
            BoostType.Swap => new SwapMoveData(),
            BoostType.TakeOne => new TakeOneMoveData(),
            _ => null,
        };
        // The copy keeps its runtime class, so swap data stays SwapMoveData though the variable
        // has the base type.
        return data == null ? null : data with
        {
            PlayerId = playerId,
            BoostType = boostType,
            InventoryChangeData = new() { PlayerId = playerId, InventoryType = boostType, InventoryChangeAmount = -1 },
            PlayerStoreSlot = BoardStateOperations.GetStoreSlotIndex(BoardStateOperations.GetBoardSideForPlayer(playerId, parameters)),
            TargetSlot = targetSlot,
            Cost = cost,
        };
    }
}
