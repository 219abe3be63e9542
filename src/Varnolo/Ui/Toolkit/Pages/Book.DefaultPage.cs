using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The default page. A book starts on it and returns to it whenever it is switched off, with the exceptions below.</summary>
public partial class Book
{
    private bool _hasOpenedDefaultPage;

    /// <summary>Whether to skip the next return to the default page.</summary>
    private bool _staysOnce;

    /// <summary>For looking at a single page during development: whether all books start on the pages that they were built with.</summary>
    public static bool Test { get; set; }

    /// <summary>The page to return to, or null if the book always stays where it is.</summary>
    public Page? DefaultPage { get; set; }

    /// <summary>Whether the book only starts on its default page and never returns to it.</summary>
    public bool SetDefaultOnFirstShowOnly { get; init; }

    /// <summary>Pages from which the book doesn't return.</summary>
    public IReadOnlyList<Page> DefaultChangeExcludedPages { get; init; } = [];

    /// <summary>Opens a page without an animation. The book doesn't return from it the next time that it is switched off.</summary>
    public void SetPageOnShow(Page page)
    {
        OpenPage(page);
        _staysOnce = true;
    }

    protected override void Awake()
    {
        if (!Test) ReturnToDefaultPage();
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
