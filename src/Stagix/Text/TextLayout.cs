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

    /// <summary>How full a line must at least be to end after its last whole word, relative to the maximum width.</summary>
    private const float MinLineShare = .3f;

    private readonly TextStyle _style;
    private readonly ShapedText _text;

    private TextLayout(ShapedText text, TextStyle style, float maxWidth, int maxLines)
    {
        _text = text;
        _style = style;
        var lines = new List<TextLine>();
        int? start = 0;
        while (start != null && lines.Count < maxLines)
        {
            var (end, nextStart) = EndLine(start.Value, maxWidth);
            var isLastAllowedLine = lines.Count == maxLines - 1;
            IsCut = isLastAllowedLine && nextStart != null;
            lines.Add(IsCut ? AddShortened(start.Value, maxWidth) : AddLine(start.Value, end, ellipsis: null));
            start = nextStart;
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
    internal int UncertainLineEnds { get; private set; }

    /// <summary>Whether the text was shortened, because it had more lines than allowed.</summary>
    internal bool IsCut { get; }

    internal TextLine[] Lines { get; }

    /// <param name="maxWidth">The width at which lines break, or infinity to end them only at line breaks in the text.</param>
    /// <param name="readsTags">False for text that players have typed.</param>
    public static TextLayout Create(
        string text, TextStyle style, float maxWidth = float.PositiveInfinity, int maxLines = int.MaxValue, bool readsTags = true) =>
        new(new ShapedText(text, style, readsTags), style, maxWidth, maxLines);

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
    internal float LeftOf(in TextLine line, TextAlign align)
    {
        var share = align.Share().X;
        if (share == 0 && line.IsRightToLeft) share = 1;
        return (Width - line.Width) * share;
    }

    /// <summary>Ends the line that begins at an index. Returns its end and the start of the next line, or null if there is none.</summary>
    private (int End, int? NextStart) EndLine(int start, float maxWidth)
    {
        var clusters = _text.Clusters;
        var width = 0f;
        for (var i = start; i < clusters.Length; i++)
        {
            if (clusters[i].EndsLine) return (i, i + 1);
            width += clusters[i].Width;
            // A line has at least one character, and spaces may extend beyond its end.
            if (width <= maxWidth || i == start || LineBreaks.IsSpace(clusters[i].Text)) continue;

            var nextStart = BreakLine(start, i, maxWidth);
            var end = nextStart;
            while (end > start + 1 && LineBreaks.IsSpace(clusters[end - 1].Text)) end--;
            return (end, nextStart);
        }
        return (clusters.Length, null);
    }

    /// <summary>Breaks a line that is too long, and records it if that may break a word. Returns the first cluster of the next line.</summary>
    /// <param name="overflow">The first cluster for which there is no space.</param>
    private int BreakLine(int start, int overflow, float maxWidth)
    {
        var lastBreak = overflow;
        while (lastBreak > start && !IsBreakAllowed(lastBreak)) lastBreak--;
        if (lastBreak == start)
        {
            BreaksWords = true;
            return overflow;
        }

        // Some scripts have no spaces, so the last break may be within a word. Then end the line earlier, unless that leaves it nearly empty.
        var wordEnd = lastBreak;
        while (wordEnd > start && !IsWordEnd(wordEnd)) wordEnd--;
        var isFullEnough = wordEnd > start && Measure(start, wordEnd) >= maxWidth * MinLineShare;
        if (wordEnd == lastBreak || isFullEnough) return wordEnd;
        UncertainLineEnds++;
        return lastBreak;
    }

    /// <summary>Whether a line may end before a cluster.</summary>
    private bool IsBreakAllowed(int cluster) => LineBreaks.IsAllowed(_text.Clusters[cluster - 1].Text, _text.Clusters[cluster].Text);

    /// <summary>Whether a line may end before a cluster, and a word is certain to end there.</summary>
    private bool IsWordEnd(int cluster) =>
        IsBreakAllowed(cluster) && LineBreaks.IsWordEnd(_text.Clusters[cluster - 1].Text, _text.Clusters[cluster].Text);

    private float Measure(int start, int end)
    {
        var width = 0f;
        for (var i = start; i < end; i++) width += _text.Clusters[i].Width;
        return width;
    }

    /// <summary>Adds as much of a line as there is space for, with an ellipsis at its end.</summary>
    private TextLine AddShortened(int start, float maxWidth)
    {
        var clusters = _text.Clusters;
        var ellipsis = new ShapedText(Ellipsis, _style, readsTags: false).Runs[0];
        var width = ellipsis.Glyphs.Sum(static glyph => glyph.Advance);
        var end = start;
        while (end < clusters.Length && !clusters[end].EndsLine)
        {
            width += clusters[end].Width;
            end++;
        }
        while (end > start && (width > maxWidth || LineBreaks.IsSpace(clusters[end - 1].Text)))
        {
            end--;
            width -= clusters[end].Width;
        }
        return AddLine(start, end, ellipsis);
    }

    /// <summary>Adds a line below the previous one, with the clusters from start to end.</summary>
    private TextLine AddLine(int start, int end, GlyphRun? ellipsis)
    {
        var (scale, level) = GetScaleAndLevel(_text.Clusters.AsSpan(start, end - start));
        List<GlyphRun> runs = [.. _text.Runs.Where(run => run.Start < end && run.End > start).Select(run => run.Cut(start, end))];
        var textRunCount = runs.Count;
        if (ellipsis != null) runs.Add(ellipsis with { Level = level, Color = runs.LastOrDefault()?.Color });

        var width = 0f;
        var placed = new List<PlacedRun>();
        // Where each cluster begins and ends, because the carets are there.
        var edges = new (float Left, float Right)?[end - start];
        foreach (var index in Bidi.Order([.. runs.Select(static run => run.Level)]))
        {
            var run = runs[index];
            // The ellipsis isn't part of the text, so it contains no carets.
            var isText = index < textRunCount;
            if (isText) SetEdges(edges, lineStart: start, run, left: width);
            placed.Add(PlaceRun(run, left: width));
            foreach (var glyph in run.Glyphs) width += glyph.Advance;
        }

        var size = _style.Size * scale;
        var baseline = Height + size * (_style.LineHeight + CapitalHeight) / 2;
        Height += size * _style.LineHeight;
        return new TextLine([.. placed], width, baseline, Bidi.IsRightToLeft(level), FindCarets(start, edges));
    }

    /// <summary>Returns the largest scale and the lowest embedding level in a line.</summary>
    private static (float Scale, int Level) GetScaleAndLevel(ReadOnlySpan<Cluster> clusters)
    {
        // An empty line is as high as one of normal text, and runs from left to right.
        if (clusters.IsEmpty) return (1, 0);
        var scale = clusters[0].Look.Scale;
        int level = clusters[0].Level;
        foreach (ref readonly var cluster in clusters)
        {
            scale = Math.Max(scale, cluster.Look.Scale);
            level = Math.Min(level, cluster.Level);
        }
        return (scale, level);
    }

    /// <summary>Places the glyphs of a run one after another.</summary>
    /// <param name="left">The position of the first glyph.</param>
    private static PlacedRun PlaceRun(GlyphRun run, float left)
    {
        var places = new SKPoint[run.Glyphs.Length];
        for (var i = 0; i < places.Length; i++)
        {
            places[i] = new SKPoint(left, 0) + run.Glyphs[i].Offset;
            left += run.Glyphs[i].Advance;
        }
        return new PlacedRun(run.Font, run.Color, Array.ConvertAll(run.Glyphs, static glyph => glyph.Id), places);
    }

    /// <summary>
    /// Sets the left and right edges of a run's clusters. A cluster can consist of several glyphs, or of none if its character has merged into the previous
    /// glyph. It has no edges then.
    /// </summary>
    /// <param name="edges">The edges of all clusters in the line.</param>
    /// <param name="lineStart">The first cluster of the line, to which the first edges belong.</param>
    /// <param name="left">The position of the first glyph.</param>
    private static void SetEdges((float Left, float Right)?[] edges, int lineStart, GlyphRun run, float left)
    {
        foreach (var glyph in run.Glyphs)
        {
            var right = left + glyph.Advance;
            ref var clusterEdges = ref edges[glyph.Cluster - lineStart];
            clusterEdges = (clusterEdges?.Left ?? left, right);
            left = right;
        }
    }

    /// <summary>Returns the carets of a line: one where each cluster begins, and one where the last cluster ends.</summary>
    private (int Index, float X)[] FindCarets(int start, (float Left, float Right)?[] edges)
    {
        var carets = new (int Index, float X)[edges.Length + 1];
        var endIndex = 0;
        var endX = 0f;
        for (var i = 0; i < edges.Length; i++)
        {
            var cluster = _text.Clusters[start + i];
            var (left, right) = edges[i] ?? (endX, endX);
            var (beginning, ending) = Bidi.IsRightToLeft(cluster.Level) ? (right, left) : (left, right);
            carets[i] = (cluster.TextIndex, beginning);
            endIndex = cluster.TextIndex + cluster.Text.Length;
            endX = ending;
        }
        carets[^1] = (endIndex, endX);
        return carets;
    }
}
