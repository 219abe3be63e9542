/*
 * Builds the garments that avatars can wear, each as a PieceDrawing made of coloured outlines
 * listed from back to front. Most start from one silhouette, Shoulders, with a neck opening cut
 * out of it, and then add collars, buttons and folds on top. Piece puts the parts together and
 * assigns the space and the body part to follow, while Sleeves and Blossom supply details that
 * several garments share. Cast refers to garments by the id without its prefix, and AvatarRig
 * looks up the full id when it dresses an avatar. The static fields depend on each other from top
 * to bottom, so their order matters.
 */
using SkiaSharp;
using static Varnolo.Art.Avatars.Outlines;
using static Varnolo.Art.Avatars.Part;

namespace Varnolo.Art.Avatars;

/// <summary>Clothes, drawn only as far down as they're visible.</summary>
static class ClothesPieces
{
    /// <summary>
    /// All three derive from Ink.Clothes, so the parts drawn with them belong to the same colour,
    /// in three variants. Details that must keep a colour of their own, such as the red tie of the
    /// blazer, use Ink.Plain or a named ink like Ink.Cream instead. These fields must stay above
    /// All, because static initialisers run in textual order and the parts would otherwise receive
    /// inks that aren't set yet.
    /// </summary>
    private static readonly Ink Cloth = Ink.Clothes, Shade = Ink.Clothes.Shade, Deep = Ink.Clothes.Deep;

    /// <summary>
    /// The silhouette is symmetrical around x = 0, and y grows downwards. It is 1.4 wide, its upper
    /// edge lies at about y = .54 and its sides run straight down from 1 to the hem at 2.6. Zips,
    /// button lines and Arms end at the same 2.6, so a longer hem needs longer lines too. Cuts that
    /// go through the whole front, as in the captain's coat, reach to 2.7 so that no strip of cloth
    /// remains at the bottom.
    /// </summary>
    private static readonly SKPath Shoulders = Path("M-.7 2.6L-.7 1C-.7 .7 -.5 .6 -.24 .555C-.1 .53 .1 .53 .24 .555C.5 .6 .7 .7 .7 1L.7 2.6Z");
    /// <summary>
    /// The last two numbers of an oval are its radii, so the round opening ends at .52 + .13 = .65
    /// and the wide one at .52 + .17 = .69. The trims are separate curves with matching numbers:
    /// that of the sweater has its ends at .53 and its control points at .69, which puts its lowest
    /// point at .25 * .53 + .75 * .69 = .65. Whoever changes an oval must adapt these curves, or a
    /// gap appears between cloth and trim.
    /// </summary>
    private static readonly SKPath RoundNeck = Without(Shoulders, Oval(0, .52, .2, .13)), WideNeck = Without(Shoulders, Oval(0, .52, .27, .17));
    /// <summary>
    /// The triangle starts at y = .45, above the upper edge of the shoulders, so that it cuts right
    /// through that edge instead of leaving a strip of cloth across the neck. Its tip at .84 is
    /// also where the buttons of the shirt and the scarf of the sailor begin.
    /// </summary>
    private static readonly SKPath VNeck = Without(Shoulders, Path("M-.2 .45L.2 .45L0 .84Z"));

    /// <summary>The lines between the arms and the body.</summary>
    private static readonly SKPath Arms = Pair(Path("M.47 1.06C.49 1.3 .49 1.7 .48 2.6"));

