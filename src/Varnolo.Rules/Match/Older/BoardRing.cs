namespace Varnolo.Match.Older;

/// <summary>
/// The order of the slots, for code that sows, predicts or searches. Sides are 0 and 1, and slots are numbered from
/// player one's first pit.
/// </summary>
public static class BoardRing
{
    public static bool IsPit(int slot) => slot is >= 0 and < BoardState.SlotCount && slot % BoardState.Side != BoardState.Pits;

    /// <summary>The pit across the board.</summary>
    public static int Facing(int pit) => BoardState.SlotCount - 2 - pit;

    public static int StoreOf(int side) => side * BoardState.Side + BoardState.Pits;

    /// <summary>The slot that gets the next stone of a sow. The opponent's store is skipped.</summary>
    public static int Next(int slot, int side)
    {
        slot = (slot + 1) % BoardState.SlotCount;
        return slot == StoreOf(1 - side) ? (slot + 1) % BoardState.SlotCount : slot;
    }

    /// <summary>The pit before this one. Both stores are skipped.</summary>
    public static int Previous(int pit) => pit % BoardState.Side > 0 ? pit - 1 : (pit + BoardState.SlotCount - 2) % BoardState.SlotCount;

    /// <summary>Whether a sow that ends in this slot captures its last stone and all stones in the opposite pit.</summary>
    public static bool Captures(int[] stones, int side, int end) => IsPit(end) && end / BoardState.Side == side && stones[end] < 2 && stones[Facing(end)] > 0;
}
