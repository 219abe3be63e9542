namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// The page that was last requested during a move. The book goes there after the move, but only if it was added to the page that it leaves, with
/// <see cref="Page.AddPageEndListener"/>. All other books forget the request.
/// </summary>
public partial class Book
{
    private Page? _queuedPage;

    /// <summary>For subclasses that react when a page starts to close.</summary>
    public virtual void OnPageEndStart(Page page) { }

    /// <summary>Goes to the page that was requested during the move, if any.</summary>
    public virtual void OnPageEndFinish(Page page)
    {
        page.RemovePageEndListener(this);
        if (_queuedPage is not { } next) return;
        _queuedPage = null;
        GoToPage(next);
    }
}
