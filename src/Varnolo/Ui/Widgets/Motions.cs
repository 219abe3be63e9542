using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>How small things come: out fast, a little too large, and to rest.</summary>
static class Motions
{
    public static readonly Clip Pop = new(new ClipTrack(ClipProperty.Scale, Curve.Between(.3f, 1, .26f, Curve.Settle)));

    public static readonly Clip Rise = new(new ClipTrack(ClipProperty.Y, Curve.Between(-40, 0, .22f, Curve.Settle)));

    /// <summary>Says thanks for something that has just arrived.</summary>
    public static readonly Clip Bump = new(new ClipTrack(ClipProperty.Scale, new(new(0, 1), new(.07f, 1.22f), new(.2f, 1))));
}
