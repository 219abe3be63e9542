using Stagix;
using Varnolo.Sound;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>
/// A book's move from one page to another. First, the old page plays its closing animations. Then a transition replaces it with the new page, and both return
/// to their places.
/// </summary>
/// <param name="reverse">Whether to play the transition backward.</param>
internal sealed class Move(Book book, Page from, Page to, bool reverse)
{
    /// <summary>A transition that is playing.</summary>
    /// <param name="Owner">The page whose callers and listeners are notified when it ends.</param>
    /// <param name="Opened">The page that it opens, or null if it only animates the page that the book leaves.</param>
    internal sealed record Playback(Transition Transition, Page Owner, Page? Opened, double End);

    private readonly List<Playback> _playing = [];

    public Page From => from;

    /// <summary>Whether the pages have returned to their places, after a transition or because the move was cut short.</summary>
    public bool ArePagesBack { get; set; }

    public bool IsOver => ArePagesBack && _playing.Count == 0;

    public void Begin()
    {
        var transitions = to.UsePreTransition ? to.TransitionsToOpen : from.TransitionsToLeave;
        var animations = from.Node.Get<TransitionAnimatable>();
        if (animations?.HasBefore() != true)
        {
            Play(transitions);
            return;
        }
        animations.PlayBefore().WhenSettled(() =>
        {
            // The book may have been switched off during the animation.
            if (!IsOver) Play(transitions);
        });
    }

    public Playback? FindFinishedTransition(double now) => _playing.Find(playback => now >= playback.End);

    /// <summary>Ends a transition, and notifies everyone who has waited for it.</summary>
    public void Complete(Playback finished)
    {
        _playing.Remove(finished);
        PutPagesBack(finished.Transition);
        finished.Owner.NotifyCaller();
        finished.Owner.ReportLeft();
        if (finished.Opened.IfAlive() is not { } openedPage) return;
        openedPage.ReportOpened();
        openedPage.Node.Get<TransitionAnimatable>()?.PlayAfter();
    }

    /// <summary>Puts the pages in their final places immediately.</summary>
    public void CutShort()
    {
        // Forget the transitions first, because listeners may start another move.
        Playback[] playing = [.. _playing];
        _playing.Clear();
        foreach (var playback in playing) PutPagesBack(playback.Transition);
        ArePagesBack = true;
    }

    private void Play(PageTransitions transitions)
    {
        if (transitions.In == null)
        {
            RunTransition(transitions.ForBoth, owner: from, left: from, opened: to);
            return;
        }
        // In each of these steps, a listener or component may cut the move short.
        RunTransition(transitions.Out, owner: from, left: from, opened: null);
        if (!ArePagesBack) to.Node.Active = true;
        if (!ArePagesBack) RunTransition(transitions.In, owner: to, left: null, opened: to);
    }

    private void RunTransition(PageTransition? chosen, Page owner, Page? left, Page? opened)
    {
        var (original, isReversed) = chosen ?? Transitions.Cut;
        var transition = original.Clone();
        transition.IsReversed = isReversed != reverse;
        var seconds = transition.Length * owner.Clip;
        _playing.Add(new Playback(transition, owner, opened, End: book.Stage.Clock.Time + seconds));
        transition.Play(left, opened);
        // A component of the opened page may have cut the move short when it was switched on.
        if (ArePagesBack) return;
        if (opened != null)
        {
            opened.Node.Get<TransitionAnimatable>()?.PrepareAnimations();
            opened.Node.Get<NoiseEffect>()?.Play();
        }
        owner.ReportLeaving();
        opened?.ReportOpening();
        owner.OnPageChanged.Raise(nameof(Page));
    }

    private void PutPagesBack(Transition transition)
    {
        transition.PutPagesBack();
        // From here on, listeners can start the next move.
        ArePagesBack = true;
        transition.ReportShownPage();
    }
}
