using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A screen, or part of one. Its <see cref="Book"/> shows one page at a time.</summary>
public sealed partial class Page : GComponent
{
    /// <summary>Notified when the book starts to open a page, and when it has arrived.</summary>
    public interface PageBeginListener
    {
        void OnPageBeginStart(Page page);
        void OnPageBeginFinish(Page page);
    }

    /// <summary>Notified when the book starts to leave a page, and when it has left.</summary>
    public interface PageEndListener
    {
        void OnPageEndStart(Page page);
        void OnPageEndFinish(Page page);
    }

    private readonly ListenerList<PageBeginListener> _beginListeners = new(nameof(Page));
    private readonly ListenerList<PageEndListener> _endListeners = new(nameof(Page));

    /// <summary>Called when the book has left this page for the one that was passed to <see cref="GoToAndWait"/>.</summary>
    private Callback? _callback;
    private Book? _book;

    /// <summary>How long the book waits before it leaves this page, in seconds.</summary>
    public float Delay { get; set; }

    /// <summary>Whether the page stays switched on after the book has left it.</summary>
    public bool KeepEnabled { get; set; }

    /// <summary>Called when a transition that isn't reversed has opened this page, and when a reversed one has left it.</summary>
    public Action? OnPageShown { get; set; }

    /// <summary>Called when a transition of this page starts: to leave it or, if it has an in transition of its own, to open it.</summary>
    public Action? OnPageChanged { get; set; }

    /// <summary>The book that contains this page, or null. It stays the same while a transition moves the page to another node.</summary>
    public Book? Book { get => _book ?? Node.Parent?.Get<Book>(); internal set => _book = value; }

    /// <summary>Returns the book, after adding this page to it if necessary. Logs an error if there is no book.</summary>
    public Book? GetBook()
    {
        if (_book != null) return _book;
        if (Book is { } book) book.Adopt(this);
        else Log.Error($"Object {CoreU.GetScenePath(Node)} does not have a Book component");
        return _book;
    }

    // Methods without another page as a parameter open this one.

    /// <summary>Opens this page in its book. The request is refused while the book is moving.</summary>
    public Callback GoTo()
    {
        if (GetIdleBook() is { } book) return book.GoToPageAndWait(this);
        Log.Warning("Unable to switch to page, book in transition");
        return Callback.Null;
    }

    /// <summary>Like <see cref="GoTo()"/>, but without an animation if the book isn't visible.</summary>
    public Callback VisibleGoTo()
    {
        if (GetIdleBook() is not { } book)
        {
            Log.Error("Unable to switch to page, book in transition");
            return Callback.Null;
        }
        if (book.Node.IsSwitchedOn()) return book.GoToPageAndWait(this);
        Set();
        return Callback.Instant;
    }

    /// <summary>Opens this page in its book. While the book is moving, the request is queued.</summary>
    /// <param name="reverse">Whether to play the transition backward.</param>
    public void GoTo(bool reverse) => GetBook()?.GoToPage(this, reverse);

    /// <summary>Opens this page in its book without an animation.</summary>
    public void Set() => GetBook()?.SetPageOnShow(this);

    /// <summary>Opens this page and all pages that contain it, from the outside in. Only the outermost and the innermost book are animated.</summary>
    /// <param name="skipFirstTransition">Whether to animate only the outermost book, and have this page open already when it appears.</param>
    public void Show(bool skipFirstTransition = false) => ShowIn(BooksAbove, skipFirstTransition, static (book, page) => book.SetPageOnShow(page));

    /// <summary>Like <see cref="Show"/>, but starts inside the outermost book that already shows a page containing this one.</summary>
    public void NewShow(bool skipFirstTransition = false)
    {
        var books = BooksAbove;
        var pages = Node.GetComponentsInParents<Page>();
        var outermostOpenIndex = books.FindLastIndex(book => pages.Contains(book.CurrentPage));
        var booksToOpen = outermostOpenIndex > 0 ? books[..outermostOpenIndex] : books;
        ShowIn(booksToOpen, skipFirstTransition, static (book, page) => book.OpenPage(page));
    }

    // The following methods leave this page for another one.

    /// <summary>Leaves this page after its <see cref="Delay"/>.</summary>
    public void GoTo(Page newPage) => GoTo(newPage, reverse: false, Delay);

