using Stagix;

namespace Varnolo.Ui.Widgets;

/// <summary>How things come: out fast, a little too far, and to rest. Played backward, they go.</summary>
public static class Motions
{
    /// <summary>
    /// A popup glides up and fades in. Large things glide and never grow: gliding on whole pixels costs a processor that
    /// paints by itself a quarter of scaling. Its node needs a <see cref="Group"/> and <see cref="Stagenode.GlidesOnPixels"/>.
    /// </summary>
    public static readonly Clip Popup = new(
        new(ClipProperty.Y, Curve.Between(-140, 0, .28f, Curve.Settle)),
        new(ClipProperty.Alpha, Curve.Between(0, 1, .12f)));

    /// <summary>Something small pops up.</summary>
    public static readonly Clip Pop = new(new ClipTrack(ClipProperty.Scale, Curve.Between(.3f, 1, .26f, Curve.Settle)));

    public static readonly Clip Rise = new(new ClipTrack(ClipProperty.Y, Curve.Between(-40, 0, .22f, Curve.Settle)));

    /// <summary>Says thanks for something that has just arrived.</summary>
    public static readonly Clip Bump = new(new ClipTrack(ClipProperty.Scale, new(new(0, 1), new(.07f, 1.22f), new(.2f, 1))));
}
