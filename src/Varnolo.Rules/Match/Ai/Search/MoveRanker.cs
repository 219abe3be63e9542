using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>How much the first moves learn from each other.</summary>
internal enum MinimaxEvaluationStrategy
{
    /// <summary>Each knows the best so far.</summary>
    SequentialWithEarlyPruning,

    /// <summary>Each is looked at as if it were the only one, so that all scores are exact.</summary>
    ParallelFullConsideration,

    /// <summary>Each four know the best of those before.</summary>
    HybridBatchedPruning,
}

/// <summary>
/// Ranks the moves of one position for one player by what both sides would make of them. It works on a copy of the
/// match and never waits for the main thread.
/// </summary>
internal sealed class MoveRanker
{
    /// <summary>The first moves that bots look at before they learn from the best of them.</summary>
    internal const int BatchSize = 4;

    private readonly MatchData _match;
    private readonly IRuleHandler[] _rules;
    private readonly ScoreHeuristics _heuristics;
    private readonly string? _player;
    private readonly PlayedRules _playedRules;

    /// <param name="match">The match as it stands; a copy is taken, so it may go on.</param>
    public MoveRanker(MatchData match, IEnumerable<IRuleHandler> rules, HeuristicsData heuristics, string? player, bool useLegacyAI = false)
    {
        _match = match.Clone();
        _rules = [.. rules];
        _player = player;
        _heuristics = new(heuristics, ScoreHeuristics.GetBoostLead(_match, player), useLegacyAI);
        _playedRules = new(_match, _rules, _heuristics, player);
    }

    /// <summary>How many half-moves are looked ahead.</summary>
    public int MaxDepth { get; init; } = 1;

    /// <summary>The share of ordinary moves that is left out wherever better ones offer themselves.</summary>
    public float StandardMoveCullWeight { get; init; }

    public MinimaxEvaluationStrategy Strategy { get; init; }

    /// <summary>How many positions have been looked at.</summary>
    public long PossibilitiesComputed { get; private set; }

    /// <summary>Whether boards are only counted where that is enough. Without it, every position is played by the engine.</summary>
    internal bool CountsStones { get; init; } = true;

    /// <summary>The player's moves on this board, best first.</summary>
    public Task<List<RankedMove>> GetRankedMoves(BoardStateData board, AICalculationManager manager, bool includeBoostMoves) =>
        Task.Run(() => RankMoves(board, manager, includeBoostMoves));

    public List<RankedMove> RankMoves(BoardStateData board, AICalculationManager manager, bool includeBoostMoves)
    {
        var start = _playedRules.Start(board);
        return CountsStones && CountedRules.TryCreate(_match, _rules, board, _player, _heuristics, out var countedRules)
            ? Rank(countedRules, CountedPosition.Start(CountedBoard.Of(board)), manager, includeBoostMoves, move => _playedRules.Play(start, move))
            : Rank(_playedRules, start, manager, includeBoostMoves, PlayedRules.ToRankedMove);
    }

    private List<RankedMove> Rank<TFinder, TPosition>(
        TFinder finder, TPosition start, AICalculationManager manager, bool includeBoostMoves, Func<TPosition, RankedMove> play)
        where TFinder : IMoveFinder<TPosition> where TPosition : struct, ISearchPosition
    {
        var search = new MinimaxSearch<TFinder, TPosition>(MaxDepth, StandardMoveCullWeight, Strategy switch
        {
            MinimaxEvaluationStrategy.HybridBatchedPruning => BatchSize,
            MinimaxEvaluationStrategy.ParallelFullConsideration => int.MaxValue,
            _ => 1,
        });
        var moves = new List<RankedMove>();
        foreach (ref readonly var position in search.Rank(finder, start, includeBoostMoves, manager))
        {
            var move = play(position);
            move.HandsOverRound = search.HandsOverRound(position);
            moves.Add(move);
        }
        PossibilitiesComputed = search.PossibilitiesComputed;
        return moves;
    }
}
