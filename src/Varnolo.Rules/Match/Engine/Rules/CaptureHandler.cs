namespace Varnolo.Match.Engine;

/// <summary>
/// If a sow ends in one of the player's own empty pits and the opposite pit has stones, these and the last stone go to the player's store.
/// </summary>
internal sealed class CaptureHandler : IRuleHandler
{
    public string MoveType => Engine.MoveType.Capture;

    public bool CanPlay(MatchData match) =>
        TryFindLanding(match, out var before, out var sow, out var side, out var landingIndex)
        && match.TryGetLastBoardState(out var after)
        && CaptureOperations.CanCapture(before, after, landingIndex, sow.SlotIndex, side, before.Slots[sow.SlotIndex].StoneCount);

    public void Execute(MatchData match)
    {
        if (!TryFindLanding(match, out _, out var sow, out var side, out var landingIndex) || !match.TryGetLastBoardState(out var board))
        {
            Log.Error("[Capture] No SowMoveData in last move");
            return;
        }
        var opposite = BoardStateOperations.GetOppositeSlotIndex(landingIndex);
        board = MoveAllStonesToStore.Execute(board, landingIndex, side);
        board = MoveAllStonesToStore.Execute(board, opposite, side);
        match.Append(MoveType, new CaptureMoveData
        {
            CapturingPlayerId = sow.PlayerId,
            LandingSlotIndex = landingIndex,
            OppositeSlotIndex = opposite,
            StoreSlotIndex = BoardStateOperations.GetStoreSlotIndex(side),
        }, board);
    }

    private static bool TryFindLanding(MatchData match, out BoardStateData before, out SowMoveData sow, out string side, out int landingIndex)
    {
        before = null!;
        sow = null!;
        side = "";
        landingIndex = -1;
        if (!match.TryGetLastMove(out var move) || move.MovePlayed.MoveData is not SowMoveData data || !match.TryGetBoardStateBeforeLastMove(out var board))
            return false;
        before = board;
        sow = data;
        side = BoardStateOperations.GetBoardSideForPlayer(data.PlayerId, match.MatchParameters);
        landingIndex = CaptureOperations.CalculateFinalLandingPosition(board, data.SlotIndex, board.Slots[data.SlotIndex].StoneCount, side);
        return true;
    }
}
