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

    /// <summary>Stones that leave one slot together, for another one or for good.</summary>
    private sealed record Route(int From, int To, string[] Stones);

    public static void Show(StoneAnimator animator, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not BoostMoveData boost) return;
        var boardAfter = move.ResultingBoardState;
        var board = animator.Board;
        var routes = FindRoutes(board, boardAfter);
        foreach (var route in routes) board.GetSlotAgent(route.From).UnassignStones(route.Stones);
        foreach (var route in routes)
        {
            if (route.To != NoSlot)
                animator.Throw(route.Stones, route.To, () => CreateArc(boost.BoostType), noise: .03f, isLastStone: route.To == boost.PlayerStoreSlot);
            else if (route.From == boost.PlayerStoreSlot) Pay(animator, route.Stones, boost);
            else Burn(animator, route.Stones, board.GetSlotAgent(route.From));
        }
    }

    /// <summary>Creates the arc in which a boost moves one stone. Boosts that aren't listed use the same arcs as a swap, which vary a little.</summary>
    private static ArcParameters CreateArc(string? boost) => boost switch
    {
        BoostType.BackOne => new ArcParameters(Height: 1.2f),
        BoostType.TakeOne => new ArcParameters(Height: 2.5f, SkewFactor: .2f, WobbleAmount: .03f),
        _ => new ArcParameters(Height: 3 * CosmeticRandom(.9f, 1.1f)),
    };

    private static List<Route> FindRoutes(ISlots board, BoardStateData boardAfter)
    {
        List<Route> routes = [];
        for (var from = 0; from < boardAfter.Slots.Length; from++)
        {
            var missingStones = GetMissingStones(board.GetSlotAgent(from), boardAfter);
            foreach (var stones in missingStones.GroupBy(stone => FindStone(boardAfter, stone)))
                routes.Add(new Route(from, To: stones.Key, [.. stones]));
        }
        return routes;
    }

    private static void Pay(StoneAnimator animator, string[] stones, BoostMoveData boost)
    {
        if (stones.Length != boost.Cost) Log.Warning($"Cost mismatch in boost: Expected {boost.Cost} stones, but found {stones.Length} stones to remove");
        var store = animator.Board.GetSlotAgent(boost.PlayerStoreSlot);
        foreach (var (_, agent) in animator.TakeAgents(stones)) agent.SetAction(new StoneDespawnAction(store, animator.Speed));
    }

    private static void Burn(StoneAnimator animator, string[] stones, SlotAgent slot)
    {
        foreach (var (_, agent) in animator.TakeAgents(stones)) agent.SetAction(new StoneDestroyAction(slot, animator.Speed));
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
