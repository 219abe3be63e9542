using SkiaSharp;

namespace Varnolo.Art;

/// <summary>Small round animals. They're tiny on the board, so each is recognisable by its colour and ears.</summary>
internal static class Critters
{
    private static readonly SKColor Ink = new(0x2A, 0x1A, 0x38), Milk = new(0xFF, 0xF8, 0xEE);

    public static void Fox(SKCanvas canvas, SKPoint centre, float radius)
    {
        var fur = new SKColor(0xFF, 0x86, 0x2C);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            PaintEar(side, .98f, fur.Shaded(.25f));
            PaintEar(side, .62f, Ink);
        }
        Head(canvas, centre, radius, fur);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1]) Spot(canvas, centre, radius, side * .46f, .42f, .44f, .36f, Milk);
        Eyes(canvas, centre, radius, .36f, .02f, .15f);
        Spot(canvas, centre, radius, 0, .4f, .15f, .12f, Ink);

        void PaintEar(int side, float size, SKColor colour)
        {
            using var builder = new SKPathBuilder();
            var x = centre.X + side * radius * .56f;
            var y = centre.Y - radius * .56f;
            builder.AddPoly([new(x - side * radius * .38f * size, y - radius * .02f), new(x + side * radius * .2f * size, y - radius * .44f * size), new(x + side * radius * .28f * size, y + radius * .3f * size)], true);
            using var ear = builder.Detach();
            using var rounding = SKPathEffect.CreateCorner(radius * .12f);
            using var paint = new SKPaint { IsAntialias = true, Color = colour, PathEffect = rounding };
            canvas.DrawPath(ear, paint);
        }
    }

    public static void Panda(SKCanvas canvas, SKPoint centre, float radius)
    {
        Ears(canvas, centre, radius, .6f, -.64f, .32f, Ink, Ink);
        Head(canvas, centre, radius, new(0xF6, 0xF2, 0xFA));
        foreach (var side in (ReadOnlySpan<int>)[-1, 1]) Spot(canvas, centre, radius, side * .37f, .06f, .24f, .28f, Ink);
        Eyes(canvas, centre, radius, .35f, .02f, .1f, Milk);
        Spot(canvas, centre, radius, 0, .4f, .14f, .1f, Ink);
    }

    public static void Frog(SKCanvas canvas, SKPoint centre, float radius)
    {
        var skin = new SKColor(0x52, 0xC8, 0x3E);
        Ears(canvas, centre, radius, .44f, -.62f, .32f, skin, Milk);
        Head(canvas, centre, radius, skin);
        Spot(canvas, centre, radius, 0, .5f, .62f, .3f, skin.Toward(Milk, .62f));
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            Spot(canvas, centre, radius, side * .44f, -.54f, .25f, .25f, Milk);
            Spot(canvas, centre, radius, side * .42f, -.5f, .15f, .17f, Ink);
        }
        Smile(canvas, centre, radius, .5f, .12f);
    }

    public static void Pig(SKCanvas canvas, SKPoint centre, float radius)
    {
        var skin = new SKColor(0xFF, 0x9A, 0xB8);
        Ears(canvas, centre, radius, .58f, -.62f, .28f, skin.Shaded(.3f), skin.Shaded(.6f));
        Head(canvas, centre, radius, skin);
        Eyes(canvas, centre, radius, .42f, -.08f, .14f);
        Spot(canvas, centre, radius, 0, .32f, .38f, .27f, new(0xE8, 0x5A, 0x88));
        foreach (var side in (ReadOnlySpan<int>)[-1, 1]) Spot(canvas, centre, radius, side * .14f, .32f, .07f, .11f, Ink);
    }

    public static void Penguin(SKCanvas canvas, SKPoint centre, float radius)
    {
        Head(canvas, centre, radius, new(0x3A, 0x58, 0xB4));
        foreach (var side in (ReadOnlySpan<int>)[-1, 1]) Spot(canvas, centre, radius, side * .27f, .04f, .38f, .42f, Milk);
        Spot(canvas, centre, radius, 0, .38f, .56f, .4f, Milk);
        Eyes(canvas, centre, radius, .32f, .02f, .15f);
        using var builder = new SKPathBuilder();
        builder.AddPoly([centre + new SKPoint(-radius * .22f, radius * .2f), centre + new SKPoint(radius * .22f, radius * .2f), centre + new SKPoint(0, radius * .52f)], true);
        using var beak = builder.Detach();
        using var rounding = SKPathEffect.CreateCorner(radius * .1f);
        using var paint = new SKPaint { IsAntialias = true, Color = new(0xFF, 0x9C, 0x1E), PathEffect = rounding };
        canvas.DrawPath(beak, paint);
    }

    public static void Chick(SKCanvas canvas, SKPoint centre, float radius)
    {
        var down = new SKColor(0xFF, 0xD2, 0x3A);
        foreach (var x in (ReadOnlySpan<float>)[-.16f, .0f, .16f]) Spot(canvas, centre, radius, x, -.9f + Math.Abs(x) * .6f, .1f, .18f, down.Shaded(.2f));
        Head(canvas, centre, radius, down);
        foreach (var side in (ReadOnlySpan<int>)[-1, 1]) Spot(canvas, centre, radius, side * .58f, .28f, .16f, .12f, new(0xFF, 0x8E, 0x5A));
        Eyes(canvas, centre, radius, .36f, -.02f, .15f);
        Spot(canvas, centre, radius, 0, .24f, .2f, .14f, new(0xF2, 0x6A, 0x1E));
    }

    /// <summary>Paints the head, leaving room for the ears above it.</summary>
    private static void Head(SKCanvas canvas, SKPoint centre, float radius, SKColor colour)
    {
        using var fur = Painters.Round(centre + new SKPoint(-radius * .25f, -radius * .3f), radius * 1.5f, colour.Toward(SKColors.White, .38f), colour, colour.Shaded(.55f));
        using var paint = new SKPaint { IsAntialias = true, Shader = fur };
        canvas.DrawOval(centre.X, centre.Y + radius * .06f, radius * .97f, radius * .92f, paint);
    }

    private static void Ears(SKCanvas canvas, SKPoint centre, float radius, float x, float y, float size, SKColor colour, SKColor inner)
    {
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            Spot(canvas, centre, radius, side * x, y, size, size, colour);
            Spot(canvas, centre, radius, side * x, y, size * .55f, size * .55f, inner);
        }
    }

    /// <summary>Paints two eyes with highlights.</summary>
    private static void Eyes(SKCanvas canvas, SKPoint centre, float radius, float x, float y, float size, SKColor? colour = null)
    {
        foreach (var side in (ReadOnlySpan<int>)[-1, 1])
        {
            Spot(canvas, centre, radius, side * x, y, size, size * 1.15f, colour ?? Ink);
            if (colour == null) Spot(canvas, centre, radius, side * x - size * .3f, y - size * .4f, size * .36f, size * .36f, SKColors.White);
        }
    }

    private static void Smile(SKCanvas canvas, SKPoint centre, float radius, float width, float y)
    {
        using var paint = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeCap = SKStrokeCap.Round, StrokeWidth = radius * .1f, Color = Ink };
        using var builder = new SKPathBuilder();
        builder.MoveTo(centre.X - radius * width, centre.Y + radius * y);
        builder.QuadTo(centre.X, centre.Y + radius * (y + .5f), centre.X + radius * width, centre.Y + radius * y);
        using var mouth = builder.Detach();
        canvas.DrawPath(mouth, paint);
    }

    private static void Spot(SKCanvas canvas, SKPoint centre, float radius, float x, float y, float width, float height, SKColor colour)
    {
        using var paint = new SKPaint { IsAntialias = true, Color = colour };
        canvas.DrawOval(centre.X + x * radius, centre.Y + y * radius, width * radius, height * radius, paint);
    }
}
