using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>Animations for things that appear. They start fast, overshoot slightly and settle. Played backward, they make things disappear.</summary>
public static class Motions
{
    /// <summary>
    /// A popup glides up and fades in. Large things glide instead of growing: with software rendering, moving by whole pixels takes
    /// a quarter of the time that scaling does. The node needs a <see cref="Group"/> and <see cref="Stagenode.SnapsToPixels"/>.
    /// </summary>
    public static readonly Clip Popup = new(
        new(ClipProperty.Y, Curve.Between(-140, 0, .28f, Curve.Settle)),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .12f)));

    /// <summary>For small things that pop up.</summary>
    public static readonly Clip Pop = new(new ClipTrack(ClipProperty.Scale, Curve.Between(.3f, 1, .26f, Curve.Settle)));

    public static readonly Clip Rise = new(new ClipTrack(ClipProperty.Y, Curve.Between(-40, 0, .22f, Curve.Settle)));

    /// <summary>A short bounce of something that has just changed or arrived.</summary>
    public static readonly Clip Bump = new(new ClipTrack(ClipProperty.Scale, new Curve(new(0, 1), new(.07f, 1.22f), new(.2f, 1))));
}
