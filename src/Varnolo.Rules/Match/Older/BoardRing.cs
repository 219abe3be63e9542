namespace Varnolo.Match.Older;

/// <summary>
/// The order of the slots, for code that sows, predicts or searches. Slots are numbered from player one's first pit. A side is 0 for player one
/// and 1 for player two.
/// </summary>
public static class BoardRing
{
    private const int LastPit = BoardState.SlotCount - 2;

    public static bool IsPit(int slot) => slot is >= 0 and <= LastPit && slot != StoreOf(0);

    /// <summary>The pit across the board: the last one for the first, the last but one for the second, and so on.</summary>
    public static int Facing(int pit) => LastPit - pit;

    /// <summary>The side, 0 or 1, that a pit or store belongs to.</summary>
    public static int SideOf(int slot) => slot / BoardState.SlotsPerSide;

    /// <summary>The first pit of a side. The other five follow it.</summary>
    public static int FirstPitOf(int side) => side * BoardState.SlotsPerSide;

    public static int StoreOf(int side) => FirstPitOf(side) + BoardState.PitsPerSide;

    /// <summary>The slot that gets the next stone of a sow. The opponent's store is skipped.</summary>
    public static int Next(int slot, int side)
    {
        var next = (slot + 1) % BoardState.SlotCount;
        return next == StoreOf(1 - side) ? (next + 1) % BoardState.SlotCount : next;
    }

    /// <summary>The pit before this one. Both stores are skipped.</summary>
    public static int Previous(int pit)
    {
        if (pit == FirstPitOf(0)) return LastPit;
        return pit == FirstPitOf(1) ? StoreOf(0) - 1 : pit - 1;
    }

    /// <summary>Whether a sow that ends in this slot captures its last stone and all stones in the opposite pit.</summary>
    /// <param name="stones">The stones in all slots after the sow.</param>
    public static bool Captures(int[] stones, int side, int end)
    {
        if (!IsPit(end) || SideOf(end) != side) return false;
        // If the pit was empty, it contains only the last stone of the sow.
        var wasEmpty = stones[end] < 2;
        return wasEmpty && stones[Facing(end)] > 0;
    }
}
