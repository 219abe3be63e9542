using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The moves between pages. The book updates them, so they end when the book is switched off, but not when one of its pages is.</summary>
public partial class Book
{
    /// <summary>A move from one page to another.</summary>
    /// <param name="From">The page that the book leaves. It holds the callback for the arrival.</param>
    internal sealed record Move(Page From)
    {
        /// <summary>True until the pages are back in their places, after the transition or because the move was cut short.</summary>
        public bool IsUnderWay { get; set; } = true;
    }

    /// <summary>A move that hasn't begun yet, because of the page's delay.</summary>
    /// <param name="Due">The time at which it begins.</param>
    /// <param name="Frame">The frame in which it was requested. It begins in a later one.</param>
    private sealed record DelayedMove(Page From, Page To, bool Reverse, double Due, long Frame);

    /// <summary>The animation of a move. A move has one for both pages, or one for each.</summary>
    /// <param name="Starter">The page that started the transition.</param>
    /// <param name="Opened">The page that it opens, or null if it only animates the page that the book leaves.</param>
    /// <param name="End">The time at which the transition is over.</param>
    private sealed record PlayingTransition(Transition Transition, Page Starter, Page? Opened, double End);

    private readonly List<DelayedMove> _delayedMoves = [];
    private readonly List<PlayingTransition> _playingTransitions = [];

    /// <summary>The latest move, which may be over.</summary>
    private Move? _latestMove;

    /// <summary>The page that was last requested during a move. See <see cref="OnPageEndFinish"/>.</summary>
    private Page? _queuedPage;

    /// <summary>Whether the book is moving. Until it has arrived, other moves are refused.</summary>
    public bool InTransition => _latestMove is { IsUnderWay: true } || _playingTransitions.Count > 0;

    /// <summary>Whether the book is moving or about to move.</summary>
    internal bool IsMoving => InTransition || _delayedMoves.Count > 0;

    /// <summary>Goes to a page: forward if it comes after the current one, otherwise backward.</summary>
    public void GoToPage(Page page) => GoToPage(page, reverse: !IsPageAfter(CurrentPage, page));

    /// <param name="reverse">Whether to play the transition backward.</param>
    public void GoToPage(Page page, bool reverse)
    {
        if (page == CurrentPage) return;
        // After the move, the page only opens if this book listens to the page that it leaves. See OnPageEndFinish.
        if (InTransition) _queuedPage = page;
        else CurrentPage.GoTo(page, reverse);
    }

    /// <summary>Goes to a page, always forward. The returned callback is called on arrival.</summary>
    public Callback GoToPageAndWait(Page page) => page == CurrentPage ? Callback.Instant : CurrentPage.GoToAndWait(page);

    void Page.PageEndListener.OnPageEndStart(Page page) => OnPageEndStart(page);

    void Page.PageEndListener.OnPageEndFinish(Page page) => OnPageEndFinish(page);

    /// <summary>For subclasses that react when a page starts to close. The book itself only waits for the end.</summary>
    public virtual void OnPageEndStart(Page page) { }

    /// <summary>
    /// Opens the page that was requested during the move, if any. Only books that were added to the page with <see cref="Page.AddPageEndListener"/> do this. All
    /// others forget the request.
    /// </summary>
    public virtual void OnPageEndFinish(Page page)
    {
        page.RemovePageEndListener(this);
        if (_queuedPage is not { } next) return;
        _queuedPage = null;
        GoToPage(next);
    }

    protected override void LateUpdate()
    {
        // Each step can start or end other moves, so search the lists again every time.
        var clock = Stage.Clock;
        while (FindFinishedTransition(clock) is { } finished)
        {
            _playingTransitions.Remove(finished);
            finished.Starter.CompleteTransition(finished.Transition, finished.Opened);
        }
        while (FindDueMove(clock) is { } due)
        {
            _delayedMoves.Remove(due);
            Begin(due);
        }
    }

    /// <summary>Begins a move after a delay, and at the earliest in the next frame.</summary>
    internal void GoLater(Page from, Page to, bool reverse, float delay)
    {
        if (Node.Stage == null || !Node.IsSwitchedOn())
        {
            Log.Warning($"[Book] '{Node.Name}' is inactive and cannot go to '{to.Node.Name}'");
            from.DropCallback();
            return;
        }
        var clock = Stage.Clock;
        _delayedMoves.Add(new DelayedMove(from, to, reverse, Due: clock.Time + delay, clock.Frame));
    }

    private void Begin(DelayedMove move)
    {
        // Another move has begun during the delay, so this one is refused. Its callback stays with the page until the book leaves it.
        if (InTransition) return;
        var isStillAtPage = move.From == _currentPage;
        if (isStillAtPage) move.From.GoTo(move.To, move.Reverse);
        // The book has already left the page without an animation.
        else move.From.DropCallback();
    }

    /// <summary>Makes the next page the current one. The caller then plays the transitions.</summary>
    internal Move BeginMove(Page from, Page to)
    {
        _latestMove = new Move(from);
        _currentPage = to;
        return _latestMove;
    }

    /// <summary>Sets whether the latest move is still under way. If there was none, the given page counts as its start.</summary>
    internal void SetMoveUnderWay(Page page, bool isUnderWay)
    {
        _latestMove ??= new Move(page);
        _latestMove.IsUnderWay = isUnderWay;
    }

    /// <summary>Completes a transition that has just started after the given time.</summary>
    internal void CompleteLater(Transition transition, Page starter, Page? opened, float seconds) =>
        _playingTransitions.Add(new PlayingTransition(transition, starter, opened, End: Stage.Clock.Time + seconds));

    /// <summary>Ends all moves immediately, with each page in its final place. Their callbacks are never called.</summary>
    private protected virtual void CutMovesShort()
    {
        // Forget everything first, because the calls below notify others, who may start new moves.
        DelayedMove[] delayedMoves = [.. _delayedMoves];
        PlayingTransition[] playingTransitions = [.. _playingTransitions];
        _delayedMoves.Clear();
        _playingTransitions.Clear();
        _queuedPage = null;
        foreach (var playing in playingTransitions) playing.Transition.CleanTransition();
        _latestMove?.IsUnderWay = false;
        foreach (var move in delayedMoves) move.From.DropCallback();
        _latestMove?.From.DropCallback();
    }

    private PlayingTransition? FindFinishedTransition(Clock clock)
    {
        foreach (var playing in _playingTransitions)
        {
            if (clock.Time >= playing.End) return playing;
        }
        return null;
    }

    private DelayedMove? FindDueMove(Clock clock)
    {
        foreach (var move in _delayedMoves)
        {
            if (clock.Frame > move.Frame && clock.Time >= move.Due) return move;
        }
        return null;
    }

    /// <summary>Whether <paramref name="next"/> comes after <paramref name="current"/>.</summary>
    private bool IsPageAfter(Page current, Page next)
    {
        var bothInOrder = GetPages().Where(page => page == current || page == next);
        return bothInOrder.SequenceEqual([current, next]);
    }
}
