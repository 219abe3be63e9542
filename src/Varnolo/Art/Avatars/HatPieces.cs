/*
 * Defines the avatars' hats as vector drawings, one table entry for each hat with its id and its
 * parts. Each entry goes through a helper that settles how the hat treats hair: covering hats
 * occupy the crown region, sitting hats occupy none, and scarves add cloth of their own and hide
 * further regions. The parts are only descriptions; PieceBuilder turns them into nodes and
 * attaches the player's colour to those whose ink has a trait. Static fields are initialised from
 * top to bottom, so the inks and shared outlines must stay above the table, which uses them while
 * it is being built.
 */
using SkiaSharp;
using static Varnolo.Art.Avatars.Outlines;
using static Varnolo.Art.Avatars.Part;

namespace Varnolo.Art.Avatars;

/// <summary>Hats. Most of them replace the hair on top of the head. Small ones sit in the hair and leave it visible.</summary>
static class HatPieces
{
    /// <summary>
    /// All three inks carry the trait "Hats", so they follow the colour that the player chooses,
    /// multiplied by white, by (.78, .72, .78) or by (.56, .48, .58). Details in these inks
    /// therefore stay darker than the hat whatever its colour, while Ink.Plain, Gold or White keep
    /// their own. Below the table, these fields would still hold default inks with a null trait
    /// when the hats read them.
    /// </summary>
    private static readonly Ink Hat = Ink.Hats, Shade = Ink.Hats.Shade, Deep = Ink.Hats.Deep;

    /// <summary>
    /// The dome's flat lower edge is at y = -.2 and its top at -.2 - .52 = -.72. The beanie's brim,
    /// from -.33 to -.15, hides that edge, and the bobble, from -.885 to -.615, overlaps the top,
    /// so moving the dome means moving both.
    /// </summary>
    private static readonly SKPath Cap = Dome(0, -.2, .5, .52);
    /// <summary>
    /// A ring of cloth with an opening for the face, used by both scarves. The outer oval runs from
    /// y = -.63 to .61 and the hole from -.345 to .425, which leaves .285 of cloth above the face
    /// and .185 below it. The bead ring of hat_sunscarf repeats the hole's numbers so that both
    /// inner edges coincide; change them together.
    /// </summary>
    private static readonly SKPath ScarfFront = Without(Oval(0, -.01, .545, .62), Oval(0, .04, .36, .385));

