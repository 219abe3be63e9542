using SkiaSharp;
using static Varnolo.Art.Avatars.Outlines;
using static Varnolo.Art.Avatars.Part;

namespace Varnolo.Art.Avatars;

/// <summary>Heads, eyes, noses and mouths. All players have them from the start.</summary>
static class FacePieces
{
    private static readonly Ink Line = Ink.Skin with { Color = new(.45f, .25f, .29f) }, Shade = Ink.Skin with { Color = new(.87f, .77f, .77f) };
    private static readonly Ink Blush = Ink.Plain(0xF25F66, .27f), Lash = Ink.Dark, Brow = Ink.Hair.Deep;

    public static readonly PieceDrawing[] All =
    [
        Body("body_round", Box(-.42, -.46, .84, .9, .4, .42)),
        Body("body_long", Box(-.385, -.48, .77, .95, .37, .385), ears: .395),
        Body("body_square", Path("M-.42 -.08C-.44 -.6 .44 -.6 .42 -.08L.41 .16C.4 .4 .24 .45 0 .45C-.24 .45 -.4 .4 -.41 .16Z")),
        Body("body_heart", Path("M-.43 -.06C-.45 -.6 .45 -.6 .43 -.06C.42 .22 .2 .47 0 .47C-.2 .47 -.42 .22 -.43 -.06Z")),

        Eyes("eyes_round", side => [Of(Ink.Dark, Oval(side * .17, .01, .056, .073)), Iris(side, .03), Glint(side, .02)]),
        Eyes("eyes_big", side => [Of(Ink.Dark, Oval(side * .17, .01, .072, .092)), Iris(side, .04), Glint(side, .028), Of(Ink.White, Dot(side * .17 - .025, .045, .012))]),
        Eyes("eyes_lashes", side =>
        [
            Of(Ink.Dark, Oval(side * .17, .01, .058, .076)), Iris(side, .032), Glint(side, .022),
            Of(Lash, Path(side > 0 ? "M.2 -.045L.255 -.075M.215 -.015L.272 -.03" : "M-.2 -.045L-.255 -.075M-.215 -.015L-.272 -.03"), .022),
        ]),
        Eyes("eyes_bright", side => [Of(Ink.White, Oval(side * .17, .01, .082, .094)), Gaze(side, Of(Ink.Eyes, Dot(side * .165, .015, .056)), Of(Ink.Dark, Dot(side * .165, .015, .031)), Glint(side, .018))]),
        Eyes("eyes_sleepy", side =>
        [
            Of(Ink.White, Oval(side * .17, .01, .082, .088)), Gaze(side, Of(Ink.Eyes, Dot(side * .165, .025, .052)), Of(Ink.Dark, Dot(side * .165, .025, .029)), Of(Ink.White, Dot(side * .165 + .016, .012, .013))),
            Of(Shade, Dome(side * .17, -.002, .092, .098)), Of(Lash, Path(side > 0 ? "M.082 -.002L.258 -.002" : "M-.258 -.002L-.082 -.002"), .022),
        ]),
        Eyes("eyes_almond", side =>
        [
            Of(Ink.White, Path(side > 0 ? "M.075 .03C.1 -.07 .23 -.09 .272 -.025C.25 .07 .12 .09 .075 .03Z" : "M-.075 .03C-.1 -.07 -.23 -.09 -.272 -.025C-.25 .07 -.12 .09 -.075 .03Z")),
            Gaze(side, Of(Ink.Eyes, Dot(side * .172, .002, .05)), Of(Ink.Dark, Dot(side * .172, .002, .028)), Glint(side, .016)),
            Of(Lash, Path(side > 0 ? "M.075 .03C.1 -.07 .23 -.09 .285 -.035" : "M-.075 .03C-.1 -.07 -.23 -.09 -.285 -.035"), .024),
        ]),
        Eyes("eyes_merry", side => [Of(Ink.Dark, Oval(side * .17, .0, .056, .066)), Iris(side, .03), Glint(side, .02), Of(Shade, Path(side > 0 ? "M.1 .075Q.17 .035 .24 .075" : "M-.1 .075Q-.17 .035 -.24 .075"), .024)]),
        Eyes("eyes_starry", side => [Of(Ink.Dark, Oval(side * .17, .01, .074, .09)), Of(Ink.Eyes, Path(side > 0 ? "M.108 .04C.12 .11 .22 .11 .232 .04C.2 .06 .14 .06 .108 .04Z" : "M-.108 .04C-.12 .11 -.22 .11 -.232 .04C-.2 .06 -.14 .06 -.108 .04Z")), Of(Ink.White, Star(side * .17 + .014, -.012, .034, .42))]),

        Nose("nose_round", Of(Shade, Path("M-.045 .1Q0 .15 .045 .1"), .034)),
        Nose("nose_button", Of(Shade, Oval(0, .095, .052, .042)), Of(Ink.Light(.35f), Oval(-.014, .082, .018, .012))),
        Nose("nose_long", Of(Shade, Path("M.012 -.03Q-.06 .115 .035 .118"), .034)),
        Nose("nose_wide", Of(Shade, Path("M-.075 .098Q-.05 .135 -.02 .12Q0 .135 .02 .12Q.05 .135 .075 .098"), .034)),
        Nose("nose_freckles", Of(Shade, Path("M-.045 .1Q0 .15 .045 .1"), .034), Of(Ink.Plain(0xB05A3A, .6f), Pair(All(Dot(.2, .12, .017), Dot(.28, .1, .017), Dot(.25, .175, .017), Dot(.155, .165, .013))))),

        Mouth("mouth_smile", new(1, Line)),
        Mouth("mouth_wide", new(1.3f, Line)),
        Mouth("mouth_small", new(.72f, Line)),
        Mouth("mouth_lips", new(.9f, Ink.Plain(0xD2455C)) { Line = .066f }),
        Mouth("mouth_gap", new(1.1f, Line) { HasGap = true }),
        Mouth("mouth_dimples", new(1.08f, Line) { HasDimples = true }),
    ];

