using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Ai.Search;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>What a bot knows when it has to move.</summary>
/// <param name="Board">The board as it's shown when the bot's turn begins.</param>
/// <param name="Player">The player whom the bot plays for.</param>
internal sealed record BotPosition(MatchData Match, IReadOnlyList<IRuleHandler> Rules, BoardStateData Board, string Player);

/// <summary>How long a bot should seem to think about a move.</summary>
internal enum BotPace
{
    /// <summary>Not at all.</summary>
    Immediate,

    /// <summary>Only for a moment, because it has just moved.</summary>
    Quick,

    /// <summary>The closer the two best moves are, the longer.</summary>
    Thoughtful,
}

/// <summary>
/// A bot's search for its next move. It runs on another thread and reads the position before that, so that the match can go on
/// during the search.
/// </summary>
internal sealed class BotSearch
{
    /// <summary>The pause before another move in the same turn.</summary>
    private const float NextMoveSeconds = .4f;

    /// <summary>How many points ahead the best move must be to count as an easy choice.</summary>
    private const float ClearLead = 6;

    private readonly BotPosition _position;
    private readonly AIConfig _config;
    private readonly float _maxSeconds;
    private readonly AICalculationManager _calculation;
    private readonly Task<Findings> _findings;

    /// <param name="maxSeconds">The maximum time to search, and to seem to think.</param>
    public BotSearch(BotPosition position, BotProfile profile, AIConfig config, float maxSeconds, bool useLegacyAI)
    {
        _position = position;
        _config = config;
        _maxSeconds = maxSeconds;
        var ranker = new MoveRanker(position.Match, position.Rules, profile.Heuristics, position.Player, useLegacyAI)
        {
            MaxDepth = config.SearchDepthOverride ?? profile.SearchDepth,
            StandardMoveCullWeight = profile.StandardMoveCullWeight,
            Strategy = MinimaxEvaluationStrategy.HybridBatchedPruning,
        };
        _calculation = new(TimeSpan.FromSeconds(maxSeconds));
        var findBoost = PrepareBoost(profile);
        _findings = Task.Run(() => new Findings(findBoost(), ranker.RankMoves(position.Board, _calculation, includeBoostMoves: false)));
    }

    public string Player => _position.Player;

    public bool IsCompleted => _findings.IsCompleted;

    public void Cancel() => _calculation.Cancel();

    /// <summary>Returns for how many seconds the bot should seem to think. Called when the search has completed.</summary>
    public float PlanPause(BotPace pace)
    {
        if (!_findings.IsCompletedSuccessfully) return 0;
        return pace switch
        {
            BotPace.Immediate => 0,
            BotPace.Quick => Math.Min(_maxSeconds, NextMoveSeconds),
            _ => Math.Min(_maxSeconds, PlanThoughtfulPause(_findings.Result.Moves)),
        };
    }

    /// <summary>Returns the bot's choice. Returns null if there is none or the search has failed, so that the caller plays a random move.</summary>
    public Move? Choose()
    {
        try
        {
            var (boost, moves) = _findings.GetAwaiter().GetResult();
            Log.Info($"[AIService] Got {moves.Count} moves. Calculation status: {_calculation.GetStatus()}");
            if (moves.Count == 0) return null;
            if (boost != null) return boost;
            var context = new MoveFilterContext(moves, _position.Match.MatchParameters, Player, _position.Board) { IsOpening = IsOpening() };
            return FilteredMoveSelector.SelectMove(context, _config.MoveFilterConfigs);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[AIService] Unexpected error while choosing a move. Choosing Random Move.");
            return null;
        }
    }

    private float PlanThoughtfulPause(List<RankedMove> moves)
    {
        var difficulty = 1 - GetEase(moves);
        var variation = (float)(.5 + .5 * ThreadSafeRandom.NextDouble());
        var range = Math.Max(0, _config.MaximumWaitSeconds - _config.MinimumWaitSeconds);
        return _config.MinimumWaitSeconds + range * difficulty * variation;
    }

    /// <summary>Returns how clearly the best move beats the others: 0 if there is another one as good, 1 if the choice is obvious.</summary>
    private static float GetEase(List<RankedMove> moves)
    {
        if (moves.Count < 2) return 1;
        var lead = moves[0].HeuristicScore - moves[1].HeuristicScore;
        return Math.Clamp(lead / ClearLead, 0, 1);
    }

    /// <summary>Whether this is one of the bot's first sows in the round.</summary>
    private bool IsOpening()
    {
        if (!_position.Match.TryGetLastRound(out var round)) return false;
        var sows = round.Turns.SelectMany(static turn => turn.Moves)
            .Count(move => move.MovePlayed.MoveData is SowMoveData sow && sow.PlayerId == Player);
        return sows < LegacySkillFilterData.OpeningMoves;
    }

    /// <summary>Reads the match now, and returns a function that decides later, on another thread, whether to use a boost before sowing.</summary>
    private Func<Move?> PrepareBoost(BotProfile profile)
    {
        var (match, matchRules, board, player) = _position;
        // Trying all boosts takes the fast search, which doesn't know every rule. In matches with other rules, bots don't use boosts.
        var isFastSearchPossible = CountedRules.TryCreate(match, [.. matchRules], board, player, heuristics: default, out var rules);
        if (!isFastSearchPossible || rules.OwnBoosts is not { Count: > 0 }) return static () => null;

        var stones = CountedBoard.Of(board);
        var minGain = _config.SkillFilter?.MinBoostGain ?? 0;
        return () =>
        {
            if (!new BoostTactics().TryChoose(rules, stones, profile.Heuristics.BoostWeight, minGain, out var boosted)) return null;
            var boost = UsableBoost.NameOf(boosted.Boost)!;
            return new Move(MoveType.Boost, BoostMoves.Create(boost, player, boosted.Slot, match.MatchParameters)!);
        };
    }

    /// <param name="Boost">The boost to use first, or null to sow.</param>
    /// <param name="Moves">The possible sows, best first.</param>
    private sealed record Findings(Move? Boost, List<RankedMove> Moves);
}
