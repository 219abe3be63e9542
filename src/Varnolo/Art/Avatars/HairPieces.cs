using SkiaSharp;
using static Varnolo.Art.Avatars.Outlines;
using static Varnolo.Art.Avatars.Part;

namespace Varnolo.Art.Avatars;

/// <summary>
/// Hairstyles. Each consists of hair on top of the head, hair at the sides and, for some, long hair. A hat hides the top, but the sides and long hair stay visible.
/// </summary>
static class HairPieces
{
    private static readonly Ink Hair = Ink.Hair, Back = Ink.Hair with { Color = new(.8f, .76f, .84f) };

    /// <summary>A fringe that covers the top of the head, with a parting at one side.</summary>
    private static readonly SKPath Fringe = Path("M-.46 .02C-.6 -.8 .6 -.8 .46 .02C.39 0 .4 -.2 .3 -.26C.06 -.14 -.2 -.18 -.32 -.28C-.4 -.2 -.39 0 -.46 .02Z");

    /// <summary>Hair with a parting in the middle.</summary>
    private static readonly SKPath Curtains = Path("M-.47 .06C-.62 -.84 .62 -.84 .47 .06C.4 -.02 .38 -.28 .02 -.42C-.02 -.42 -.38 -.28 -.47 .06Z");

    /// <summary>Hair that is combed back, so that the whole forehead shows.</summary>
    private static readonly SKPath Sleek = Path("M-.455 -.02C-.56 -.74 .56 -.74 .455 -.02C.42 -.16 .38 -.3 .27 -.345C.1 -.39 -.1 -.39 -.27 -.345C-.38 -.3 -.42 -.16 -.455 -.02Z");

    private static readonly SKPath Stubble = Within(Box(-.42, -.46, .84, .9, .4, .42), Path("M-.421 -.04C-.45 -.6 .45 -.6 .421 -.04C.4 -.16 .36 -.3 .27 -.345C.1 -.39 -.1 -.39 -.27 -.345C-.36 -.3 -.4 -.16 -.421 -.04Z"));
    private static readonly SKPath Temples = Pair(Path("M.455 .02C.478 -.14 .475 -.26 .43 -.36L.3 -.34C.4 -.22 .39 -.02 .455 .02Z"));
    private static readonly SKPath Shaved = Pair(Within(Box(-.42, -.46, .84, .9, .4, .42), Path("M.43 .0L.44 -.37L.3 -.34C.39 -.22 .385 -.04 .43 0Z")));
    private static readonly SKPath Ponytail = Join(Oval(.56, -.16, .2, .17), Path("M.44 -.2C.78 -.3 .88 .1 .8 .5C.74 .62 .6 .5 .58 .3C.56 .1 .5 0 .44 -.2Z"));

    /// <summary>A braid at each side, which gets thinner towards its end.</summary>
    private static readonly SKPath Braids = Pair(Row(6, static at => Oval(.5 + .08 * at, .04 + .76 * at, .125 - .025 * at, .1)));

    /// <summary>A wavy strand at each side: dots that are alternately nearer to the face and farther from it.</summary>
    private static readonly SKPath WavyStrands = Pair(Row(5, static at => Dot(.5 + .035 * (Math.Round(at * 4) % 2), -.14 + .72 * at, .13)));

    /// <summary>Three thick strands at each side. The outer ones are shorter.</summary>
    private static readonly SKPath HangingLocs = Pair(Row(3, static at => Box(.36 + .1 * at, -.1, .11, .86 - .16 * at, .055)));

    /// <summary>Eight thick strands that fan out over the head.</summary>
    private static readonly SKPath LocsOnTop = Row(8, static at => Turn(Box(-.055, -.66, .11, .3, .055), degrees: (at - .5) * 116, x: 0, y: -.08));

    private static readonly SKPath Shine = Path("M-.3 -.4C-.2 -.53 .02 -.575 .2 -.53"), MiddleShine = Pair(Path("M.13 -.52C.24 -.49 .32 -.42 .36 -.33"));

