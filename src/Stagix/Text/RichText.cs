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
        var openTags = new Stack<(string Tag, TextSpan LookBefore)>();
        var look = new TextSpan("");
        var spanStart = 0;
        var searchStart = 0;
        while (true)
        {
            var tagStart = text.IndexOf('<', searchStart);
            var tagEnd = tagStart < 0 ? -1 : text.IndexOf('>', tagStart);
            if (tagEnd < 0) break;

            var tag = text[(tagStart + 1)..tagEnd];
            var isClosing = openTags.TryPeek(out var lastOpen) && tag == $"/{lastOpen.Tag}";
            var newLook = isClosing ? lastOpen.LookBefore : Apply(tag, look, size);
            if (newLook == null)
            {
                // This isn't a known tag, so it is shown as text. It may contain one.
                searchStart = tagStart + 1;
                continue;
            }

            if (tagStart > spanStart) spans.Add(look with { Text = text[spanStart..tagStart] });
            if (isClosing) openTags.Pop();
            else openTags.Push((tag.Split('=')[0], look));
            look = newLook.Value;
            spanStart = tagEnd + 1;
            searchStart = spanStart;
        }
        if (spanStart < text.Length) spans.Add(look with { Text = text[spanStart..] });
        return spans;
    }

    /// <summary>Returns the look after an opening tag, or null if the tag is unknown or invalid.</summary>
    private static TextSpan? Apply(string tag, in TextSpan look, float size) => tag.Split('=') switch
    {
        ["b"] => look with { IsBold = true },
        ["color", ['#', .. var hex]] when ParseColor(hex) is { } color => look with { Color = color },
        ["size", [.. var percent, '%']] => Resize(look, percent, fullSize: 100),
        ["size", var pixels] => Resize(look, pixels, fullSize: size),
        _ => null,
    };

    /// <summary>Reads a colour such as "FF0000", or "FF000080" with an opacity.</summary>
    private static Color? ParseColor(string hex)
    {
        if (!uint.TryParse(hex, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)) return null;
        return hex.Length switch
        {
            6 => Color.Hex(value),
            8 => Color.Hex(value >> 8, alpha: (value & 0xFF) / 255f),
            _ => null,
        };
    }

    private static TextSpan? Resize(in TextSpan look, string number, float fullSize) =>
        float.TryParse(number, NumberStyles.AllowDecimalPoint, CultureInfo.InvariantCulture, out var value)
            ? look with { Scale = Math.Clamp(value / fullSize, SmallestScale, LargestScale) }
            : null;
}
