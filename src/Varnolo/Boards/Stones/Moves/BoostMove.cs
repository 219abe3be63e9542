using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo.Boards.Stones.Moves;

/// <summary>
/// Shows a boost by comparing the stones on the screen with the resulting board: moved stones fly to their new slots,
/// missing ones burn, and the boost's price leaves the store.
/// </summary>
internal static class BoostMove
{
    private const int NoSlot = -1;

    /// <summary>The arcs of stones moved by each boost. All others use the same arc as a swap.</summary>
    private static readonly Dictionary<string, Func<ArcParameters>> Arcs = new()
    {
        [BoostType.BackOne] = static () => new(1.2f),
        [BoostType.TakeOne] = static () => new(2.5f, .2f, .03f),
    };

    public static void Show(StoneTable table, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not BoostMoveData boost) return;
        var boardAfter = move.ResultingBoardState;
        var arc = Arcs.GetValueOrDefault(boost.BoostType ?? "", static () => new(3 * CosmeticRandom(.9f, 1.1f)));
        var routes = Enumerable.Range(0, boardAfter.Slots.Length)
            .SelectMany(
                slot => GetMissingStones(table.Board.GetSlotAgent(slot), boardAfter),
                (slot, stone) => (Stone: stone, From: slot, To: FindStone(boardAfter, stone)))
            .GroupBy(static route => (route.From, route.To), static route => route.Stone)
            .ToArray();
        foreach (var route in routes) table.Board.GetSlotAgent(route.Key.From).UnassignStones(route);
        foreach (var route in routes)
        {
            var (from, to) = route.Key;
            string[] stones = [.. route];
            if (to != NoSlot) table.Throw(stones, to, arc, noise: .03f, isLastStone: to == boost.PlayerStoreSlot);
            else if (from == boost.PlayerStoreSlot) Pay(table, stones, boost);
            else Burn(table, stones, table.Board.GetSlotAgent(from));
        }
    }

    private static void Pay(StoneTable table, string[] stones, BoostMoveData boost)
    {
        if (stones.Length != boost.Cost) Log.Warning($"Cost mismatch in boost: Expected {boost.Cost} stones, but found {stones.Length} stones to remove");
        var store = table.Board.GetSlotAgent(boost.PlayerStoreSlot);
        foreach (var (_, agent) in table.TakeAgents(stones)) agent.SetAction(new StoneDespawnAction(store, table.Speed));
    }

    private static void Burn(StoneTable table, string[] stones, SlotAgent slot)
    {
        foreach (var (_, agent) in table.TakeAgents(stones)) agent.SetAction(new StoneDestroyAction(slot, table.Speed));
    }

    /// <summary>Returns the stones that are shown in a slot but are no longer in it.</summary>
    private static List<string> GetMissingStones(SlotAgent slot, BoardStateData boardAfter)
    {
        var missing = slot.GetAllStoneIds();
        missing.RemoveAll(boardAfter.Slots[slot.SlotIndex].HasEntity);
        return missing;
    }

    private static int FindStone(BoardStateData board, string stone)
    {
        for (var slot = 0; slot < board.Slots.Length; slot++)
            if (board.Slots[slot].HasEntity(stone)) return slot;
        return NoSlot;
    }
}
