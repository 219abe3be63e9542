namespace Varnolo.Match.Engine;

/// <summary>Sows a slot: drops its stones one by one into the following slots, in the order of the stones' ids.</summary>
public static class SequentialDistribution
{
    public static bool CanPlay(BoardStateData board, int index) =>
        BoardStateOperations.IsPlayableSlot(index) && board.Slots[index].StoneCount > 0;

    public static BoardStateData Execute(BoardStateData board, int index, string side)
    {
        var stones = StoneOrder.ById(board.Slots[index]);
        var slots = board.CopySlots();
        slots[index] = slots[index].WithStones([]);

        var position = index;
        foreach (var stone in stones)
        {
            position = BoardStateOperations.GetNextSownSlot(board, position, side);
            slots[position] = slots[position].Plus(stone);
        }
        return new(slots);
    }
}

/// <summary>Sorts the stones of a slot by id, so that they are moved in the same order on every machine.</summary>
internal static class StoneOrder
{
    public static SlotEntity[] ById(SlotData slot)
    {
        // An insertion sort, since a slot has few stones.
        var stones = new SlotEntity[slot.StoneCount];
        var count = 0;
        foreach (var entity in slot.SlotEntities)
        {
            if (!entity.IsStone) continue;
            var index = count;
            while (index > 0 && string.CompareOrdinal(stones[index - 1].Id, entity.Id) > 0)
            {
                stones[index] = stones[index - 1];
                index--;
            }
            stones[index] = entity;
            count++;
        }
        return stones;
    }
}
