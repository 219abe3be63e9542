namespace Varnolo.Match.Ai.Search;

/// <summary>
/// Decides whether a bot uses a boost before it sows, and on which pit. A boost costs a stone and changes the board for
/// both sides, so the bot only uses it if that leaves it better off some moves later than the best sow. An instance
/// serves one thread at a time.
/// </summary>
internal sealed class BoostTactics
{
    /// <summary>A shallower search sees no gain in burning a pile, since its owner only misses the stones some moves later.</summary>
    private const int Depth = 4;

    /// <summary>Values only stones, since a boost must gain some whatever the bot's style prefers.</summary>
    private static readonly ScoreHeuristics StonesOnly = new(
        new(WinWeight: 10, ExtraMoveWeight: 0, CaptureWeight: 0, StoreValueWeight: 1, BoostWeight: 0), boostLead: 0);

    private readonly MinimaxSearch<CountedRules, CountedPosition> _search = new(Depth);

    /// <param name="eagerness">How much the bot values using a boost in itself, in stones.</param>
    /// <param name="minGain">How many stones a boost must gain beyond its price.</param>
    /// <param name="boosted">The board after the boost that gains most.</param>
    public bool TryChoose(in CountedRules rules, CountedBoard board, float eagerness, float minGain, out CountedPosition boosted)
    {
        boosted = default;
        if (rules.OwnBoosts is not { Count: > 0 } boosts) return false;
        var rulesWithoutBoosts = rules with { Heuristics = StonesOnly, OwnBoosts = null, OpponentBoosts = null };
        var start = CountedPosition.Start(board);
        var bestSow = _search.Rank(rulesWithoutBoosts, start, includeBoostMoves: false)[0];

        // A bot that can win by sowing needs no boost: the stone it costs may be the winning one.
        if (bestSow.Turn.Has(TurnEvents.Won)) return false;
        var scoreToBeat = bestSow.Score + Math.Max(0, minGain - eagerness);
        var isFound = false;
        foreach (var boost in boosts)
        {
            var firstTarget = boost.GetFirstTarget(rules.OwnFirstPit);
            for (var pit = firstTarget; pit < firstTarget + 6; pit++)
            {
                if (!rulesWithoutBoosts.TryUse(start, boost, pit, out var candidate)) continue;

                // The bot plays on even when the round is lost, so it doesn't burn the leader's last stones, which would end it.
                if (candidate.Turn.Has(TurnEvents.Over) && !candidate.Turn.Has(TurnEvents.Won)) continue;
                var score = GetScore(rulesWithoutBoosts, candidate);
                if (score < scoreToBeat || score == scoreToBeat && isFound) continue;
                scoreToBeat = score;
                boosted = candidate;
                isFound = true;
            }
        }
        return isFound;
    }

    private float GetScore(in CountedRules rules, in CountedPosition position) =>
        position.Turn.Has(TurnEvents.Over) ? position.Score : _search.Rank(rules, CountedPosition.Start(position.Board), includeBoostMoves: false)[0].Score;
}
