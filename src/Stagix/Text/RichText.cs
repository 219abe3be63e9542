using System.Globalization;

namespace Stagix;

/// <summary>A piece of text with one look.</summary>
internal readonly record struct TextSpan(string Text, Color? Color = null, float Scale = 1, bool IsBold = false)
{
    public bool LooksLike(in TextSpan other) => this with { Text = "" } == other with { Text = "" };
}

/// <summary>Parses the tags color, size and b. Everything else is text.</summary>
internal static class RichText
{
    private const float SmallestScale = .1f, LargestScale = 8;

    public static List<TextSpan> Parse(string text, float size)
    {
        if (!text.Contains('<')) return [new(text)];
        var spans = new List<TextSpan>();
        var openTags = new Stack<(string Tag, TextSpan Before)>();
        var look = new TextSpan("");
        var spanStart = 0;
        for (var tagStart = text.IndexOf('<'); tagStart >= 0; tagStart = tagStart + 1 < text.Length ? text.IndexOf('<', tagStart + 1) : -1)
        {
            var tagEnd = text.IndexOf('>', tagStart);
            if (tagEnd < 0) break;
            var tag = text[(tagStart + 1)..tagEnd];
            var isClosing = openTags.TryPeek(out var last) && tag == $"/{last.Tag}";
            if ((isClosing ? last.Before : Apply(tag, look, size)) is not { } newLook) continue;

            if (tagStart > spanStart) spans.Add(look with { Text = text[spanStart..tagStart] });
            if (isClosing) openTags.Pop();
            else openTags.Push((tag.Split('=')[0], look));
            look = newLook;
            spanStart = tagEnd + 1;
            tagStart = tagEnd;
        }
        if (spanStart < text.Length) spans.Add(look with { Text = text[spanStart..] });
        return spans;
    }

    private static TextSpan? Apply(string tag, in TextSpan look, float size) => tag.Split('=') switch
    {
        ["b"] => look with { IsBold = true },
        ["color", ['#', .. { Length: 6 or 8 } hex]] when uint.TryParse(hex, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value) =>
            look with { Color = hex.Length == 8 ? Color.Hex(value >> 8, (value & 255) / 255f) : Color.Hex(value) },
        ["size", [.. var percent, '%']] => Resize(look, percent, 100),
        ["size", var pixels] => Resize(look, pixels, size),
        _ => null,
    };

    private static TextSpan? Resize(in TextSpan look, string number, float fullSize) =>
        float.TryParse(number, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var value)
            ? look with { Scale = Math.Clamp(value / fullSize, SmallestScale, LargestScale) }
            : null;
}
