using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

/// <summary>
/// If a sow ends in one of the player's own empty pits and the opposite pit has stones, these and the last stone go to the player's store.
/// </summary>
internal sealed class CaptureHandler : IRuleHandler
{
    public string MoveType => MoveTypes.Capture;

    public bool CanPlay(MatchData match) =>
        FindLastSow(match) is { } sow
        && match.TryGetLastBoardState(out var after)
        && CaptureOperations.CanCapture(sow.Before, after, sow.Landing, sow.Pit, sow.Side, sow.StoneCount);

    public void Execute(MatchData match)
    {
        if (FindLastSow(match) is not { } sow || !match.TryGetLastBoardState(out var board))
        {
            Log.Error("[Capture] No SowMoveData in last move");
            return;
        }
        var opposite = BoardStateOperations.GetOppositeSlotIndex(sow.Landing);
        board = MoveAllStonesToStore.Execute(board, sow.Landing, sow.Side);
        board = MoveAllStonesToStore.Execute(board, opposite, sow.Side);
        match.Append(MoveType, new CaptureMoveData
        {
            CapturingPlayerId = sow.PlayerId,
            LandingSlotIndex = sow.Landing,
            OppositeSlotIndex = opposite,
            StoreSlotIndex = BoardStateOperations.GetStoreSlotIndex(sow.Side),
        }, board);
    }

    /// <summary>Returns the match's last move, or null if it wasn't a sow.</summary>
    private static SowResult? FindLastSow(MatchData match)
    {
        if (!match.TryGetLastMove(out var move) || move.MovePlayed.MoveData is not SowMoveData sow) return null;
        if (!match.TryGetBoardStateBeforeLastMove(out var before)) return null;
        var side = BoardStateOperations.GetBoardSideForPlayer(sow.PlayerId, match.MatchParameters);
        var stoneCount = before.Slots[sow.SlotIndex].StoneCount;
        var landing = CaptureOperations.CalculateFinalLandingPosition(before, sow.SlotIndex, stoneCount, side);
        return new(sow.PlayerId, side, sow.SlotIndex, stoneCount, landing, before);
    }

    /// <param name="Landing">The slot that the last stone has reached.</param>
    /// <param name="Before">The board before the sow.</param>
    private sealed record SowResult(string? PlayerId, string Side, int Pit, int StoneCount, int Landing, BoardStateData Before);
}
