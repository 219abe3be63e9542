using SkiaSharp;

namespace Stagix;

public enum TextAlign { Left, Center, Right }

/// <summary>Painted texts. Labels with the same text and style share one image; those unused for longest go first.</summary>
internal static class TextCache
{
    public sealed record Entry(SKImage Image, float Width, float Height)
    {
        public long LastUse { get; set; }
    }

    private const int MostEntries = 1200;

    private static readonly Dictionary<(string Text, TextStyle Style, TextAlign Align, float MaxWidth, int MaxLines, float Density), Entry> Entries = [];
    private static long _uses;

    public static Entry Get(string text, TextStyle style, TextAlign align, float maxWidth, int maxLines, float density)
    {
        if (!Entries.TryGetValue((text, style, align, maxWidth, maxLines, density), out var entry))
        {
            if (Entries.Count >= MostEntries) Shrink();
            entry = Paint(TextLayout.Create(text, style, maxWidth, maxLines), style, align, density);
            Entries.Add((text, style, align, maxWidth, maxLines, density), entry);
        }
        entry.LastUse = ++_uses;
        return entry;
    }

    private static Entry Paint(TextLayout layout, TextStyle style, TextAlign align, float density)
    {
        var margin = style.Margin;
        var info = new SKImageInfo((int)MathF.Ceiling((layout.Width + 2 * margin) * density) + 1, (int)MathF.Ceiling((layout.Height + 2 * margin) * density) + 1);
        using var surface = SKSurface.Create(info);
        surface.Canvas.Scale(density);
        surface.Canvas.Translate(margin, margin);
        using var paint = new SKPaint { IsAntialias = true, StrokeJoin = SKStrokeJoin.Round };
        if (style.Outline.A > 0)
        {
            paint.Style = SKPaintStyle.StrokeAndFill;
            paint.StrokeWidth = style.Size * style.OutlineWidth;
            Draw(style.Size * style.OutlineDrop, _ => style.Outline);
        }
        paint.StrokeWidth = style.Size * style.Softness;
        paint.Style = paint.StrokeWidth > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
        Draw(0, color => color ?? style.Color);
        return new(surface.Snapshot(), layout.Width, layout.Height);

        void Draw(float drop, Func<Color?, Color> colorOf)
        {
            foreach (var line in layout.Lines)
            {
                var x = (layout.Width - line.Width) * (align switch { TextAlign.Left => 0, TextAlign.Right => 1, _ => .5f });
                foreach (var run in line.Runs)
                {
                    using var builder = new SKTextBlobBuilder();
                    builder.AddPositionedRun(run.Glyphs, run.Font, run.Places);
                    using var blob = builder.Build();
                    paint.Color = colorOf(run.Color);
                    if (blob != null) surface.Canvas.DrawText(blob, x, line.Baseline + drop, paint);
                }
            }
        }
    }

    private static void Shrink()
    {
        foreach (var (key, _) in Entries.OrderBy(static pair => pair.Value.LastUse).Take(MostEntries / 2).ToArray()) Entries.Remove(key);
    }
}
