using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>A transition and the direction in which a page plays it.</summary>
public sealed record PageTransition(Transition Transition, bool Reverse = false)
{
    public static implicit operator PageTransition(Transition transition) => new(transition);

    /// <summary>Returns a copy of the transition, to be used for a single move.</summary>
    internal Transition Copy()
    {
        var copy = Transition.Clone();
        copy.SetReverse(Reverse);
        return copy;
    }
}

/// <summary>
/// How a page appears and disappears. Each move uses one transition for both pages, or an in transition for the page that is opened and an out transition
/// for the one that is left.
/// </summary>
public sealed partial class Page
{
    /// <param name="Out">The transition of the page that is left.</param>
    /// <param name="In">The transition of the page that is opened, or null if <paramref name="Out"/> animates both.</param>
    private readonly record struct Choice(Transition Out, Transition? In);

    // For leaving this page ("post"): either one transition for both pages, or "out" for this page and "in" for the next one.

    public PageTransition? PostTransition { get; set; }
    public PageTransition? PostInTransition { get; set; }
    public PageTransition? PostOutTransition { get; set; }

    /// <summary>Whether the two pages have separate transitions when the book leaves this one.</summary>
    public bool PostAsymmetricTransition => PostInTransition != null;

    // For opening this page ("pre"): either one transition for both pages, or "in" for this page and "out" for the previous one.

    /// <summary>Whether to use the following transitions, instead of those that the previous page has for leaving it.</summary>
    public bool UsePreTransition { get; set; }
    public PageTransition? PreTransition { get; set; }
    public PageTransition? PreInTransition { get; set; }
    public PageTransition? PreOutTransition { get; set; }

    /// <summary>When the book counts as arrived, as a fraction of the transition's length. At 1, it is when the transition has ended.</summary>
    public float Clip { get; set; } = 1;

    /// <summary>Called by a transition that has put this page back in its place.</summary>
    public void SetBookInTransition(bool inTransition) => Book?.SetMoveUnderWay(this, inTransition);

    /// <summary>Called by a transition that has left this page.</summary>
    public void Deactivate() => Node.Active = false;

    /// <summary>Starts to leave this page, unless the book is already moving.</summary>
    public void GoTo(Page newPage, bool reverse)
    {
        if (GetIdleBook() is not { } book || newPage.IfAlive() == null) return;
        var move = book.BeginMove(this, newPage);
        var choice = ChooseTransitions(newPage);
        var animatable = Node.Get<TransitionAnimatable>();
        if (animatable?.HasBefore() != true)
        {
            Execute(choice, newPage, reverse);
            return;
        }
        animatable.PlayBefore().WhenSettled(() =>
        {
            // The book may have been switched off during the animation.
            if (move.IsUnderWay) Execute(choice, newPage, reverse);
        });
    }

    /// <summary>Called when a transition is over. Puts the pages back in their places and notifies callers and listeners.</summary>
    internal void CompleteTransition(Transition transition, Page? to)
    {
        transition.CleanTransition();
        // Clear the callback first, because it may start the next move.
        var callback = _callback;
        _callback = null;
        callback?.Call();
        // For listeners, a page ends when it is left and begins when it is opened. Both have now finished.
        TriggerPageEndFinishListeners();
        var openedPage = to.IfAlive();
        if (openedPage == null) return;
        openedPage.TriggerPageBeginFinishListeners();
        openedPage.Node.Get<TransitionAnimatable>()?.PlayAfter();
    }

    /// <summary>Uses the opened page's own transitions ("pre") if it wants that, and otherwise those for leaving this page ("post").</summary>
    private Choice ChooseTransitions(Page to)
    {
        if (to.UsePreTransition) return Choose(to.PreTransition, to.PreInTransition, to.PreOutTransition);
        return Choose(PostTransition, PostInTransition, PostOutTransition);
    }

    private static Choice Choose(PageTransition? forBoth, PageTransition? inTransition, PageTransition? outTransition)
    {
        if (inTransition == null) return new Choice(Out: (forBoth ?? Transitions.Cut).Copy(), In: null);
        return new Choice(Out: (outTransition ?? Transitions.Cut).Copy(), In: inTransition.Copy());
    }

    /// <summary>Plays the transitions. If there are two, each page plays its own.</summary>
    private void Execute(Choice choice, Page newPage, bool reverse)
    {
        choice.Out.ToggleReverse(reverse);
        if (choice.In == null)
        {
            RunTransition(choice.Out, from: this, to: newPage);
            return;
        }
        choice.In.ToggleReverse(reverse);
        RunTransition(choice.Out, from: this, to: null);
        newPage.Node.Active = true;
        newPage.RunTransition(choice.In, from: null, to: newPage);
    }

    private void RunTransition(Transition transition, Page? from, Page? to)
    {
        transition.Play(from, to);
        var shareUntilArrival = Clip;
        var secondsToArrival = transition.Length * shareUntilArrival;
        GetBook()!.CompleteLater(transition, this, to, secondsToArrival);
        if (to != null)
        {
            to.Node.Get<TransitionAnimatable>()?.PrepareAnimations();
            to.Node.Get<NoiseEffect>()?.Play();
        }
        TriggerPageEndStartListeners();
        to?.TriggerPageBeginStartListeners();
        OnPageChanged.Raise(nameof(Page));
    }
}