    /// <summary>
    /// Later parts cover earlier ones, which is why the hood behind the neck comes first and
    /// Sleeves mostly last. Patterns are laid out larger than the garment and trimmed by Within:
    /// the stripes are 2 wide, and the last starts at .68 + .22 * 8 = 2.44. The dots form five rows
    /// of eight, with odd rows shifted by half a step. Number 9 is in column 1 of row 1, so it lies
    /// at x = -.66 + .19 + .095 = -.375 and y = .92. The row comes from an integer division, so i
    /// must stay an int.
    /// </summary>
    public static readonly PieceDrawing[] All =
    [
        Piece("clothes_tee", Draw(Cloth, WideNeck), Draw(Shade, Path("M-.27 .53C-.2 .73 .2 .73 .27 .53"), line: .05), Sleeves),
        Piece("clothes_sweater", Draw(Cloth, RoundNeck), Draw(Shade, Path("M-.205 .53C-.17 .69 .17 .69 .205 .53"), line: .1), Sleeves),
        Piece("clothes_hoodie",
            // The hood behind the neck
            Draw(Deep, Path("M-.4 .62C-.4 .44 -.24 .42 0 .42C.24 .42 .4 .44 .4 .62C.3 .76 -.3 .76 -.4 .62Z")),
            Draw(Cloth, Without(Shoulders, Oval(0, .5, .27, .2))),
            // The hood on the shoulders
            Draw(Shade,
                Path("M-.4 .6C-.28 .82 -.08 .8 0 .8C.08 .8 .28 .82 .4 .6C.34 .56 .3 .55 .26 .55C.2 .7 -.2 .7 -.26 .55C-.3 .55 -.34 .56 -.4 .6Z")),
            // Cords
            Draw(Ink.Cream, Path("M-.1 .78L-.11 1.04M.1 .78L.11 1.0"), line: .032),
            // Pocket
            Draw(Shade, Path("M-.3 1.5L.3 1.5L.38 1.85L-.38 1.85Z")),
            Sleeves),
        Piece("clothes_shirt",
            Draw(Cloth, VNeck),
            // Collar
            Draw(Ink.Light(.42f), Pair(Path("M.2 .5L.3 .58L.2 .82L.02 .72Z"))),
            // Buttons
            Draw(Shade, Path("M0 .84L0 2.6"), line: .022),
            Draw(Ink.Cream, Outlines.All(Dot(.035, .98, .026), Dot(.035, 1.22, .026), Dot(.035, 1.46, .026), Dot(.035, 1.7, .026))),
            Sleeves),
        Piece("clothes_dungarees",
            // Shirt
            Draw(Ink.Cream, WideNeck),
            Draw(Ink.Shadow(.12f), Path("M-.27 .53C-.2 .73 .2 .73 .27 .53"), line: .04),
            Draw(Ink.Shadow(.16f), Arms, line: .03),
            // Bib and straps
            Draw(Cloth, Outlines.All(Box(-.34, .98, .68, 1.7, .08, 0), Pair(Path("M.26 .555L.37 .585L.32 1.08L.2 1.08Z")))),
            // Pocket
            Draw(Shade, Path("M-.18 1.2L.18 1.2L.18 1.44C.1 1.5 -.1 1.5 -.18 1.44Z")),
            // Buttons
            Draw(Ink.Gold, Pair(Dot(.26, 1.07, .045)))),
        Piece("clothes_stripes",
            Draw(Ink.Cream, WideNeck),
            // Stripes
            Draw(Cloth, Within(WideNeck, Outlines.All(Enumerable.Range(0, 9).Select(static i => Box(-1, .68 + .22 * i, 2, .1, 0))))),
            // Neckline
            Draw(Cloth, Path("M-.27 .53C-.2 .73 .2 .73 .27 .53"), line: .05),
            Sleeves),
        Piece("clothes_dots",
            Draw(Cloth, WideNeck),
            // Dots
            Draw(Ink.Light(.75f),
                Within(WideNeck,
                    Outlines.All(Enumerable.Range(0, 40).Select(static i => Dot(-.66 + i % 8 * .19 + i / 8 % 2 * .095, .72 + i / 8 * .2, .034))))),
            // Collar
            Draw(Ink.Cream, Path("M-.3 .53C-.24 .78 .24 .78 .3 .53C.34 .6 .32 .8 .14 .83L0 .78L-.14 .83C-.32 .8 -.34 .6 -.3 .53Z")),
            Sleeves),
        Piece("clothes_tracksuit",
            Draw(Cloth, Without(Shoulders, Oval(0, .48, .16, .12))),
            // Collar
            Draw(Shade, Path("M-.22 .5C-.2 .66 .2 .66 .22 .5L.26 .6C.2 .76 -.2 .76 -.26 .6Z")),
            // Zip
            Draw(Ink.White, Path("M0 .68L0 2.6"), line: .03),
            // Stripes on the sleeves
            Draw(Ink.White, Pair(Path("M.34 .6C.56 .7 .585 .9 .59 1.1L.59 2.6")), line: .045),
            // The pull of the zip
            Draw(Ink.Silver, Box(-.025, .74, .05, .1, .02))),
        Piece("clothes_neckerchief",
            // Shirt
            Draw(Ink.Cream, VNeck),
            Draw(Ink.Shadow(.14f), Arms, line: .03),
            // Neckerchief, with its ends and the knot
            Draw(Cloth, Path("M-.27 .52C-.1 .66 .1 .66 .27 .52L.3 .62C.16 .82 .06 .82 0 .82C-.06 .82 -.16 .82 -.3 .62Z")),
            Draw(Shade, Path("M0 .76L.16 1.04L.03 1L-.02 1.08L-.12 .96Z")),
            Draw(Cloth, Oval(0, .79, .07, .055))),
        Piece("clothes_blazer",
            // Shirt and tie
            Draw(Ink.White, Path("M-.22 .53L.22 .53L.16 2.6L-.16 2.6Z")),
            Draw(Ink.Plain(0xFF6B5E), Path("M-.05 .68L.05 .68L.035 .76L.08 1.3L0 1.4L-.08 1.3L-.035 .76Z")),
            // Blazer
            Draw(Cloth, Without(Shoulders, Path("M-.2 .45L.2 .45L0 1.5Z"))),
            // Lapels
            Draw(Shade, Pair(Path("M.2 .53L.34 .59L.34 .86L.25 .88L.29 .95L0 1.52Z"))),
            // Button
            Draw(Ink.Gold, Dot(.03, 1.62, .035)),
            Sleeves),
        Piece("clothes_kimono",
            Draw(Ink.Cream, Path("M-.3 .53L.3 .53L.1 1.1L-.1 1.1Z")),
            Draw(Cloth, Without(Shoulders, Path("M-.22 .45L.22 .45L.02 .98Z"))),
            // Border
            Draw(Ink.Cream, Path("M-.24 .55L.04 1.06L.22 1.44M.24 .55L.02 .98"), line: .055),
            // Belt
            Draw(Deep, Box(-.5, 1.5, 1, .34, .02)),
            Blossom(-.42, 1.02),
            Blossom(.44, .9),
            Blossom(.4, 1.3),
            Sleeves),
        Piece("clothes_flowers",
            Draw(Cloth, VNeck),
            Blossom(-.4, .78),
            Blossom(.38, .82),
            Blossom(-.22, 1.1),
            Blossom(.2, 1.24),
            Blossom(-.5, 1.36),
            Blossom(.52, 1.46),
            // Collar
            Draw(Ink.Light(.35f), Pair(Path("M.2 .5L.33 .6L.25 .8L.02 .76Z"))),
            Sleeves),
        Piece("clothes_armour",
            Draw(Ink.Plain(0x9FB0CC), RoundNeck),
            // Breastplate
            Draw(Ink.Plain(0xC9D6EA), Path("M-.4 .74C-.2 .66 .2 .66 .4 .74L.36 1.6L0 1.8L-.36 1.6Z")),
            Draw(Ink.Plain(0x7687A8), Path("M0 .7L0 1.78"), line: .025),
            // Shoulder plates
            Draw(Ink.Plain(0xDCE6F5), Pair(Path("M.36 .62C.62 .62 .78 .82 .76 1.12C.6 1.16 .46 1.1 .38 .98Z"))),
            // Collar
            Draw(Ink.Gold, Path("M-.21 .54C-.17 .69 .17 .69 .21 .54"), line: .06),
            // Coat of arms
            Draw(Cloth, Path("M0 .86L.15 .92L.13 1.16L0 1.28L-.13 1.16L-.15 .92Z")),
            Draw(Ink.Gold, Star(0, 1.05, .085))),
        Piece("clothes_space",
            Draw(Ink.Plain(0xF1F3FC), Shoulders),
            // The ring for the helmet
            Draw(Cloth, Path("M-.36 .62C-.36 .4 .36 .4 .36 .62C.36 .8 -.36 .8 -.36 .62Z")),
            Draw(Ink.Plain(0xC4CBE2), Path("M-.28 .58C-.2 .44 .2 .44 .28 .58C.2 .7 -.2 .7 -.28 .58Z")),
            // Sleeves
            Draw(Ink.Plain(0xC4CBE2), Arms, line: .03),
            // Controls
            Draw(Ink.Plain(0xC4CBE2), Box(-.26, 1.02, .52, .36, .06)),
            Draw(Ink.Plain(0xFF6B5E), Dot(-.14, 1.2, .05)),
            Draw(Ink.Plain(0x35D0A5), Dot(0, 1.2, .05)),
            Draw(Ink.Gold, Dot(.14, 1.2, .05)),
            // Armbands
            Draw(Cloth, Pair(Path("M.5 .92L.7 .92L.7 1.04L.5 1.04Z")))),
        // Players win these from the bosses who wear them: Otis, Piet, Amara and Finn.
        Piece("clothes_sailor",
            Draw(Cloth, VNeck),
            // Collar with a stripe
            Draw(Ink.White,
                Without(
                    Path("M-.3 .5L.3 .5C.5 .6 .56 .74 .54 .98C.3 .98 .14 1.02 0 1.08C-.14 1.02 -.3 .98 -.54 .98C-.56 .74 -.5 .6 -.3 .5Z"),
                    Path("M-.2 .4L.2 .4L0 .84Z"))),
            Draw(Cloth, Path("M-.47 .9C-.3 .9 -.14 .93 0 1C.14 .93 .3 .9 .47 .9"), line: .03),
            // Scarf
            Draw(Ink.Plain(0xD8473F), Path("M0 .84L.17 1.16L.05 1.12L0 1.2L-.05 1.12L-.17 1.16Z")),
            Draw(Ink.Plain(0xD8473F), Dot(0, .88, .06)),
            Sleeves),
        Piece("clothes_cables",
            Draw(Cloth, RoundNeck),
            // Collar
            Draw(Shade, Path("M-.215 .47C-.2 .64 .2 .64 .215 .47L.24 .6C.18 .76 -.18 .76 -.24 .6Z")),
            // Cables and ribs
            Draw(Ink.Shadow(.16f),
                Path("M-.14 .86L-.05 .98L-.14 1.1L-.05 1.22L-.14 1.34L-.05 1.46L-.14 1.58M-.05 .86L-.14 .98L-.05 1.1L-.14 1.22L-.05 1.34L-.14 1.46L-.05 1.58M.05 .86L.14 .98L.05 1.1L.14 1.22L.05 1.34L.14 1.46L.05 1.58M.14 .86L.05 .98L.14 1.1L.05 1.22L.14 1.34L.05 1.46L.14 1.58"),
                line: .026),
            Draw(Ink.Shadow(.12f), Pair(Path("M.27 .76L.27 2.6M.36 .72L.36 2.6")), line: .022),
            Sleeves),
        Piece("clothes_captain",
            // Shirt with a jabot
            Draw(Ink.Cream, Path("M-.3 .5L.3 .5L.2 2.6L-.2 2.6Z")),
            Draw(Ink.Light(.9f), Path("M-.12 .62L.12 .62L.16 .9L.06 1.02L0 .94L-.06 1.02L-.16 .9Z")),
            // Coat
            Draw(Cloth, Without(Shoulders, Path("M-.2 .45L.2 .45L.12 2.7L-.12 2.7Z"))),
            // Lapels with golden edges
            Draw(Deep, Pair(Path("M.19 .53L.4 .6L.36 1.3L.13 1.5Z"))),
            Draw(Ink.Gold, Pair(Path("M.4 .6L.36 1.3")), line: .03),
            // Buttons
            Draw(Ink.Gold, Pair(Outlines.All(Dot(.43, 1.02, .036), Dot(.42, 1.24, .036)))),
            // Epaulettes
            Draw(Ink.Gold, Pair(Path("M.46 .64C.6 .66 .72 .8 .72 .94C.6 .94 .5 .86 .46 .64Z")))),
        Piece("clothes_rocker",
            // Shirt with a star
            Draw(Ink.Plain(0xF4F2FF), WideNeck),
            Draw(Ink.Plain(0xFF6B5E), Star(0, 1.08, .15, .45)),
            // Jacket
            Draw(Cloth, Without(Shoulders, Path("M-.22 .4L.22 .4L.26 2.7L-.26 2.7Z"))),
            // Collar
            Draw(Shade, Pair(Path("M.2 .53L.4 .56L.42 .84L.24 1Z"))),
            // Zip
            Draw(Ink.Silver, Pair(Path("M.24 1L.26 2.6")), line: .026),
            // Badges
            Draw(Ink.Gold, Dot(-.46, .98, .06)),
            Draw(Ink.Plain(0x4CB5FF), Dot(-.38, 1.12, .045)),
            Sleeves),
    ];

