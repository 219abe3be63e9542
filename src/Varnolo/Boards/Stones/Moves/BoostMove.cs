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

    /// <summary>The arcs in which boosts move stones. Boosts that aren't listed use the same arc as a swap.</summary>
    private static readonly Dictionary<string, Func<ArcParameters>> Arcs = new()
    {
        [BoostType.BackOne] = static () => new(1.2f),
        [BoostType.TakeOne] = static () => new(2.5f, .2f, .03f),
    };

    public static void Show(StoneAnimator animator, ProcessedMove move)
    {
        if (move.MovePlayed.MoveData is not BoostMoveData boost) return;
        var boardAfter = move.ResultingBoardState;
        var arc = Arcs.GetValueOrDefault(boost.BoostType ?? "", static () => new(3 * CosmeticRandom(.9f, 1.1f)));
        var routes = Enumerable.Range(0, boardAfter.Slots.Length)
            .SelectMany(
                slot => GetMissingStones(animator.Board.GetSlotAgent(slot), boardAfter),
                (slot, stone) => (Stone: stone, From: slot, To: FindStone(boardAfter, stone)))
            .GroupBy(static route => (route.From, route.To), static route => route.Stone)
            .ToArray();
        foreach (var route in routes) animator.Board.GetSlotAgent(route.Key.From).UnassignStones(route);
        foreach (var route in routes)
        {
            var (from, to) = route.Key;
            string[] stones = [.. route];
            if (to != NoSlot) animator.Throw(stones, to, arc, noise: .03f, isLastStone: to == boost.PlayerStoreSlot);
            else if (from == boost.PlayerStoreSlot) Pay(animator, stones, boost);
            else Burn(animator, stones, animator.Board.GetSlotAgent(from));
        }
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
