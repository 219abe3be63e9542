namespace Varnolo.Match.Ai.Search;

/// <summary>A position in a search, in any representation. The searching player is the one whose moves are being ranked.</summary>
internal interface ISearchPosition
{
    /// <summary>The position's value to the searching player. The search replaces it with one that takes the following moves into account.</summary>
    float Score { get; set; }

    /// <summary>The turn that led to this position.</summary>
    TurnSummary Turn { get; }
}

/// <summary>Finds the positions that can follow another one.</summary>
internal interface IMoveFinder<TPosition> where TPosition : struct, ISearchPosition
{
    /// <summary>Fills the span with the positions after every possible move, and returns their number.</summary>
    int FindMoves(in TPosition position, Span<TPosition> moves, bool includeBoostMoves);
}

/// <summary>
/// An alpha-beta search, in which both sides play as well as they can. It runs on one core and allocates nothing after construction, so that
/// one instance can search many positions.
/// </summary>
/// <param name="maxDepth">How many half-moves to look ahead.</param>
/// <param name="cullWeight">The fraction of ordinary moves to skip when another move lets the same player go on.</param>
/// <param name="batchSize">How many first moves are searched before the best score so far is used to prune the next ones.</param>
internal sealed class MinimaxSearch<TFinder, TPosition>(int maxDepth, float cullWeight = 0, int batchSize = 1)
    where TFinder : IMoveFinder<TPosition>
    where TPosition : struct, ISearchPosition
{
    /// <summary>The maximum number of moves in a position: six sows, and four boosts on six pits each.</summary>
    private const int MaxMoves = 30;

    /// <summary>The lowest remaining depth at which the clock is checked. Below it, finishing the search is faster than checking.</summary>
    private const int MinTimedDepth = 3;

    // The moves of the current position at every remaining depth, from 1 on.
    private readonly TPosition[] _movesByDepth = new TPosition[Math.Max(1, maxDepth) * MaxMoves];
    private readonly TPosition[] _replies = new TPosition[MaxMoves];
    private readonly TPosition[] _ordinaryMoves = new TPosition[MaxMoves];
    private TFinder _finder = default!;
    private AICalculationManager? _manager;

    /// <summary>How many positions have been searched.</summary>
    public long PossibilitiesComputed { get; private set; }

    /// <summary>Returns the moves of the player to move, best first. They stay valid until the next search.</summary>
    /// <param name="manager">Can end the search early. Moves that haven't been searched by then keep their initial score.</param>
    public Span<TPosition> Rank(TFinder finder, scoped in TPosition position, bool includeBoostMoves, AICalculationManager? manager = null)
    {
        _finder = finder;
        _manager = manager;
        var moves = FindMoves(position, Math.Max(1, maxDepth), includeBoostMoves);
        Order(moves, bestFirst: true);

        // If the player can win now, don't look for a bigger win later, since the opponent might win first.
        var canWinNow = !moves.IsEmpty && moves[0].Turn.Has(TurnEvents.OwnVictory);
        if (maxDepth <= 1 || canWinNow) return moves;

        var best = float.MinValue;
        var bestOfEarlierBatches = float.MinValue;
        for (var i = 0; i < moves.Length; i++)
        {
            if (ShouldStop) break;
            // Moves in the same batch don't prune each other, because pruned moves have no exact score.
            var isFirstOfBatch = i % batchSize == 0;
            if (isFirstOfBatch) bestOfEarlierBatches = best;
            moves[i].Score = Evaluate(moves[i], bestOfEarlierBatches);
            best = Math.Max(best, moves[i].Score);
        }
        Order(moves, bestFirst: true);
        return moves;
    }

    /// <summary>Whether the opponent can win or draw the round with the next sow. Always false if the search doesn't look at replies.</summary>
    /// <param name="move">One of the moves that were just ranked.</param>
    public bool HandsOverRound(in TPosition move)
    {
        if (maxDepth <= 1 || move.Turn.GoesOn || move.Turn.Has(TurnEvents.Over)) return false;
        var count = _finder.FindMoves(move, _replies, includeBoostMoves: false);
        foreach (ref readonly var reply in _replies.AsSpan(0, count))
            if (reply.Turn.IsLostOrDrawn) return true;
        return false;
    }

    /// <param name="alpha">A score that the player can already reach with another move. Moves that can't exceed it aren't searched further.</param>
    private float Evaluate(in TPosition move, float alpha)
    {
        try
        {
            return Minimax(move, maxDepth - 1, alpha, beta: float.MaxValue);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"[MoveCalculator] Minimax algorithm error for move {move}");
            return float.MinValue;
        }
    }

    /// <summary>Returns the position's value if both sides play well for the given number of half-moves.</summary>
    /// <param name="alpha">The highest score that the searching player can already be sure of.</param>
    /// <param name="beta">The lowest score to which the opponent can already limit them.</param>
    private float Minimax(in TPosition position, int depth, float alpha, float beta)
    {
        if (depth <= 0 || position.Turn.Has(TurnEvents.Over) || IsOutOfTime(depth)) return position.Score;
        // Boosts multiply the number of positions, so they are only considered for the first reply.
        var isFirstReply = depth == maxDepth - 1;
        var moves = FindMoves(position, depth, includeBoostMoves: isFirstReply);
        if (moves.IsEmpty) return position.Score;

        var isMaximizing = position.Turn.IsOwnNext;
        if (depth == 1) return FindBestScore(moves, isMaximizing);
        Order(moves, bestFirst: isMaximizing);
        var best = isMaximizing ? float.MinValue : float.MaxValue;
        foreach (ref readonly var move in moves)
        {
            var value = Minimax(move, depth - 1, alpha, beta);
            if (isMaximizing)
            {
                best = Math.Max(best, value);
                alpha = Math.Max(alpha, best);
            }
            else
            {
                best = Math.Min(best, value);
                beta = Math.Min(beta, best);
            }
            if (beta <= alpha || IsOutOfTime(depth)) break;
        }
        return best;
    }

    private bool ShouldStop => _manager?.ShouldStopCalculating == true;

    private bool IsOutOfTime(int depth) => depth >= MinTimedDepth && ShouldStop;

    private Span<TPosition> FindMoves(scoped in TPosition position, int depth, bool includeBoostMoves)
    {
        var moves = _movesByDepth.AsSpan((depth - 1) * MaxMoves, MaxMoves);
        var count = _finder.FindMoves(position, moves, includeBoostMoves);
        PossibilitiesComputed += count;
        return cullWeight <= 0 ? moves[..count] : Cull(moves[..count]);
    }

    /// <summary>
    /// If some moves let the same player go on, returns these, followed by the best of the others. Returns all moves if there are none.
    /// </summary>
    private Span<TPosition> Cull(Span<TPosition> moves)
    {
        // Collect the continuing moves at the front of the span, where all moves have been read already, and the others in a buffer.
        var continuingCount = 0;
        var ordinaryCount = 0;
        foreach (ref readonly var move in moves)
            if (move.Turn.GoesOn) moves[continuingCount++] = move;
            else _ordinaryMoves[ordinaryCount++] = move;
        if (continuingCount == 0) return moves;

        var ordinaryMoves = _ordinaryMoves.AsSpan(0, ordinaryCount);
        var keptCount = CountKeptMoves(ordinaryCount);
        if (keptCount < ordinaryCount) Order(ordinaryMoves, bestFirst: true);
        ordinaryMoves[..keptCount].CopyTo(moves[continuingCount..]);
        return moves[..(continuingCount + keptCount)];
    }

    private int CountKeptMoves(int ordinaryCount)
    {
        if (ordinaryCount == 0 || cullWeight >= 1) return 0;
        return Math.Max(1, (int)MathF.Ceiling((1 - cullWeight) * ordinaryCount));
    }

    private static float FindBestScore(Span<TPosition> moves, bool isMaximizing)
    {
        var best = moves[0].Score;
        foreach (ref readonly var move in moves[1..]) best = isMaximizing ? Math.Max(best, move.Score) : Math.Min(best, move.Score);
        return best;
    }

    // An insertion sort, because there are few moves and the order must be stable: equal scores keep the order in which the moves were found.
    private static void Order(Span<TPosition> moves, bool bestFirst)
    {
        for (var i = 1; i < moves.Length; i++)
        {
            var move = moves[i];
            var place = i;
            while (place > 0 && BelongsBefore(move.Score, moves[place - 1].Score, bestFirst))
            {
                moves[place] = moves[place - 1];
                place--;
            }
            moves[place] = move;
        }
    }

    private static bool BelongsBefore(float score, float otherScore, bool bestFirst) => bestFirst ? score > otherScore : score < otherScore;
}
