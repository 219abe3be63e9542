namespace Varnolo.Match.Ai.Search;

/// <summary>
/// Decides whether a bot uses a boost before it sows, and on which pit. A boost costs a stone and changes the board for both sides, so the bot looks a
/// few moves ahead and only uses one if the result is better than after its best sow. An instance serves one thread at a time.
/// </summary>
internal sealed class BoostTactics
{
    /// <summary>How many half-moves to look ahead. With fewer, burning a pit's stones seems useless, because their owner only misses them later.</summary>
    private const int Depth = 4;

    /// <summary>Only counts stones, because a boost must gain some regardless of the bot's style.</summary>
    private static readonly ScoreHeuristics StonesOnly = new(
        new(WinWeight: 10, ExtraMoveWeight: 0, CaptureWeight: 0, StoreValueWeight: 1, BoostWeight: 0), opponentBoostLead: 0);

    private readonly MinimaxSearch<CountedRules, CountedPosition> _search = new(Depth);

    /// <param name="eagerness">How many stones using a boost is worth to the bot, apart from its effect.</param>
    /// <param name="minGain">How many stones a boost must gain beyond its price.</param>
    /// <param name="boosted">The board after the boost that gains the most.</param>
    public bool TryChoose(in CountedRules rules, CountedBoard board, float eagerness, float minGain, out CountedPosition boosted)
    {
        boosted = default;
        if (rules.OwnBoosts is not { Count: > 0 } boosts) return false;
        var rulesWithoutBoosts = rules with { Heuristics = StonesOnly, OwnBoosts = null, OpponentBoosts = null };
        var start = CountedPosition.Start(board);
        var bestSow = _search.Rank(rulesWithoutBoosts, start, includeBoostMoves: false)[0];

        // A bot that can win by sowing needs no boost: the stone it costs may be the winning one.
        if (bestSow.Turn.Has(TurnEvents.OwnVictory)) return false;
        var scoreToBeat = bestSow.Score + Math.Max(0, minGain - eagerness);
        var isFound = false;
        foreach (var boost in boosts)
        {
            var targetSide = boost.GetTargetSide(rules.OwnSide);
            for (var pit = targetSide.FirstPit; pit < targetSide.Store; pit++)
            {
                if (!rulesWithoutBoosts.TryUse(start, boost, pit, out var candidate)) continue;

                // Even in a lost round, the bot doesn't use a boost that ends it, such as burning the leader's last stones.
                if (candidate.Turn.IsLostOrDrawn) continue;
                // The first boost may equal the score to beat. Later ones must exceed it.
                var score = GetScore(rulesWithoutBoosts, candidate);
                var isBetter = isFound ? score > scoreToBeat : score >= scoreToBeat;
                if (!isBetter) continue;
                scoreToBeat = score;
                boosted = candidate;
                isFound = true;
            }
        }
        return isFound;
    }

    /// <summary>Returns the score after the player's best sow, or the position's own score if it ends the round.</summary>
    private float GetScore(in CountedRules rules, in CountedPosition position)
    {
        if (position.Turn.Has(TurnEvents.Over)) return position.Score;
        return _search.Rank(rules, CountedPosition.Start(position.Board), includeBoostMoves: false)[0].Score;
    }
}
