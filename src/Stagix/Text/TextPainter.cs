using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>A text as an image at the screen's resolution. Lengths are in screen pixels.</summary>
/// <param name="Corner">The image's upper left corner, relative to that of the text's lines.</param>
/// <param name="Size">The size of the text's lines. The image may extend beyond them.</param>
internal sealed record PaintedText(SKImage Image, Vector2 Corner, Vector2 Size)
{
    /// <summary>Draws the text.</summary>
    /// <param name="linesCorner">The upper left corner of the text's lines in the node, with y pointing down.</param>
    public void Show(DrawList list, Vector2 linesCorner, Color tint)
    {
        var corner = linesCorner + Corner / list.Density;
        list.Image(Image, SKRect.Create(corner.X, corner.Y, Image.Width / list.Density, Image.Height / list.Density), tint);
    }
}

/// <summary>Paints a layout: first the shadows, then the outlines, then the letters, so that no outline covers a neighbouring letter.</summary>
internal static class TextPainter
{
    /// <summary>Letters that are painted together.</summary>
    /// <param name="Place">The left end of the line's baseline.</param>
    /// <param name="Color">The letters' own colour, or null for that of the text's style.</param>
    /// <param name="Ink">The area that the letters cover, relative to their place.</param>
    private readonly record struct Letters(SKTextBlob Blob, SKPoint Place, Color? Color, SKRect Ink);

    private const int MaxSide = 8192;

    /// <summary>How far a blurred edge can be seen on each side, relative to the strength of the blur.</summary>
    private const float BlurReach = 3;

    /// <param name="resolution">Screen pixels per pixel of the layout.</param>
    public static PaintedText Paint(TextLayout layout, TextStyle style, TextAlign align, float resolution)
    {
        var text = Place(layout, align, resolution);
        var ink = GetInk(text, style);
        var left = MathF.Floor(ink.Left * resolution);
        var top = MathF.Floor(ink.Top * resolution);
        var width = ToSide(ink.Right * resolution - left);
        var height = ToSide(ink.Bottom * resolution - top);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        surface.Canvas.Translate(-left, -top);
        surface.Canvas.Scale(resolution);
        Paint(surface.Canvas, text, style);
        foreach (var letters in text) letters.Blob.Dispose();
        return new PaintedText(surface.Snapshot(), Corner: new Vector2(left, top), Size: layout.Size * resolution);

        static int ToSide(float length) => Math.Clamp((int)MathF.Ceiling(length), 1, MaxSide);
    }

    private static void Paint(SKCanvas canvas, List<Letters> text, TextStyle style)
    {
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        var hasOutline = style.Outline.A > 0;
        if (style.Shadow.A > 0)
        {
            using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Math.Max(.01f, style.Size * style.ShadowBlur));
            paint.MaskFilter = blur;
            Draw(hasOutline ? style.OutlineWidth : style.Softness, style.ShadowDrop, style.Shadow, hasOwnColors: false);
            paint.MaskFilter = null;
        }
        if (hasOutline) Draw(style.OutlineWidth, style.OutlineDrop, style.Outline, hasOwnColors: false);
        Draw(style.Softness, drop: 0, style.Color, hasOwnColors: true);

        void Draw(float width, float drop, Color color, bool hasOwnColors)
        {
            paint.Style = width > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
            paint.StrokeWidth = width * style.Size;
            foreach (var letters in text)
            {
                paint.Color = hasOwnColors && letters.Color is { } ownColor ? ownColor : color;
                canvas.DrawText(letters.Blob, letters.Place.X, letters.Place.Y + drop * style.Size, paint);
            }
        }
    }

    private static List<Letters> Place(TextLayout layout, TextAlign align, float resolution)
    {
        var text = new List<Letters>();
        foreach (var line in layout.Lines)
        {
            // Place the baseline on a whole pixel, to keep the bottoms of the letters sharp.
            var place = new SKPoint(layout.LeftOf(line, align), MathF.Round(line.Baseline * resolution) / resolution);
            foreach (var run in line.Runs)
            {
                using var builder = new SKTextBlobBuilder();
                builder.AddPositionedRun(run.Glyphs, run.Font, run.Places);
                if (builder.Build() is { } blob) text.Add(new Letters(blob, place, run.Color, GetInk(run)));
            }
        }
        return text;
    }

    private static SKRect GetInk(in PlacedRun run)
    {
        run.Font.GetGlyphWidths(run.Glyphs, out var glyphAreas);
        var ink = SKRect.Empty;
        for (var i = 0; i < glyphAreas.Length; i++)
        {
            glyphAreas[i].Offset(run.Places[i]);
            ink = Join(ink, glyphAreas[i]);
        }
        return ink;
    }

    /// <summary>Returns the area of the whole text with its outlines and shadows.</summary>
    private static SKRect GetInk(List<Letters> text, TextStyle style)
    {
        var letterArea = SKRect.Empty;
        foreach (var letters in text)
        {
            var ink = letters.Ink;
            if (ink.IsEmpty) continue;
            ink.Offset(letters.Place);
            letterArea = Join(letterArea, ink);
        }

        var area = Grow(style.Softness, drop: 0);
        if (style.Outline.A > 0) area.Union(Grow(style.OutlineWidth, style.OutlineDrop));
        if (style.Shadow.A > 0) area.Union(Grow(style.OutlineWidth + 2 * BlurReach * style.ShadowBlur, style.ShadowDrop));
        return area;

        SKRect Grow(float width, float drop)
        {
            var margin = width * style.Size / 2 + 1;
            var grown = SKRect.Inflate(letterArea, margin, margin);
            grown.Offset(0, drop * style.Size);
            return grown;
        }
    }

    /// <summary>Returns the rectangle around both areas, either of which can be empty.</summary>
    private static SKRect Join(SKRect a, SKRect b)
    {
        if (a.IsEmpty) return b;
        return b.IsEmpty ? a : SKRect.Union(a, b);
    }
}