    public void GoTo(Page newPage, bool reverse, float delay) => GetBook()?.GoLater(this, newPage, reverse, delay);

    /// <summary>Like <see cref="GoTo(Page)"/>, but returns a callback for the arrival. Another request before the move replaces the callback.</summary>
    public Callback GoToAndWait(Page page)
    {
        DropCallback();
        var callback = new Callback();
        _callback = callback;
        GoTo(page);
        return callback;
    }

    /// <summary>Returns the book to its default page.</summary>
    public Callback Hide() => GetBook()?.GoToDefaultAndWait() ?? Callback.Null;

    /// <summary>Returns the book to its default page without an animation.</summary>
    public void SetDefault() => GetBook()?.SetDefaultOnShow();

    /// <summary>Whether this is the current page of its book. During a move, that is the page that is being opened.</summary>
    public bool IsShowing() => Book is { } book ? book.IsAt(this) : Node.ActiveInTree;

    public bool IsBookInTransition() => Book is { InTransition: true };

    /// <summary>Called by a transition when it has put this page back in its place.</summary>
    public void SetBookInTransition(bool inTransition) => Book?.SetMoveUnderWay(inTransition);

    /// <summary>Called by a transition that has left this page.</summary>
    public void Deactivate() => Node.Active = false;

    /// <summary>Called by a transition at its end. Calls <see cref="OnPageShown"/>.</summary>
    public void PageShown() => OnPageShown.Raise(nameof(Page));

    public void AddPageBeginListener(PageBeginListener listener) => _beginListeners.AddOnce(listener);

    public void RemovePageBeginListener(PageBeginListener listener) => _beginListeners.Remove(listener);

    public void AddPageEndListener(PageEndListener listener) => _endListeners.AddOnce(listener);

    public void RemovePageEndListener(PageEndListener listener) => _endListeners.Remove(listener);

    // Each transition calls these four methods at its start and end.

    public void TriggerPageBeginStartListeners() => _beginListeners.Notify(this, static (listener, page) => listener.OnPageBeginStart(page));

    public void TriggerPageBeginFinishListeners() => _beginListeners.Notify(this, static (listener, page) => listener.OnPageBeginFinish(page));

    public void TriggerPageEndStartListeners() => _endListeners.Notify(this, static (listener, page) => listener.OnPageEndStart(page));

    public void TriggerPageEndFinishListeners() => _endListeners.Notify(this, static (listener, page) => listener.OnPageEndFinish(page));

    /// <summary>Releases the caller that is waiting for a move that won't finish.</summary>
    internal void DropCallback()
    {
        var callback = _callback;
        _callback = null;
        callback?.Settle();
    }

    /// <summary>Returns the book, or null if it is moving and refuses other moves.</summary>
    private Book? GetIdleBook() => GetBook() is { InTransition: false } book ? book : null;

    /// <summary>All books that contain this page, from the inside out. A book on the page's own node contains other pages.</summary>
    private List<Book> BooksAbove => Node.Parent?.GetComponentsInParents<Book>() ?? [];

    /// <param name="books">The books in which to open pages, from the inside out.</param>
    /// <param name="setPage">Opens this page in the innermost book without an animation.</param>
    private void ShowIn(List<Book> books, bool skipFirstTransition, Action<Book, Page> setPage)
    {
        if (books.Count == 0) return;
        var innermost = books[0];
        if (books.Count == 1)
        {
            if (!IsShowing()) innermost.GoToPage(this);
            return;
        }

        // The books between the two change without an animation.
        foreach (var book in books[1..^1])
        {
            var page = GetContainingPage(book);
            if (!page.IsShowing()) book.SetPageOnShow(page);
        }

        var outermost = books[^1];
        var outermostPage = GetContainingPage(outermost);
        if (skipFirstTransition)
        {
            setPage(innermost, this);
            outermost.GoToPage(outermostPage);
        }
        else if (outermostPage.IsShowing()) innermost.GoToPage(this);
        else outermost.GoToPageAndWait(outermostPage).Then(() => innermost.GoToPage(this));
    }

    /// <summary>Returns the page of a book that contains this page, or this page itself.</summary>
    private Page GetContainingPage(Book book) => Node.GetComponentsInParents<Page>(book.Node)[^1];
}
