namespace Stagix;

/// <summary>Everything that a painted text depends on.</summary>
/// <param name="MaxWidth">The width at which lines break, in the same units as the font size.</param>
/// <param name="Resolution">Screen pixels per unit of the font size.</param>
internal readonly record struct TextKey(string Text, TextStyle Style, TextAlign Align, float MaxWidth, int MaxLines, bool ReadsTags, float Resolution)
{
    /// <summary>Part of the key, because the same text may look different in another language.</summary>
    private readonly string? _glyphLanguage = PlayerCulture.GlyphLanguage;
}

/// <summary>Caches painted texts. Labels that show the same text share one image.</summary>
internal static class TextCache
{
    private static readonly ImageCache<TextKey, PaintedText> Texts = new(
        static text => text.Image, blank: new PaintedText(LookAhead.Blank, Corner: default, Size: default));

    public static PaintedText Get(in TextKey key) => Texts.TryGet(key, out var painted) ? painted : Paint(key);

    private static PaintedText Paint(TextKey key) => Texts.Paint(key, () =>
    {
        var layout = TextLayout.Create(key.Text, key.Style, key.MaxWidth, key.MaxLines, key.ReadsTags);
        return TextPainter.Paint(layout, key.Style, key.Align, key.Resolution);
    });
}
