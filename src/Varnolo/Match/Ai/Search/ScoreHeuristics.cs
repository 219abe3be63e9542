using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>How much a bot cares for what. A weight of 0 leaves the thing out.</summary>
public readonly record struct HeuristicsData(float WinWeight, float ExtraMoveWeight, float CaptureWeight, float StoreValueWeight, float BoostWeight);

/// <summary>Judges a position by what happened in its last turn and by the stones in the stores.</summary>
internal sealed class ScoreHeuristics
{
    private readonly HeuristicsData _weights;
    private readonly float _extraMoveWeight;
    private readonly string? _player;
    private readonly float _boostValue;

    /// <param name="player">Whose good it is about.</param>
    /// <param name="liveMatch">The match as it stands: who is behind in boosts gains more from one.</param>
    /// <param name="useLegacyAI">The older bot values an extra move like a capture.</param>
    public ScoreHeuristics(HeuristicsData weights, string? player, MatchData liveMatch, bool useLegacyAI)
    {
        (_weights, _player) = (weights, player);
        _extraMoveWeight = weights.ExtraMoveWeight == 0 ? 0 : useLegacyAI ? weights.CaptureWeight : weights.ExtraMoveWeight;
        var lead = liveMatch.TryGetLastRound(out var round)
            ? round.GetRoundBoostMovesForPlayer(liveMatch.MatchParameters.GetOtherPlayer(player)) - round.GetRoundBoostMovesForPlayer(player)
            : 1;
        _boostValue = weights.BoostWeight * lead;
    }

    public float GetScore(MatchData match)
    {
        if (!match.TryGetLastTurn(out var turn) || !match.TryGetLastBoardState(out var board)) return 0;
        var isOwnTurn = turn.TurnPlayerId == _player;
        double score = _weights.StoreValueWeight * StoreLead(board, match.MatchParameters);
        var (hasWinner, hasCapture, hasExtraMove, hasBoost) = (false, false, false, false);
        for (var i = 0; i < turn.Moves.Count; i++)
        {
            switch (turn.Moves[i].MoveType)
            {
                case MoveType.ScoreVictory or MoveType.EmptyBoardSide when !hasWinner:
                    hasWinner = true;
                    score += Sign(GetWinner(turn) == _player) * _weights.WinWeight;
                    break;
                case MoveType.Capture when !hasCapture:
                    hasCapture = true;
                    score += Sign(isOwnTurn) * _weights.CaptureWeight;
                    break;
                case MoveType.ExtraMove when !hasExtraMove && _extraMoveWeight != 0:
                    hasExtraMove = true;
                    score += Sign(isOwnTurn) * _extraMoveWeight;
                    if (isOwnTurn && i > 0) score += GetSlotPositionBonus(turn.Moves[i - 1].MovePlayed.MoveData as SowMoveData);
                    break;
                case MoveType.Boost when !hasBoost:
                    hasBoost = true;
                    score += _boostValue;
                    break;
            }
        }
        return (float)score;
    }

    private int StoreLead(BoardStateData board, MatchParameters parameters) => BoardStateOperations.GetScoreDelta(board, parameters, _player);

    private static int Sign(bool isGood) => isGood ? 1 : -1;

    // Reaching the target counts before running dry; a draw has no winner and so scores like a loss.
    private static string? GetWinner(TurnData turn) =>
        (turn.TurnContainsMove(MoveType.ScoreVictory, out var move) || turn.TurnContainsMove(MoveType.EmptyBoardSide, out move))
        && move.MovePlayed.MoveData is VictoryMoveData victory ? victory.WinningPlayerId : null;

    /// <summary>An extra move from a pit near the store keeps the farther ones for later.</summary>
    private static float GetSlotPositionBonus(SowMoveData? sow) => sow == null ? 0 : sow.SlotIndex % (BoardStateData.PlayerStore + 1) * .1f;
}
