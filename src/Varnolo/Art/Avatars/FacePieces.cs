using SkiaSharp;
using static Varnolo.Art.Avatars.Outlines;
using static Varnolo.Art.Avatars.Part;

namespace Varnolo.Art.Avatars;

/// <summary>Heads, eyes, noses and mouths. All players have them from the start.</summary>
static class FacePieces
{
    /// <summary>The distance of both eyes from the middle of the face.</summary>
    private const double EyeX = .17;

    private static readonly Ink Line = Ink.Skin with { Color = new(.45f, .25f, .29f) }, Shade = Ink.Skin with { Color = new(.87f, .77f, .77f) };
    private static readonly Ink Blush = Ink.Plain(0xF25F66, .27f), Lash = Ink.Dark, Brow = Ink.Hair.Deep;

    public static readonly PieceDrawing[] All =
    [
        Body("body_round", Box(-.42, -.46, .84, .9, .4, .42)),
        Body("body_long", Box(-.385, -.48, .77, .95, .37, .385), ears: .395),
        Body("body_square", Path("M-.42 -.08C-.44 -.6 .44 -.6 .42 -.08L.41 .16C.4 .4 .24 .45 0 .45C-.24 .45 -.4 .4 -.41 .16Z")),
        Body("body_heart", Path("M-.43 -.06C-.45 -.6 .45 -.6 .43 -.06C.42 .22 .2 .47 0 .47C-.2 .47 -.42 .22 -.43 -.06Z")),

        Eyes("eyes_round", side => [Draw(Ink.Dark, Oval(side * EyeX, .01, .056, .073)), Iris(side, radius: .03), Glint(side, radius: .02)]),
        Eyes("eyes_big", side =>
        [
            Draw(Ink.Dark, Oval(side * EyeX, .01, .072, .092)), Iris(side, radius: .04), Glint(side, radius: .028),
            Draw(Ink.White, Dot(side * EyeX - .025, .045, .012)),
        ]),
        Eyes("eyes_lashes", side =>
        [
            Draw(Ink.Dark, Oval(side * EyeX, .01, .058, .076)), Iris(side, radius: .032), Glint(side, radius: .022),
            Draw(Lash, OnSide(side, "M.2 -.045L.255 -.075M.215 -.015L.272 -.03"), line: .022),
        ]),
        Eyes("eyes_bright", side =>
        [
            Draw(Ink.White, Oval(side * EyeX, .01, .082, .094)),
            Moving(side, Draw(Ink.Eyes, Dot(side * .165, .015, .056)), Draw(Ink.Dark, Dot(side * .165, .015, .031)), Glint(side, radius: .018)),
        ]),
        Eyes("eyes_sleepy", side =>
        [
            Draw(Ink.White, Oval(side * EyeX, .01, .082, .088)),
            Moving(side,
                Draw(Ink.Eyes, Dot(side * .165, .025, .052)),
                Draw(Ink.Dark, Dot(side * .165, .025, .029)),
                Draw(Ink.White, Dot(side * .165 + .016, .012, .013))),
            // Lid
            Draw(Shade, Dome(side * EyeX, -.002, .092, .098)),
            Draw(Lash, OnSide(side, "M.082 -.002L.258 -.002"), line: .022),
        ]),
        Eyes("eyes_almond", side =>
        [
            Draw(Ink.White, OnSide(side, "M.075 .03C.1 -.07 .23 -.09 .272 -.025C.25 .07 .12 .09 .075 .03Z")),
            Moving(side, Draw(Ink.Eyes, Dot(side * .172, .002, .05)), Draw(Ink.Dark, Dot(side * .172, .002, .028)), Glint(side, radius: .016)),
            Draw(Lash, OnSide(side, "M.075 .03C.1 -.07 .23 -.09 .285 -.035"), line: .024),
        ]),
        Eyes("eyes_merry", side =>
        [
            Draw(Ink.Dark, Oval(side * EyeX, .0, .056, .066)), Iris(side, radius: .03), Glint(side, radius: .02),
            // The fold below a smiling eye
            Draw(Shade, OnSide(side, "M.1 .075Q.17 .035 .24 .075"), line: .024),
        ]),
        Eyes("eyes_starry", side =>
        [
            Draw(Ink.Dark, Oval(side * EyeX, .01, .074, .09)),
            Draw(Ink.Eyes, OnSide(side, "M.108 .04C.12 .11 .22 .11 .232 .04C.2 .06 .14 .06 .108 .04Z")),
            Draw(Ink.White, Star(side * EyeX + .014, -.012, .034, .42)),
        ]),
        Nose("nose_round", Draw(Shade, Path("M-.045 .1Q0 .15 .045 .1"), line: .034)),
        Nose("nose_button", Draw(Shade, Oval(0, .095, .052, .042)), Draw(Ink.Light(.35f), Oval(-.014, .082, .018, .012))),
        Nose("nose_long", Draw(Shade, Path("M.012 -.03Q-.06 .115 .035 .118"), line: .034)),
        Nose("nose_wide", Draw(Shade, Path("M-.075 .098Q-.05 .135 -.02 .12Q0 .135 .02 .12Q.05 .135 .075 .098"), line: .034)),
        Nose("nose_freckles",
            Draw(Shade, Path("M-.045 .1Q0 .15 .045 .1"), line: .034),
            Draw(Ink.Plain(0xB05A3A, .6f), Pair(All(Dot(.2, .12, .017), Dot(.28, .1, .017), Dot(.25, .175, .017), Dot(.155, .165, .013))))),

        Mouth("mouth_smile", new(Width: 1, Line)),
        Mouth("mouth_wide", new(Width: 1.3f, Line)),
        Mouth("mouth_small", new(Width: .72f, Line)),
        Mouth("mouth_lips", new(Width: .9f, Ink.Plain(0xD2455C)) { Line = .066f }),
        Mouth("mouth_gap", new(Width: 1.1f, Line) { HasGap = true }),
        Mouth("mouth_dimples", new(Width: 1.08f, Line) { HasDimples = true }),
    ];

