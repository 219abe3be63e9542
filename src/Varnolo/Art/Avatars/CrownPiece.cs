using SkiaSharp;
using static Varnolo.Art.Avatars.Outlines;
using static Varnolo.Art.Avatars.Part;

namespace Varnolo.Art.Avatars;

/// <summary>The crown of the bosses, who guard chests. It sits slightly tilted on top of everything else.</summary>
static class CrownPiece
{
    public static PieceDrawing At(double height)
    {
        var y = -Math.Max(.7, height - .06);
        var points = Path("M-.2 .12L-.26 -.14L-.12 -.02L0 -.2L.12 -.02L.26 -.14L.2 .12Z");
        return new("crown", AvatarSpaces.Crown,
            // Points with a ball on each
            Draw(Ink.DarkGold, Place(All(points, Dot(-.26, -.15, .045), Dot(0, -.21, .05), Dot(.26, -.15, .045)))),
            Draw(Ink.Gold, Place(Shift(points, 0, -.015))),
            // Band
            Draw(Ink.DarkGold, Place(Box(-.19, .07, .38, .04, .015))),
            // Jewel
            Draw(Ink.Plain(0xF9576A), Place(Dot(0, .01, .042))),
            Draw(Ink.Light(.8f), Place(Dot(-.012, -.004, .012))));

        SKPath Place(SKPath path) => Shift(Turn(path, 10), .08, y);
    }
}
