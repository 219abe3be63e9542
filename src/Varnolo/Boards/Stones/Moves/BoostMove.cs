using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>What boosts do to the stones; then the stones that paid for it leave the store.</summary>
internal static class BoostMove
{
    public static void Show(StoneTable table, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not BoostMoveData boost) return;
        switch (boost)
        {
            case IncinerateMoveData: Incinerate(table, boost.TargetSlot); break;
            case BackOneMoveData: MoveBack(table, boost.TargetSlot, move.ResultingBoardState); break;
            case SwapMoveData: Swap(table, boost.TargetSlot); break;
            case TakeOneMoveData: TakeOne(table, boost, move.ResultingBoardState); break;
        }
        Pay(table, boost, move.ResultingBoardState);
    }

    private static void Incinerate(StoneTable table, int pit)
    {
        foreach (var (_, agent) in table.TakeAgents(table.Board.ReleaseAllStoneAgentsForSlot(pit)))
            agent.SetAction(new StoneDestroyAction(table.Board.GetSlotAgent(pit), table.Speed));
    }

    private static void MoveBack(StoneTable table, int pit, BoardStateData after) =>
        table.Throw(table.Board.ReleaseAllStoneAgentsForSlot(pit), SlotOperations.GetPreviousValidSlot(after, pit), static () => new(1.2f), noise: .03f);

    private static void Swap(StoneTable table, int pit)
    {
        var opposite = BoardStateOperations.GetOppositeSlotIndex(pit);
        if (opposite < 0)
        {
            Log.Error($"Cannot find opposite slot for index: {pit}");
            return;
        }
        var here = table.Board.ReleaseAllStoneAgentsForSlot(pit);
        var there = table.Board.ReleaseAllStoneAgentsForSlot(opposite);
        table.Throw(here, opposite, HighArc, noise: .04f);
        table.Throw(there, pit, HighArc, noise: .04f);

        static ArcParameters HighArc() => new(3 * CosmeticRandom(.9f, 1.1f));
    }

    private static void TakeOne(StoneTable table, BoostMoveData boost, BoardStateData after)
    {
        var slot = table.Board.GetSlotAgent(boost.TargetSlot);
        if (GetMissingStones(slot, after) is not [var taken, ..])
        {
            Log.Warning($"No stones found in target slot {boost.TargetSlot}");
            return;
        }
        slot.UnassignStone(taken);
        table.Throw([taken], boost.PlayerStoreSlot, static () => new(2.5f, .2f, .03f), noise: .03f, isLastStone: true);
    }

    private static void Pay(StoneTable table, BoostMoveData boost, BoardStateData after)
    {
        var store = table.Board.GetSlotAgent(boost.PlayerStoreSlot);
        var paid = GetMissingStones(store, after);
        if (paid.Count != boost.Cost) Log.Warning($"Cost mismatch in boost: Expected {boost.Cost} stones, but found {paid.Count} stones to remove");
        store.UnassignStones(paid);
        foreach (var (_, agent) in table.TakeAgents(paid)) agent.SetAction(new StoneDespawnAction(store, table.Speed));
    }

    /// <summary>The stones that a slot shows but no longer holds.</summary>
    private static List<string> GetMissingStones(SlotAgent slot, BoardStateData after)
    {
        var missing = slot.GetAllStoneIds();
        missing.RemoveAll(after.Slots[slot.SlotIndex].HasEntity);
        return missing;
    }
}
