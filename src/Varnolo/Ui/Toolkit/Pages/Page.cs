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
    private Callback? _callback;
    private Book? _book;

    /// <summary>How long the book waits before it leaves this page, in seconds.</summary>
    public float Delay { get; set; }

    /// <summary>Whether the page stays switched on after the book has left it.</summary>
    public bool KeepEnabled { get; set; }

    /// <summary>Called when the book has opened this page or, after a reversed transition, when it has left this page.</summary>
    public Action? OnPageShown { get; set; }

    /// <summary>Called when the book starts to leave this page, or to open it with a separate in transition.</summary>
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

    public void GoTo(bool reverse) => GetBook()?.GoToPage(this, reverse);

    /// <summary>Moves the book from this page to another one, after this page's delay.</summary>
    public void GoTo(Page newPage) => GoTo(newPage, false, Delay);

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

    /// <summary>Shows this page in its book without an animation.</summary>
    public void Set() => GetBook()?.SetPageOnShow(this);

    /// <summary>Shows the book's default page without an animation.</summary>
    public void SetDefault() => GetBook()?.SetDefaultOnShow();

    public bool IsShowing() => Book is { } book ? book.IsAt(this) : Node.ActiveInTree;

    public bool IsBookInTransition() => Book is { InTransition: true };

    public void SetBookInTransition(bool inTransition)
    {
        if (Book is { } book) book.InTransition = inTransition;
    }

    public void Deactivate() => Node.Active = false;

    public void PageShown() => OnPageShown.Raise(nameof(Page));

    /// <summary>Shows this page in all books that contain it, from the outside in. Only the outermost and the innermost are animated.</summary>
    public void Show(bool skipFirstTransition = false) => ShowIn(BooksAbove, skipFirstTransition, static (book, page) => book.SetPageOnShow(page));

    /// <summary>Like <see cref="Show"/>, but starts inside the outermost book that already shows a page containing this one.</summary>
    public void NewShow(bool skipFirstTransition = false)
    {
        // Sorted from the inside out.
        var books = BooksAbove;
        var pages = Node.GetComponentsInParents<Page>();
        var outermostOpenIndex = books.FindLastIndex(book => pages.Contains(book.CurrentPage));
        var booksToOpen = outermostOpenIndex > 0 ? books[..outermostOpenIndex] : books;
        ShowIn(booksToOpen, skipFirstTransition, static (book, page) => book.OpenPage(page));
    }

    public void AddPageBeginListener(PageBeginListener listener) => _beginListeners.AddOnce(listener);

    public void RemovePageBeginListener(PageBeginListener listener) => _beginListeners.Remove(listener);

    public void AddPageEndListener(PageEndListener listener) => _endListeners.AddOnce(listener);

    public void RemovePageEndListener(PageEndListener listener) => _endListeners.Remove(listener);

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

    // Starts above the page's own node, because a book on that node contains other pages.
    private List<Book> BooksAbove => Node.Parent?.GetComponentsInParents<Book>() ?? [];

    private void ShowIn(List<Book> books, bool skipFirstTransition, Action<Book, Page> openPage)
    {
        if (books.Count == 0) return;
        var innermost = books[0];
        var outermost = books[^1];
        if (innermost == outermost)
        {
            if (!IsShowing()) innermost.GoToPage(this);
            return;
        }
        foreach (var book in books[1..^1])
        {
            var page = GetContainingPage(book);
            if (!page.IsShowing()) book.SetPageOnShow(page);
        }

        var outermostPage = GetContainingPage(outermost);
        if (skipFirstTransition)
        {
            openPage(innermost, this);
            outermost.GoToPage(outermostPage);
        }
        else if (outermostPage.IsShowing()) innermost.GoToPage(this);
        else outermost.GoToPageAndWait(outermostPage).Then(() => innermost.GoToPage(this));
    }

    /// <summary>Returns the page of a book that contains this page, or this page itself.</summary>
    private Page GetContainingPage(Book book) => Node.GetComponentsInParents<Page>(book.Node)[^1];
}
