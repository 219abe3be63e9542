using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// Shows one of its pages, the nodes directly below it, and moves between them.
/// Switching a book off ends any move and returns it to its default page.
/// </summary>
public partial class Book : GComponent, Page.PageEndListener
{
    private readonly List<Page> _pages = [];
    private Page? _currentPage;

    /// <summary>Whether to stay on the current page the next time the book would return to its default page.</summary>
    private bool _staysOnce;
    private bool _hasOpenedDefaultPage;

    /// <summary>Whether books start on the pages that they were built with instead of their default pages.</summary>
    public static bool Test { get; set; }

    public Page? DefaultPage { get; set; }

    /// <summary>Whether the book only starts on its default page, and stays on the current one when it is switched off.</summary>
    public bool SetDefaultOnFirstShowOnly { get; init; }

    /// <summary>Pages that stay open when the book is switched off. From any other page, it returns to the default page.</summary>
    public IReadOnlyList<Page> DefaultChangeExcludedPages { get; init; } = [];

    /// <summary>The current page. During a move, this is already the new one.</summary>
    public Page CurrentPage
    {
        get
        {
            if (_currentPage.IfAlive() == null) Initialize();
            return _currentPage.IfAlive() ?? throw new InvalidOperationException($"{Node.Name} has no active pages that can be transitioned from.");
        }
    }

    private List<Page> Pages
    {
        get
        {
            if (_pages.Count == 0) CollectPages();
            _pages.RemoveAll(static page => page.IsDestroyed);
            return _pages;
        }
    }

    /// <summary>All pages, in the order of the nodes.</summary>
    public IReadOnlyList<Page> GetPages() => Pages;

    /// <summary>Does the same as <see cref="GetPages"/>.</summary>
    public IReadOnlyList<Page> FindPages() => Pages;

    /// <summary>Returns all books below this one.</summary>
    public List<Book> GetBooks() => [.. Node.AllBelow<Book>(onlyActive: false).Where(book => book != this)];

    /// <summary>Returns the books below this one that count as screens, so not <see cref="MicroBook"/> and <see cref="MicroPopupBook"/>.</summary>
    /// <param name="relevant">Only selects this method. Its value has no effect.</param>
    public List<Book> GetBooks(bool relevant) => [.. GetBooks().Where(static book => book is not (MicroBook or MicroPopupBook))];

    /// <summary>The page that contains this book.</summary>
    public Page? GetParentPage() => this.GetComponentInParents<Page>();

    internal bool IsAt(Page page) => _currentPage == page;

    // The following methods change pages without an animation.

    /// <summary>Switches this page on and the others off. <see cref="CurrentPage"/> doesn't change.</summary>
    public void SetPage(Page page)
    {
        if (IsMoving) CutMovesShort();
        page.Node.Active = true;
        foreach (var other in Pages)
        {
            if (other != page) other.Node.Active = false;
        }
    }

    /// <summary>Sets only <see cref="CurrentPage"/>, without showing the page.</summary>
    public void SetCurrentPage(Page page) => _currentPage = page;

    /// <summary>Shows a page and makes it the current one.</summary>
    public void OpenPage(Page page)
    {
        SetPage(page);
        SetCurrentPage(page);
    }

    /// <summary>Opens a page and stays on it the next time the book would return to its default page.</summary>
    public void SetPageOnShow(Page page)
    {
        OpenPage(page);
        _staysOnce = true;
    }

    /// <summary>Calls <see cref="SetPageOnShow"/> with the default page, if there is one.</summary>
    public void SetDefaultOnShow()
    {
        if (DefaultPage != null) SetPageOnShow(DefaultPage);
    }

    /// <summary>Shows the pages that contain this book, so that it becomes visible.</summary>
    public void Show()
    {
        if (Node.IsSwitchedOn()) return;
        foreach (var page in this.GetComponentsInParents<Page>()) page.GetBook()?.SetPage(page);
    }

    void Page.PageEndListener.OnPageEndStart(Page page) => OnPageEndStart(page);

    void Page.PageEndListener.OnPageEndFinish(Page page) => OnPageEndFinish(page);

    protected override void Awake()
    {
        if (!Test) ReturnToDefaultPage();
    }

    protected override void Start() => Initialize();

    protected override void OnDisable()
    {
        if (IsMoving) CutMovesShort();
        ReturnToDefaultPage();
    }

    /// <summary>Sets the current page to the one that is switched on.</summary>
    protected virtual void Initialize()
    {
        foreach (var page in Pages)
        {
            if (page.Node.IsSwitchedOn()) _currentPage = page;
        }
    }

    private protected virtual void CollectPages()
    {
        foreach (var child in Node.Children)
        {
            if (child.Get<Page>() is { } page) Add(page);
        }
    }

    /// <summary>Adds a page that was created after the others.</summary>
    internal void Adopt(Page page)
    {
        if (!Pages.Contains(page)) Add(page);
    }

    private void Add(Page page)
    {
        _pages.Add(page);
        page.Book = this;
    }

    private void ReturnToDefaultPage()
    {
        var defaultPage = DefaultPage.IfAlive();
        if (defaultPage == null) return;
        if (SetDefaultOnFirstShowOnly && _hasOpenedDefaultPage) return;
        if (_currentPage != null && DefaultChangeExcludedPages.Contains(_currentPage)) return;
        if (_staysOnce)
        {
            _staysOnce = false;
            return;
        }
        OpenPage(defaultPage);
        _hasOpenedDefaultPage = true;
    }
}

/// <summary>A small book within a screen, which doesn't count as a screen of its own.</summary>
internal sealed class MicroBook : Book;
