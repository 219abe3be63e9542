using System.Globalization;
using System.Numerics;

namespace Stagix;

/// <summary>Draws numbers from ten painted digits. A new number then costs nothing, even if hundreds of them scroll past.</summary>
public sealed class Numerals
{
    private const int MaxDigits = 10;

    private static readonly string[] Digits = [.. Enumerable.Range(0, 10).Select(static digit => $"{digit}")];

    private readonly TextStyle _outline, _face;
    private readonly Vector2[] _sizes;

    public Numerals(TextStyle style)
    {
        // Draw all outlines before the digits, so that no outline covers a neighbouring digit.
        _outline = style with { Color = Color.Clear };
        _face = style with { Outline = Color.Clear, Shadow = Color.Clear };
        _sizes = [.. Digits.Select(digit => TextLayout.Create(digit, style).Size)];
    }

    /// <summary>Draws a number, which must not be negative, centred on a position in the node.</summary>
    public void Show(DrawList list, int number, Vector2 center)
    {
        Span<char> buffer = stackalloc char[MaxDigits];
        number.TryFormat(buffer, out var length, provider: CultureInfo.InvariantCulture);
        var text = buffer[..length];
        Show(list, text, center, _outline);
        Show(list, text, center, _face);
    }

    private void Show(DrawList list, ReadOnlySpan<char> text, Vector2 center, TextStyle style)
    {
        var width = 0f;
        foreach (var character in text) width += _sizes[character - '0'].X;
        var x = center.X - width / 2;
        foreach (var character in text)
        {
            var digit = character - '0';
            var size = _sizes[digit];
            var key = new TextKey(
                Digits[digit], style, TextAlign.Center, MaxWidth: float.PositiveInfinity, MaxLines: int.MaxValue, ReadsTags: false, list.Density);
            TextCache.Get(key).Show(list, new Vector2(x, -center.Y - size.Y / 2), Color.White);
            x += size.X;
        }
    }
}
