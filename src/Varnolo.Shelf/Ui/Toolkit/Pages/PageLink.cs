using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Names the page on its node, so that others find it wherever it lies.</summary>
internal sealed class PageLink(string pageLinkId) : GComponent
{
    public string PageLinkId => pageLinkId;

    public Page? Page => Node.Get<Page>();

    /// <param name="below">Where to look.</param>
    public static Page? GetPage(Stagenode below, string pageLinkId) =>
        below.AllBelow<PageLink>(onlyActive: false).FirstOrDefault(link => link.PageLinkId == pageLinkId)?.Page;
}

/// <summary>Plays the animation on its node a while after its name is called.</summary>
internal sealed class InitialPanelDisplay(float initialPanelDelay) : Stagelet
{
    public void OnAnalyticRequestCompleted() => Callback.After(initialPanelDelay).Then(() => Node.Get<Animatable>()?.Play());
}
