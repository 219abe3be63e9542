/*
 * Turns a layout into stone counts, one for each slot, and the counts into a board with new
 * stones. A layout's type and class must agree, or an exception is thrown; a type outside the four
 * known ones gets 3 to 6 stones in every pit. Stones to be added take the same path and are then
 * checked against the board they are meant for.
 */
using Varnolo.Core.Utilities;

namespace Varnolo.Match.Engine;

/// <summary>Lays new stones on a new board.</summary>
public static class BoardStateBuilder
{
    /// <summary>
    /// Slots 6 and 13 are left out as the stores, so generated counts keep them at 0.
    /// </summary>
    private static readonly int[] Pits = [0, 1, 2, 3, 4, 5, 7, 8, 9, 10, 11, 12];
    private static readonly BoardLayout FewInEveryPit = new RandomBoardLayout(1, 3);

    public static BoardStateData BuildBoardState(BoardLayout layout) => BuildBoardState((layout.Type, layout) switch
    {
        (BoardLayoutType.Classic, ClassicBoardLayout classic) => EveryPit(() => classic.StonesPerSlot),
        (BoardLayoutType.Classic, _) => throw Wrong("Classic board layout does not have correct data"),
        (BoardLayoutType.Custom, CustomBoardLayout { SlotStoneCounts: { } counts }) => counts,
        (BoardLayoutType.Custom, _) => throw Wrong("Custom board layout has no slot stone counts defined"),
        (BoardLayoutType.Random, RandomBoardLayout random) => GetRandomSlotCounts(random.MinStoneCount, random.MaxStoneCount),
        (BoardLayoutType.Random, _) => throw Wrong("Random board layout is not properly configured"),
        (BoardLayoutType.Distributed, DistributedBoardLayout distributed) => GetDistributedSlotCounts(distributed.TotalStones),
        (BoardLayoutType.Distributed, _) => throw Wrong("Distributed board layout is not properly configured"),
        _ => GetRandomSlotCounts(3, 6),
    });

    /// <param name="slotStoneCounts">One number for each slot; what goes beyond the 14th is ignored.</param>
    public static BoardStateData BuildBoardState(int[] slotStoneCounts)
    {
        var slots = new SlotData[BoardStateData.SlotCount];
        // A count is read for each slot, stores included, so a shorter array throws here.
        for (var i = 0; i < slots.Length; i++)
            slots[i] = new(
                i <= BoardStateData.PlayerStore ? BoardSide.PlayerSide : BoardSide.OpponentSide,
                BoardStateOperations.IsPlayableSlot(i) ? SlotType.PlayableSlot : SlotType.StoreSlot,
                [.. SlotEntity.Stone.Create(slotStoneCounts[i])]);
        return new(slots);
    }

    /// <summary>
    /// The stones to add to a board so that its round can go on. A layout that would leave a side with nothing to sow
    /// is passed over: whoever cannot move would hold the match up for ever.
    /// </summary>
    public static BoardStateData BuildAddedStones(BoardStateData board, BoardLayout? layout)
    {
        var added = BuildBoardState(layout ?? FewInEveryPit);
        // One distributed stone on an empty board leaves a side with nothing; then 1 to 3 stones
        // in every pit replace the whole layout.
        return StaysEmpty(BoardSide.PlayerSide) || StaysEmpty(BoardSide.OpponentSide) ? BuildBoardState(FewInEveryPit) : added;

        bool StaysEmpty(string side) => BoardStateOperations.IsSideEmpty(board, side) && BoardStateOperations.IsSideEmpty(added, side);
    }

    /// <summary>
    /// The upper bound of Range is exclusive, hence the + 1: 3 and 6 draw 3, 4, 5 or 6.
    /// </summary>
    public static int[] GetRandomSlotCounts(int minimum, int maximum) => EveryPit(() => ThreadSafeRandom.Range(minimum, maximum + 1));

    public static int[] GetDistributedSlotCounts(int total)
    {
        var counts = new int[BoardStateData.SlotCount];
        // Each stone draws its own pit, so the counts add up to the total, but a whole side may
        // get none.
        for (; total > 0; total--) counts[Pits[ThreadSafeRandom.Range(0, Pits.Length)]]++;
        return counts;
    }

    /// <summary>
    /// The function runs anew for each pit, so random counts can differ between pits.
    /// </summary>
    private static int[] EveryPit(Func<int> count)
    {
        var counts = new int[BoardStateData.SlotCount];
        foreach (var pit in Pits) counts[pit] = count();
        return counts;
    }

    private static InvalidOperationException Wrong(string what) => new($"[BoardStateBuilder] {what}");
}
