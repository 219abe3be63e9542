using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Glyphs with their positions relative to the left end of the line's baseline.</summary>
internal readonly record struct PlacedRun(SKFont Font, Color? Color, ushort[] Glyphs, SKPoint[] Places);

/// <param name="Carets">The possible positions of the caret: before each cluster and after the last one. X is the distance from the left end of the
/// line.</param>
internal readonly record struct TextLine(PlacedRun[] Runs, float Width, float Baseline, bool IsRightToLeft, (int Index, float X)[] Carets);

/// <summary>Text broken into lines, shaped and placed: ready to be measured or painted.</summary>
public sealed class TextLayout
{
    private const string Ellipsis = "…";

    // The height of capital letters above the baseline, relative to the text's size. Lines are centred on them.
    private const float CapitalHeight = .714f;

    private const float MinLineShare = .3f;

    private readonly TextStyle _style;
    private readonly ShapedText _text;

    private TextLayout(ShapedText text, TextStyle style, float maxWidth, int maxLines)
    {
        _text = text;
        _style = style;
        var lines = new List<TextLine>();
        var clusters = text.Clusters;
        for (var (start, next) = (0, 0); lines.Count < maxLines; start = next)
        {
            var end = FindLineEnd(start, maxWidth, out next);
            var isLast = next > clusters.Length;
            IsCut = !isLast && lines.Count == maxLines - 1;
            lines.Add(IsCut ? PlaceShortened(start, maxWidth) : Place(start, end, null));
            if (isLast) break;
        }
        Lines = [.. lines];
        foreach (var line in lines) Width = Math.Max(Width, line.Width);
    }

    public float Width { get; }
    public float Height { get; private set; }
    public Vector2 Size => new(Width, Height);

    /// <summary>Whether a word had to be broken, because it was too long for one line.</summary>
    internal bool BreaksWords { get; private set; }

    /// <summary>The number of lines that may end within a word, because their script has no spaces.</summary>
    internal int DoubtfulEnds { get; private set; }

    /// <summary>Whether the text was shortened, because it had more lines than allowed.</summary>
    internal bool IsCut { get; }

    internal TextLine[] Lines { get; }

    /// <param name="maxWidth">The width at which lines break, or infinity to end them only at line breaks in the text.</param>
    /// <param name="readsTags">False for text that players have typed.</param>
    public static TextLayout Create(
        string text, TextStyle style, float maxWidth = float.PositiveInfinity, int maxLines = int.MaxValue, bool readsTags = true) =>
        new(new(text, style, readsTags), style, maxWidth, maxLines);

    /// <summary>Returns the same text with different line breaks.</summary>
    internal TextLayout With(float maxWidth, int maxLines) => new(_text, _style, maxWidth, maxLines);

    /// <summary>Returns how far the caret before the character at this index is from the left end of its line.</summary>
    public float GetCaret(int index, int line = 0)
    {
        foreach (var caret in Lines[line].Carets)
            if (caret.Index >= index) return caret.X;
        return Lines[line].Carets[^1].X;
    }

    /// <summary>Returns the index whose caret is nearest to a distance from the left end of the line.</summary>
    public int GetIndex(float x, int line = 0) => Lines[line].Carets.MinBy(caret => Math.Abs(caret.X - x)).Index;

    /// <summary>Returns the line that contains the caret before the character at this index.</summary>
    internal int FindLine(int index) => Math.Max(0, Array.FindLastIndex(Lines, line => line.Carets[0].Index <= index));

    /// <summary>Returns the position of a line's left end. For right-to-left lines, left alignment is replaced by right alignment.</summary>
    internal float LeftOf(in TextLine line, TextAlign align) =>
        (Width - line.Width) * (line.IsRightToLeft && align.Share().X == 0 ? 1 : align.Share().X);

