/*
 * Defines the drawings of eyewear, facial hair and jewellery as data, built once when the class is
 * first used and then shared. An entry layers inks over vector outlines, and a small factory
 * method wraps the layers in a PieceDrawing that says which space the piece belongs to, which
 * joint it follows and which layer it is drawn in. Nothing is painted here. Coordinates are
 * relative to the head, with y growing downwards: lenses lie near y 0, the mouth near .245 and
 * necklaces from about .6.
 */
using SkiaSharp;
using static Varnolo.Art.Avatars.Outlines;
using static Varnolo.Art.Avatars.Part;

namespace Varnolo.Art.Avatars;

/// <summary>Glasses, beards and jewellery.</summary>
static class SmallPieces
{
    /// <summary>
    /// Beard copies Ink.Hair and replaces only its Color, so any other setting of the hair ink
    /// carries over. The large beard shapes use it, while moustaches and the braid on top use Hair
    /// itself, which sets them apart from the beard beneath.
    /// </summary>
    private static readonly Ink Frame = Ink.Glasses, Hair = Ink.Hair, Beard = Ink.Hair with { Color = new(.93f, .91f, .94f) };
    /// <summary>
    /// Several glasses share these path objects, so changing or disposing of one would affect them
    /// all. The ends fit the lenses: the round ones reach from .17 - .125 = .045 to .295 and the
    /// square ones from .045 to .3, so a bridge ending at .05 and temples starting at .3 meet the
    /// frame's stroke. Lenses with other edges need their own temples, or none.
    /// </summary>
    private static readonly SKPath Bridge = Path("M-.05 0C-.02 -.022 .02 -.022 .05 0"), Temples = Pair(Path("M.3 -.01L.42 -.03"));

    /// <summary>
    /// The necklace of beads picks from these with i % 3, so its nine beads repeat the three
    /// colours three times. The 3 is written out there: a fourth colour would stay unused, and with
    /// only two the index would run past the end while the class initialises.
    /// </summary>
    private static readonly uint[] BeadColours = [0xFF6B5E, 0xFFC53D, 0x35D0A5];

    /// <summary>The area around the mouth, which beards don't cover.</summary>
    private static readonly SKPath Mouth = Oval(0, .245, .2, .088);

