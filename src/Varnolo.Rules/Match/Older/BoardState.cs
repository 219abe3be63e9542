using System.Security.Cryptography;
using System.Text;
using Varnolo.Match.Older.Sync;

namespace Varnolo.Match.Older;

/// <summary>One side of the older board, with its pits in the order in which they are sown.</summary>
public readonly record struct BoardStatePlayerSlots(BoardStateSlot[]? Slots, BoardStateSlot Store)
{
    /// <summary>Creates a side from its description in a level.</summary>
    /// <param name="isMirrored">Whether the counts run from the last pit to the first.</param>
    public static BoardStatePlayerSlots Of(int[] pits, int store, string? stoneName, bool isMirrored = false)
    {
        var slots = Array.ConvertAll(pits, count => new BoardStateSlot(new BallCollection(stoneName, count)));
        if (isMirrored) Array.Reverse(slots);
        var storeSlot = new BoardStateSlot(new BallCollection(stoneName, store));
        return new BoardStatePlayerSlots(slots, storeSlot);
    }
}

/// <summary>
/// A snapshot of the older board. It's immutable, so each move creates a new one. Machines compare boards by their hashes, so the text that is hashed must
/// never change.
/// </summary>
/// <param name="StateUpdateCounter">The number of changes since the start.</param>
/// <param name="ActivePlayerId">The player whose turn it is.</param>
public readonly record struct BoardState(string? ActivePlayerId, BoardStatePlayerSlots Player1Slots, BoardStatePlayerSlots Player2Slots, int StateUpdateCounter)
    : IBoardState
{
    public const int PitsPerSide = 6;

    /// <summary>The pits and the store.</summary>
    public const int SlotsPerSide = PitsPerSide + 1;

    public const int SlotCount = 2 * SlotsPerSide;

    /// <summary>Slots 0 to 5 are player one's pits and 6 is their store. 7 to 13 are player two's.</summary>
    public BoardStateSlot this[int slot]
    {
        get
        {
            var side = slot < SlotsPerSide ? Player1Slots : Player2Slots;
            var index = slot % SlotsPerSide;
            return index == PitsPerSide ? side.Store : side.Slots![index];
        }
    }

    /// <summary>Returns a copy of all slots in sowing order, which the caller may change.</summary>
    public BoardStateSlot[] ToSlots() => [.. Player1Slots.Slots!, Player1Slots.Store, .. Player2Slots.Slots!, Player2Slots.Store];

    /// <summary>Returns the board after a change of its slots, which increments the counter.</summary>
    public BoardState With(BoardStateSlot[] slots) => this with
    {
        Player1Slots = new(slots[..PitsPerSide], slots[PitsPerSide]),
        Player2Slots = new(slots[SlotsPerSide..^1], slots[^1]),
        StateUpdateCounter = StateUpdateCounter + 1,
    };

    public int[] ToCounts()
    {
        var counts = new int[SlotCount];
        for (var slot = 0; slot < SlotCount; slot++) counts[slot] = this[slot].CountStones();
        return counts;
    }

    public string GetHash() => Convert.ToHexStringLower(SHA1.HashData(ConvertStructToBytes(this)));

    public string ToJson() => BoardText.Write(this);

    public static byte[] ConvertStructToBytes(BoardState state) => Encoding.UTF8.GetBytes(state.ToJson());

    public override string ToString()
    {
        return $"Hash: {GetHash()}\nStateUpdateCounter: {StateUpdateCounter}\nActivePlayer: {ActivePlayerId}\n"
            + $"Player1\n{Describe(Player1Slots)}\nPlayer2\n{Describe(Player2Slots)}";

        static string Describe(BoardStatePlayerSlots side) =>
            $"{string.Concat((side.Slots ?? []).Select(static slot => $"{slot.CountStones()}, "))}Store: {side.Store.CountStones()}";
    }
}
