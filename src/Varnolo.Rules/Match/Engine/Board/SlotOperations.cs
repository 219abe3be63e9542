namespace Varnolo.Match.Engine;

/// <summary>Queries about one slot.</summary>
public static class SlotOperations
{
    /// <summary>Returns a new list of the stones in the slot, without other entities such as hazards.</summary>
    public static List<SlotEntity> GetStones(this SlotData slot)
    {
        var stones = new List<SlotEntity>(slot.StoneCount);
        foreach (var entity in slot.SlotEntities)
            if (entity.IsStone) stones.Add(entity);
        return stones;
    }

    public static bool TryGetStoneEntities(this SlotData slot, out List<SlotEntity> stones)
    {
        stones = slot.GetStones();
        return stones.Count > 0;
    }

    /// <summary>Whether a player of this side sows into this slot. They skip the opponent's store and slots with a hazard.</summary>
    public static bool IsSowwable(this SlotData slot, string activeSide) =>
        !slot.HasHazard && (!slot.IsStore || slot.BoardSide == activeSide);

    /// <summary>The nearest playable pit before a slot, wrapping around the board, or the slot itself if there is none.</summary>
    public static int GetPreviousValidSlot(BoardStateData board, int index)
    {
        for (var step = 1; step <= board.Slots.Length; step++)
        {
            var previous = BoardStateOperations.GetWrappedIndex(index - step);
            if (!board.Slots[previous].IsStore && !board.Slots[previous].HasHazard) return previous;
        }
        return index;
    }

    public static bool HasEntity(this SlotData slot, string entityId)
    {
        foreach (var entity in slot.SlotEntities)
            if (entity.Id == entityId) return true;
        return false;
    }
}