    /// <summary>
    /// This must stay below the fields above, because static fields are initialised in textual
    /// order and the entries read them at once. Within an entry, later parts lie over earlier ones:
    /// fill, then frame, then highlights. Beards that surround the lips cut Mouth out of their
    /// outline. In jewelry_beads, bead 0 is at (-.28, .61), bead 4 at (0, .83) and bead 8 at (.28,
    /// .61); dividing by 8.0 rather than 8 keeps the fraction that forms this curve. The ids are
    /// also used by shops and tables, so renaming one here alone breaks those references.
    /// </summary>
    public static readonly PieceDrawing[] All =
    [
        Glasses("glasses_round",
            // Lenses and frame
            Draw(Ink.Light(.22f), Pair(Dot(.17, .01, .125))),
            Draw(Frame, Pair(Dot(.17, .01, .125)), line: .034),
            Draw(Frame, Bridge, line: .034),
            Draw(Frame, Temples, line: .026)),
        Glasses("glasses_square",
            // Lenses and frame
            Draw(Ink.Light(.22f), Pair(Box(.045, -.1, .255, .215, .05))),
            Draw(Frame, Pair(Box(.045, -.1, .255, .215, .05)), line: .042),
            Draw(Frame, Bridge, line: .034),
            Draw(Frame, Temples, line: .026)),
        Glasses("glasses_patch",
            // Strap
            Draw(Ink.Dark, Path("M-.43 -.17L.43 -.03"), line: .03),
            // Patch
            Draw(Ink.Dark, Path("M.05 -.08C.12 -.12 .24 -.11 .3 -.06C.32 .04 .26 .13 .17 .135C.08 .13 .04 .04 .05 -.08Z")),
            Draw(Ink.Light(.2f), Path("M.1 -.06C.14 -.08 .2 -.08 .24 -.06"), line: .018)),
        Glasses("glasses_sun",
            // Lenses
            Draw(Ink.Plain(0x241B3A), Pair(Path("M.035 -.09L.31 -.09C.33 .06 .25 .13 .17 .13C.09 .13 .02 .06 .035 -.09Z"))),
            // Frame
            Draw(Frame, Path("M-.33 -.09L.33 -.09"), line: .045),
            // Highlights
            Draw(Ink.Light(.4f), Pair(Path("M.1 -.05L.16 -.05L.12 .05L.08 .02Z"))),
            // Temples
            Draw(Frame, Pair(Path("M.33 -.09L.43 -.06")), line: .03)),
        Glasses("glasses_hearts",
            // Lenses and frame
            Draw(Ink.Plain(0xFF5C86, .82f), Pair(Heart(.18, .02, .155))),
            Draw(Frame, Pair(Heart(.18, .02, .155)), line: .028),
            Draw(Frame, Bridge, line: .034),
            // Highlights
            Draw(Ink.Light(.5f), Pair(Path("M.1 -.03L.14 -.06")), line: .024)),
        Glasses("glasses_stars",
            // Lenses and frame
            Draw(Ink.Plain(0xFFD75E, .85f), Pair(Star(.185, .01, .185, .56))),
            Draw(Frame, Pair(Star(.185, .01, .185, .56)), line: .028),
            Draw(Frame, Bridge, line: .034),
            // Highlights
            Draw(Ink.Light(.6f), Pair(Path("M.13 -.03L.17 -.06")), line: .022)),
        Glasses("glasses_monocle",
            Draw(Ink.Light(.3f), Dot(.17, .01, .13)),
            Draw(Ink.Gold, Dot(.17, .01, .13), line: .036),
            // Cord
            Draw(Ink.DarkGold, Path("M.27 .1C.36 .25 .34 .42 .4 .56"), line: .018)),
        Glasses("glasses_cat",
            // Lenses and frame
            Draw(Ink.Light(.2f), Pair(Path("M.05 -.05C.12 -.1 .24 -.12 .36 -.15C.33 -.02 .3 .1 .18 .115C.08 .115 .04 .04 .05 -.05Z"))),
            Draw(Frame, Pair(Path("M.05 -.05C.12 -.1 .24 -.12 .36 -.15C.33 -.02 .3 .1 .18 .115C.08 .115 .04 .04 .05 -.05Z")), line: .036),
            Draw(Frame, Bridge, line: .034),
            // Jewels
            Draw(Ink.Gold, Pair(Dot(.335, -.125, .02)))),
        // Players win these from the bosses who wear them: Tove and Sana.
        Glasses("glasses_goggles",
            // Strap
            Draw(Ink.Plain(0x7A4A2E), Path("M-.455 -.03L.455 -.03"), line: .085),
            // Lenses
            Draw(Ink.Plain(0x9FE4FF, .35f), Pair(Dot(.175, .01, .14))),
            // Rims
            Draw(Ink.DarkGold, Pair(Dot(.175, .01, .145)), line: .055),
            Draw(Ink.Gold, Pair(Dot(.175, .01, .15)), line: .024),
            // Bridge
            Draw(Ink.DarkGold, Path("M-.04 0L.04 0"), line: .05),
            // Highlights
            Draw(Ink.Light(.6f), Pair(Path("M.1 -.04C.12 -.07 .15 -.085 .18 -.088")), line: .024)),
        Glasses("glasses_chain",
            // Lenses and frame
            Draw(Ink.Light(.22f), Pair(Oval(.17, .015, .135, .115))),
            Draw(Ink.Gold, Pair(Oval(.17, .015, .135, .115)), line: .034),
            Draw(Ink.Gold, Bridge, line: .034),
            // Chain
            Draw(Ink.Gold, Pair(Row(9, static at => Dot(.31 + .075 * Math.Sin(at * 3.1), .04 + .42 * at, .0135))))),
        FacialHair("beard_moustache",
            Draw(Hair, Path("M0 .145C.06 .09 .2 .12 .25 .2C.16 .225 .05 .215 0 .19C-.05 .215 -.16 .225 -.25 .2C-.2 .12 -.06 .09 0 .145Z"))),
        FacialHair("beard_full",
            Draw(Beard,
                Without(
                    Path("M-.435 -.02C-.49 .66 .49 .66 .435 -.02C.4 .1 .3 .13 .2 .12C.12 .1 .06 .13 0 .145C-.06 .13 -.12 .1 -.2 .12C-.3 .13 -.4 .1 -.435 -.02Z"),
                    Mouth))),
        FacialHair("beard_stubble",
            Draw(Hair.Faint(.26f), Without(Path("M-.42 .04C-.44 .54 .44 .54 .42 .04C.34 .14 .22 .12 0 .135C-.22 .12 -.34 .14 -.42 .04Z"), Mouth))),
        FacialHair("beard_goatee",
            // Chin
            Draw(Hair, Path("M-.12 .35C-.06 .32 .06 .32 .12 .35C.13 .46 .06 .54 0 .55C-.06 .54 -.13 .46 -.12 .35Z")),
            // Moustache
            Draw(Hair, Path("M0 .15C.05 .12 .13 .13 .17 .175C.1 .19 .04 .185 0 .175C-.04 .185 -.1 .19 -.17 .175C-.13 .13 -.05 .12 0 .15Z"))),
        FacialHair("beard_sideburns",
            Draw(Hair, Pair(Path("M.43 -.12C.48 .1 .46 .3 .3 .36C.22 .38 .2 .3 .26 .24C.34 .16 .36 0 .37 -.12Z")))),
        FacialHair("beard_braided",
            Draw(Beard,
                Without(
                    Path("M-.435 -.02C-.49 .5 -.2 .56 -.12 .6L.12 .6C.2 .56 .49 .5 .435 -.02C.4 .1 .3 .13 .2 .12C.12 .1 .06 .13 0 .145C-.06 .13 -.12 .1 -.2 .12C-.3 .13 -.4 .1 -.435 -.02Z"),
                    Mouth)),
            // Braid
            Draw(Hair, Row(4, static at => Oval(0, .6 + .3 * at, .1 - .03 * at, .065))),
            // Bead
            Draw(Ink.Gold, Box(-.065, .9, .13, .055, .025))),
        // Players win these from the bosses who wear them: Kofi and Ivo.
        FacialHair("beard_handlebar",
            Draw(Hair,
                Pair(Path("M0 .145C.08 .09 .2 .15 .32 .17C.44 .185 .5 .14 .47 .08C.45 .03 .51 -.01 .56 .04C.64 .14 .54 .27 .36 .26C.2 .25 .06 .22 0 .195Z")))),
        FacialHair("beard_wizard",
            Draw(Beard,
                Without(
                    Path("M-.435 -.02C-.5 .3 -.44 .5 -.36 .66C-.34 .6 -.3 .62 -.28 .66C-.24 .86 -.1 1.02 .02 1.14C.06 1 .16 .98 .2 .84C.26 .8 .3 .7 .3 .62C.34 .66 .36 .64 .37 .6C.46 .46 .49 .28 .435 -.02C.4 .1 .3 .13 .2 .12C.12 .1 .06 .13 0 .145C-.06 .13 -.12 .1 -.2 .12C-.3 .13 -.4 .1 -.435 -.02Z"),
                    Mouth)),
            // Strands
            Draw(Ink.Shadow(.12f), Path("M-.2 .46C-.18 .6 -.12 .74 -.06 .86M.18 .46C.17 .6 .12 .72 .08 .84M0 .44C0 .56 .01 .68 .02 .8"), line: .024),
            // Moustache
            Draw(Hair, Path("M0 .14C.06 .08 .22 .12 .3 .23C.18 .24 .06 .22 0 .19C-.06 .22 -.18 .24 -.3 .23C-.22 .12 -.06 .08 0 .14Z"))),
        Earrings("jewelry_studs", Draw(Ink.Gold, Pair(Dot(.455, .125, .045))), Draw(Ink.Light(.6f), Pair(Dot(.445, .11, .013)))),
        Necklace("jewelry_pearls",
            Draw(Ink.Plain(0xFFF4E6), Row(13, static at => Dot(-.29 + .58 * at, .6 + .2 * Math.Sin(at * Math.PI), .036))),
            // Highlights
            Draw(Ink.Light(.9f), Row(13, static at => Dot(-.3 + .58 * at, .588 + .2 * Math.Sin(at * Math.PI), .01)))),
        Earrings("jewelry_stars", Draw(Ink.Gold, Pair(Path("M.46 .1L.46 .17")), line: .018), Draw(Ink.Gold, Pair(Star(.46, .225, .075, .48)))),
        Necklace("jewelry_medal",
            // Ribbon
            Draw(Ink.Plain(0x4CB5FF), Path("M-.28 .58L0 1L.28 .58"), line: .05),
            // Medal with a star
            Draw(Ink.DarkGold, Dot(0, 1.04, .125)),
            Draw(Ink.Gold, Dot(0, 1.04, .1)),
            Draw(Ink.Light(.85f), Star(0, 1.04, .065))),
        Earrings("jewelry_drops",
            Draw(Ink.Silver, Pair(Dot(.455, .115, .026))),
            // Drops
            Draw(Ink.Plain(0x35D0A5), Pair(Path("M.455 .13C.49 .2 .51 .24 .5 .28C.49 .33 .42 .33 .41 .28C.4 .24 .42 .2 .455 .13Z"))),
            Draw(Ink.Light(.7f), Pair(Dot(.44, .265, .014)))),
        Necklace("jewelry_beads",
            Both([.. Enumerable.Range(0, 9).Select(static i =>
                Draw(Ink.Plain(BeadColours[i % 3]), Dot(-.28 + .07 * i, .61 + .22 * Math.Sin(i / 8.0 * Math.PI), .044)))])),
        // Players win these from the bosses who wear them: Mira and Juno.
        new("jewelry_flower", AvatarSpaces.Jewelry,
            // Leaf
            Draw(Ink.Plain(0x6FBF5E), Turn(Oval(.5, -.19, .1, .045), 30, .42, -.2)),
            // Petals
            Draw(Ink.Plain(0xFF8F3F), Petals(.4, -.24, distance: .075, size: .062)),
            Draw(Ink.Plain(0xFFD75E), Dot(.4, -.24, .052))),
        Earrings("jewelry_hoops",
            Draw(Ink.DarkGold, Pair(Dot(.475, .24, .125)), line: .042),
            Draw(Ink.Gold, Pair(Dot(.475, .235, .125)), line: .026)),
    ];

