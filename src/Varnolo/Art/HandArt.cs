using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The hand that shows new players what to tap: a soft glove, cream like the speech bubbles.</summary>
public static class HandArt
{
    private static readonly SKColor Skin = new(0xFF, 0xF3, 0xDC), Fold = new(0xD9, 0xAE, 0x84), Cuff = new(0x8A, 0x66, 0xEA), Seam = new(0xB9, 0x9C, 0xFF);

    /// <summary>The position of the fingertip as a fraction of the picture, from its upper left corner.</summary>
    public static readonly SKPoint Fingertip = new(.3f, .05f);

    public static readonly Sprite Pointing = Toy.Of(100, 120, static canvas =>
    {
        canvas.Fill(Cuff, "M34 92 L82 92 L84 118 L32 118 Z", rounding: 9);
        canvas.Stroke(Seam, "M36 99 L80 99", width: 3.4f);
        // The thumb is behind the fist.
        canvas.Stroke(Fold, "M13 62 L33 88", width: 22);
        canvas.Stroke(Skin, "M13 62 L33 88", width: 18);
        canvas.Stroke(Fold, "M30 16 L30 70", width: 23);
        canvas.Fill(Skin, "M22 46 L92 46 L90 84 L78 98 L38 98 L24 80 Z", rounding: 13);
        canvas.Stroke(Skin, "M30 16 L30 70", width: 19.5f);
        // Three fingers are curled up.
        canvas.Stroke(Fold, "M41 44 L41 62 M58 45 L58 63 M75 47 L75 63", width: 3);
        canvas.Stroke(Skin, "M49.5 48 L49.5 52 M66.5 48 L66.5 52 M83 51 L83 54", width: 14);
    }, light: 60, shade: 60, shadow: 8);
}
