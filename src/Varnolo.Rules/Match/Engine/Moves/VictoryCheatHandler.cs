/*
 * Tops up one player's store with new stones, taking none from the pits, and returns the resulting
 * board. It declares no winner: ScoreVictoryHandler compares the turn player's store with the
 * target.
 */
using MoveTypes = Varnolo.Match.Engine.MoveType;

namespace Varnolo.Match.Engine;

/// <summary>Fills one store up to the target, for testing the end of a round.</summary>
internal sealed class VictoryCheatHandler : IMoveHandler
{
    public string MoveType => MoveTypes.VictoryCheat;

    public bool CanPlay(BoardStateData board, MatchData match, MoveData? data) => true;

    public ProcessedMove Execute(BoardStateData board, MatchData match, Move move)
    {
        // CanPlay accepts any data, so the type is checked here; a mismatch returns the move with
        // the board unchanged.
        if (move.MoveData is not VictoryCheatMoveData data)
        {
            Log.Error("[VictoryCheatHandler] Invalid VictoryCheatMoveData");
            return new ProcessedMove(move, board);
        }

        var parameters = match.MatchParameters;
        var (store, playerId) = data.IsWin ? (BoardStateData.PlayerStore, parameters.PlayerId) : (BoardStateData.OpponentStore, parameters.OpponentId);
        var target = match.CurrentRoundParameters.TargetScore;
        var previousCount = board.Slots[store].StoneCount;
        // At least one stone is added: with a target of 30, a store of 22 gets 8 and one of 30
        // gets 1.
        var added = Math.Max(1, target - previousCount);

        Log.Info($"[VictoryCheatHandler] Victory cheat {(data.IsWin ? "WIN" : "LOSE")} - Added {added} stones to {playerId}'s home slot");
        Log.Info($"[VictoryCheatHandler] Target score: {target}, Previous stones: {previousCount}, New stones: {previousCount + added}");
        var filledBoard = board.With(store, board.Slots[store].Plus(SlotEntity.Stone.Create(added)));
        return new ProcessedMove(move, filledBoard);
    }
}