    private static PieceDrawing Body(string id, SKPath head, double ears = .43) => new(id, AvatarSpaces.Body,
        Joint("Torso", 0, 1.5,
            Joint("Head", 0, .4,
                new Slot("Behind"),
                new InOtherLayer(AvatarSpaces.Head,
                    Of(Ink.Skin, Pair(Dot(ears, .02, .09))), Of(Shade, Pair(Dot(ears + .012, .02, .047))), Of(Ink.Skin, head),
                    Of(Blush, Pair(Oval(.27, .155, .088, .078))),
                    new Flushed(Ink.Plain(0xE8323A), head))),
            Of(Shade, Box(-.5, .56, 1, 1.2, .36)),
            Of(Shade, Box(-.16, .2, .32, .5, .14)),
            Of(Ink.Shadow(.16f), Oval(0, .4, .16, .075))))
    { Follows = "" };

    private static PieceDrawing Eyes(string id, Func<double, Part[]> eye) => new(id, AvatarSpaces.Eyes, [.. Side("Left", -1, eye), .. Side("Right", 1, eye)]) { IsLit = false };

    // Creates an eye and its eyebrow. In delighted expressions, an arc replaces the eye.
    private static Part[] Side(string name, int side, Func<double, Part[]> eye) =>
    [
        Joint($"{name} eye", side * .17, .02, eye(side)),
        Joint($"{name} joy", side * .17, .02, Of(Lash, Shift(Path("M-.062 .025Q0 -.085 .062 .025"), side * .17, .01), .042)),
        Joint($"{name} brow", side * .17, -.135, Of(Brow, side > 0 ? Path("M.1 -.128Q.175 -.172 .255 -.13") : Path("M-.1 -.128Q-.175 -.172 -.255 -.13"), .034)),
    ];

    private static Part Iris(double side, double radius) => Of(Ink.Eyes, Oval(side * .17, .01 + radius * .8, radius * 1.1, radius * .9));

    private static Part Glint(double side, double radius) => Of(Ink.White, Dot(side * .17 + .018, -.018, radius));

    private static Part Gaze(double side, params Part[] parts) => Joint(side > 0 ? "Right gaze" : "Left gaze", side * .17, .01, parts);

    private static PieceDrawing Nose(string id, params Part[] parts) => new(id, AvatarSpaces.Nose, parts) { IsLit = false };

    private static PieceDrawing Mouth(string id, MouthStyle style) => new(id, AvatarSpaces.Mouth, new Lips(style)) { IsLit = false };
}
