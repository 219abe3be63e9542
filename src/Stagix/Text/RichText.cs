using System.Globalization;

namespace Stagix;

/// <summary>A stretch of text with one look.</summary>
internal readonly record struct TextSpan(string Text, Color? Color, float Scale, bool IsBold);

/// <summary>Reads the tags color, size and b; what is no such tag is text.</summary>
internal static class RichText
{
    public static List<TextSpan> Parse(string text, float size)
    {
        if (!text.Contains('<')) return [new(text, null, 1, false)];
        var spans = new List<TextSpan>();
        var looks = new Stack<(string Tag, TextSpan Look)>();
        var look = new TextSpan("", null, 1, false);
        for (var at = 0; at < text.Length;)
        {
            var open = text.IndexOf('<', at);
            var close = open < 0 ? -1 : text.IndexOf('>', open);
            if (close < 0) open = text.Length;
            var tag = close < 0 ? "" : text[(open + 1)..close];

            if (tag.StartsWith('/') && looks.TryPeek(out var last) && last.Tag == tag[1..])
            {
                Add(text[at..open]);
                look = looks.Pop().Look;
                at = close + 1;
            }
            else if (Apply(tag, look, size) is { } changed)
            {
                Add(text[at..open]);
                looks.Push((tag.Split('=')[0], look));
                look = changed;
                at = close + 1;
            }
            else
            {
                var end = close < 0 ? text.Length : close + 1;
                Add(text[at..end]);
                at = end;
            }
        }
        return spans;

        void Add(string part)
        {
            if (part.Length > 0) spans.Add(look with { Text = part });
        }
    }

    private static TextSpan? Apply(string tag, TextSpan look, float size) => tag.Split('=') switch
    {
        ["b"] => look with { IsBold = true },
        ["color", ['#', .. var hex]] when uint.TryParse(hex, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var value) =>
            look with { Color = hex.Length == 8 ? Color.Hex(value >> 8, (value & 255) / 255f) : Color.Hex(value) },
        ["size", [.. var share, '%']] when float.TryParse(share, CultureInfo.InvariantCulture, out var percent) => look with { Scale = percent / 100 },
        ["size", var pixels] when float.TryParse(pixels, CultureInfo.InvariantCulture, out var value) => look with { Scale = value / size },
        _ => null,
    };
}