    public static readonly PieceDrawing[] All =
    [
        Piece("hair_short", Top(Fringe), Sides(Temples)),
        Piece("hair_bob",
            Behind(LongHair(Box(-.56, -.28, 1.12, .84, .2, .4)), Top(Back, Box(-.56, -.62, 1.12, 1.16, .46))),
            Top(Fringe),
            Sides(Temples)),
        Piece("hair_ponytail",
            Behind(LongHair(Ponytail)),
            Top(Fringe),
            // Hair tie
            Draw(Ink.Plain(0xFF6B5E), Turn(Box(.43, -.25, .08, .2, .035), degrees: 8, x: .47, y: -.15)),
            Sides(Temples)),
        Piece("hair_curls",
            Behind(Top(Back, Dot(0, -.16, .54))),
            Top(Hair, Curls(distance: .47, bottom: -.12, size: .19)),
            Sides(Pair(Join(Dot(.47, -.1, .11), Dot(.5, .04, .09))))),
        Piece("hair_long",
            Behind(LongHair(Box(-.57, -.28, 1.14, 1.3, .2, .34)), Top(Back, Box(-.57, -.64, 1.14, 1.1, .48))),
            Top(Fringe),
            Sides(Join(Temples, Pair(Path("M.45 -.2C.52 0 .5 .3 .52 .62C.46 .66 .42 .5 .42 .3C.42 .1 .42 0 .42 -.1Z"))))),
        Piece("hair_bun",
            Behind(Top(Back, Dot(0, -.68, .21))),
            Top(Fringe),
            Top(Ink.Light(.2f), Path("M-.08 -.78C-.03 -.82 .04 -.82 .08 -.79"), line: .04),
            Sides(Temples)),
        Piece("hair_buzz",
            Top(Hair.Faint(.86f),
                Path("M-.435 -.06C-.5 -.66 .5 -.66 .435 -.06C.42 -.2 .37 -.29 .29 -.3C.1 -.34 -.1 -.34 -.29 -.3C-.37 -.29 -.42 -.2 -.435 -.06Z")),
            Sides(Hair.Faint(.86f), Shaved)),
        Piece("hair_braids",
            Behind(
                LongHair(Braids),
                // Hair ties
                Draw(Ink.Plain(0xFFC53D), Pair(Box(.52, .8, .12, .06, .03)))),
            Top(Curtains, shine: MiddleShine),
            Sides(Temples)),
        Piece("hair_spikes", Top(Join(Spikes(7, fan: 2.52), Fringe)), Sides(Temples)),
        Piece("hair_afro",
            Behind(LongHair(Pair(Dot(.46, .04, .2))), Top(Back, Dot(0, -.2, .69))),
            Top(Hair, Curls(distance: .46, bottom: -.14, size: .2)),
            Sides(Pair(Dot(.5, -.06, .12)))),
        Piece("hair_mohawk",
            In(Regions.Crown, Draw(Hair.Faint(.3f), Stubble), Draw(Hair, Join(Spike(-.3), Spike(0), Spike(.3), Oval(0, -.42, .2, .16)))),
            Sides(Hair.Faint(.3f), Shaved)),
        Piece("hair_puffs",
            Behind(Top(Back, Pair(Puff(.5, -.52)))),
            Top(Curtains, shine: MiddleShine),
            // Hair ties
            In(Regions.Crown, Draw(Ink.Plain(0xFF6B5E), Pair(Turn(Box(.35, -.5, .07, .18, .03), degrees: 40, x: .38, y: -.41)))),
            Sides(Temples)),
        Piece("hair_waves",
            Behind(
                LongHair(Join(Box(-.52, -.28, 1.04, .8, .2, .3), WavyStrands)),
                Top(Back, Dot(0, -.16, .56))),
            Top(Path("M-.47 .06C-.64 -.62 -.2 -.78 .1 -.7C.5 -.62 .62 -.3 .47 .08C.42 -.02 .42 -.16 .34 -.22C.2 -.18 .02 -.22 -.12 -.36C-.2 -.2 -.4 -.16 -.47 .06Z")),
            Sides(Temples)),
        Piece("hair_quiff",
            Top(
                Path("M-.46 0C-.5 -.3 -.52 -.5 -.38 -.62C-.42 -.82 .06 -.92 .3 -.8C.54 -.74 .56 -.48 .44 -.36C.46 -.24 .47 -.1 .46 0C.41 -.06 .41 -.2 .35 -.3C.1 -.22 -.14 -.26 -.3 -.34C-.39 -.24 -.41 -.08 -.46 0Z"),
                shine: Path("M-.2 -.68C-.06 -.77 .14 -.77 .28 -.69")),
            Sides(Temples)),
        Piece("hair_locs",
            Behind(LongHair(HangingLocs), Top(Back, Dot(0, -.14, .54))),
            Top(Join(Curtains, LocsOnTop), shine: MiddleShine),
            Sides(Join(Temples, Pair(Box(.41, -.2, .1, .6, .05))))),
        Piece("hair_pixie",
            Top(Path("M-.46 .1C-.64 -.82 .6 -.84 .47 .06C.42 .03 .42 -.08 .4 -.14C.34 -.06 .3 -.08 .28 -.16C.2 -.05 .12 -.08 .08 -.18C0 -.08 -.12 -.12 -.15 -.24C-.22 -.12 -.3 -.14 -.33 -.22C-.4 -.12 -.4 .06 -.46 .1Z")),
            Sides(Temples)),
        Piece("hair_topknot",
            Behind(Top(Back, Join(Oval(0, -.66, .15, .17), Box(-.07, -.6, .14, .14, .03)))),
            Top(Sleek),
            // Hair tie
            In(Regions.Crown, Draw(Ink.Plain(0x4CB5FF), Box(-.09, -.565, .18, .055, .025))),
            Sides(Hair.Faint(.6f), Shaved)),
        // Players win these from the bosses who wear them: Suri, Ravi and Hedda.
        Piece("hair_sticks",
            Behind(In(Regions.Crown,
                // Two crossed sticks in a bun
                Draw(Ink.Plain(0xD8473F), Path("M-.3 -.98L.16 -.56"), line: .045),
                Draw(Ink.Gold, Path("M.3 -.98L-.16 -.56"), line: .045),
                Draw(Ink.Gold, Dot(-.31, -.99, .045)),
                Draw(Ink.Plain(0xD8473F), Dot(.31, -.99, .045)),
                Draw(Back, Dot(0, -.7, .22)))),
            Top(Fringe),
            Top(Ink.Light(.2f), Path("M-.08 -.8C-.03 -.84 .04 -.84 .08 -.81"), line: .04),
            Sides(Temples)),
        Piece("hair_fan",
            In(Regions.Crown, Draw(Hair.Faint(.3f), Stubble),
                Draw(Back, Join(Spike(-.72, .12), Spike(.48, .12))),
                Draw(Hair, Join(Spike(-.44, .2), Spike(-.12, .26), Spike(.2, .2), Oval(0, -.42, .26, .15))),
                Draw(Ink.Light(.28f), Path("M-.04 -.5L.01 -.8M-.15 -.5L-.2 -.72M.1 -.5L.2 -.72"), line: .026)),
            Sides(Hair.Faint(.3f), Shaved)),
        Piece("hair_mane",
            Behind(
                LongHair(Path("M-.54 -.28C-.74 0 -.66 .2 -.78 .44C-.66 .44 -.68 .62 -.74 .86C-.56 .76 -.46 .9 -.36 1.02L.36 1.02C.46 .9 .56 .76 .74 .86C.68 .62 .66 .44 .78 .44C.66 .2 .74 0 .54 -.28Z")),
                Top(Back, Box(-.6, -.68, 1.2, 1.1, .5))),
            Top(Path("M-.48 .1C-.68 -.9 .66 -.9 .48 .1C.4 0 .42 -.2 .3 -.28C.1 -.12 -.22 -.14 -.3 -.3C-.42 -.2 -.4 .02 -.48 .1Z")),
            Sides(Join(Temples, Pair(Path("M.45 -.2C.56 0 .5 .3 .6 .56C.48 .6 .42 .46 .42 .26C.42 .1 .42 0 .42 -.1Z"))))),
    ];

