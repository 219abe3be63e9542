using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The evening sky behind the game: violet with a few stars, a low sun, and receding hills.</summary>
public static class BackdropArt
{
    private const int StarSeed = 7;
    private const int StarCount = 90;

    private static readonly SKColor[] Sky = [new(0x2A, 0x1A, 0x5C), new(0x3A, 0x25, 0x74), new(0x58, 0x39, 0x99), new(0xA0, 0x61, 0x95), new(0xE0, 0x7C, 0x88)];
    private static readonly float[] SkyPositions = [0, .12f, .32f, .52f, .74f];

    // The height of each ridge, and the height and length of its waves, as fractions of the picture.
    private static readonly (float Ridge, float Wave, float Length, float Shift, SKColor Colour)[] Hills =
    [
        (.70f, .018f, .62f, .10f, new(0x93, 0x4F, 0x8C)),
        (.775f, .026f, .85f, .55f, new(0x57, 0x31, 0x7D)),
        (.835f, .022f, .70f, .95f, new(0x2E, 0x1B, 0x58)),
    ];

    public static readonly Sprite Dusk = new(Paint) { IsOpaque = true };

    /// <summary>A darker version of the evening sky, so that prizes stand out.</summary>
    public static readonly Sprite Night = new(static (canvas, area) =>
    {
        Paint(canvas, area);
        SlabArt.Shade.PaintOn(canvas, area);
    }) { IsOpaque = true };

    /// <summary>Returns the top of the evening sky, which covers lists as they scroll behind the wallet.</summary>
    /// <param name="fade">Where it begins to fade on the canvas, and where it ends.</param>
    public static Sprite DuskAbove((float Top, float Bottom) fade) => new((canvas, area) =>
    {
        var canvasTop = area.MidY - Canvas.Height / 2;
        var bottom = canvasTop + fade.Bottom;
        canvas.SaveLayer();
        canvas.ClipRect(area with { Bottom = bottom });
        Paint(canvas, area);
        using var shader = Painters.Vertical(new(area.Left, canvasTop + fade.Top, area.Right, bottom), SKColors.White, SKColors.White.WithAlpha(0));
        using var paint = new SKPaint { Shader = shader, BlendMode = SKBlendMode.DstIn };
        canvas.DrawRect(area, paint);
        canvas.Restore();
    });

    /// <summary>Rays of light for the background of a prize. They start slightly above the middle.</summary>
    public static readonly Sprite Rays = new(PaintRays);

    private static void PaintRays(SKCanvas canvas, SKRect area)
    {
        const int rays = 14;
        var middle = new SKPoint(area.MidX, area.Top + area.Height * .36f);
        var radius = Math.Max(area.Height * .75f, area.Width * .6f);
        using var builder = new SKPathBuilder();
        for (var i = 0; i < rays; i++)
        {
            builder.MoveTo(middle);
            builder.LineTo(At(i - .22f));
            builder.LineTo(At(i + .22f));
            builder.Close();
        }
        using var shape = builder.Detach();
        Painters.Fill(canvas, shape, Painters.Round(middle, radius, Palette.Sun.WithAlpha(120), Palette.Sun.WithAlpha(50), Palette.Sun.WithAlpha(0)));

        SKPoint At(float ray)
        {
            var (sin, cos) = MathF.SinCos(ray / rays * MathF.Tau);
            return new(middle.X + sin * radius, middle.Y - cos * radius);
        }
    }

    private static void Paint(SKCanvas canvas, SKRect area)
    {
        using var sky = SKShader.CreateLinearGradient(new(0, area.Top), new(0, area.Bottom), Sky, SkyPositions, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { IsAntialias = true, Shader = sky, IsDither = true };
        canvas.DrawRect(area, paint);

        using var sun = Painters.Round(
            new(area.MidX, area.Height * .66f), area.Height * .34f, new SKColor(0xFF, 0xC9, 0x94, 150), new SKColor(0xFF, 0xB0, 0x90, 0));
        paint.Shader = sun;
        canvas.DrawRect(area, paint);
        paint.Shader = null;

        PaintStars(canvas, area, paint);
        foreach (var (ridge, wave, length, shift, colour) in Hills) PaintHill(canvas, area, ridge, wave, length, shift, colour);
    }

    private static void PaintStars(SKCanvas canvas, SKRect area, SKPaint paint)
    {
        var random = new System.Random(StarSeed);
        for (var i = 0; i < StarCount; i++)
        {
            var x = random.NextSingle() * area.Width;
            var y = random.NextSingle() * area.Height * .42f;
            var brightness = 1 - y / (area.Height * .42f);
            paint.Color = SKColors.White.WithAlpha((byte)(30 + 170 * random.NextSingle() * brightness));
            canvas.DrawCircle(x, y, 1.2f + 2.2f * random.NextSingle(), paint);
        }
    }

    private static void PaintHill(SKCanvas canvas, SKRect area, float ridge, float wave, float length, float shift, SKColor colour)
    {
        using var builder = new SKPathBuilder();
        builder.MoveTo(area.Left, area.Bottom);
        // In wide windows, the hills keep their shape and continue at the sides.
        var portraitWidth = area.Height * 9 / 16;
        for (var x = 0f; x <= area.Width + 8; x += 8)
        {
            var angle = ((x - area.MidX) / portraitWidth / length + shift) * MathF.Tau;
            builder.LineTo(x, area.Height * (ridge + wave * (MathF.Sin(angle) + .45f * MathF.Sin(angle * 2.3f + 1))));
        }
        builder.LineTo(area.Right, area.Bottom);
        builder.Close();
        using var shape = builder.Detach();
        var top = area.Height * (ridge - wave);
        Painters.Fill(canvas, shape, Painters.Vertical(new(0, top, area.Width, top + area.Height * .16f), colour.Toward(SKColors.White, .05f), colour));
    }
}
