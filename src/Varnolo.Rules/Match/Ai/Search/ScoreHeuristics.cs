using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>How much a bot values each result of a move. A weight of 0 ignores it.</summary>
public readonly record struct HeuristicsData(float WinWeight, float ExtraMoveWeight, float CaptureWeight, float StoreValueWeight, float BoostWeight);

/// <summary>Scores a position by what happened in its last turn and by the stones in the stores.</summary>
internal readonly struct ScoreHeuristics
{
    /// <summary>The weight of <see cref="TurnSummary.ExtraMoveBonus"/>.</summary>
    private const float BonusWeight = .1f;

    private readonly HeuristicsData _weights;
    private readonly float _extraMoveWeight;
    private readonly float _boostValue;

    /// <param name="opponentBoostLead">How many more boosts the opponent has used in this round. A player who has used fewer gains more from the next.</param>
    /// <param name="useLegacyAI">Whether an extra move scores like a capture, as it does for the older bot.</param>
    public ScoreHeuristics(HeuristicsData weights, int opponentBoostLead, bool useLegacyAI = false)
    {
        _weights = weights;
        _extraMoveWeight = useLegacyAI && weights.ExtraMoveWeight != 0 ? weights.CaptureWeight : weights.ExtraMoveWeight;
        _boostValue = weights.BoostWeight * opponentBoostLead;
    }

    /// <param name="lead">How many stones the searching player's store is ahead.</param>
    public float GetScore(int lead, TurnSummary turn)
    {
        double score = _weights.StoreValueWeight * lead;
        if (turn.Events == TurnEvents.None) return (float)score;

        // A draw has no winner, so it scores like a loss.
        if (turn.Has(TurnEvents.Over)) score += turn.Has(TurnEvents.OwnVictory) ? _weights.WinWeight : -_weights.WinWeight;
        if (turn.Has(TurnEvents.Capture)) score += turn.IsOwn ? _weights.CaptureWeight : -_weights.CaptureWeight;

        // Prefer extra moves from pits near the store, because the farther pits can still earn theirs later.
        if (turn.Has(TurnEvents.ExtraMove) && _extraMoveWeight != 0)
            score += turn.IsOwn ? _extraMoveWeight + turn.ExtraMoveBonus * BonusWeight : -_extraMoveWeight;
        if (turn.Has(TurnEvents.Boost)) score += _boostValue;
        return (float)score;
    }

    /// <summary>How many more boosts the opponent has used in the current round, or 1 before the first round.</summary>
    public static int GetOpponentBoostLead(MatchData match, string? player)
    {
        if (!match.TryGetLastRound(out var round)) return 1;
        var opponent = match.MatchParameters.GetOtherPlayer(player);
        return round.GetRoundBoostMovesForPlayer(opponent) - round.GetRoundBoostMovesForPlayer(player);
    }
}