    private static PieceDrawing Piece(string id, params Part[] parts) => new(id, AvatarSpaces.Hair, parts);

    /// <summary>Creates smooth hair with a highlight.</summary>
    /// <param name="shine">The line of the highlight, or null for the default one.</param>
    private static Part Top(SKPath outline, SKPath? shine = null) =>
        In(Regions.Crown, Draw(Hair, outline), Draw(Ink.Light(.2f), shine ?? Shine, line: .045));

    /// <summary>Creates hair without a highlight.</summary>
    private static Part Top(Ink ink, SKPath outline, double line = 0) => In(Regions.Crown, Draw(ink, outline, line));

    private static Part Sides(SKPath outline) => Sides(Hair, outline);

    private static Part Sides(Ink ink, SKPath outline) => In(Regions.Sides, Draw(ink, outline));

    /// <summary>Creates hair that hangs down over the neck. Only a scarf hides it.</summary>
    private static Part LongHair(SKPath outline) => In(Regions.Length, Draw(Back, outline));

    /// <summary>Returns curls in an arc over the head, from one ear to the other.</summary>
    private static SKPath Curls(double distance, double bottom, double size) => Row(11, at =>
    {
        var angle = Math.PI * (.02 + .96 * at);
        return Dot(distance * -Math.Cos(angle), bottom - .42 * Math.Sin(angle), size);
    });

    /// <summary>Returns hair tied together into a round puff, which consists of six tufts.</summary>
    private static SKPath Puff(double x, double y)
    {
        // The last tuft is about a sixth of a turn before the first.
        const double lastAngle = 5.2, distance = .12;
        return Row(6, at => Dot(x + distance * Math.Cos(at * lastAngle), y + distance * Math.Sin(at * lastAngle), .15));
    }

    private static SKPath Join(params SKPath[] paths) => Outlines.All(paths);

    /// <param name="fan">The angle between the first and the last spike, in radians.</param>
    private static SKPath Spikes(int count, double fan) => Row(count, at => Spike((at - .5) * fan));

    /// <param name="angle">Clockwise from the top, in radians.</param>
    private static SKPath Spike(double angle, double extraLength = 0)
    {
        // The spike is curved: its tip and both sides point further to the right than its base.
        var baseLeft = At(angle - .36, .38);
        var baseRight = At(angle + .36, .38);
        var left = At(angle - .06, .56);
        var right = At(angle + .3, .56);
        var tip = At(angle + .12, .74 + extraLength);
        return Path($"M{baseLeft}Q{left} {tip}Q{right} {baseRight}Z");

        static string At(double angle, double distance)
        {
            var x = Math.Sin(angle) * distance;
            var y = -.1 - Math.Cos(angle) * distance;
            return FormattableString.Invariant($"{x:0.####} {y:0.####}");
        }
    }
}
