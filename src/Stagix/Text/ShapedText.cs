using SkiaSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Stagix;

/// <summary>A glyph with the index of the cluster that it belongs to.</summary>
internal readonly record struct Glyph(ushort Id, int Cluster, float Advance, SKPoint Offset);

/// <summary>A sequence of glyphs with the same typeface, style and direction, from left to right.</summary>
/// <param name="Start">The index of the run's first cluster.</param>
/// <param name="End">The index after the run's last cluster.</param>
internal sealed record GlyphRun(int Start, int End, int Level, SKFont Font, Color? Color, Glyph[] Glyphs)
{
    /// <summary>Returns the part of the run that belongs to the clusters from start to end.</summary>
    public GlyphRun Cut(int start, int end)
    {
        var isInside = Start >= start && End <= end;
        if (isInside) return this;
        return this with
        {
            Start = Math.Max(Start, start),
            End = Math.Min(End, end),
            Glyphs = Array.FindAll(Glyphs, glyph => glyph.Cluster >= start && glyph.Cluster < end),
        };
    }
}

/// <summary>What readers see as one character, with its look.</summary>
/// <param name="TextIndex">The cluster's position in the text without tags.</param>
internal record struct Cluster(string Text, int TextIndex, TextSpan Look, FontFace Face)
{
    /// <summary>The embedding level. See <see cref="Bidi"/>.</summary>
    public byte Level { get; set; }
    public float Width { get; set; }

    public readonly bool EndsLine => Text is "\n" or "\r\n" or "\r" or "\u2028";
}

/// <summary>A text converted to glyphs, but not yet broken into lines.</summary>
internal sealed class ShapedText
{
    private static readonly HarfBuzzSharp.Feature[] NoLigatures = [new(HarfBuzzSharp.Tag.Parse("liga"), 0), new(HarfBuzzSharp.Tag.Parse("clig"), 0)];

    // Shown for characters that no typeface supports. The shipped typeface would leave a gap instead.
    private const int ReplacementCharacter = 0xFFFD;

    private readonly TextStyle _style;
    private readonly string _text;

    public ShapedText(string text, TextStyle style, bool readsTags)
    {
        _style = style;
        List<TextSpan> spans = readsTags ? RichText.Parse(text, style.Size) : [new(text)];
        _text = ReplaceHyphens(spans.Count == 1 ? spans[0].Text : string.Concat(spans.Select(static span => span.Text)));
        Clusters = Split(spans, style.Weight, PlayerCulture.GlyphLanguage ?? LanguageOf(_text));
        SetLevels();
        Runs = FindRuns();
    }

    public Cluster[] Clusters { get; }
    public GlyphRun[] Runs { get; }

    /// <summary>Replaces non-breaking hyphens with ordinary ones. They look the same, but few typefaces have them.</summary>
    private static string ReplaceHyphens(string text) => text.Replace('\u2011', '-');

    private static Cluster[] Split(List<TextSpan> spans, FontWeight weight, string language)
    {
        var clusters = new List<Cluster>();
        var spanStart = 0;
        foreach (var span in spans)
        {
            var spanWeight = span.IsBold ? FontWeight.Heavy : weight;
            var start = 0;
            while (start < span.Text.Length)
            {
                var end = Stagix.Clusters.After(span.Text, start);
                var text = span.Text[start..end];
                clusters.Add(new Cluster(text, spanStart + start, span, Fonts.For(ReplaceHyphens(text), spanWeight, language)));
                start = end;
            }
            spanStart += span.Text.Length;
        }
        return [.. clusters];
    }

    // Chinese, Japanese and Korean share characters but write them slightly differently, so find out which language the text is in.
    private static string LanguageOf(string text)
    {
        foreach (var character in text)
        {
            if (character is >= '\u3040' and <= '\u30FF') return "ja";
            if (character is >= '\uAC00' and <= '\uD7A3') return "ko";
        }
        return "zh-CN";
    }

    /// <summary>Sets the level of all clusters. Each line of the text is a paragraph of its own.</summary>
    private void SetLevels()
    {
        var start = 0;
        while (start < Clusters.Length)
        {
            var end = start;
            while (end < Clusters.Length && !Clusters[end].EndsLine) end++;
            var levels = Bidi.Levels([.. Clusters[start..end].Select(static cluster => cluster.Text)]);
            for (var i = start; i < end; i++) Clusters[i].Level = levels[i - start];
            start = end + 1;
        }
    }

