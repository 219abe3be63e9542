namespace Varnolo.Match.Ai.Search;

/// <summary>
/// Decides whether a bot uses a boost before it sows, and on which pit. A boost costs a stone and changes the board for
/// both sides, so it's used only if the bot is better off some moves later than with its best play without it. An
/// instance serves one thread at a time.
/// </summary>
internal sealed class BoostTactics
{
    /// <summary>A shallower search sees no gain in burning a pile, since its owner only misses the stones some moves later.</summary>
    private const int Depth = 4;

    /// <summary>A boost must gain stones, whatever the bot's style prefers.</summary>
    private static readonly ScoreHeuristics Stones = new(
        new(WinWeight: 10, ExtraMoveWeight: 0, CaptureWeight: 0, StoreValueWeight: 1, BoostWeight: 0), boostLead: 0);

    private readonly MinimaxSearch<CountedRules, CountedPosition> _search = new(Depth);

    /// <param name="eagerness">How much the bot values using a boost in itself, in stones.</param>
    /// <param name="leastGain">How many stones a boost must gain beyond its price.</param>
    /// <param name="boosted">The board after the boost that gains most.</param>
    public bool TryChoose(in CountedRules rules, CountedBoard board, float eagerness, float leastGain, out CountedPosition boosted)
    {
        boosted = default;
        if (rules.OwnBoosts is not { Count: > 0 } boosts) return false;
        var judge = rules with { Heuristics = Stones, OwnBoosts = null, OtherBoosts = null };
        var start = CountedPosition.Start(board);
        var sow = _search.Rank(judge, start, includeBoostMoves: false)[0];

        // A bot that can win by sowing needs no boost: the stone it costs may be the winning one.
        if (sow.Turn.Has(TurnEvents.Won)) return false;
        var best = sow.Score + Math.Max(0, leastGain - eagerness);
        var isFound = false;
        foreach (var boost in boosts)
        {
            var first = boost.GetFirstTarget(rules.OwnFirstPit);
            for (var pit = first; pit < first + 6; pit++)
            {
                if (!judge.TryUse(start, boost, pit, out var tried)) continue;

                // The bot plays on even when the round is lost, so it doesn't burn the leader's last stones, which would end it.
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