    /// <summary>
    /// As a property, it creates a new part whenever a garment asks for it, and it can stand below
    /// All although All reads it during initialisation. A field at this place would still be null
    /// then. Arms, on the other hand, is a field and must stay above All. The dungarees, the
    /// neckerchief and the space suit draw Arms themselves at an earlier position, so that the
    /// parts after it lie over the lines.
    /// </summary>
    private static Part Sleeves => Draw(Ink.Shadow(.16f), Arms, line: .03);

    /// <summary>
    /// The order of the parts is kept, from back to front. The id must start with "clothes_": Cast
    /// puts this prefix before the short name and takes the text before the first underscore as the
    /// kind, so "clothes_tee" has the kind "clothes" and an outfit there ends up with one garment.
    /// </summary>
    private static PieceDrawing Piece(string id, params Part[] parts) => new(id, AvatarSpaces.Clothes, parts) { Follows = "Torso" };

    /// <summary>
    /// The golden centre is drawn after the petals so that it covers the place where they meet.
    /// Both joins the two drawings into one part, which lets a blossom stand in a garment's list
    /// like any other part. Nothing trims it to the cloth, unlike the dots, so x and y must leave
    /// room for the petals. The outermost one, at x = .52, is .18 away from the side of the
    /// silhouette.
    /// </summary>
    private static Part Blossom(double x, double y) =>
        Both(Draw(Ink.Light(.85f), Petals(x, y, distance: .05, size: .042)), Draw(Ink.Gold, Dot(x, y, .03)));
}
