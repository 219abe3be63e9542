using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai.Search;

/// <summary>How the first moves share the work and what they learn from each other.</summary>
public enum MinimaxEvaluationStrategy
{
    /// <summary>One after the other; each knows the best so far.</summary>
    SequentialWithEarlyPruning,

    /// <summary>All at once, each on its own.</summary>
    ParallelFullConsideration,

    /// <summary>Four at a time; each batch knows the best of those before.</summary>
    HybridBatchedPruning,
}

/// <summary>
/// Ranks the moves of one position for one player: every move is played out on a copy, and an alpha-beta search
/// looks at what both sides would make of it. It works on a copy of the match and never waits for the main thread.
/// </summary>
public sealed class MoveRanker
{
    private const int BatchSize = 4;

    private readonly MoveGenerator _generator;
    private readonly ScoreHeuristics _heuristics;
    private readonly string? _player;

    /// <param name="match">The match as it stands; a copy is taken, so it may go on.</param>
    public MoveRanker(MatchData match, IEnumerable<IRuleHandler> rules, HeuristicsData heuristics, string? player, bool useLegacyAI = false)
    {
        var copy = match.Clone();
        (_generator, _player) = (new(copy, rules), player);
        _heuristics = new(heuristics, player, copy, useLegacyAI);
    }

    /// <summary>How many half-moves are looked ahead.</summary>
    public int MaxDepth { get; init; } = 1;

    /// <summary>The share of ordinary moves that is left out wherever better ones offer themselves.</summary>
    public float StandardMoveCullWeight { get; init; }

    public MinimaxEvaluationStrategy Strategy { get; init; }

    /// <summary>How many positions have been looked at.</summary>
    public int PossibilitiesComputed => _generator.PossibilitiesComputed;

    /// <summary>The player's moves on this board, best first.</summary>
    public Task<List<RankedMove>> GetRankedMoves(BoardStateData board, AICalculationManager manager, bool includeBoostMoves) =>
        Task.Run(() => RankMoves(board, manager, includeBoostMoves));

    public List<RankedMove> RankMoves(BoardStateData board, AICalculationManager manager, bool includeBoostMoves)
    {
        var moves = ComputePossibleMoves(_generator.CreatePosition(board, _player), _player, includeBoostMoves);
        var size = Strategy switch
        {
            MinimaxEvaluationStrategy.HybridBatchedPruning => BatchSize,
            MinimaxEvaluationStrategy.ParallelFullConsideration => Math.Max(1, moves.Count),
            _ => 1,
        };
        var best = float.MinValue;
        foreach (var batch in moves.Chunk(size))
        {
            if (manager.ShouldStopCalculating) break;
            if (batch.Length == 1) Evaluate(batch[0], best, manager);
            else Parallel.ForEach(batch, move => Evaluate(move, best, manager));
            foreach (var move in batch) best = Math.Max(best, move.HeuristicScore);
        }
        return Order(moves, bestFirst: true);
    }

    private void Evaluate(RankedMove move, float best, AICalculationManager manager)
    {
        try
        {
            move.HeuristicScore = Minimax(move, MaxDepth - 1, best, float.MaxValue, _player, manager);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[MoveCalculator] Minimax algorithm error for move {move.Move}");
            move.HeuristicScore = float.MinValue;
        }
    }

    /// <summary>What a move is worth when both sides answer as well as they can.</summary>
    private float Minimax(RankedMove move, int depth, float alpha, float beta, string? lastPlayer, AICalculationManager manager)
    {
        if (depth <= 0 || move.IsGameOver() || manager.ShouldStopCalculating) return move.HeuristicScore;

        var match = move.ResultingMatchData;
        var player = move.IsContinueOrExtraMove() ? lastPlayer : match.MatchParameters.GetOtherPlayer(lastPlayer);

        // The next turn is imagined on the board right after the move: a capture just made is not on it.
        if (player != lastPlayer) match.PlayedRounds[0].Turns.Add(new(player, 0, move.ResultingBoardState));

        var answers = ComputePossibleMoves(match, player, includeBoostMoves: depth >= MaxDepth - 1);
        if (answers.Count == 0) return move.HeuristicScore;

        var isMaximizing = player == _player;
        var best = isMaximizing ? float.MinValue : float.MaxValue;
        foreach (var answer in answers)
        {
            var value = Minimax(answer, depth - 1, alpha, beta, player, manager);
            if (isMaximizing) alpha = Math.Max(alpha, best = Math.Max(best, value));
            else beta = Math.Min(beta, best = Math.Min(best, value));
            if (beta <= alpha || depth > 1 && manager.ShouldStopCalculating) break;
        }
        return best;
    }

    private List<RankedMove> ComputePossibleMoves(MatchData position, string? player, bool includeBoostMoves)
    {
        var moves = _generator.Generate(position, player, includeBoostMoves);
        foreach (var move in moves) move.HeuristicScore = _heuristics.GetScore(move.ResultingMatchData);
        return Order(Cull(moves), bestFirst: player == _player);
    }

    private List<RankedMove> Cull(List<RankedMove> moves)
    {
        if (StandardMoveCullWeight <= 0) return moves;
        var special = moves.FindAll(static move => move.IsContinueOrExtraMove());
        var normal = moves.Count - special.Count;
        if (special.Count == 0 || normal == 0) return moves;
        var kept = StandardMoveCullWeight >= 1 ? 0 : Math.Max(1, (int)MathF.Ceiling((1 - StandardMoveCullWeight) * normal));
        special.AddRange(Order(moves.FindAll(static move => !move.IsContinueOrExtraMove()), bestFirst: true).Take(kept));
        return special;
    }

    // Few moves and a stable order: equal scores keep the order in which the moves were found.
    private static List<RankedMove> Order(List<RankedMove> moves, bool bestFirst)
    {
        for (var i = 1; i < moves.Count; i++)
        {
            var move = moves[i];
            var at = i;
            for (; at > 0 && (bestFirst ? moves[at - 1].HeuristicScore < move.HeuristicScore : moves[at - 1].HeuristicScore > move.HeuristicScore); at--)
                moves[at] = moves[at - 1];
            moves[at] = move;
        }
        return moves;
    }
}
