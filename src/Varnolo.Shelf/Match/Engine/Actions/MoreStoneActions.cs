using System.Runtime.InteropServices;

namespace Varnolo.Match.Engine;

internal static class DestroyStoneOfType
{
    public static bool CanPlay(BoardStateData board, int index, string stoneType) => board.Slots[index].HasStone(stoneType);

    public static BoardStateData Execute(BoardStateData board, int index, string stoneType)
    {
        var stones = board.Slots[index].GetStones();
        stones.RemoveAt(stones.FindIndex(stone => (stone.EntityData as StoneData)?.StoneType == stoneType));
        return board.With(index, board.Slots[index].WithStones(CollectionsMarshal.AsSpan(stones)));
    }
}

/// <summary>Adds a stone to a slot. Like most other changes, this one needs a slot that already has stones.</summary>
internal static class AddNewStone
{
    public static bool CanPlay(BoardStateData board, int index) => board.Slots[index].StoneCount > 0;

    public static BoardStateData Execute(BoardStateData board, int index) =>
        board.With(index, board.Slots[index].Plus(SlotEntity.Stone.Create()));
}
