using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Results.Chests;

/// <summary>How a chest moves, from its arrival until it leaves. Each key of a curve is a time in seconds and a value.</summary>
internal static class ChestMotions
{
    public const float LandSeconds = .42f, ShakeSeconds = .8f, BurstSeconds = .4f;

    private const float LeaveSeconds = .25f;

    public static readonly Vector2 AboveScreen = ChestStage.Center + new Vector2(0, 1500);

    /// <summary>Lets the chest fall from above the screen.</summary>
    public static readonly Clip Fall = new(
        new(ClipProperty.X, Curve.Between(AboveScreen.X, ChestStage.Center.X, LandSeconds, Curve.EaseOut)),
        new(ClipProperty.Y, Curve.Between(AboveScreen.Y, ChestStage.Center.Y, LandSeconds, Curve.EaseIn)),
        // The chest may still be small if a leap was cut short.
        new(ClipProperty.Scale, Curve.Between(1, 1, LandSeconds, Curve.EaseOut)));

    /// <summary>Moves the chest in an arc, while it grows from the size of an icon.</summary>
    public static Clip LeapFrom(Vector2 start) => new(
        new(ClipProperty.X, Curve.Between(start.X, ChestStage.Center.X, LandSeconds, Curve.EaseOut)),
        new(ClipProperty.Y, new(
            new(0, start.Y, OutSlope: 1800),
            new(LandSeconds * .55f, ChestStage.Center.Y + 260),
            new(LandSeconds, ChestStage.Center.Y, InSlope: -1400))),
        new(ClipProperty.Scale, Curve.Between(.25f, 1, LandSeconds, Curve.EaseOut)));

    /// <summary>The shadow grows while the chest approaches the ground.</summary>
    public static readonly Clip ShadowGrowth = new(
        new(ClipProperty.Scale, Curve.Between(.3f, 1, LandSeconds, Curve.EaseIn)),
        new(ClipProperty.Opacity, Curve.Between(0, 1, LandSeconds, Curve.EaseIn)));

    /// <summary>The chest shakes twice, the second time more wildly.</summary>
    public static readonly Clip Shake = new(
        new(ClipProperty.Rotation, new(
            new(0, 0), new(.06f, 5), new(.14f, -5), new(.22f, 4), new(.3f, 0), new(.42f, 0), new(.48f, -8), new(.56f, 8), new(.64f, -7), new(.72f, 6),
            new(.8f, 0))),
        // Starts squashed, because the chest has just landed.
        new(ClipProperty.ScaleX, new(new(0, 1.12f), new(.1f, .97f), new(.2f, 1), new(ShakeSeconds, 1))),
        new(ClipProperty.ScaleY, new(new(0, .86f), new(.12f, 1.05f), new(.3f, 1), new(.42f, .94f), new(.6f, 1.08f), new(.8f, .9f))));

    /// <summary>The light that shines through the gaps of the shaking chest.</summary>
    public static readonly Clip Gleam = new(new ClipTrack(ClipProperty.Opacity, new(new(0, 0), new(.2f, .5f), new(ShakeSeconds, 1))));

    public static readonly Clip Burst = new(
        new(ClipProperty.ScaleY, new(CurveKey.At(0, .8f, slope: 4), new(.12f, 1.1f), new(.26f, .97f), new(.4f, 1))),
        new(ClipProperty.ScaleX, new(new(0, 1.06f), new(.12f, .96f), new(.26f, 1.02f), new(.4f, 1))));

    /// <summary>A bright flash that hides the switch from the closed chest to the open one.</summary>
    public static readonly Clip Flash = new(new ClipTrack(ClipProperty.Opacity, new(new(0, 1), new(.03f, 1), new(.13f, 0))));

    public static readonly Clip LightFadeIn = new(new ClipTrack(ClipProperty.Opacity, Curve.Between(0, 1, .25f)));

    /// <summary>Moves the chest down, to make room for the next one.</summary>
    public static readonly Clip Leave = new(new ClipTrack(
        ClipProperty.Y, Curve.Between(ChestStage.Center.Y, ChestStage.Center.Y - 1000, LeaveSeconds, Curve.EaseIn)));
}
