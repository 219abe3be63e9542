/*
 * Compares easing curves in five lanes, one below the other. Curves yields the backdrop and calls
 * Lane for each curve; a lane shows the curve as a graph and, beside it, a stone that a looping
 * clip moves along the same curve. Because graph and clip use the same Curve object, the picture
 * and the motion can't disagree.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;

namespace Gallery;

static class MotionEntries
{
    /// <summary>
    /// The .45 seconds fall within the first loop of the clips, which last 1.6 seconds.
    /// </summary>
    public static readonly Entry[] All =
    [
        new("motion", "the curves, and how things move along them", Curves, .45f),
    ];

    private static readonly ParticleStyle Trail = new(HaloArt.Glow)
    {
        Life = .5f, Size = new(10, 36), Speed = new(0, 30), Colors = [Palette.Sun], EndColor = Palette.Opponent, IsRound = true, LeavesTrail = true,
    };

    private static IEnumerable<Stagenode> Curves()
    {
        yield return ArtEntries.Backdrop();
        (string Name, Curve Curve)[] curves =
        [
            ("Linear", Curve.Linear), ("Ease in", Curve.EaseIn), ("Ease out", Curve.EaseOut), ("Ease in and out", Curve.EaseInOut), ("Settle", Curve.Settle),
        ];
        // The lanes are at 640, 320, 0, -320 and -640. Each is 280 high, which leaves gaps of 40;
        // a sixth curve would upset the centering.
        for (var i = 0; i < curves.Length; i++) yield return Lane(curves[i].Name, curves[i].Curve, 640 - i * 320);
    }

    private static Stagenode Lane(string name, Curve curve, float y)
    {
        var points = new Vector2[60];
        // Dividing by 59 makes the 60 points include both 0 and 1. Then x goes from -118 to 118
        // and, for values from 0 to 1, y from -75 to 75, inside the 280 by 220 graph.
        for (var i = 0; i < points.Length; i++) points[i] = new(i * 4 - 118, curve.Evaluate(i / 59f) * 150 - 75);

        // Pause at both ends, so that the start and the stop are visible.
        var motion = new Clip(new ClipTrack(ClipProperty.X, Curve.Between(-220, 220, .6f, curve, .3f), "Stone")) { Loops = true, Duration = 1.6f };
        // The clip finds its target by the name "Stone", so the track and the child node must be
        // renamed together. The stone begins at -220, where the track also begins, so it doesn't
        // jump when the clip starts.
        return new Stagenode(name, Rect.Around(0, y, 960, 280))
        {
            new Picture(SlabArt.Slab(ColorScheme.Panel, 64, 16)),
            new Stagenode("Graph", Rect.Around(-310, 0, 280, 220)) { new Picture(SlabArt.Socket), new Line(points) { Width = 8, Color = Palette.Sun } },
            new Stagenode("Name", Rect.Around(140, 70, 560, 60)) { new Label(CombinedText.Untranslated(name), BoardTypography.Name) },
            new Stagenode("Way", Rect.Around(140, -30, 560, 110))
            {
                new Picture(SlabArt.Socket),
                new ClipPlayer(motion) { PlaysOnEnable = true },
                new Stagenode("Stone", Rect.Around(-220, 0, 88, 88))
                {
                    new ParticleSystem(Trail) { Rate = 120, PlaysOnEnable = true }, new Picture(StoneArt.Glass[0]),
                },
            },
        };
    }
}
