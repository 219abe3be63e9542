using System.Diagnostics;
using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Match.Older;

/// <summary>How much the search values each event. A weight of 0 ignores it.</summary>
public readonly record struct MindWeights(float Win, float FreeMove, float CaptureMove, float StoreValue, float PowerupUsage = 0)
{
    /// <summary>Scores a board for the searching player.</summary>
    public float GetScore(MindBoard board)
    {
        double score = 0;
        if (board.HasAny(Tag.Victory)) score += Win;
        else if (board.HasAny(Tag.Loss)) score -= Win;

        // Captures and free moves count for the player who moves next. After a free move, that's the player who has earned it. After a capture, it's the
        // other one, so these opponents avoid captures. Changing that would change the difficulty of every level.
        var sign = board.ActivePlayer == board.MindPlayer ? 1 : -1;
        if (board.HasAny(Tag.CaptureRule)) score += sign * CaptureMove;
        if (board.HasAny(Tag.FreeTurnRule)) score += sign * FreeMove;
        score += StoreValue * board.StoreDifference + PowerupUsage * board.BoostsUsed;
        return (float)score;
    }
}

/// <summary>
/// The search of the older computer opponent. It looks several turns ahead, including free moves and powerups, and returns the best lines of play.
/// </summary>
public sealed class Mind
{
    private readonly int _searchDepth;
    private readonly MindWeights _weights;

    private readonly bool _ignoresPlainMoves;

    /// <summary>Only for the log. If two searches overlap, their boards are counted together.</summary>
    private int _possibilitiesComputed;

    /// <summary>Whether a search is waiting for its thread.</summary>
    private bool _isStartPending;

    /// <param name="cullSkippedCapturesAndFreeMoves">Whether to ignore plain moves if the player could capture or earn a free move instead.</param>
    public Mind(int searchDepth, MindWeights weights, bool cullSkippedCapturesAndFreeMoves = true)
    {
        if (searchDepth < 1) Log.Warning($"[Mind] Impossibly shallow mind (depth:{searchDepth}) constructed, reverting to depth of 1");
        _searchDepth = Math.Max(1, searchDepth);
        _weights = weights;
        _ignoresPlainMoves = cullSkippedCapturesAndFreeMoves;
    }

    /// <summary>Searches on a worker thread. Fails while another search is waiting for its thread, but several searches can run at the same time.</summary>
    public Task<List<MindBoard>> GetBestMindBoards(MindBoard root, CancellationToken cancellation = default)
    {
        var wasStartPending = Interlocked.Exchange(ref _isStartPending, true);
        if (wasStartPending)
            return Task.FromException<List<MindBoard>>(new InvalidOperationException("Mind is already busy computing."));
        return Task.Run(() =>
        {
            // From here on, the next search may start.
            _isStartPending = false;
            return FindBestBoards(root, cancellation);
        }, CancellationToken.None);
    }

    /// <summary>
    /// Returns the board at the end of the best line for each possible first turn, best first. When cancelled, it returns
    /// what it has found so far.
    /// </summary>
    public List<MindBoard> FindBestBoards(MindBoard root, CancellationToken cancellation = default)
    {
        var watch = Stopwatch.StartNew();
        _possibilitiesComputed = 0;
        var alpha = float.MinValue;
        List<(float Value, MindBoard Outcome)> results = [];
        var firstTurns = Expand(root, isMaximizing: true, cancellation);
        Log.Info($"[Mind] Compute initial possibilities {firstTurns.Count}");
        foreach (var firstTurn in firstTurns)
        {
            var (value, outcome) = Minimax(firstTurn, _searchDepth - 1, alpha, float.MaxValue, isMaximizing: false, cancellation);
            if (!IsPlayable(outcome)) continue;
            alpha = Math.Max(alpha, value);
            results.Add((value, outcome));
        }
        Log.Info($"[Mind] Returning results {results.Count} of computed mindboards {_possibilitiesComputed} after {watch.Elapsed.TotalSeconds:F3} seconds");
        return [.. results.OrderByDescending(static result => result.Value).Select(static result => result.Outcome)];
    }

    /// <summary>Returns all boards with which the current turn can end.</summary>
    private List<MindBoard> Expand(MindBoard board, bool isMaximizing, CancellationToken cancellation)
    {
        // The boards on which the turn is over, and those on which the same player goes on.
        List<MindBoard> finished = [], pending = [];
        foreach (var action in board.GetActions())
        {
            var child = board.ActOn(action);
            child.Score = _weights.GetScore(child);
            _possibilitiesComputed++;
            if (cancellation.IsCancellationRequested)
            {
                finished.Add(child);
                // A cancelled search only looks at the first reply, so that must be the best one.
                return [.. isMaximizing ? finished.OrderByDescending(static board => board.Score) : finished.OrderBy(static board => board.Score)];
            }
            if (child.HasAny(Tag.NextTurn) || child.IsOver) finished.Add(child);
            else pending.Add(child);
        }
        // The board only knows this now that all actions have been tried.
        var hasBetterMove = board.HasChildWithFreeOrCaptureMove;
        if (_ignoresPlainMoves && hasBetterMove) finished.RemoveAll(IsPlainMove);
        foreach (var child in pending) finished.AddRange(Expand(child, isMaximizing, cancellation));
        // The boards that look worst for the player who moves come first. Best first would be faster, but of several equally good lines, the search keeps the
        // first. So this order decides which one is played, and must not change.
        var highestFirst = finished.OrderByDescending(static board => board.Score);
        return isMaximizing ? [.. highestFirst.Reverse()] : [.. highestFirst];
    }

    /// <summary>Whether the last move neither captured, nor earned a free move, nor ended the game.</summary>
    private static bool IsPlainMove(MindBoard board) => !board.IsOver && !board.HasAny(Tag.FreeTurnRule | Tag.CaptureRule);

    /// <summary>Whether a line of play has an outcome. It has none if a player can't complete their turn.</summary>
    private static bool IsPlayable([NotNullWhen(true)] MindBoard? outcome) => outcome != null && !outcome.HasAny(Tag.Invalid);

    /// <summary>Returns the board to which the best play of both sides leads, and its value to the searching player.</summary>
    private (float Value, MindBoard? Outcome) Minimax(MindBoard board, int depth, float alpha, float beta, bool isMaximizing, CancellationToken cancellation)
    {
        if (depth < 1 || board.IsOver || cancellation.IsCancellationRequested) return (_weights.GetScore(board), board);
        var children = Expand(board, isMaximizing, cancellation);
        if (children.Count == 0)
        {
            board.Tags |= Tag.Invalid;
            return (0, board);
        }
        (float Value, MindBoard? Outcome) best = (isMaximizing ? float.MinValue : float.MaxValue, null);
        foreach (var child in children)
        {
            var result = Minimax(child, depth - 1, alpha, beta, !isMaximizing, cancellation);
            if (!IsPlayable(result.Outcome)) continue;
            var isBetter = isMaximizing ? result.Value > best.Value : result.Value < best.Value;
            if (isBetter) best = result;
            if (isMaximizing) alpha = Math.Max(alpha, best.Value);
            else beta = Math.Min(beta, best.Value);
            if (beta <= alpha || cancellation.IsCancellationRequested) break;
        }
        return best;
    }
}
