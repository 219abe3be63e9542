using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The moves between pages. The book updates them, so they end when the book is switched off, but not when one of its pages is.</summary>
public partial class Book
{
    /// <summary>A requested move that hasn't begun yet, because of the page's delay.</summary>
    /// <param name="Due">The time at which it begins.</param>
    /// <param name="Frame">The frame of the request. The move begins in a later one.</param>
    private sealed record Request(Page From, Page To, bool Reverse, double Due, long Frame);

    /// <summary>A transition that is playing. A move has one for both pages, or one for each.</summary>
    /// <param name="Page">The page that started the transition.</param>
    /// <param name="To">The page that is opened, or null if the transition only animates the page that is left.</param>
    /// <param name="End">The time at which the transition is over.</param>
    private sealed record Run(Transition Transition, Page Page, Page? To, double End);

    private readonly List<Request> _requests = [];
    private readonly List<Run> _runs = [];

    /// <summary>The page to open after the current move.</summary>
    private Page? _queuedPage;

    /// <summary>The page that the latest move has left. It holds the callback for the arrival.</summary>
    private Page? _leavingPage;

    /// <summary>Set when a move begins, and cleared when its first transition has put the pages back in their places.</summary>
    private bool _isMoveUnderWay;

    /// <summary>The number of moves so far. It tells a move that has been cut short from a later one.</summary>
    private int _moveNumber;

    /// <summary>Whether the book is moving, including all parts of the animation. Until it has arrived, other moves are queued or rejected.</summary>
    public bool InTransition => _isMoveUnderWay || _runs.Count > 0;

    /// <summary>Whether the book is moving or about to move.</summary>
    internal bool IsMoving => InTransition || _requests.Count > 0;

    /// <summary>Goes to a page: forward if it comes after the current one, otherwise backward. During a move, only the last request is kept.</summary>
    public void GoToPage(Page page) => GoToPage(page, reverse: !IsPageAfter(CurrentPage, page));

    /// <param name="reverse">Whether to play the transition backward.</param>
    public void GoToPage(Page page, bool reverse)
    {
        if (page == CurrentPage) return;
        if (InTransition) _queuedPage = page;
        else CurrentPage.GoTo(page, reverse);
    }

    /// <summary>Goes to the default page, if there is one.</summary>
    public void GoToDefault()
    {
        if (DefaultPage != null) GoToPage(DefaultPage);
    }

    /// <summary>Goes to a page, always forward. The returned callback is called on arrival.</summary>
    public Callback GoToPageAndWait(Page page) => page == CurrentPage ? Callback.Instant : CurrentPage.GoToAndWait(page);

    public Callback GoToDefaultAndWait() => DefaultPage == null ? Callback.Null : GoToPageAndWait(DefaultPage);

    /// <summary>Goes to the first page that has a component of this type.</summary>
    public void GoToPageWith<T>() where T : class => GoToPage(FindPageWith<T>());

    public Callback GoToPageWithAndWait<T>() where T : class => GoToPageAndWait(FindPageWith<T>());

    /// <summary>For subclasses that react when a page starts to close. The book itself only waits for the end.</summary>
    public virtual void OnPageEndStart(Page page) { }

    /// <summary>
    /// Opens the page that was requested during the move, if any. This is only called if the book was added to the page's listeners with
    /// <see cref="Page.AddPageEndListener"/>.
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
        while (FindFinishedRun(clock) is { } run)
        {
            _runs.Remove(run);
            run.Page.CompleteTransition(run.Transition, run.To);
        }
        while (FindDueRequest(clock) is { } request)
        {
            _requests.Remove(request);
            Begin(request);
        }
    }

    private void Begin(Request request)
    {
        // A request that is due during another move is lost. Its callback is called when the book next leaves the page.
        if (InTransition) return;
        if (request.From == _currentPage) request.From.GoTo(request.To, request.Reverse);
        // The book has already left the page without an animation.
        else request.From.DropCallback();
    }

    private Run? FindFinishedRun(Clock clock)
    {
        foreach (var run in _runs)
        {
            if (clock.Time >= run.End) return run;
        }
        return null;
    }

    private Request? FindDueRequest(Clock clock)
    {
        foreach (var request in _requests)
        {
            if (clock.Frame > request.Frame && clock.Time >= request.Due) return request;
        }
        return null;
    }

    /// <summary>Registers the start of a move. Returns its number, which <see cref="IsUnderWay"/> expects.</summary>
    internal int BeginMove(Page from, Page to)
    {
        _leavingPage = from;
        _currentPage = to;
        _isMoveUnderWay = true;
        _moveNumber++;
        return _moveNumber;
    }

    /// <summary>Whether this move is still in progress, and hasn't been cut short.</summary>
    internal bool IsUnderWay(int move) => _isMoveUnderWay && move == _moveNumber;

    internal void SetMoveUnderWay(bool isUnderWay) => _isMoveUnderWay = isUnderWay;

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
        _requests.Add(new Request(from, to, reverse, Due: clock.Time + delay, clock.Frame));
    }

    /// <summary>Completes a transition after the given time.</summary>
    internal void CompleteLater(Transition transition, Page page, Page? to, float seconds) =>
        _runs.Add(new Run(transition, page, to, End: Stage.Clock.Time + seconds));

    /// <summary>Ends the current move and all requested ones immediately, with each page in its final place. Their callbacks are never called.</summary>
    private protected virtual void CutMovesShort()
    {
        Request[] requests = [.. _requests];
        Run[] runs = [.. _runs];
        _requests.Clear();
        _runs.Clear();
        _queuedPage = null;
        foreach (var run in runs) run.Transition.CleanTransition();
        _isMoveUnderWay = false;
        foreach (var request in requests) request.From.DropCallback();
        _leavingPage?.DropCallback();
    }

    /// <summary>Whether <paramref name="next"/> comes after <paramref name="current"/>.</summary>
    private bool IsPageAfter(Page current, Page next)
    {
        var currentIndex = Pages.IndexOf(current);
        var nextIndex = Pages.IndexOf(next);
        return currentIndex >= 0 && currentIndex < nextIndex;
    }

    private Page FindPageWith<T>() where T : class =>
        Pages.Find(static page => page.Node.Get<T>() != null) ?? throw new InvalidOperationException("No page with specified component");
}
