/*
 * Predicts from the board before a sow whether it will end in the sower's own store, without
 * changing the board.
 */
namespace Varnolo.Match.Engine;

public static class ExtraMoveOperations
{
    /// <summary>Whether the last stone lands in the player's own store.</summary>
    public static bool WillSowMoveResultInExtraMove(BoardStateData board, SowMoveData sow, string? playerId, MatchParameters parameters)
    {
        var count = board.Slots[sow.SlotIndex].StoneCount;
        if (count == 0) return false;
        var side = BoardStateOperations.GetBoardSideForPlayer(playerId, parameters);
        // Without hazards, 4 stones from pit 2 reach 3, 4, 5 and 6, the player's store.
        var landing = CaptureOperations.CalculateFinalLandingPosition(board, sow.SlotIndex, count, side);
        return landing == BoardStateOperations.GetStoreSlotIndex(side);
    }
}
