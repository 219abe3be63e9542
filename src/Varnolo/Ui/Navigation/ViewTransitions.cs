using Stagix;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Navigation;

/// <summary>The default transitions: a fast entrance with a small overshoot, and a plain exit.</summary>
public static class ViewTransitions
{
    private const float OnSeconds = .35f, OffSeconds = .2f;
    private const float AcrossWindow = 2400, BarHeight = 320;

    /// <summary>How far to the side the new view starts, and how far the old one moves as it leaves.</summary>
    private const float EntryOffset = 240, ExitOffset = 160;

    public static readonly TransitionData Default = new(
        new(
            ViewTransition.Bounce,
            new([.. Motions.Popup.Tracks, Reset(ClipProperty.Scale)]),
            new(FadeOut, new(ClipProperty.Y, Curve.Between(0, -100, OffSeconds, Curve.EaseIn)))),
        new(ViewTransition.SlideLeft, StepIn(EntryOffset), StepOut(-ExitOffset)),
        new(ViewTransition.SlideRight, StepIn(-EntryOffset), StepOut(ExitOffset)),
        new(ViewTransition.SlideUp, SlideIn(ClipProperty.Y, -AcrossWindow), SlideOut(ClipProperty.Y, AcrossWindow)),
        new(ViewTransition.SlideDown, SlideIn(ClipProperty.Y, AcrossWindow), SlideOut(ClipProperty.Y, -AcrossWindow)),
        new(ViewTransition.Fade, new(FadeIn, Reset(ClipProperty.Scale)), new(FadeOut)),
        new(ViewTransition.Scale, Grow(.85f), Shrink(.92f)));

    /// <summary>Transitions for bars along an edge of the screen. They slide in over that edge, not across the whole window.</summary>
    public static readonly TransitionData Bars = new(
        new(ViewTransition.SlideDown, OverEdge(ClipProperty.Y), BackOverEdge(ClipProperty.Y)),
        new(ViewTransition.SlideLeft, OverEdge(ClipProperty.X), BackOverEdge(ClipProperty.X)),
        new(ViewTransition.Fade, OverEdge(ClipProperty.X), BackOverEdge(ClipProperty.X)),
        new(ViewTransition.Scale, Grow(.85f), Shrink(.92f)));

    /// <summary>Mirrors horizontal transitions for languages that are read from right to left.</summary>
    public static ViewTransition ForReadingDirection(this ViewTransition transition) => !PlayerCulture.IsRightToLeft ? transition : transition switch
    {
        ViewTransition.SlideLeft => ViewTransition.SlideRight,
        ViewTransition.SlideRight => ViewTransition.SlideLeft,
        _ => transition,
    };

    private static ClipTrack FadeIn => new(ClipProperty.Alpha, Curve.Between(0, 1, OnSeconds * .6f));

    private static ClipTrack FadeOut => new(ClipProperty.Alpha, Curve.Between(1, 0, OffSeconds));

    // Resets a property that a previous transition may have changed. Otherwise the view could stay small or transparent.
    private static ClipTrack Reset(ClipProperty property) => new(property, new(new CurveKey(0, 1)));

    private static Clip Grow(float from) => new(FadeIn, new(ClipProperty.Scale, Curve.Between(from, 1, OnSeconds, Curve.Settle)));

    private static Clip Shrink(float to) => new(FadeOut, new(ClipProperty.Scale, Curve.Between(1, to, OffSeconds, Curve.EaseIn)));

    /// <summary>Returns a clip for a new view that slides in. It becomes opaque before the old view has faded out, so there is never a gap.</summary>
    private static Clip StepIn(float from) => new(
        new(ClipProperty.X, Curve.Between(from, 0, .28f, Curve.Settle)), new(ClipProperty.Alpha, Curve.Between(0, 1, .12f)), Reset(ClipProperty.Scale));

    private static Clip StepOut(float to) => new(
        new(ClipProperty.X, Curve.Between(0, to, .16f, Curve.EaseIn)), new(ClipProperty.Alpha, new(new(0, 1), new(.05f, 1), new(.16f, 0))));

    private static Clip SlideIn(ClipProperty axis, float from) => new(
        new(axis, Curve.Between(from, 0, OnSeconds, Curve.EaseOut)), Reset(ClipProperty.Alpha), Reset(ClipProperty.Scale));

    private static Clip SlideOut(ClipProperty axis, float to) => new(new ClipTrack(axis, Curve.Between(0, to, OffSeconds, Curve.EaseIn)));

    private static Clip OverEdge(ClipProperty axis) => new(
        FadeIn, new(axis, Curve.Between(-BarHeight, 0, OnSeconds, Curve.EaseOut)), Reset(ClipProperty.Scale));

    private static Clip BackOverEdge(ClipProperty axis) => new(FadeOut, new(axis, Curve.Between(0, -BarHeight, OffSeconds, Curve.EaseIn)));
}
