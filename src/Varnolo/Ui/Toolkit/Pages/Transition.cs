using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Marks a transition's template, and names the two nodes that hold the pages while it plays.</summary>
internal sealed class TransitionStagemold : Stagelet
{
    /// <summary>Holds the page that is visible at the start of the clip.</summary>
    public required Stagenode StartHost { get; init; }

    /// <summary>Holds the page that is visible at the end of the clip.</summary>
    public required Stagenode EndHost { get; init; }
}

/// <summary>
/// An animation from one page to another. While its clip plays, both pages are moved to a temporary node. Afterwards they return to their places. Every move
/// uses its own copy of the transition.
/// </summary>
/// <param name="template">Builds a node that carries a <see cref="TransitionStagemold"/>.</param>
public sealed class Transition(Clip animation, Stagemold template, float speed = 1)
{
    /// <summary>A page and its place in the tree.</summary>
    private sealed record Place(Page Page, Stagenode? Parent, int Index);

    /// <summary>The places to which the pages return. If the pages have separate transitions, each transition has only one of them.</summary>
    private Place? _leftPlace, _openedPlace;

    /// <summary>Carries the pages while the transition plays.</summary>
    private Stagenode? _carrier;

    /// <summary>Whether the clip plays backward.</summary>
    public bool IsReversed { get; internal set; }

    public float Length => animation.Duration;

    public bool IsInTransition => _carrier != null;

    internal Page? LeftPage => _leftPlace?.Page;

    internal Page? OpenedPage => _openedPlace?.Page;

    public Transition Clone() => (Transition)MemberwiseClone();

    public void Play(Page? fromPage, Page? toPage)
    {
        if (IsInTransition) return;
        var anyPage = fromPage ?? toPage;
        var carrier = template.Instantiate(anyPage!.Node.Parent!);
        _carrier = carrier;
        var hosts = carrier.GetBelow<TransitionStagemold>(onlyActive: false)!;
        // A reversed clip starts at its end, so the pages swap their hosts.
        _leftPlace = MoveToHost(fromPage, IsReversed ? hosts.EndHost : hosts.StartHost);
        _openedPlace = MoveToHost(toPage, IsReversed ? hosts.StartHost : hosts.EndHost);
        OpenedPage?.Node.Active = true;
        PlayAnimation(carrier);
    }

    public void PlayAnimation(Stagenode transitionObject)
    {
        var player = transitionObject.Get<ClipPlayer>() ?? transitionObject.Add<ClipPlayer>();
        player.Play(animation, IsReversed ? -speed : speed);
    }

    /// <summary>Returns the pages to their places, whether or not the animation has finished, and switches off the one that was left.</summary>
    internal void PutPagesBack()
    {
        var carrier = _carrier;
        _carrier = null;
        // Each page knows its position among the nodes that were there when it was moved, so the one that was moved last returns first.
        var places = new[] { _openedPlace, _leftPlace }.OfType<Place>().Where(static place => !place.Page.IsDestroyed).ToArray();
        // Both pages must be back before either can return to its position among its siblings.
        foreach (var place in places) place.Page.Node.SetParent(place.Parent.IfAlive(), keepWorldPlace: false);
        foreach (var place in places) place.Page.Node.SiblingIndex = place.Index;
        if (LeftPage.IfAlive() is { KeepEnabled: false } leftPage) leftPage.Node.Active = false;
        carrier?.Destroy();
    }

    /// <summary>Notifies the page at the end of the clip. If the clip was reversed, that is the page that was left.</summary>
    internal void ReportShownPage()
    {
        var shownPage = IsReversed ? LeftPage : OpenedPage;
        shownPage.IfAlive()?.OnPageShown.Raise(nameof(Page));
    }

    private static Place? MoveToHost(Page? page, Stagenode host)
    {
        if (page == null) return null;
        var place = new Place(page, page.Node.Parent, page.Node.SiblingIndex);
        page.Node.SetParent(host, keepWorldPlace: false);
        return place;
    }
}
