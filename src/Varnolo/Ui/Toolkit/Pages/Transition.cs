using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>Marks a transition's template, and names the two nodes that hold the pages while it plays.</summary>
internal sealed class TransitionStagemold : Stagelet
{
    /// <summary>Holds the page that is visible at the start of the clip.</summary>
    public required Stagenode CurrentPanelHost { get; init; }

    /// <summary>Holds the page that is visible at the end of the clip.</summary>
    public required Stagenode TargetPanelHost { get; init; }
}

/// <summary>
/// An animation from one page to another. While its clip plays, both pages are moved to a temporary node. Afterwards they return to their places. Every move
/// uses its own copy of the transition.
/// </summary>
/// <param name="template">Builds a node that carries a <see cref="TransitionStagemold"/>.</param>
public sealed class Transition(Clip animation, Stagemold template, float speed = 1)
{
    /// <summary>A page and its place in the tree.</summary>
    private readonly record struct Place(Page Page, Stagenode? Parent, int Index)
    {
        public static Place? Of(Page? page)
        {
            if (page.IfAlive() is not { } alivePage) return null;
            return new Place(alivePage, alivePage.Node.Parent, alivePage.Node.SiblingIndex);
        }

        public void Restore() => Page.Node.SetParent(Parent.IfAlive(), keepWorldPlace: false);
    }

    /// <summary>The places of the two pages, to which they return.</summary>
    private Place? _leftPlace, _openedPlace;
    private Stagenode? _transitionObject;

    /// <summary>Whether the clip plays backward.</summary>
    public bool IsReversed { get; private set; }

    public float Length => animation.Duration;

    public bool IsInTransition { get; private set; }

    /// <summary>The page that is being opened, because that is the <see cref="Book.CurrentPage"/> as soon as the move begins.</summary>
    public Page? CurrentPage => _openedPlace?.Page;

    /// <summary>The page that is being left.</summary>
    public Page? TargetPage => _leftPlace?.Page;

    public Transition Clone() => (Transition)MemberwiseClone();

    public void SetReverse(bool reverse) => IsReversed = reverse;

    /// <summary>Changes the direction of the clip if the book goes backward.</summary>
    public void ToggleReverse(bool reverse)
    {
        if (reverse) IsReversed = !IsReversed;
    }

    public void Play(Page? fromPage, Page? toPage)
    {
        if (IsInTransition) return;
        IsInTransition = true;
        // If the pages have separate transitions, each transition has only one page.
        var anyPage = fromPage ?? toPage;
        _transitionObject = template.Instantiate(anyPage!.Node.Parent!);
        var hosts = _transitionObject.GetBelow<TransitionStagemold>(onlyActive: false)!;
        // A reversed clip starts at its end, so the pages swap their hosts.
        _leftPlace = MoveToHost(fromPage, IsReversed ? hosts.TargetPanelHost : hosts.CurrentPanelHost);
        _openedPlace = MoveToHost(toPage, IsReversed ? hosts.CurrentPanelHost : hosts.TargetPanelHost);
        CurrentPage?.Node.Active = true;
        PlayAnimation(_transitionObject);
    }

    public void PlayAnimation(Stagenode transitionObject)
    {
        var player = transitionObject.Get<ClipPlayer>() ?? transitionObject.Add<ClipPlayer>();
        player.Play(animation, IsReversed ? -speed : speed);
    }

    /// <summary>Returns the pages to their places, whether or not the animation has finished.</summary>
    public void CleanTransition()
    {
        if (!IsInTransition) return;
        IsInTransition = false;
        // Each page knows its position among the nodes that were there when it was moved, so the one that was moved last returns first.
        var places = new List<Place>();
        if (_openedPlace is { Page.IsDestroyed: false }) places.Add(_openedPlace.Value);
        if (_leftPlace is { Page.IsDestroyed: false }) places.Add(_leftPlace.Value);

        // Both pages must be back before either can return to its position among its siblings.
        foreach (var place in places) place.Restore();
        foreach (var place in places) place.Page.Node.SiblingIndex = place.Index;
        var openedPage = CurrentPage.IfAlive();
        var leftPage = TargetPage.IfAlive();
        if (leftPage is { KeepEnabled: false }) leftPage.Deactivate();
        _transitionObject?.Destroy();
        foreach (var place in places) place.Page.SetBookInTransition(false);
        // The page at the end of the clip counts as shown, even if the clip was reversed and the book has left that page.
        var pageAtEndOfClip = IsReversed ? leftPage : openedPage;
        pageAtEndOfClip?.PageShown();
    }

    private static Place? MoveToHost(Page? page, Stagenode host)
    {
        var place = Place.Of(page);
        page?.Node.SetParent(host, keepWorldPlace: false);
        return place;
    }
}