    /// <param name="next">The start of the next line, or an index beyond the end if there is none.</param>
    private int FindLineEnd(int start, float maxWidth, out int next)
    {
        var clusters = _text.Clusters;
        var width = 0f;
        var lastBreak = -1;
        var lastWord = (End: -1, Width: 0f);
        for (var i = start; i < clusters.Length; i++)
        {
            if (clusters[i].EndsLine)
            {
                next = i + 1;
                return i;
            }
            if (i > start && LineBreaks.IsAllowed(clusters[i - 1].Text, clusters[i].Text))
            {
                lastBreak = i;
                if (LineBreaks.IsWordEnd(clusters[i - 1].Text, clusters[i].Text)) lastWord = (i, width);
            }
            width += clusters[i].Width;
            if (width <= maxWidth || i == start || LineBreaks.IsSpace(clusters[i].Text)) continue;

            BreaksWords |= lastBreak < 0;
            // Break a word rather than leave the line nearly empty.
            var endsWithWord = lastWord.End == lastBreak || lastWord.Width >= maxWidth * MinLineShare;
            if (!endsWithWord) DoubtfulEnds++;
            next = lastBreak < 0 ? i : endsWithWord ? lastWord.End : lastBreak;
            var end = next;
            while (end > start + 1 && LineBreaks.IsSpace(clusters[end - 1].Text)) end--;
            return end;
        }
        next = clusters.Length + 1;
        return clusters.Length;
    }

    private TextLine PlaceShortened(int start, float maxWidth)
    {
        var dots = new ShapedText(Ellipsis, _style, readsTags: false).Runs[0];
        var width = dots.Glyphs.Sum(static glyph => glyph.Advance);
        var end = start;
        for (; end < _text.Clusters.Length && !_text.Clusters[end].EndsLine; end++) width += _text.Clusters[end].Width;
        while (end > start && (width > maxWidth || LineBreaks.IsSpace(_text.Clusters[end - 1].Text))) width -= _text.Clusters[--end].Width;
        return Place(start, end, dots with { Glyphs = [.. dots.Glyphs.Select(static glyph => glyph with { Cluster = -1 })] });
    }

    private TextLine Place(int start, int end, GlyphRun? tail)
    {
        var clusters = _text.Clusters.AsSpan(start, end - start);
        var scale = clusters.IsEmpty ? 1 : 0f;
        var level = clusters.IsEmpty ? 0 : int.MaxValue;
        foreach (ref readonly var cluster in clusters)
        {
            scale = Math.Max(scale, cluster.Look.Scale);
            level = Math.Min(level, cluster.Level);
        }

        List<GlyphRun> runs = [.. _text.Runs.Where(run => run.Start < end && run.End > start).Select(run => run.Cut(start, end))];
        if (tail != null) runs.Add(tail with { Level = level, Color = runs.LastOrDefault()?.Color });

        var x = 0f;
        var placed = new List<PlacedRun>();
        var edges = new (float Left, float Right)[clusters.Length];
        foreach (var index in Bidi.Order([.. runs.Select(static run => run.Level)]))
        {
            var run = runs[index];
            var places = new SKPoint[run.Glyphs.Length];
            for (var i = 0; i < places.Length; i++)
            {
                var glyph = run.Glyphs[i];
                places[i] = new SKPoint(x, 0) + glyph.Offset;
                if (glyph.Cluster >= 0)
                {
                    ref var edge = ref edges[glyph.Cluster - start];
                    edge = (edge == default ? x : edge.Left, x + glyph.Advance);
                }
                x += glyph.Advance;
            }
            placed.Add(new(run.Font, run.Color, Array.ConvertAll(run.Glyphs, static glyph => glyph.Id), places));
        }

        var size = _style.Size * scale;
        var baseline = Height + size * (_style.LineHeight + CapitalHeight) / 2;
        Height += size * _style.LineHeight;
        return new([.. placed], x, baseline, level % 2 == 1, FindCarets(start, end, edges));
    }

    // The caret before a cluster is on its left, or on its right if the cluster runs from right to left.
    private (int, float)[] FindCarets(int start, int end, (float Left, float Right)[] edges)
    {
        var carets = new (int, float)[edges.Length + 1];
        var lastEdge = 0f;
        for (var i = 0; i < edges.Length; i++)
        {
            var cluster = _text.Clusters[start + i];
            var isRightToLeft = cluster.Level % 2 == 1;
            // A cluster that merges into the previous glyph has no edges of its own.
            if (edges[i] == default) edges[i] = (lastEdge, lastEdge);
            carets[i] = (cluster.Index, isRightToLeft ? edges[i].Right : edges[i].Left);
            lastEdge = isRightToLeft ? edges[i].Left : edges[i].Right;
        }
        var index = edges.Length == 0 ? 0 : _text.Clusters[end - 1].Index + _text.Clusters[end - 1].Text.Length;
        carets[^1] = (index, lastEdge);
        return carets;
    }
}