    /// <summary>
    /// Keeps the defaults of PieceDrawing, so glasses follow the head, are drawn in their own layer
    /// and are lit. The parts claim no region, so a piece that occupies the ears or crown doesn't
    /// hide them. A piece for one eye, such as the monocle, simply leaves out Pair.
    /// </summary>
    private static PieceDrawing Glasses(string id, params Part[] parts) => new(id, AvatarSpaces.Glasses, parts);

    /// <summary>
    /// Differs from glasses only in the space. The mouth isn't cut out here, so a new beard whose
    /// outline crosses the lips has to call Without with Mouth itself, as beard_full does.
    /// Moustaches skip that step.
    /// </summary>
    private static PieceDrawing FacialHair(string id, params Part[] parts) => new(id, AvatarSpaces.FacialHair, parts);

    /// <summary>
    /// Puts all the parts into one claim on the ears, so an earring shows or disappears as a whole:
    /// a piece further in front that occupies the ears hides the metal together with its
    /// highlights. Jewellery worn elsewhere on the head, like jewelry_flower, calls the constructor
    /// directly, as it would otherwise vanish along with the ears.
    /// </summary>
    private static PieceDrawing Earrings(string id, params Part[] parts) => new(id, AvatarSpaces.Jewelry, In(Regions.Ears, parts));

    /// <summary>
    /// Belongs to the jewellery space like earrings, but is drawn in the layer of the clothes on
    /// which it lies. The initialiser replaces the default joint "Head" with "Torso", since a
    /// necklace would otherwise swing across the chest when the head tilts. It claims no region, so
    /// covering the ears leaves it visible.
    /// </summary>
    private static PieceDrawing Necklace(string id, params Part[] parts) =>
        new(id, AvatarSpaces.Jewelry, parts) { Follows = "Torso", LayerSpace = AvatarSpaces.Clothes };
}
