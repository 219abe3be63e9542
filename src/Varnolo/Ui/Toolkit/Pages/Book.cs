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
    }

    /// <summary>Returns all pages in the order of the nodes. Searches for them when it is first called.</summary>
    public IReadOnlyList<Page> GetPages()
    {
        if (_pages.Count == 0) CollectPages();
        _pages.RemoveAll(static page => page.IsDestroyed);
        return _pages;
    }

    internal bool IsAt(Page page) => _currentPage == page;

    /// <summary>Opens a page without an animation.</summary>
    public void OpenPage(Page page)
    {
        SetPage(page);
        SetCurrentPage(page);
    }

    /// <summary>Only switches a page on and the others off. To make it the <see cref="CurrentPage"/>, too, call <see cref="OpenPage"/>.</summary>
    public void SetPage(Page page)
    {
        if (IsMoving) CutMovesShort();
        page.Node.Active = true;
        foreach (var other in GetPages())
        {
            if (other != page) other.Node.Active = false;
        }
    }

    /// <summary>Only changes <see cref="CurrentPage"/>. To switch the page on, too, call <see cref="OpenPage"/>.</summary>
    public void SetCurrentPage(Page page) => _currentPage = page;

    protected override void Awake()
    {
        var staysOnBuiltPage = Test;
        if (!staysOnBuiltPage) ReturnToDefaultPage();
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

    /// <summary>Adds a page that was created after the others.</summary>
    internal void Adopt(Page page)
    {
        if (!GetPages().Contains(page)) Add(page);
    }

    private void Add(Page page)
    {
        _pages.Add(page);
        page.Book = this;
    }
}
