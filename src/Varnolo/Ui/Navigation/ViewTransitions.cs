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

    /// <summary>How long these movements to the side take.</summary>
    private const float StepInSeconds = .28f, StepOutSeconds = .16f;

    public static readonly TransitionData Default = new(
        new TransitionDataSet(ViewTransition.Bounce, BounceIn, BounceOut),
        new TransitionDataSet(ViewTransition.SlideLeft, StepIn(EntryOffset), StepOut(-ExitOffset)),
        new TransitionDataSet(ViewTransition.SlideRight, StepIn(-EntryOffset), StepOut(ExitOffset)),
        new TransitionDataSet(ViewTransition.SlideUp, SlideIn(ClipProperty.Y, -AcrossWindow), SlideOut(ClipProperty.Y, AcrossWindow)),
        new TransitionDataSet(ViewTransition.SlideDown, SlideIn(ClipProperty.Y, AcrossWindow), SlideOut(ClipProperty.Y, -AcrossWindow)),
        new TransitionDataSet(ViewTransition.Fade, new Clip(FadeIn, Reset(ClipProperty.Scale)), new Clip(FadeOut)),
        new TransitionDataSet(ViewTransition.Scale, Grow, Shrink));

    /// <summary>Transitions for bars along an edge of the screen. They slide in over that edge, even while the rest of the screen fades.</summary>
    public static readonly TransitionData Bars = new(
        new TransitionDataSet(ViewTransition.SlideDown, OverEdge(ClipProperty.Y), BackOverEdge(ClipProperty.Y)),
        new TransitionDataSet(ViewTransition.SlideLeft, OverEdge(ClipProperty.X), BackOverEdge(ClipProperty.X)),
        new TransitionDataSet(ViewTransition.Fade, OverEdge(ClipProperty.X), BackOverEdge(ClipProperty.X)),
        new TransitionDataSet(ViewTransition.Scale, Grow, Shrink));

    private static ClipTrack FadeIn => Animate(ClipProperty.Alpha, 0, 1, OnSeconds * .6f);

    private static ClipTrack FadeOut => Animate(ClipProperty.Alpha, 1, 0, OffSeconds);

    private static Clip BounceIn => new([.. Motions.Popup.Tracks, Reset(ClipProperty.Scale)]);

    private static Clip BounceOut => new(FadeOut, Animate(ClipProperty.Y, 0, -100, OffSeconds, Curve.EaseIn));

    private static Clip Grow => new(FadeIn, Animate(ClipProperty.Scale, .85f, 1, OnSeconds, Curve.Settle));

    private static Clip Shrink => new(FadeOut, Animate(ClipProperty.Scale, 1, .92f, OffSeconds, Curve.EaseIn));

    /// <summary>Mirrors horizontal transitions for languages that are read from right to left.</summary>
    public static ViewTransition ForReadingDirection(this ViewTransition transition)
    {
        if (!PlayerCulture.IsRightToLeft) return transition;
        return transition switch
        {
            ViewTransition.SlideLeft => ViewTransition.SlideRight,
            ViewTransition.SlideRight => ViewTransition.SlideLeft,
            _ => transition,
        };
    }

    /// <summary>
    /// Returns a clip for a new view that comes from a little to the side. It becomes opaque before the old view has faded out, so there is never a gap.
    /// </summary>
    private static Clip StepIn(float from) => new(
        Animate(ClipProperty.X, from, 0, StepInSeconds, Curve.Settle),
        Animate(ClipProperty.Alpha, 0, 1, .12f),
        Reset(ClipProperty.Scale));

    /// <summary>Returns a clip for the old view, which moves a little to the side and fades out.</summary>
    private static Clip StepOut(float to)
    {
        var stayThenFade = new Curve(new CurveKey(0, 1), new CurveKey(.05f, 1), new CurveKey(StepOutSeconds, 0));
        return new Clip(Animate(ClipProperty.X, 0, to, StepOutSeconds, Curve.EaseIn), new ClipTrack(ClipProperty.Alpha, stayThenFade));
    }

    /// <summary>Returns a clip for a view that comes from outside the window.</summary>
    private static Clip SlideIn(ClipProperty axis, float from) => new(
        Animate(axis, from, 0, OnSeconds, Curve.EaseOut),
        Reset(ClipProperty.Alpha),
        Reset(ClipProperty.Scale));

    private static Clip SlideOut(ClipProperty axis, float to) => new(Animate(axis, 0, to, OffSeconds, Curve.EaseIn));

    /// <summary>Returns a clip for a bar that slides in by its own height, and fades in meanwhile.</summary>
    private static Clip OverEdge(ClipProperty axis) => new(
        FadeIn,
        Animate(axis, -BarHeight, 0, OnSeconds, Curve.EaseOut),
        Reset(ClipProperty.Scale));

    private static Clip BackOverEdge(ClipProperty axis) => new(FadeOut, Animate(axis, 0, -BarHeight, OffSeconds, Curve.EaseIn));

    /// <summary>Returns a track that changes a property from one value to another, by default smoothly.</summary>
    private static ClipTrack Animate(ClipProperty property, float from, float to, float seconds, Curve? shape = null) =>
        new(property, Curve.Between(from, to, seconds, shape));

    // Resets a property that a previous transition may have changed. Otherwise the view could stay small or transparent.
    private static ClipTrack Reset(ClipProperty property) => new(property, new Curve(new CurveKey(Time: 0, Value: 1)));
}
