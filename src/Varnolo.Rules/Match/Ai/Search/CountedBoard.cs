using System.Runtime.Intrinsics;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>
/// A board as the number of stones in each slot, for code that plays through millions of boards. All counts are in one
/// vector, so that a whole sow is a single addition.
/// </summary>
internal readonly record struct CountedBoard(Vector128<byte> Slots)
{
    /// <summary>The maximum number of stones on a board. With more, the count of a slot could overflow.</summary>
    public const int MaxStones = byte.MaxValue;

    private const int PlayerPits = 0b0111111, OpponentPits = PlayerPits << (BoardStateData.PlayerStore + 1);

    // For every pit and every number of stones in it: how a sow changes all slots, and where its last stone lands.
    private static readonly Vector128<byte>[] Sows = new Vector128<byte>[BoardStateData.SlotCount * (MaxStones + 1)];
    private static readonly byte[] Landings = new byte[Sows.Length];

    static CountedBoard()
    {
        var board = BoardStateBuilder.BuildBoardState(new ClassicBoardLayout(0));
        for (var pit = 0; pit < BoardStateData.SlotCount; pit++)
        {
            var side = board.Slots[pit].BoardSide;
            var landing = pit;
            var gains = new byte[Vector128<byte>.Count];
            for (var stones = 1; stones <= MaxStones; stones++)
            {
                landing = BoardStateOperations.GetNextSownSlot(board, landing, side);
                gains[landing]++;
                // A loss wraps around to 255 and below, which has the same effect when the bytes are added.
                gains[pit]--;
                Sows[IndexOf(pit, stones)] = Vector128.Create(gains);
                Landings[IndexOf(pit, stones)] = (byte)landing;
            }
        }
    }

    public int this[int slot] => Slots[slot];

    public bool IsSideEmpty
    {
        get
        {
            var empty = Vector128.Equals(Slots, Vector128<byte>.Zero).ExtractMostSignificantBits();
            return (empty & PlayerPits) == PlayerPits || (empty & OpponentPits) == OpponentPits;
        }
    }

    /// <summary>
    /// Creates a board with these stone counts. A negative count, which a level's layout may contain, means an empty slot. Throws if there are more than
    /// <see cref="MaxStones"/> stones.
    /// </summary>
    public static CountedBoard Of(ReadOnlySpan<int> counts)
    {
        Span<byte> slots = stackalloc byte[Vector128<byte>.Count];
        var total = 0;
        for (var slot = 0; slot < BoardStateData.SlotCount; slot++)
        {
            var count = Math.Max(0, counts[slot]);
            total += count;
            slots[slot] = (byte)count;
        }
        if (total > MaxStones) throw new ArgumentException($"[CountedBoard] Cannot count {total} stones");
        return new(Vector128.Create<byte>(slots));
    }

    public static CountedBoard Of(BoardStateData board)
    {
        Span<int> counts = stackalloc int[BoardStateData.SlotCount];
        for (var slot = 0; slot < counts.Length; slot++) counts[slot] = board.Slots[slot].StoneCount;
        return Of(counts);
    }

    public CountedBoard Sow(int pit, out int landing)
    {
        var index = IndexOf(pit, Slots[pit]);
        landing = Landings[index];
        return new(Slots + Sows[index]);
    }

    public CountedBoard With(int slot, int stones) => new(Slots.WithElement(slot, (byte)stones));

    /// <summary>Adds stones to each slot. Negative numbers add none.</summary>
    public CountedBoard Plus(ReadOnlySpan<int> stones)
    {
        var counts = ToCounts();
        for (var slot = 0; slot < counts.Length; slot++) counts[slot] += Math.Max(0, stones[slot]);
        return Of(counts);
    }

    public int[] ToCounts()
    {
        var counts = new int[BoardStateData.SlotCount];
        for (var slot = 0; slot < counts.Length; slot++) counts[slot] = this[slot];
        return counts;
    }

    /// <summary>Moves all stones from one slot to another.</summary>
    public CountedBoard Move(int from, int to)
    {
        var stones = this[from];
        var emptied = With(from, 0);
        return emptied.With(to, emptied[to] + stones);
    }

    /// <summary>Returns the index of a sow in <see cref="Sows"/> and <see cref="Landings"/>.</summary>
    private static int IndexOf(int pit, int stones) => pit * (MaxStones + 1) + stones;
}
