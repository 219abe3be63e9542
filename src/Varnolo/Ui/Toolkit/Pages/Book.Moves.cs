using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// How the book gets from page to page. All that is under way is kept here and moved on by the book itself, so that it
/// ends with the book and never with one of its pages.
/// </summary>
public partial class Book
{
    /// <summary>A move that somebody asked for and that has not begun.</summary>
    private sealed record Request(Page From, Page To, bool Reverse, double Due, long Frame);

    /// <summary>One run of a transition.</summary>
    private sealed record Run(Transition Transition, Page Page, Page? To, double End);

    private readonly List<Request> _requests = [];
    private readonly List<Run> _runs = [];
    private Page? _queuedPage;
    private Page? _leaving;
    private bool _inTransition;
    private int _move;

    /// <summary>Whether the book is on its way, with any part of the motion. Until it has arrived, it refuses to go elsewhere.</summary>
    public bool InTransition { get => _inTransition || _runs.Count > 0; internal set => _inTransition = value; }

    /// <summary>Whether it moves or will do so in a moment.</summary>
    internal bool IsMoving => InTransition || _requests.Count > 0;

    /// <summary>Forward to a later page, backward to an earlier one. During a move only the last wish is kept.</summary>
    public void GoToPage(Page page) => GoToPage(page, reverse: !IsPageAfter(CurrentPage, page));

    public void GoToPage(Page page, bool reverse)
    {
        if (page == CurrentPage) return;
        if (InTransition) _queuedPage = page;
        else CurrentPage.GoTo(page, reverse);
    }

    public void GoToDefault()
    {
        if (DefaultPage != null) GoToPage(DefaultPage);
    }

    /// <summary>Always forward.</summary>
    public Callback GoToPageAndWait(Page page) => page == CurrentPage ? Callback.Instant : CurrentPage.GoToAndWait(page);

    public Callback GoToDefaultAndWait() => DefaultPage == null ? Callback.Null : GoToPageAndWait(DefaultPage);

    public void GoToPageWith<T>() where T : class => GoToPage(FindPageWith<T>());

    public Callback GoToPageWithAndWait<T>() where T : class => GoToPageAndWait(FindPageWith<T>());

    public virtual void OnPageEndStart(Page page) { }

    /// <summary>Goes on to the page that was asked for meanwhile, if the book was told to listen to the one that it has left.</summary>
    public virtual void OnPageEndFinish(Page page)
    {
        page.RemovePageEndListener(this);
        if (_queuedPage is not { } next) return;
        _queuedPage = null;
        GoToPage(next);
    }

    protected override void LateUpdate()
    {
        var clock = Stage.Clock;
        for (var i = 0; i < _runs.Count; i++)
        {
            if (_runs[i] is var run && clock.Time < run.End) continue;
            // What follows may end or begin any of them.
            _runs.RemoveAt(i);
            run.Page.CompleteTransition(run.Transition, run.To);
            i = -1;
        }
        for (var i = 0; i < _requests.Count; i++)
        {
            var request = _requests[i];
            if (clock.Frame <= request.Frame || clock.Time < request.Due) continue;
            _requests.RemoveAt(i);
            // Meanwhile somebody may have left the page in another way.
            if (InTransition || request.From == _currentPage) request.From.GoTo(request.To, request.Reverse);
            else request.From.DropCallback();
            i = -1;
        }
        if (!IsMoving) OnMoved(hasArrived: true);
    }

    /// <summary>Told in every frame in which the book rests, and when somebody stops it on its way.</summary>
    private protected virtual void OnMoved(bool hasArrived) { }

    /// <summary>Answers a number by which <see cref="IsUnderWay"/> knows the move.</summary>
    internal int BeginMove(Page from, Page to)
    {
        _leaving = from;
        _currentPage = to;
        _inTransition = true;
        return ++_move;
    }

    internal bool IsUnderWay(int move) => _inTransition && move == _move;

    /// <summary>Begins a move in a later frame.</summary>
    internal void GoLater(Page from, Page to, bool reverse, float delay)
    {
        if (Node.Stage is not { Clock: var clock } || !Node.IsSwitchedOn())
        {
            Log.Warning($"[Book] '{Node.Name}' is switched off and cannot go to '{to.Node.Name}'");
            from.DropCallback();
        }
        else _requests.Add(new(from, to, reverse, clock.Time + delay, clock.Frame));
    }

    internal void Begin(Transition transition, Page page, Page? to, float seconds) =>
        _runs.Add(new(transition, page, to, Stage.Clock.Time + seconds));

    /// <summary>Stops everything where it would have ended. Handles stay silent.</summary>
    private void EndMoves()
    {
        if (!IsMoving) return;
        Request[] requests = [.. _requests];
        Run[] runs = [.. _runs];
        _requests.Clear();
        _runs.Clear();
        _queuedPage = null;
        foreach (var run in runs) run.Transition.CleanTransition();
        InTransition = false;
        foreach (var request in requests) request.From.DropCallback();
        _leaving?.DropCallback();
        OnMoved(hasArrived: false);
    }

    private bool IsPageAfter(Page page, Page other)
    {
        var first = Pages.IndexOf(page);
        var second = Pages.IndexOf(other);
        return first >= 0 && first < second;
    }

    private Page FindPageWith<T>() where T : class =>
        Pages.Find(static page => page.Node.Get<T>() != null) ?? throw new InvalidOperationException("No page with specified component");
}
