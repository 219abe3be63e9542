namespace Varnolo.Match.Older;

/// <summary>
/// The order of the slots, for code that sows, predicts or searches. Sides are 0 and 1, and slots are numbered from
/// player one's first pit.
/// </summary>
public static class BoardRing
{
    public static bool IsPit(int slot) => slot is >= 0 and < BoardState.SlotCount && slot % BoardState.SlotsPerSide != BoardState.PitsPerSide;

    /// <summary>The pit across the board.</summary>
    public static int Facing(int pit) => BoardState.SlotCount - 2 - pit;

    /// <summary>The side, 0 or 1, that a pit or store belongs to.</summary>
    public static int SideOf(int slot) => slot / BoardState.SlotsPerSide;

    /// <summary>The first pit of a side. The other five follow it.</summary>
    public static int FirstPitOf(int side) => side * BoardState.SlotsPerSide;

    public static int StoreOf(int side) => FirstPitOf(side) + BoardState.PitsPerSide;

    /// <summary>The slot that gets the next stone of a sow. The opponent's store is skipped.</summary>
    public static int Next(int slot, int side)
    {
        slot = (slot + 1) % BoardState.SlotCount;
        return slot == StoreOf(1 - side) ? (slot + 1) % BoardState.SlotCount : slot;
    }

    /// <summary>The pit before this one. Both stores are skipped.</summary>
    public static int Previous(int pit) => pit % BoardState.SlotsPerSide > 0 ? pit - 1 : (pit + BoardState.SlotCount - 2) % BoardState.SlotCount;

    /// <summary>Whether a sow that ends in this slot captures its last stone and all stones in the opposite pit.</summary>
    public static bool Captures(int[] stones, int side, int end) => IsPit(end) && SideOf(end) == side && stones[end] < 2 && stones[Facing(end)] > 0;
}
