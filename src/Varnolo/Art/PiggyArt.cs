using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The bank that keeps gems until it is broken.</summary>
public static class PiggyArt
{
    private static readonly SKColor Skin = new(0xFF, 0x8F, 0xB8);

    public static readonly Sprite Pig = Shapes.Square(100, static canvas =>
    {
        using var outline = SKPath.ParseSvgPathData("M27 66H42V84A6 6 0 0 1 36 90H33A6 6 0 0 1 27 84ZM58 66H73V84A6 6 0 0 1 67 90H64A6 6 0 0 1 58 84ZM24 36L22 13Q34 14 42 26ZM76 36L78 13Q66 14 58 26Z");
        using var body = SKPath.ParseSvgPathData("M10 52A40 32 0 1 1 90 52A40 32 0 1 1 10 52Z");
        using var whole = outline.Op(body, SKPathOp.Union);
        Shapes.Edge(canvas, whole, Skin, 7);

        using var skin = Painters.Vertical(new(0, 14, 100, 90), Skin.Toward(SKColors.White, .45f), Skin, Skin.Shaded(.14f));
        using var paint = new SKPaint { IsAntialias = true, Shader = skin };
        canvas.DrawPath(whole, paint);
        paint.Shader = null;
        Painters.Shine(canvas, new(29, 46), 16, 190);

        paint.Color = Skin.Shaded(.25f);
        canvas.DrawOval(50, 60, 18, 13, paint);
        paint.Color = Skin.Toward(SKColors.White, .3f);
        canvas.DrawOval(50, 58, 18, 13, paint);
        paint.Color = Skin.Shaded(.6f);
        foreach (var side in new[] { -1, 1 })
        {
            canvas.DrawOval(50 + side * 7, 58, 3, 4.5f, paint);
            canvas.DrawOval(50 + side * 21, 44, 4, 5, paint);
        }
        canvas.DrawRoundRect(39, 24, 22, 5, 2.5f, 2.5f, paint);
    });
}
