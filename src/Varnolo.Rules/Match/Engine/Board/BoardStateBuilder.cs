using Varnolo.Core.Utilities;

namespace Varnolo.Match.Engine;

/// <summary>Creates boards with new stones.</summary>
public static class BoardStateBuilder
{
    private static readonly int[] Pits = [0, 1, 2, 3, 4, 5, 7, 8, 9, 10, 11, 12];
    private static readonly BoardLayout DefaultAddedLayout = new RandomBoardLayout(1, 3);

    public static BoardStateData BuildBoardState(BoardLayout layout) => BuildBoardState(GetSlotCounts(layout));

    /// <summary>Throws if one of the match's layouts is invalid, so that a match never fails halfway through.</summary>
    public static void CheckLayouts(MatchParameters parameters)
    {
        foreach (var round in parameters.RoundParameters) GetSlotCounts(round.BoardLayout);
        if (parameters.DrawAddStonesLayout is { } draw) GetSlotCounts(draw);
        if (parameters.FindModifier(MatchModifierType.KeepPlaying) is KeepPlayingModifier { AddStonesLayout: { } more }) GetSlotCounts(more);
    }

    /// <summary>
    /// The number of stones that a layout puts into each slot. Random layouts return different numbers every time. Throws if the layout's type, which can be
    /// changed, doesn't match its class.
    /// </summary>
    public static int[] GetSlotCounts(BoardLayout layout) => (layout.Type, layout) switch
    {
        (BoardLayoutType.Classic, ClassicBoardLayout classic) => FillPits(() => classic.StonesPerSlot),
        (BoardLayoutType.Classic, _) => throw InvalidLayout("Classic board layout does not have correct data"),
        (BoardLayoutType.Custom, CustomBoardLayout { SlotStoneCounts: { Length: >= BoardStateData.SlotCount } counts }) => counts,
        (BoardLayoutType.Custom, _) => throw InvalidLayout("Custom board layout has no slot stone counts defined"),
        (BoardLayoutType.Random, RandomBoardLayout random) => GetRandomSlotCounts(random.MinStoneCount, random.MaxStoneCount),
        (BoardLayoutType.Random, _) => throw InvalidLayout("Random board layout is not properly configured"),
        (BoardLayoutType.Distributed, DistributedBoardLayout distributed) => GetDistributedSlotCounts(distributed.TotalStones),
        (BoardLayoutType.Distributed, _) => throw InvalidLayout("Distributed board layout is not properly configured"),
        _ => GetRandomSlotCounts(minimum: 3, maximum: 6),
    };

    /// <param name="slotStoneCounts">One number for each slot. Any after the 14th are ignored.</param>
    public static BoardStateData BuildBoardState(int[] slotStoneCounts)
    {
        var slots = new SlotData[BoardStateData.SlotCount];
        for (var i = 0; i < slots.Length; i++)
        {
            var side = i <= BoardStateData.PlayerStore ? BoardSide.PlayerSide : BoardSide.OpponentSide;
            var type = BoardStateOperations.IsPlayableSlot(i) ? SlotType.PlayableSlot : SlotType.StoreSlot;
            slots[i] = new SlotData(side, type, [.. SlotEntity.Stone.Create(slotStoneCounts[i])]);
        }
        return new(slots);
    }

    public static BoardStateData BuildAddedStones(BoardStateData board, BoardLayout? layout) =>
        BuildBoardState(GetAddedSlotCounts([.. board.Slots.Select(static slot => slot.StoneCount)], layout));

    /// <summary>
    /// The stones to add to a board so that its round can go on. A layout that would leave one side with nothing to sow
    /// is ignored, since a player who can't move would block the match forever.
    /// </summary>
    internal static int[] GetAddedSlotCounts(int[] board, BoardLayout? layout)
    {
        var added = GetSlotCounts(layout ?? DefaultAddedLayout);
        return StaysEmpty(BoardSide.PlayerSide) || StaysEmpty(BoardSide.OpponentSide) ? GetSlotCounts(DefaultAddedLayout) : added;

        bool StaysEmpty(string side)
        {
            var slots = SideSlots.Of(side);
            for (var pit = slots.FirstPit; pit < slots.Store; pit++)
                if (board[pit] > 0 || added[pit] > 0) return false;
            return true;
        }
    }

    /// <summary>
    /// The stones of a new round. If a layout leaves the starting player nothing to sow, stones are added, because the
    /// round would otherwise wait forever.
    /// </summary>
    internal static int[] GetStartingSlotCounts(BoardLayout layout, string startingSide)
    {
        var counts = GetSlotCounts(layout);
        var startingSlots = SideSlots.Of(startingSide);
        for (var pit = startingSlots.FirstPit; pit < startingSlots.Store; pit++)
            if (counts[pit] > 0) return counts;

        var added = GetAddedSlotCounts(counts, layout: null);
        return [.. counts.Zip(added, static (count, addedCount) => Math.Max(0, count) + addedCount)];
    }

    public static int[] GetRandomSlotCounts(int minimum, int maximum) => FillPits(() => ThreadSafeRandom.Range(minimum, maximum + 1));

    public static int[] GetDistributedSlotCounts(int total)
    {
        var counts = new int[BoardStateData.SlotCount];
        for (var stone = 0; stone < total; stone++)
        {
            var pit = Pits[ThreadSafeRandom.Range(0, Pits.Length)];
            counts[pit]++;
        }
        return counts;
    }

    private static int[] FillPits(Func<int> getCount)
    {
        var counts = new int[BoardStateData.SlotCount];
        foreach (var pit in Pits) counts[pit] = getCount();
        return counts;
    }

    private static InvalidOperationException InvalidLayout(string problem) => new($"[BoardStateBuilder] {problem}");
}