    /// <param name="ears">The distance of the ears from the middle of the face.</param>
    private static PieceDrawing Body(string id, SKPath head, double ears = .43)
    {
        var headParts = new InOtherLayer(AvatarSpaces.Head,
            // Ears
            Draw(Ink.Skin, Pair(Dot(ears, .02, .09))),
            Draw(Shade, Pair(Dot(ears + .012, .02, .047))),
            // Face with cheeks
            Draw(Ink.Skin, head),
            Draw(Blush, Pair(Oval(.27, .155, .088, .078))),
            new Flushed(Ink.Plain(0xE8323A), head));
        var torso = new Jointed("Torso", Joints.Places["Torso"],
        [
            // Comes first, because long hair in this holder is behind the shoulders. The head itself is drawn later, in its own layer.
            new Jointed("Head", Joints.Places["Head"], [new HolderBehindShoulders(), headParts]),
            // Shoulders
            Draw(Shade, Box(-.5, .56, 1, 1.2, .36)),
            // Neck, with the shadow of the chin
            Draw(Shade, Box(-.16, .2, .32, .5, .14)),
            Draw(Ink.Shadow(.16f), Oval(0, .4, .16, .075)),
        ]);
        // The body contains the joints that all other pieces follow.
        return new(id, AvatarSpaces.Body, torso) { Follows = null };
    }

    /// <param name="eye">Draws one eye. Its argument is −1 for the left side and 1 for the right.</param>
    private static PieceDrawing Eyes(string id, Func<double, Part[]> eye) =>
        new(id, AvatarSpaces.Eyes, [.. Side("Left", -1, eye), .. Side("Right", 1, eye)]) { IsLit = false };

    // Creates an eye and its eyebrow. In delighted expressions, an arc replaces the eye.
    private static Part[] Side(string name, int side, Func<double, Part[]> eye) =>
    [
        Joint($"{name} eye", side * EyeX, .02, eye(side)),
        Joint($"{name} joy", side * EyeX, .02, Draw(Lash, Shift(Path("M-.062 .025Q0 -.085 .062 .025"), side * EyeX, .01), line: .042)),
        Joint($"{name} brow", side * EyeX, -.135, Draw(Brow, OnSide(side, "M.1 -.128Q.175 -.172 .255 -.13"), line: .034)),
    ];

    /// <summary>Returns an outline that is drawn for the right eye, and mirrored for the left one.</summary>
    private static SKPath OnSide(double side, string rightOutline) => side > 0 ? Path(rightOutline) : Flip(Path(rightOutline));

    private static Part Iris(double side, double radius) => Draw(Ink.Eyes, Oval(side * EyeX, .01 + radius * .8, radius * 1.1, radius * .9));

    private static Part Glint(double side, double radius) => Draw(Ink.White, Dot(side * EyeX + .018, -.018, radius));

    /// <summary>The parts of an eye that move when the avatar looks to one side.</summary>
    private static Part Moving(double side, params Part[] parts) => Joint(side > 0 ? "Right gaze" : "Left gaze", side * EyeX, .01, parts);

    private static PieceDrawing Nose(string id, params Part[] parts) => new(id, AvatarSpaces.Nose, parts) { IsLit = false };

    private static PieceDrawing Mouth(string id, MouthStyle style) => new(id, AvatarSpaces.Mouth, new Lips(style)) { IsLit = false };
}
