namespace Varnolo.Match.Ai.Search;

/// <summary>
/// Decides whether a bot uses a boost before it sows, and on which pit. A boost costs a stone and changes the board for
/// both, so it is used only where some moves later the bot is better off than without it, however well it plays.
/// One of these serves one thread at a time.
/// </summary>
internal sealed class BoostTactics
{
    /// <summary>With less, a burnt pile looks worthless: it takes some moves until its owner misses it.</summary>
    private const int Depth = 4;

    /// <summary>Whatever a style cares for, a boost shall win stones.</summary>
    private static readonly ScoreHeuristics Stones = new(
        new(WinWeight: 10, ExtraMoveWeight: 0, CaptureWeight: 0, StoreValueWeight: 1, BoostWeight: 0), boostLead: 0);

    private readonly MinimaxSearch<CountedRules, CountedPosition> _search = new(Depth);

    /// <param name="eagerness">What using a boost is worth to the bot by itself, in stones.</param>
    /// <param name="leastGain">The stones that a boost must gain beyond its price.</param>
    /// <param name="boosted">The board with the boost that gains most.</param>
    public bool TryChoose(in CountedRules rules, CountedBoard board, float eagerness, float leastGain, out CountedPosition boosted)
    {
        boosted = default;
        if (rules.OwnBoosts is not { Count: > 0 } boosts) return false;
        var judge = rules with { Heuristics = Stones, OwnBoosts = null, OtherBoosts = null };
        var start = CountedPosition.Start(board);
        var sow = _search.Rank(judge, start, includeBoostMoves: false)[0];

        // Whoever can win by sowing needs no boost: the stone that pays for it may be the one that wins.
        if (sow.Turn.Has(TurnEvents.Won)) return false;
        var best = sow.Score + Math.Max(0, leastGain - eagerness);
        var isFound = false;
        foreach (var boost in boosts)
        {
            var first = boost.GetFirstTarget(rules.OwnFirstPit);
            for (var pit = first; pit < first + 6; pit++)
            {
                if (!judge.TryUse(start, boost, pit, out var tried)) continue;

                // Even a lost round is played on: nobody burns the leader's last stones, which ends it.
                if (tried.Turn.Has(TurnEvents.Over) && !tried.Turn.Has(TurnEvents.Won)) continue;
                var worth = GetWorth(judge, tried);
                if (worth < best || worth == best && isFound) continue;
                best = worth;
                boosted = tried;
                isFound = true;
            }
        }
        return isFound;
    }

    private float GetWorth(in CountedRules rules, in CountedPosition position) =>
        position.Turn.Has(TurnEvents.Over) ? position.Score : _search.Rank(rules, CountedPosition.Start(position.Board), includeBoostMoves: false)[0].Score;
}
