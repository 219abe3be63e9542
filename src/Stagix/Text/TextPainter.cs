using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>A text as an image at the screen's resolution. Lengths are in screen pixels.</summary>
/// <param name="Corner">The image's upper left corner, relative to that of the text's lines.</param>
/// <param name="Size">The size of the text's lines. The image may extend beyond them.</param>
internal sealed record PaintedText(SKImage Image, Vector2 Corner, Vector2 Size);

/// <summary>Paints a layout: first the shadows, then the outlines, then the letters, so that no outline covers a neighbouring letter.</summary>
internal static class TextPainter
{
    private const int MaxSide = 8192;

    /// <param name="resolution">Screen pixels per pixel of the layout.</param>
    public static PaintedText Paint(TextLayout layout, TextStyle style, TextAlign align, float resolution)
    {
        var runs = Place(layout, align, resolution).ToList();
        var ink = InkOf(runs, style);
        var left = MathF.Floor(ink.Left * resolution);
        var top = MathF.Floor(ink.Top * resolution);
        var info = new SKImageInfo(Side(ink.Right * resolution - left), Side(ink.Bottom * resolution - top), SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var surface = SKSurface.Create(info);
        surface.Canvas.Translate(-left, -top);
        surface.Canvas.Scale(resolution);
        Paint(surface.Canvas, runs, style);
        foreach (var (blob, _, _, _) in runs) blob.Dispose();
        return new(surface.Snapshot(), new(left, top), layout.Size * resolution);

        static int Side(float length) => Math.Clamp((int)MathF.Ceiling(length), 1, MaxSide);
    }

    private static void Paint(SKCanvas canvas, List<(SKTextBlob Blob, SKPoint Place, Color? Color, SKRect Ink)> runs, TextStyle style)
    {
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        var hasOutline = style.Outline.A > 0;
        if (style.Shadow.A > 0)
        {
            using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, Math.Max(.01f, style.Size * style.ShadowBlur));
            paint.MaskFilter = blur;
            Draw(hasOutline ? style.OutlineWidth : style.Softness, style.ShadowDrop, style.Shadow, false);
            paint.MaskFilter = null;
        }
        if (hasOutline) Draw(style.OutlineWidth, style.OutlineDrop, style.Outline, false);
        Draw(style.Softness, 0, style.Color, true);

        void Draw(float width, float drop, Color color, bool hasOwnColors)
        {
            paint.Style = width > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
            paint.StrokeWidth = width * style.Size;
            foreach (var (blob, place, runColor, _) in runs)
            {
                paint.Color = hasOwnColors ? runColor ?? color : color;
                canvas.DrawText(blob, place.X, place.Y + drop * style.Size, paint);
            }
        }
    }

    private static IEnumerable<(SKTextBlob Blob, SKPoint Place, Color? Color, SKRect Ink)> Place(TextLayout layout, TextAlign align, float resolution)
    {
        foreach (var line in layout.Lines)
        {
            // Place the baseline on a whole pixel, to keep the bottoms of the letters sharp.
            var place = new SKPoint(layout.LeftOf(line, align), MathF.Round(line.Baseline * resolution) / resolution);
            foreach (var run in line.Runs)
            {
                using var builder = new SKTextBlobBuilder();
                builder.AddPositionedRun(run.Glyphs, run.Font, run.Places);
                if (builder.Build() is { } blob) yield return (blob, place, run.Color, InkOf(run));
            }
        }
    }

    private static SKRect InkOf(in PlacedRun run)
    {
        run.Font.GetGlyphWidths(run.Glyphs, out var bounds);
        var ink = SKRect.Empty;
        for (var i = 0; i < bounds.Length; i++)
        {
            bounds[i].Offset(run.Places[i]);
            ink = ink.IsEmpty ? bounds[i] : bounds[i].IsEmpty ? ink : SKRect.Union(ink, bounds[i]);
        }
        return ink;
    }

    private static SKRect InkOf(List<(SKTextBlob Blob, SKPoint Place, Color? Color, SKRect Ink)> runs, TextStyle style)
    {
        var letterArea = SKRect.Empty;
        foreach (var (_, place, _, ink) in runs)
        {
            if (ink.IsEmpty) continue;
            ink.Offset(place);
            letterArea = letterArea.IsEmpty ? ink : SKRect.Union(letterArea, ink);
        }

        var letters = Grown(style.Softness, 0);
        var outline = style.Outline.A > 0 ? Grown(style.OutlineWidth, style.OutlineDrop) : letters;
        var shadow = style.Shadow.A > 0 ? Grown(style.OutlineWidth + 6 * style.ShadowBlur, style.ShadowDrop) : letters;
        return SKRect.Union(SKRect.Union(letters, outline), shadow);

        SKRect Grown(float width, float drop)
        {
            var area = SKRect.Inflate(letterArea, width * style.Size / 2 + 1, width * style.Size / 2 + 1);
            area.Offset(0, drop * style.Size);
            return area;
        }
    }
}
