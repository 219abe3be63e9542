using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Gives the page on its node an ID, by which it can be found anywhere.</summary>
internal sealed class PageLink(string pageLinkId) : GComponent
{
    public string PageLinkId => pageLinkId;

    public Page? Page => Node.Get<Page>();

    /// <param name="below">The node to search, with everything below it.</param>
    public static Page? GetPage(Stagenode below, string pageLinkId) =>
        below.AllBelow<PageLink>(onlyActive: false).FirstOrDefault(link => link.PageLinkId == pageLinkId)?.Page;
}

/// <summary>Plays the animation on its node some time after the request has been completed.</summary>
internal sealed class InitialPanelDisplay(float initialPanelDelay) : Stagelet
{
    public void OnAnalyticRequestCompleted() => Callback.After(initialPanelDelay).Then(() => Node.Get<Animatable>()?.Play());
}
