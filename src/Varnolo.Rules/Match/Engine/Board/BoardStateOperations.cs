using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Varnolo.Match.Engine;

/// <summary>Queries about a whole board, and the numbering of its slots.</summary>
public static class BoardStateOperations
{
    private const int LastPit = BoardStateData.OpponentStore - 1;

    /// <summary>Returns the player side for the local player and the opponent side for anyone else.</summary>
    public static string GetBoardSideForPlayer(string? playerId, MatchParameters parameters) =>
        playerId == parameters.PlayerId ? BoardSide.PlayerSide : BoardSide.OpponentSide;

    public static string GetOppositeSide(string side) => BoardSide.Flip(side);

    public static int GetStoreSlotIndex(string side) => side == BoardSide.PlayerSide ? BoardStateData.PlayerStore : BoardStateData.OpponentStore;

    public static SlotData GetStoreSlot(BoardStateData board, string side) => board.Slots[GetStoreSlotIndex(side)];

    /// <summary>The pit across the board, or −1 for a store or an invalid index.</summary>
    public static int GetOppositeSlotIndex(int index) => IsSlot(index) && IsPlayableSlot(index) ? LastPit - index : -1;

    public static int GetWrappedIndex(int index)
    {
        var remainder = index % BoardStateData.SlotCount;
        return remainder < 0 ? remainder + BoardStateData.SlotCount : remainder;
    }

    /// <summary>Returns the next slot that a player of this side sows into. Use this method wherever a sow is made, predicted or shown.</summary>
    public static int GetNextSownSlot(BoardStateData board, int index, string side)
    {
        do index = index + 1 == board.Slots.Length ? 0 : index + 1;
        while (!board.Slots[index].IsSowwable(side));
        return index;
    }

    public static bool IsPlayableSlot(int index) => index is not (BoardStateData.PlayerStore or BoardStateData.OpponentStore);

    public static bool IsSlot(int index) => index is >= 0 and < BoardStateData.SlotCount;

    public static ReadOnlySpan<SlotData> GetPlayableSlots(BoardStateData board, string side) =>
        board.Slots.AsSpan(SideSlots.Of(side).FirstPit, BoardStateData.PitsPerSide);

    public static bool IsSideEmpty(BoardStateData board, string side)
    {
        foreach (var slot in GetPlayableSlots(board, side))
            if (slot.StoneCount > 0) return false;
        return true;
    }

    public static int GetPlayerStoreCount(BoardStateData board, MatchParameters parameters, string? playerId) =>
        GetStoreSlot(board, GetBoardSideForPlayer(playerId, parameters)).StoneCount;

    public static int GetOpponentStoreCount(BoardStateData board, MatchParameters parameters, string? playerId) =>
        GetStoreSlot(board, GetOppositeSide(GetBoardSideForPlayer(playerId, parameters))).StoneCount;

    /// <summary>How many stones the player leads by.</summary>
    public static int GetScoreDelta(BoardStateData board, MatchParameters parameters, string? playerId) =>
        GetPlayerStoreCount(board, parameters, playerId) - GetOpponentStoreCount(board, parameters, playerId);

    public static bool TryGetSlotIndexOfEntity(BoardStateData board, string entityId, out int index)
    {
        for (index = 0; index < board.Slots.Length; index++)
            if (board.Slots[index].HasEntity(entityId)) return true;
        index = -1;
        return false;
    }

    /// <summary>A fingerprint for diagnostics, with 40 hexadecimal digits.</summary>
    public static string CalculateHash(BoardStateData board) =>
        Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(board))));

    /// <summary>The hash, followed by the number of stones in each slot, with the stores in brackets.</summary>
    public static string ToString(BoardStateData board)
    {
        var text = new StringBuilder($"Hash: {CalculateHash(board)}\nSlots:\n");
        foreach (var slot in board.Slots) text.Append(slot.IsStore ? $"[{slot.StoneCount}], " : $"{slot.StoneCount}, ");
        return text.ToString();
    }
}
