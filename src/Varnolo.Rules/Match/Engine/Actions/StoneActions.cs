/*
 * Each class changes the stones in one or two slots and returns the resulting board, so callers
 * must continue with the returned board. CanPlay checks the source slot, and Execute then reads
 * the stones, builds the changed slots and puts them into the board with With. The moves to a slot
 * or store share one path, which empties the source before it fills the destination.
 */
using System.Runtime.InteropServices;
using Varnolo.Core.Utilities;

namespace Varnolo.Match.Engine;

// The basic changes to a board that make up boosts and captures. `Execute` assumes that `CanPlay` has returned true.

internal static class DestroyAllStones
{
    public static bool CanPlay(BoardStateData board, int index) => board.Slots[index].StoneCount > 0;

    public static BoardStateData Execute(BoardStateData board, int index) => board.With(index, board.Slots[index].WithStones([]));
}

internal static class DestroyRandomStones
{
    /// <summary>
    /// A count of zero or less passes even for an empty slot, and Execute then returns the same
    /// board.
    /// </summary>
    public static bool CanPlay(BoardStateData board, int index, int count) => board.Slots[index].StoneCount >= count;

    public static BoardStateData Execute(BoardStateData board, int index, int count)
    {
        if (count <= 0) return board;
        var stones = board.Slots[index].GetStones();
        // The range shrinks with each removal: taking 2 of 5 stones draws from 5 and then from 4,
        // so no stone is picked twice.
        for (var i = 0; i < count; i++) stones.RemoveAt(ThreadSafeRandom.Next(stones.Count));
        return board.With(index, board.Slots[index].WithStones(CollectionsMarshal.AsSpan(stones)));
    }
}

internal static class MoveAllStonesToSlot
{
    public static bool CanPlay(BoardStateData board, int source) => board.Slots[source].StoneCount > 0;

    public static BoardStateData Execute(BoardStateData board, int source, int destination)
    {
        var stones = StoneOrder.ById(board.Slots[source]);
        var emptied = DestroyAllStones.Execute(board, source);
        // The destination is read from the emptied board. If it is also the source, reading the
        // old board would double its stones.
        return emptied.With(destination, emptied.Slots[destination].Plus(stones));
    }
}

public static class MoveAllStonesToStore
{
    public static bool CanPlay(BoardStateData board, int index) => MoveAllStonesToSlot.CanPlay(board, index);

    /// <summary>
    /// The side alone chooses the store, whichever side the emptied slot is on.
    /// </summary>
    public static BoardStateData Execute(BoardStateData board, int index, string side) =>
        MoveAllStonesToSlot.Execute(board, index, BoardStateOperations.GetStoreSlotIndex(side));
}

internal static class MoveStoneToSlot
{
    public static bool CanPlay(BoardStateData board, int source) => board.Slots[source].StoneCount > 0;

    /// <summary>Moves the stone that has been in the source slot the longest.</summary>
    public static BoardStateData Execute(BoardStateData board, int source, int destination)
    {
        var stones = board.Slots[source].GetStones();
        // The slice needs at least one stone, and throws on an empty slot.
        var boardWithoutStone = board.With(source, board.Slots[source].WithStones(CollectionsMarshal.AsSpan(stones)[1..]));
        return boardWithoutStone.With(destination, boardWithoutStone.Slots[destination].Plus(stones[0]));
    }
}

internal static class SwapSlotStones
{
    public static bool CanPlay(BoardStateData board, int index)
    {
        var opposite = BoardStateOperations.GetOppositeSlotIndex(index);
        if (opposite < 0) return false;
        var slot = board.Slots[index];
        var oppositeSlot = board.Slots[opposite];
        // One of the two slots may be empty: 0 and 3 stones become 3 and 0. A hazard in either
        // slot prevents the swap.
        return slot.StoneCount + oppositeSlot.StoneCount > 0 && !slot.HasHazard && !oppositeSlot.HasHazard;
    }

    public static BoardStateData Execute(BoardStateData board, int index)
    {
        var opposite = BoardStateOperations.GetOppositeSlotIndex(index);
        if (opposite < 0) return board;
        var stones = board.Slots[index].GetStones();
        var oppositeStones = board.Slots[opposite].GetStones();
        // Both slots are replaced in one call from lists read beforehand, so neither side receives
        // stones that were already swapped.
        return board.With(
            index, board.Slots[index].WithStones(CollectionsMarshal.AsSpan(oppositeStones)),
            opposite, board.Slots[opposite].WithStones(CollectionsMarshal.AsSpan(stones)));
    }
}
