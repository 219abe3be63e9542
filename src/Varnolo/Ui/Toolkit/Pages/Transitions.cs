using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The available page transitions.</summary>
internal static class Transitions
{
    private const string Start = "Start", End = "End";

    private const float SlideSeconds = .3f, FadeSeconds = .1f;

    private static readonly Stagemold Template = new(BuildTemplate);

    /// <summary>Changes the page without an animation.</summary>
    public static readonly Transition Cut = new(new Clip(), Template);

    /// <summary>The next page pushes the previous one out to the left.</summary>
    public static readonly Transition Slide = new(
        new Clip(
            new ClipTrack(ClipProperty.X, Curve.Between(0, -Canvas.Width, SlideSeconds, Curve.EaseOut), Start),
            new ClipTrack(ClipProperty.X, Curve.Between(Canvas.Width, 0, SlideSeconds, Curve.EaseOut), End),
            // Fade the pages at the canvas's edges, since a wide window extends beyond them.
            new ClipTrack(ClipProperty.Alpha, Curve.Between(1, 0, FadeSeconds, delay: .2f), Start),
            new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, FadeSeconds), End)),
        Template);

    /// <summary>A popup springs up over the previous page. Reversed, it closes.</summary>
    public static readonly Transition Popup = new(
        new Clip(
            new ClipTrack(ClipProperty.Scale, Curve.Between(.6f, 1, .26f, Curve.Settle), End),
            new ClipTrack(ClipProperty.Alpha, Curve.Between(0, 1, .12f), End)),
        Template);

    private static Stagenode BuildTemplate()
    {
        var start = BuildHost(Start);
        var end = BuildHost(End);
        return new Stagenode("Transition")
        {
            new TransitionStagemold { StartHost = start, EndHost = end },
            start,
            end,
        }.Fill();
    }

    private static Stagenode BuildHost(string name) => new Stagenode(name) { new Group() }.Fill();
}
