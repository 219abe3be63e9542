using Stagix;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The available page transitions.</summary>
internal static class Transitions
{
    private const string Current = "Current", Target = "Target";

    private static readonly Stagemold Template = new(static () =>
    {
        Stagenode current = Host(Current), target = Host(Target);
        return new Stagenode("Transition") { new TransitionStagemold { CurrentPanelHost = current, TargetPanelHost = target }, current, target }.Fill();
    });

    /// <summary>Changes the page without an animation.</summary>
    public static readonly Transition Cut = new(new(), Template);

    /// <summary>The next page pushes the previous one out to the left.</summary>
    public static readonly Transition Slide = new(new(
        new(ClipProperty.X, Curve.Between(0, -Canvas.Width, .3f, Curve.EaseOut), Current),
        new(ClipProperty.X, Curve.Between(Canvas.Width, 0, .3f, Curve.EaseOut), Target),
        // Fade the pages at the canvas's edges, since a wide window extends beyond them.
        new(ClipProperty.Alpha, Curve.Between(1, 0, .1f, delay: .2f), Current),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .1f), Target)), Template);

    /// <summary>A popup springs up over the previous page. Reversed, it closes.</summary>
    public static readonly Transition Popup = new(new(
        new(ClipProperty.Scale, Curve.Between(.6f, 1, .26f, Curve.Settle), Target),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .12f), Target)), Template);

    private static Stagenode Host(string name) => new Stagenode(name) { new Group() }.Fill();
}
