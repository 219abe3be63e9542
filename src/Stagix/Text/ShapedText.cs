using SkiaSharp;
using Buffer = HarfBuzzSharp.Buffer;

namespace Stagix;

/// <summary>A glyph with the index of the cluster that it belongs to.</summary>
internal readonly record struct Glyph(ushort Id, int Cluster, float Advance, SKPoint Offset);

/// <summary>A sequence of glyphs with the same typeface, style and direction, from left to right.</summary>
internal sealed record GlyphRun(int Start, int End, int Level, SKFont Font, Color? Color, Glyph[] Glyphs)
{
    /// <summary>Returns the part of the run that belongs to the clusters from start to end.</summary>
    public GlyphRun Cut(int start, int end) =>
        Start >= start && End <= end ? this : this with { Glyphs = Array.FindAll(Glyphs, glyph => glyph.Cluster >= start && glyph.Cluster < end) };
}

internal record struct Cluster(string Text, int Index, TextSpan Look, FontFace Face)
{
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
        FindLevels();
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
            for (var (start, end) = (0, 0); start < span.Text.Length; start = end)
            {
                end = Stagix.Clusters.After(span.Text, start);
                var cluster = span.Text[start..end];
                clusters.Add(new(cluster, spanStart + start, span, Fonts.For(ReplaceHyphens(cluster), span.IsBold ? FontWeight.Heavy : weight, language)));
            }
            spanStart += span.Text.Length;
        }
        return [.. clusters];
    }

    // Chinese, Japanese and Korean share characters but write them slightly differently, so find out which language the text is in.
    private static string LanguageOf(string text)
    {
        foreach (var character in text)
            if (character is >= '\u3040' and <= '\u30FF') return "ja";
            else if (character is >= '\uAC00' and <= '\uD7A3') return "ko";
        return "zh-CN";
    }

    private void FindLevels()
    {
        for (var start = 0; start < Clusters.Length; start++)
        {
            var end = start;
            while (end < Clusters.Length && !Clusters[end].EndsLine) end++;
            var levels = Bidi.Levels([.. Clusters[start..end].Select(static cluster => cluster.Text)]);
            for (var i = start; i < end; i++) Clusters[i].Level = levels[i - start];
            start = end;
        }
    }

    private GlyphRun[] FindRuns()
    {
        var runs = new List<GlyphRun>();
        for (var (start, end) = (0, 0); start < Clusters.Length; start = end)
        {
            end = start + 1;
            if (Clusters[start].EndsLine) continue;
            while (end < Clusters.Length && !Clusters[end].EndsLine && BelongTogether(Clusters[start], Clusters[end])) end++;
            runs.Add(Shape(start, end));
        }
        return [.. runs];
    }

    private static bool BelongTogether(in Cluster a, in Cluster b) => a.Level == b.Level && a.Face == b.Face && a.Look.LooksLike(b.Look);

    private GlyphRun Shape(int start, int end)
    {
        var first = Clusters[start];
        var size = _style.Size * first.Look.Scale;
        var font = new SKFont(first.Face.Typeface, size)
        {
            Subpixel = true,
            LinearMetrics = true,
            Edging = SKFontEdging.Antialias,
            Hinting = SKFontHinting.None,
            Embolden = first.Face.IsThin,
        };

        using var buffer = new Buffer();
        var textEnd = end < Clusters.Length ? Clusters[end].Index : _text.Length;
        buffer.AddUtf16(_text, first.Index, textEnd - first.Index);
        buffer.GuessSegmentProperties();
        buffer.Direction = first.Level % 2 == 1 ? HarfBuzzSharp.Direction.RightToLeft : HarfBuzzSharp.Direction.LeftToRight;
        first.Face.Shaper.Shape(buffer, first.Face.IsShipped ? NoLigatures : []);

        // Softened letters grow on all sides. Without some extra spacing they would touch each other.
        var spacing = first.Face.IsShipped ? (_style.LetterSpacing + _style.Softness / 2) * size : 0;
        var scale = size / first.Face.UnitsPerEm;
        var infos = buffer.GetGlyphInfoSpan();
        var positions = buffer.GetGlyphPositionSpan();
        var glyphs = new Glyph[infos.Length];
        for (var i = 0; i < glyphs.Length; i++)
        {
            var cluster = ClusterAt((int)infos[i].Cluster, start, end);
            var id = infos[i].Codepoint;
            var advance = positions[i].XAdvance * scale;
            if (id == 0 && !char.IsControl(Clusters[cluster].Text[0]) && first.Face.Shaper.TryGetNominalGlyph(ReplacementCharacter, out id))
                advance = first.Face.Shaper.GetHorizontalGlyphAdvance(id) * scale;

            // Put half of the spacing on each side of a letter. A combining mark stays with the letter before it.
            var shift = advance == 0 && buffer.Direction == HarfBuzzSharp.Direction.LeftToRight ? -spacing / 2 : spacing / 2;
            if (advance > 0) advance += spacing;
            glyphs[i] = new((ushort)id, cluster, advance, new(positions[i].XOffset * scale + shift, -positions[i].YOffset * scale));
            Clusters[cluster].Width += advance;
        }
        return new(start, end, first.Level, font, first.Look.Color, glyphs);
    }

    private int ClusterAt(int index, int start, int end)
    {
        while (end - start > 1)
        {
            var middle = (start + end) / 2;
            if (Clusters[middle].Index <= index) start = middle;
            else end = middle;
        }
        return start;
    }
}