    /// <summary>
    /// Parts are listed from back to front: a brim hides the lower edge of a crown listed before
    /// it, and a highlight must follow the shape it brightens. As y points down, the tops of hats
    /// have negative y. Outfits name pieces by these ids and ignore unknown ones, so a renamed hat
    /// is lost from outfits that hold the old id. Inside this class, All means this field, so the
    /// method that unites paths has to be called as Outlines.All. The sun scarf's 11 rays turn
    /// about the middle of the face from -100 to 100 degrees, 20 apart.
    /// </summary>
    public static readonly PieceDrawing[] All =
    [
        Covering("hat_beanie",
            Draw(Hat, Cap),
            // Ribs
            Draw(Ink.Shadow(.1f), Within(Cap, Path("M-.25 -.2L-.2 -.8M-.08 -.2L-.07 -.8M.09 -.2L.07 -.8M.26 -.2L.2 -.8")), line: .03),
            // Brim
            Draw(Hat, Box(-.53, -.33, 1.06, .18, .085)),
            Draw(Ink.Light(.38f), Box(-.53, -.33, 1.06, .18, .085)),
            // Bobble
            Draw(Hat, Dot(0, -.75, .135)),
            Draw(Ink.Light(.38f), Dot(0, -.75, .135))),
        Covering("hat_cap",
            Draw(Hat, Dome(0, -.22, .5, .5)),
            // Peak
            Draw(Shade, Path("M-.3 -.27C-.1 -.36 .5 -.36 .76 -.2C.82 -.14 .7 -.12 .6 -.13C.3 -.2 0 -.2 -.42 -.17C-.52 -.17 -.42 -.25 -.3 -.27Z")),
            // Button and badge
            Draw(Shade, Dot(0, -.72, .05)),
            Draw(Ink.Light(.5f), Dot(.02, -.46, .1))),
        Covering("hat_felt",
            Draw(Hat, Path("M-.42 -.28L-.4 -.68C-.36 -.84 -.14 -.84 0 -.78C.14 -.84 .36 -.84 .4 -.68L.42 -.28Z")),
            // Brim
            Draw(Hat, Oval(0, -.27, .74, .12)),
            // Band
            Draw(Deep, Path("M-.42 -.42C-.2 -.37 .2 -.37 .42 -.42L.42 -.31C.2 -.26 -.2 -.26 -.42 -.31Z"))),
        Scarf("hat_scarf", Draw(Ink.Shadow(.14f), Path("M-.36 -.42C-.14 -.56 .2 -.56 .4 -.4M-.3 .47C-.1 .56 .16 .56 .34 .44"), line: .03)),
        Covering("hat_beret",
            Draw(Hat, Turn(Oval(.07, -.5, .58, .25), -9, 0, -.5)),
            // Band
            Draw(Shade, Path("M-.44 -.3C-.2 -.4 .2 -.4 .44 -.3L.43 -.22C.2 -.31 -.2 -.31 -.43 -.22Z")),
            // Stalk
            Draw(Hat, Path("M.1 -.74L.13 -.84"), line: .05),
            // Highlight
            Draw(Ink.Light(.2f), Path("M-.3 -.58C-.16 -.68 .08 -.71 .28 -.67"), line: .045)),
        Covering("hat_bucket",
            Draw(Hat, Path("M-.37 -.3L-.33 -.7C-.32 -.78 .32 -.78 .33 -.7L.37 -.3Z")),
            // Brim with a seam
            Draw(Hat, Path("M-.4 -.4L.4 -.4C.48 -.3 .58 -.2 .64 -.1C.3 -.2 -.3 -.2 -.64 -.1C-.58 -.2 -.48 -.3 -.4 -.4Z")),
            Draw(Ink.Light(.3f), Path("M-.5 -.23C-.2 -.31 .2 -.31 .5 -.23"), line: .022),
            // Band
            Draw(Shade, Path("M-.385 -.42C-.2 -.39 .2 -.39 .385 -.42"), line: .05)),
        Covering("hat_top",
            Draw(Hat, Path("M-.38 -.3L-.43 -1.02C-.2 -1.08 .2 -1.08 .43 -1.02L.38 -.3Z")),
            // Band
            Draw(Ink.Plain(0xFF6B5E), Path("M-.39 -.48C-.2 -.43 .2 -.43 .39 -.48L.38 -.3L-.38 -.3Z")),
            // Brim
            Draw(Hat, Oval(0, -.28, .62, .1)),
            // Highlight
            Draw(Ink.Light(.18f), Path("M-.28 -.94L-.25 -.54"), line: .06)),
        Sitting("hat_ears",
            Draw(Hat, Pair(Path("M.16 -.5C.2 -.74 .32 -.86 .42 -.92C.5 -.78 .5 -.58 .44 -.38Z"))),
            Draw(Ink.Plain(0xFFA6B8), Pair(Path("M.25 -.52C.27 -.66 .34 -.74 .395 -.78C.43 -.7 .43 -.58 .4 -.46Z"))),
            // The band that holds the ears
            Draw(Hat, Path("M-.47 -.2C-.48 -.7 .48 -.7 .47 -.2"), line: .065)),
        Covering("hat_wizard",
            Draw(Hat, Path("M-.4 -.28C-.3 -.6 -.16 -.9 .16 -1.2C.26 -1.28 .34 -1.2 .28 -1.14C.22 -1.04 .3 -.6 .4 -.28Z")),
            // Brim
            Draw(Hat, Oval(0, -.26, .72, .115)),
            // Band
            Draw(Ink.Gold, Path("M-.4 -.4C-.2 -.34 .2 -.34 .38 -.4L.4 -.3C.2 -.25 -.2 -.25 -.4 -.3Z")),
            // Stars
            Draw(Ink.Gold, Star(.02, -.62, .1)),
            Draw(Ink.Gold, Star(.17, -.9, .06)),
            Draw(Ink.Gold, Star(-.16, -.52, .045))),
        Sitting("hat_party",
            Draw(Hat, Path("M-.2 -.48L.05 -1.08L.22 -.46C.1 -.4 -.1 -.42 -.2 -.48Z")),
            // Dots
            Draw(Ink.Gold, Outlines.All(Dot(-.03, -.62, .036), Dot(.1, -.56, .036), Dot(.05, -.78, .032), Dot(-.1, -.5, .03))),
            // Bobble
            Draw(Ink.Gold, Outlines.All(Dot(.05, -1.08, .07), Dot(-.01, -1.12, .04), Dot(.11, -1.12, .04), Dot(.05, -1.16, .04)))),
        Covering("hat_frog",
            // The bulges of the eyes
            Draw(Hat, Pair(Dot(.26, -.7, .155))),
            // Cap
            Draw(Hat, Dome(0, -.16, .53, .56)),
            // Eyes
            Draw(Ink.White, Pair(Dot(.26, -.72, .105))),
            Draw(Ink.Dark, Pair(Dot(.245, -.715, .055))),
            Draw(Ink.White, Pair(Dot(.265, -.74, .02))),
            // Mouth and cheeks
            Draw(Deep, Path("M-.24 -.42C-.1 -.32 .1 -.32 .24 -.42"), line: .032),
            Draw(Ink.Plain(0xFFA6B8, .8f), Pair(Oval(.34, -.43, .06, .04))),
            // Hem
            Draw(Shade, Path("M-.52 -.19C-.2 -.27 .2 -.27 .52 -.19"), line: .05)),
        // Players win these from the bosses who wear them: Nilo, Enna, Bram, Lotte, Yara, Zola and Gus.
        Sitting("hat_headband",
            Draw(Hat, Path("M-.455 -.33C-.2 -.42 .2 -.42 .455 -.33L.465 -.19C.2 -.28 -.2 -.28 -.465 -.19Z")),
            // Stripe
            Draw(Ink.White, Path("M-.457 -.285C-.2 -.375 .2 -.375 .457 -.285L.462 -.235C.2 -.325 -.2 -.325 -.462 -.235Z"))),
        Sitting("hat_wreath",
            // Twig and leaves
            Draw(Ink.Plain(0x4E9B4B), Path("M-.46 -.22C-.4 -.58 .4 -.58 .46 -.22"), line: .05),
            Draw(Ink.Plain(0x6FBF5E),
                Outlines.All(
                    Turn(Oval(-.36, -.42, .09, .04), -50, -.36, -.42),
                    Turn(Oval(-.14, -.53, .09, .04), -15, -.14, -.53),
                    Turn(Oval(.14, -.53, .09, .04), 15, .14, -.53),
                    Turn(Oval(.36, -.42, .09, .04), 50, .36, -.42))),
            // Flowers
            Flower(-.45, -.27, .075, 0xFF8FB0),
            Flower(-.27, -.46, .085, 0xFFFFFF),
            Flower(0, -.53, .1, 0xFF6B8E),
            Flower(.27, -.46, .085, 0xFFFFFF),
            Flower(.45, -.27, .075, 0xFF8FB0)),
        Covering("hat_captain",
            Draw(Hat, Path("M-.46 -.32C-.66 -.5 -.52 -.74 0 -.76C.52 -.74 .66 -.5 .46 -.32Z")),
            // Highlight
            Draw(Ink.Light(.16f), Path("M-.44 -.58C-.26 -.68 .04 -.7 .28 -.66"), line: .05),
            // Band
            Draw(Ink.White, Path("M-.47 -.36C-.2 -.42 .2 -.42 .47 -.36L.47 -.23C.2 -.3 -.2 -.3 -.47 -.23Z")),
            // Peak
            Draw(Ink.Plain(0x2B2450), Path("M-.46 -.24C-.2 -.32 .2 -.32 .46 -.24C.44 -.12 .26 -.13 0 -.13C-.26 -.13 -.44 -.12 -.46 -.24Z")),
            // Badge with an anchor
            Draw(Ink.Gold, Dot(0, -.46, .1)),
            Draw(Ink.Plain(0xB4372F), Path("M0 -.53L0 -.41M-.05 -.45C-.04 -.4 .04 -.4 .05 -.45M-.028 -.5L.028 -.5"), line: .022)),
        Covering("hat_straw",
            Draw(Hat, Path("M-.4 -.28L-.38 -.6C-.34 -.8 .34 -.8 .38 -.6L.4 -.28Z")),
            // Weave
            Draw(Ink.Shadow(.14f), Path("M-.36 -.64C-.12 -.6 .12 -.6 .36 -.64M-.3 -.73C-.1 -.7 .1 -.7 .3 -.73"), line: .018),
            // Brim
            Draw(Hat, Oval(0, -.27, .84, .135)),
            Draw(Ink.Shadow(.14f), Oval(0, -.27, .68, .09), line: .018),
            // Ribbon and flower
            Draw(Ink.Plain(0xD8473F), Path("M-.4 -.45C-.2 -.39 .2 -.39 .4 -.45L.41 -.31C.2 -.25 -.2 -.25 -.41 -.31Z")),
            Flower(.3, -.4, .085, 0xFFFFFF)),
        Sitting("hat_diadem",
            Draw(Ink.Silver, Path("M-.44 -.24C-.3 -.36 -.12 -.36 0 -.29C.12 -.36 .3 -.36 .44 -.24"), line: .034),
            // Jewels
            Draw(Ink.Silver, Path("M0 -.52C-.12 -.52 -.15 -.34 0 -.3C.15 -.34 .12 -.52 0 -.52Z")),
            Draw(Ink.Plain(0x57BEFE), Oval(0, -.405, .05, .068)),
            Draw(Ink.White, Dot(-.016, -.43, .016)),
            Draw(Ink.Plain(0x57BEFE), Pair(Dot(.22, -.325, .026)))),
        Scarf("hat_sunscarf",
            // Rays
            Behind(Draw(Ink.Plain(0xFF8F3F), Row(11, static at => Turn(Path("M-.13 -.5L0 -.86L.13 -.5Z"), (at - .5) * 200)))),
            // A ring of beads around the face
            Draw(Ink.Plain(0xFF8F3F), Without(Oval(0, .02, .42, .45), Oval(0, .04, .36, .385))),
            Draw(Ink.Plain(0xFFF1B8), BeadsAroundFace()),
            // Stars
            Draw(Ink.Plain(0xFF8F3F, .75f), Outlines.All(Star(0, -.53, .07), Star(-.24, -.46, .05), Star(.24, -.46, .05)))),
        Covering("hat_cowboy",
            Draw(Hat, Path("M-.4 -.3L-.4 -.66C-.36 -.92 -.12 -.88 0 -.78C.12 -.88 .36 -.92 .4 -.66L.4 -.3Z")),
            // Brim
            Draw(Hat, Path("M-.86 -.5C-.66 -.34 -.4 -.36 0 -.36C.4 -.36 .66 -.34 .86 -.5C.86 -.24 .5 -.15 0 -.15C-.5 -.15 -.86 -.24 -.86 -.5Z")),
            Draw(Ink.Light(.12f), Path("M-.78 -.38C-.56 -.24 -.3 -.24 0 -.24C.3 -.24 .56 -.24 .78 -.38"), line: .03),
            // Band with a star
            Draw(Deep, Path("M-.4 -.5C-.2 -.45 .2 -.45 .4 -.5L.4 -.37C.2 -.35 -.2 -.35 -.4 -.37Z")),
            Draw(Ink.Gold, Star(0, -.43, .085, .45))),
    ];

