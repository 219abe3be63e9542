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
/// How a page appears and disappears. When the book leaves a page, it plays that page's post transition or, if the next page has
/// <see cref="UsePreTransition"/> set, the next page's pre transition. A transition is one animation for both pages, unless an in transition is set as well.
/// </summary>
public sealed partial class Page
{
    /// <summary>The transitions chosen for one move: one for both pages, or one for each.</summary>
    private readonly record struct Choice(Transition Out, Transition? In);

    public bool UsePreTransition { get; set; }
    public PageTransition? PreTransition { get; set; }
    public PageTransition? PreInTransition { get; set; }
    public PageTransition? PreOutTransition { get; set; }

    public PageTransition? PostTransition { get; set; }
    public PageTransition? PostInTransition { get; set; }
    public PageTransition? PostOutTransition { get; set; }

    /// <summary>The fraction of a transition's length after which the book counts as arrived.</summary>
    public float Clip { get; set; } = 1;

    public bool PreAsymmetricTransition => PreInTransition != null;

    public bool PostAsymmetricTransition => PostInTransition != null;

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
            if (book.IsUnderWay(move)) Execute(choice, newPage, reverse);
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
        TriggerPageEndFinishListeners();
        var openedPage = to.IfAlive();
        if (openedPage == null) return;
        openedPage.TriggerPageBeginFinishListeners();
        openedPage.Node.Get<TransitionAnimatable>()?.PlayAfter();
    }

    private Choice ChooseTransitions(Page to) => to.UsePreTransition
        ? Choose(to.PreTransition, to.PreInTransition, to.PreOutTransition)
        : Choose(PostTransition, PostInTransition, PostOutTransition);

    private static Choice Choose(PageTransition? shared, PageTransition? inTransition, PageTransition? outTransition)
    {
        if (inTransition == null) return new Choice(Out: (shared ?? Transitions.Cut).Copy(), In: null);
        return new Choice(Out: (outTransition ?? Transitions.Cut).Copy(), In: inTransition.Copy());
    }

    private void Execute(Choice choice, Page newPage, bool reverse)
    {
        choice.Out.ToggleReverse(reverse);
        if (choice.In == null)
        {
            RunTransition(choice.Out, this, newPage);
            return;
        }
        choice.In.ToggleReverse(reverse);
        RunTransition(choice.Out, this, null);
        newPage.Node.Active = true;
        newPage.RunTransition(choice.In, null, newPage);
    }

    private void RunTransition(Transition transition, Page? from, Page? to)
    {
        transition.Play(from, to);
        GetBook()!.Begin(transition, this, to, transition.Length * Clip);
        if (to != null)
        {
            AnimatableUnit.PrepareSet(to.Node.Get<TransitionAnimatable>()?.StartPageTransitions ?? []);
            to.Node.Get<NoiseEffect>()?.Play();
        }
        TriggerPageEndStartListeners();
        to?.TriggerPageBeginStartListeners();
        OnPageChanged.Raise(nameof(Page));
    }
}
