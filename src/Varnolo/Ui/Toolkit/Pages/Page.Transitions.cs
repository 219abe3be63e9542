namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A transition and the direction in which a page plays it.</summary>
public sealed record PageTransition(Transition Transition, bool Reverse = false)
{
    public static implicit operator PageTransition(Transition transition) => new(transition);
}

/// <summary>How one page replaces another: with a transition for both, or, if <paramref name="In"/> is set, with a separate one for each.</summary>
/// <param name="In">For the page that is opened.</param>
/// <param name="Out">For the page that is left.</param>
internal sealed record PageTransitions(PageTransition? ForBoth, PageTransition? In, PageTransition? Out);

/// <summary>The transitions of a page. Missing ones change the page without an animation.</summary>
public sealed partial class Page
{
    /// <summary>The transition from this page to the next one.</summary>
    public PageTransition? PostTransition { get; set; }

    // Instead, the next page and this one can have a transition each.
    public PageTransition? PostInTransition { get; set; }
    public PageTransition? PostOutTransition { get; set; }

    /// <summary>Whether this page is opened with the following transitions, instead of those that the previous page has for leaving it.</summary>
    public bool UsePreTransition { get; set; }

    /// <summary>The transition from the previous page to this one.</summary>
    public PageTransition? PreTransition { get; set; }

    // Instead, this page and the previous one can have a transition each.
    public PageTransition? PreInTransition { get; set; }
    public PageTransition? PreOutTransition { get; set; }

    /// <summary>When the book counts as arrived, as a fraction of the transition's length. At 1, it is when the transition has ended.</summary>
    public float Clip { get; set; } = 1;

    /// <summary>Whether the page stays switched on after the book has left it.</summary>
    public bool KeepEnabled { get; set; }

    internal PageTransitions TransitionsToLeave => new(PostTransition, PostInTransition, PostOutTransition);

    internal PageTransitions TransitionsToOpen => new(PreTransition, PreInTransition, PreOutTransition);
}