    /// <summary>
    /// Puts the whole hat in the crown region, where PieceBuilder gives it the priority of the hat
    /// space. Parts of a piece with a lower priority in that region are hidden while the hat is
    /// worn, so the drawing has to cover the top of the head by itself.
    /// </summary>
    private static PieceDrawing Covering(string id, params Part[] parts) => new(id, AvatarSpaces.Hats, In(Regions.Crown, parts));

    /// <summary>
    /// Leaves the parts outside any region, so the hat neither hides hair nor gives way to another
    /// piece. Its drawing must look right with hair visible around it, as with the band that holds
    /// the ears.
    /// </summary>
    private static PieceDrawing Sitting(string id, params Part[] parts) => new(id, AvatarSpaces.Hats, parts);

    /// <summary>Creates a headscarf, which covers all hair and the ears.</summary>
    private static PieceDrawing Scarf(string id, params Part[] ornaments) => new(id, AvatarSpaces.Hats,
        Behind(Draw(Shade, Box(-.59, -.64, 1.18, 1.4, .5, .4))),
        In(Regions.Crown, [Draw(Hat, ScarfFront), Draw(Ink.Light(.16f), Path("M-.4 -.3C-.3 -.5 -.1 -.57 .1 -.56"), line: .05), .. ornaments]),
        Hide(Regions.Sides),
        Hide(Regions.Length),
        Hide(Regions.Ears));

