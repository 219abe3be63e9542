using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Shows one of its pages, the nodes directly below it, and moves between them.</summary>
public partial class Book : GComponent, Page.PageEndListener
{
    private readonly List<Page> _pages = [];
    private Page? _currentPage;

    /// <summary>The current page. During a move, this is already the new one.</summary>
    public Page CurrentPage
    {
        get
        {
            if (_currentPage.IfAlive() == null) Initialize();
            return _currentPage.IfAlive() ?? throw new InvalidOperationException($"{Node.Name} has no active pages that can be transitioned from.");
        }
        internal set => _currentPage = value;
    }

    /// <summary>Returns all pages in the order of the nodes. Searches for them when it is first called.</summary>
    public IReadOnlyList<Page> GetPages()
    {
        if (_pages.Count == 0) CollectPages();
        _pages.RemoveAll(static page => page.IsDestroyed);
        return _pages;
    }

    internal bool IsAt(Page page) => _currentPage == page;

    /// <summary>Opens a page without an animation, even while the book is moving.</summary>
    public void OpenPage(Page page)
    {
        SwitchOnOnly(page);
        _currentPage = page;
    }

    /// <summary>Switches a page on and all others off. Ends the book's moves, but doesn't change the <see cref="CurrentPage"/>.</summary>
    internal void SwitchOnOnly(Page page)
    {
        if (IsMoving) CutMovesShort();
        page.Node.Active = true;
        foreach (var other in GetPages())
        {
            if (other != page) other.Node.Active = false;
        }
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
        foreach (var page in GetPages())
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

    /// <summary>Adds a page if it was created after the others.</summary>
    internal void AddIfMissing(Page page)
    {
        if (!GetPages().Contains(page)) Add(page);
    }

    private void Add(Page page)
    {
        _pages.Add(page);
        page.Book = this;
    }
}
