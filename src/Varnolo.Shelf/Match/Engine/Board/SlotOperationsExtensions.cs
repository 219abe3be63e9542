namespace Varnolo.Match.Engine;

/// <summary>Members of <see cref="SlotOperations"/> that the game doesn't use.</summary>
internal static class SlotOperationsExtensions
{
    public static bool HasStone(this SlotData slot, string stoneType) => slot.TryGetStoneEntitiesOfType(stoneType, out _);

    public static bool TryGetStoneEntitiesOfType(this SlotData slot, string stoneType, out List<SlotEntity> stones)
    {
        stones = slot.GetStones();
        stones.RemoveAll(stone => (stone.EntityData as StoneData)?.StoneType != stoneType);
        return stones.Count > 0;
    }

    /// <summary>Whether the slot can be played in a match with hazards, which is the case if it has none itself.</summary>
    public static bool IsPlayableWithHazard(this SlotData slot) => !slot.HasHazard;
}