    /// <summary>
    /// Returns the beads as one united path, so a single ink fills them all. Their centres lie on
    /// an oval between the edges of the sun scarf's bead ring: at the sides that ring spans .36 to
    /// .42, and a bead spans .372 to .412. Resizing the ring means adjusting the radii here too.
    /// </summary>
    private static SKPath BeadsAroundFace()
    {
        // The last bead is a fifteenth of a turn before the first.
        const double firstAngle = .2, angleToLast = 5.864;
        // Row passes i / 14, which includes both 0 and 1, so a full turn would put the last bead
        // on top of the first. The count and angleToLast belong together: 15 beads need 14/15 of a
        // turn, about 5.864, and 16 would need 15/16, about 5.890.
        return Row(15, static at =>
        {
            // Angles are in radians and grow clockwise on screen, because y points down. The beads
            // run from .2 to 6.064 in steps of about .419, or 24 degrees.
            var angle = at * angleToLast + firstAngle;
            // The first bead, at angle .2, lands at about (.384, .113), slightly below the middle
            // on the right. The eighth, at 3.132, lands at about (-.392, .034), almost opposite.
            return Dot(.392 * Math.Cos(angle), .03 + .42 * Math.Sin(angle), .02);
        });
    }

    /// <summary>
    /// Combines petals and centre into one part, so that a flower can stand in a hat's list like
    /// any other shape. With size .1, the petals' middles are .062 from the centre and their radius
    /// is .05, so neighbours overlap and the flower reaches .112, slightly more than its size. The
    /// petals leave a gap of .012 around the centre, which the gold dot of radius .04 covers; it
    /// must come second to lie on top. Both colours are fixed and ignore the player's hat colour.
    /// </summary>
    private static Part Flower(double x, double y, double size, uint colour) =>
        Both(Draw(Ink.Plain(colour), Petals(x, y, distance: size * .62, size * .5)), Draw(Ink.Gold, Dot(x, y, size * .4)));
}
