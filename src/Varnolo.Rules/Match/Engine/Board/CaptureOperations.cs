namespace Varnolo.Match.Engine;

/// <summary>Determines where a sow ends and whether it captures.</summary>
public static class CaptureOperations
{
    /// <summary>A sow with more stones than this never captures, because it has already dropped a stone into every pit.</summary>
    public const int MaxCapturingStones = 13;

    /// <summary>The slot that the last stone reaches. Slots that can't be sown are skipped.</summary>
    public static int CalculateFinalLandingPosition(BoardStateData board, int startingSlotIndex, int stoneCount, string side)
    {
        var position = startingSlotIndex;
        for (var stone = 0; stone < stoneCount; stone++) position = BoardStateOperations.GetNextSownSlot(board, position, side);
        return position;
    }

    /// <summary>
    /// Whether a sow captures: its last stone landed in one of the player's own pits that was empty before, or in the pit that was sown, and the
    /// opposite pit has stones now.
    /// </summary>
    public static bool CanCapture(BoardStateData before, BoardStateData after, int finalIndex, int startingSlotIndex, string side, int stoneCount)
    {
        if (stoneCount > MaxCapturingStones) return false;
        var landing = before.Slots[finalIndex];
        if (landing.IsStore || landing.BoardSide != side) return false;
        var wasEmpty = landing.StoneCount == 0 || finalIndex == startingSlotIndex;
        if (!wasEmpty) return false;
        var opposite = BoardStateOperations.GetOppositeSlotIndex(finalIndex);
        return opposite >= 0 && after.Slots[opposite].StoneCount > 0;
    }

    /// <summary>
    /// Predicts captures for the hints. It looks at the opposite pit before the sow, so it misses captures of stones that the
    /// same sow drops there.
    /// </summary>
    public static bool WillSowMoveResultInCapture(BoardStateData board, SowMoveData sow, string? playerId, MatchParameters parameters)
    {
        var count = board.Slots[sow.SlotIndex].StoneCount;
        if (count is 0 or > MaxCapturingStones) return false;
        var side = BoardStateOperations.GetBoardSideForPlayer(playerId, parameters);
        var landing = CalculateFinalLandingPosition(board, sow.SlotIndex, count, side);
        return CanCapture(before: board, after: board, landing, sow.SlotIndex, side, count);
    }
}