    /// <summary>Shapes adjacent clusters together if they look the same.</summary>
    private GlyphRun[] FindRuns()
    {
        var runs = new List<GlyphRun>();
        var start = 0;
        while (start < Clusters.Length)
        {
            var end = start + 1;
            if (!Clusters[start].EndsLine)
            {
                while (end < Clusters.Length && !Clusters[end].EndsLine && BelongTogether(Clusters[start], Clusters[end])) end++;
                runs.Add(Shape(start, end));
            }
            start = end;
        }
        return [.. runs];
    }

    private static bool BelongTogether(in Cluster a, in Cluster b) => a.Level == b.Level && a.Face == b.Face && a.Look.LooksLike(b.Look);

    /// <summary>Converts the clusters from start to end to glyphs, and sets the clusters' widths.</summary>
    private GlyphRun Shape(int start, int end)
    {
        var first = Clusters[start];
        var face = first.Face;
        var size = _style.Size * first.Look.Scale;
        var isRightToLeft = Bidi.IsRightToLeft(first.Level);

        var textEnd = end < Clusters.Length ? Clusters[end].TextIndex : _text.Length;
        using var buffer = CreateBuffer(first.TextIndex, textEnd, isRightToLeft);
        face.Shaper.Shape(buffer, face.IsShipped ? NoLigatures : []);

        // Softened letters grow on all sides. Without some extra spacing they would touch each other.
        var spacing = face.IsShipped ? (_style.LetterSpacing + _style.Softness / 2) * size : 0;
        var scale = size / face.UnitsPerEm;
        var infos = buffer.GetGlyphInfoSpan();
        var positions = buffer.GetGlyphPositionSpan();
        var glyphs = new Glyph[infos.Length];
        for (var i = 0; i < glyphs.Length; i++)
        {
            var cluster = ClusterAt((int)infos[i].Cluster, start, end);
            var id = infos[i].Codepoint;
            var advance = positions[i].XAdvance * scale;
            var isMissing = id == 0 && !char.IsControl(Clusters[cluster].Text[0]);
            if (isMissing && face.Shaper.TryGetNominalGlyph(ReplacementCharacter, out id)) advance = face.Shaper.GetHorizontalGlyphAdvance(id) * scale;

            // Only letters get spacing, half of it on each side. Combining marks have no width, and stay with their letter.
            var isMark = advance == 0;
            var shift = isMark ? GetMarkShift(spacing, isRightToLeft) : spacing / 2;
            if (advance > 0) advance += spacing;
            var offset = new SKPoint(positions[i].XOffset * scale + shift, -positions[i].YOffset * scale);
            glyphs[i] = new Glyph((ushort)id, cluster, advance, offset);
            Clusters[cluster].Width += advance;
        }
        return new GlyphRun(start, end, first.Level, CreateFont(face, size), first.Look.Color, glyphs);
    }

    private Buffer CreateBuffer(int textStart, int textEnd, bool isRightToLeft)
    {
        var buffer = new Buffer();
        buffer.AddUtf16(_text, textStart, textEnd - textStart);
        buffer.GuessSegmentProperties();
        buffer.Direction = isRightToLeft ? HarfBuzzSharp.Direction.RightToLeft : HarfBuzzSharp.Direction.LeftToRight;
        return buffer;
    }

    /// <summary>Returns how far a combining mark must move to stay with its letter, which has half of the spacing on each side.</summary>
    private static float GetMarkShift(float spacing, bool isRightToLeft)
    {
        // Glyphs are placed from left to right. In right-to-left text, the mark comes before its letter, and otherwise after it.
        return isRightToLeft ? spacing / 2 : -spacing / 2;
    }

    private static SKFont CreateFont(FontFace face, float size) => new(face.Typeface, size)
    {
        Subpixel = true,
        LinearMetrics = true,
        Edging = SKFontEdging.Antialias,
        Hinting = SKFontHinting.None,
        Embolden = face.IsThin,
    };

    /// <summary>Returns the cluster between start and end that contains a character of the text.</summary>
    private int ClusterAt(int textIndex, int start, int end)
    {
        while (end - start > 1)
        {
            var middle = (start + end) / 2;
            if (Clusters[middle].TextIndex <= textIndex) start = middle;
            else end = middle;
        }
        return start;
    }
}
