using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>How the scores of moves that have already been searched are used to prune the search of the remaining ones.</summary>
internal enum MinimaxEvaluationStrategy
{
    /// <summary>The search of each move is pruned with the best score so far.</summary>
    SequentialWithEarlyPruning,

    /// <summary>Each move is searched as if it were the only one, so that all scores are exact. Despite the name, this happens on one core.</summary>
    ParallelFullConsideration,

    /// <summary>The search of each group of four moves is pruned with the best score of the groups before it.</summary>
    HybridBatchedPruning,
}

/// <summary>
/// Ranks one player's moves in a position, assuming that both sides then play well. It works on a copy of the match and
/// never waits for the main thread.
/// </summary>
internal sealed class MoveRanker
{
    /// <summary>How many first moves bots search before they use the best score for pruning.</summary>
    internal const int BatchSize = 4;

    private readonly MatchData _match;
    private readonly IRuleHandler[] _rules;
    private readonly ScoreHeuristics _heuristics;
    private readonly string? _player;
    private readonly PlayedRules _playedRules;

    /// <param name="match">The current match. It's copied, so it can go on during the search.</param>
    public MoveRanker(MatchData match, IEnumerable<IRuleHandler> rules, HeuristicsData heuristics, string? player, bool useLegacyAI = false)
    {
        _match = match.Clone();
        _rules = [.. rules];
        _player = player;
        _heuristics = new(heuristics, ScoreHeuristics.GetOpponentBoostLead(_match, player), useLegacyAI);
        _playedRules = new(_match, _rules, _heuristics, player);
    }

    /// <summary>How many half-moves to look ahead.</summary>
    public int MaxDepth { get; init; } = 1;

    /// <summary>The fraction of ordinary moves to skip when another move lets the same player go on.</summary>
    public float StandardMoveCullWeight { get; init; }

    public MinimaxEvaluationStrategy Strategy { get; init; }

    /// <summary>How many positions have been searched.</summary>
    public long PossibilitiesComputed { get; private set; }

    /// <summary>Whether to search on a <see cref="CountedBoard"/> if possible, which is faster. Otherwise the engine plays every position.</summary>
    internal bool CountsStones { get; init; } = true;

    /// <summary>Returns the player's moves on this board, best first.</summary>
    public Task<List<RankedMove>> GetRankedMoves(BoardStateData board, AICalculationManager manager, bool includeBoostMoves) =>
        Task.Run(() => RankMoves(board, manager, includeBoostMoves));

    public List<RankedMove> RankMoves(BoardStateData board, AICalculationManager manager, bool includeBoostMoves)
    {
        var start = _playedRules.Start(board);
        if (CountsStones && CountedRules.TryCreate(_match, _rules, board, _player, _heuristics, out var countedRules))
            return Rank(countedRules, CountedPosition.Start(CountedBoard.Of(board)), manager, includeBoostMoves, PlayInMatch);
        return Rank(_playedRules, start, manager, includeBoostMoves, PlayedRules.ToRankedMove);

        // A counted position only has the numbers of stones, so the engine plays the move again.
        RankedMove PlayInMatch(CountedPosition found)
        {
            var played = _playedRules.Play(start, found.Slot, UsableBoost.NameOf(found.Boost));
            played.Score = found.Score;
            return PlayedRules.ToRankedMove(played);
        }
    }

    /// <summary>Searches with one of the two implementations of the rules. Each has its own type of position.</summary>
    /// <param name="toRankedMove">Converts a position that the search has found to a move in the match.</param>
    private List<RankedMove> Rank<TFinder, TPosition>(
        TFinder finder, TPosition start, AICalculationManager manager, bool includeBoostMoves, Func<TPosition, RankedMove> toRankedMove)
        where TFinder : IMoveFinder<TPosition> where TPosition : struct, ISearchPosition
    {
        // The best score is used for pruning after each batch of moves.
        var batchSize = Strategy switch
        {
            MinimaxEvaluationStrategy.HybridBatchedPruning => BatchSize,
            MinimaxEvaluationStrategy.ParallelFullConsideration => int.MaxValue,
            _ => 1,
        };
        var search = new MinimaxSearch<TFinder, TPosition>(MaxDepth, StandardMoveCullWeight, batchSize);
        var moves = new List<RankedMove>();
        foreach (ref readonly var position in search.Rank(finder, start, includeBoostMoves, manager))
        {
            var move = toRankedMove(position);
            move.HandsOverRound = search.HandsOverRound(position);
            moves.Add(move);
        }
        PossibilitiesComputed = search.PossibilitiesComputed;
        return moves;
    }
}
