using System.Globalization;
using SkiaSharp;

namespace Stagix;

/// <summary>Glyphs of one typeface and look, placed from the left end of their line.</summary>
internal readonly record struct GlyphRun(ushort[] Glyphs, SKPoint[] Places, SKFont Font, Color? Color);

/// <summary>Text, broken into lines, shaped and placed; ready to be measured or painted.</summary>
public sealed class TextLayout
{
    private const string Ellipsis = "…";

    private readonly record struct Cluster(string Text, int Start, TextSpan Look, SKTypeface Typeface);

    internal readonly record struct Line(GlyphRun[] Runs, float Width, float Baseline, (int Start, float X)[] Carets);

    private readonly TextStyle _style;

    private TextLayout(TextStyle style) => _style = style;

    public float Width { get; private set; }
    public float Height { get; private set; }

    internal Line[] Lines { get; private set; } = [];

    /// <param name="maxWidth">Where lines break; infinity for nowhere but at line breaks.</param>
    public static TextLayout Create(string text, TextStyle style, float maxWidth = float.PositiveInfinity, int maxLines = int.MaxValue)
    {
        var layout = new TextLayout(style);
        var lines = new List<Line>();
        var clusters = Split(text, style);
        for (var start = 0; start <= clusters.Count && lines.Count < maxLines;)
        {
            var end = layout.FindLineEnd(clusters, start, maxWidth, out var next);
            var line = clusters.GetRange(start, end - start);
            if (lines.Count == maxLines - 1 && next < clusters.Count) layout.Shorten(line, maxWidth);
            lines.Add(layout.Shape(line, (lines.Count + .8f) * style.Size * style.LineHeight));
            if (next >= clusters.Count) break;
            start = next;
        }
        layout.Lines = [.. lines];
        layout.Width = lines.Count == 0 ? 0 : lines.Max(static line => line.Width);
        layout.Height = lines.Count * style.Size * style.LineHeight;
        return layout;
    }

    /// <summary>Where the caret stands before the character with this index, in a text of one line.</summary>
    public float GetCaret(int index)
    {
        if (Lines is not [var line, ..]) return 0;
        var caret = line.Carets.Where(caret => caret.Start >= index).DefaultIfEmpty((Start: int.MaxValue, X: line.Width)).MinBy(static caret => caret.Start);
        return caret.X;
    }

    private static List<Cluster> Split(string text, TextStyle style)
    {
        var clusters = new List<Cluster>();
        var start = 0;
        foreach (var span in RichText.Parse(text, style.Size))
        {
            var weight = span.IsBold ? FontWeight.Heavy : style.Weight;
            var elements = StringInfo.GetTextElementEnumerator(span.Text);
            while (elements.MoveNext())
            {
                var cluster = elements.GetTextElement();
                clusters.Add(new(cluster, start, span, Fonts.For(cluster, weight)));
                start += cluster.Length;
            }
        }
        return clusters;
    }

    /// <summary>Breaks after spaces, and where there are none within a line, before the cluster that no longer fits.</summary>
    private int FindLineEnd(List<Cluster> clusters, int start, float maxWidth, out int next)
    {
        var (width, lastSpace) = (0f, -1);
        for (var i = start; i < clusters.Count; i++)
        {
            if (clusters[i].Text is "\n" or "\r\n")
            {
                next = i + 1;
                return i;
            }
            if (clusters[i].Text == " ") lastSpace = i;
            if (float.IsPositiveInfinity(maxWidth)) continue;
            width += Measure(clusters[i]);
            if (width <= maxWidth || i == start) continue;

            var end = lastSpace > start ? lastSpace : i;
            next = lastSpace > start ? lastSpace + 1 : i;
            return end;
        }
        next = clusters.Count;
        return clusters.Count;
    }

    private void Shorten(List<Cluster> line, float maxWidth)
    {
        var dots = line.Count > 0 ? line[^1] with { Text = Ellipsis } : default;
        while (line.Count > 0 && line.Sum(Measure) + Measure(dots) > maxWidth) line.RemoveAt(line.Count - 1);
        if (dots.Text != null) line.Add(dots);
    }

    private float Measure(Cluster cluster) => FontFor(cluster.Typeface, cluster.Look.Scale).MeasureText(cluster.Text) + _style.LetterSpacing * _style.Size;

    private Line Shape(List<Cluster> line, float baseline)
    {
        var levels = Bidi.Levels([.. line.Select(static cluster => Bidi.Of(cluster.Text))]);
        var runs = new List<(int Start, int End)>();
        for (var i = 0; i < line.Count; i++)
            if (i > 0 && levels[i] == levels[i - 1] && line[i].Typeface == line[i - 1].Typeface && SameLook(line[i], line[i - 1])) runs[^1] = (runs[^1].Start, i + 1);
            else runs.Add((i, i + 1));

        var x = 0f;
        var shaped = new List<GlyphRun>();
        var carets = new List<(int, float)>();
        foreach (var index in Bidi.Order([.. runs.Select(run => levels[run.Start])]))
        {
            var clusters = line.GetRange(runs[index].Start, runs[index].End - runs[index].Start);
            x = Shape(clusters, isRightToLeft: levels[runs[index].Start] % 2 == 1, x, shaped, carets);
        }
        return new([.. shaped], x, baseline, [.. carets]);
    }

    private float Shape(List<Cluster> clusters, bool isRightToLeft, float x, List<GlyphRun> runs, List<(int, float)> carets)
    {
        var text = string.Concat(clusters.Select(static cluster => cluster.Text));
        var font = FontFor(clusters[0].Typeface, clusters[0].Look.Scale);
        using var buffer = new HarfBuzzSharp.Buffer();
        buffer.AddUtf16(text);
        buffer.GuessSegmentProperties();
        buffer.Direction = isRightToLeft ? HarfBuzzSharp.Direction.RightToLeft : HarfBuzzSharp.Direction.LeftToRight;
        var result = Fonts.Shaper(clusters[0].Typeface).Shape(buffer, x, 0, font);

        var spacing = _style.LetterSpacing * _style.Size;
        var glyphs = new ushort[result.Codepoints.Length];
        var places = new SKPoint[glyphs.Length];
        for (var i = 0; i < glyphs.Length; i++)
        {
            glyphs[i] = (ushort)result.Codepoints[i];
            places[i] = result.Points[i] + new SKPoint(i * spacing, 0);
            if (i == 0 || result.Clusters[i] != result.Clusters[i - 1]) carets.Add((clusters[0].Start + (int)result.Clusters[i], places[i].X));
        }
        runs.Add(new(glyphs, places, font, clusters[0].Look.Color));
        return x + result.Width + glyphs.Length * spacing;
    }

    private SKFont FontFor(SKTypeface typeface, float scale) => new(typeface, _style.Size * scale) { Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None };

    private static bool SameLook(Cluster a, Cluster b) => a.Look.Color == b.Look.Color && a.Look.Scale == b.Look.Scale;
}
