using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Gives the page on its node an ID, so that it can be found from anywhere.</summary>
internal sealed class PageLink(string pageLinkId) : GComponent
{
    public string PageLinkId => pageLinkId;

    public Page? Page => Node.Get<Page>();

    /// <param name="root">The node to search, with everything below it.</param>
    public static Page? GetPage(Stagenode root, string pageLinkId) =>
        root.AllBelow<PageLink>(onlyActive: false).FirstOrDefault(link => link.PageLinkId == pageLinkId)?.Page;
}
