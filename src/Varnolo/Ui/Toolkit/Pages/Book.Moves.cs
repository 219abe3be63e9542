using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The moves between pages. The book updates them, so they end when the book is switched off, but not when one of its pages is.</summary>
public partial class Book
{
    /// <summary>A move that hasn't begun yet, because of the page's delay.</summary>
    /// <param name="Due">The time at which it begins.</param>
    /// <param name="Frame">The frame in which it was requested. It begins in a later one.</param>
    private sealed record DelayedMove(Page From, Page To, bool Reverse, double Due, long Frame);

    private readonly List<DelayedMove> _delayedMoves = [];

    /// <summary>The move that has begun last. It may be over.</summary>
    internal Move? LatestMove { get; set; }

    /// <summary>Whether a move has begun and isn't over. Until then, no other can begin.</summary>
    public bool InTransition => LatestMove is { IsOver: false };

    /// <summary>Whether the book is moving, or will move after a delay.</summary>
    internal bool IsMoving => InTransition || _delayedMoves.Count > 0;

    /// <summary>Goes to a page: forward if it comes after the current one, otherwise backward.</summary>
    public void GoToPage(Page page) => GoToPage(page, reverse: !IsPageAfter(CurrentPage, page));

    /// <summary>Goes to a page. If the book is already moving, the page is queued.</summary>
    /// <param name="reverse">Whether to play the transition backward.</param>
    public void GoToPage(Page page, bool reverse)
    {
        var currentPage = CurrentPage;
        if (page == currentPage) return;
        if (InTransition) _queuedPage = page;
        else BeginMove(currentPage, page, reverse);
    }

    /// <summary>
    /// Goes to a page after the delay of the current one, always forward, unless another move is in progress by then. The returned callback is called when the
    /// book has left the current page.
    /// </summary>
    public Callback GoToPageAndWait(Page page)
    {
        var currentPage = CurrentPage;
        if (page == currentPage) return Callback.Instant;
        var callback = currentPage.RenewCallback();
        BeginMoveLater(currentPage, page, reverse: false, currentPage.Delay);
        return callback;
    }

    /// <summary>Begins a move. Does nothing while the book is moving.</summary>
    internal void BeginMove(Page from, Page to, bool reverse)
    {
        AddIfMissing(from);
        if (InTransition || to.IfAlive() == null) return;
        _currentPage = to;
        LatestMove = new Move(this, from, to, reverse);
        LatestMove.Begin();
    }

    /// <summary>Begins a move after a delay, and at the earliest in the next frame.</summary>
    internal void BeginMoveLater(Page from, Page to, bool reverse, float delay)
    {
        AddIfMissing(from);
        if (Node.Stage == null || !Node.IsSwitchedOn())
        {
            Log.Warning($"[Book] '{Node.Name}' is inactive and cannot go to '{to.Node.Name}'");
            from.ReleaseCaller();
            return;
        }
        var clock = Stage.Clock;
        _delayedMoves.Add(new DelayedMove(from, to, reverse, Due: clock.Time + delay, clock.Frame));
    }

    protected override void LateUpdate()
    {
        // Each step can start or end other moves, so search again every time.
        var clock = Stage.Clock;
        while (LatestMove?.FindFinishedTransition(clock.Time) is { } finished) LatestMove.Complete(finished);
        while (FindDueMove(clock) is { } due)
        {
            _delayedMoves.Remove(due);
            BeginDelayedMove(due);
        }
    }

    /// <summary>Ends all moves immediately, with each page in its final place. Their callbacks are never called.</summary>
    private protected virtual void CutMovesShort()
    {
        // Forget everything first, because the calls below notify others, who may start new moves.
        DelayedMove[] delayedMoves = [.. _delayedMoves];
        _delayedMoves.Clear();
        _queuedPage = null;
        var latestMove = LatestMove;
        latestMove?.CutShort();
        // A listener may have begun another move just now. End that one, too.
        LatestMove?.CutShort();
        foreach (var move in delayedMoves) move.From.ReleaseCaller();
        latestMove?.From.ReleaseCaller();
    }

    private DelayedMove? FindDueMove(Clock clock) => _delayedMoves.Find(move => clock.Frame > move.Frame && clock.Time >= move.Due);

    /// <summary>Begins a move whose delay is over, if it's still possible.</summary>
    private void BeginDelayedMove(DelayedMove move)
    {
        // Another move is in progress, so this one is refused. Its callback stays with the page until the book leaves it.
        if (InTransition) return;
        var isStillAtPage = move.From == _currentPage;
        if (isStillAtPage) BeginMove(move.From, move.To, move.Reverse);
        // The book has already left the page without an animation.
        else move.From.ReleaseCaller();
    }

    /// <summary>Whether <paramref name="next"/> comes after <paramref name="current"/>.</summary>
    private bool IsPageAfter(Page current, Page next)
    {
        var bothInOrder = GetPages().Where(page => page == current || page == next);
        return bothInOrder.SequenceEqual([current, next]);
    }
}
