using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>Draws numbers from ten painted digits. A new number then costs nothing, even if hundreds of them scroll past.</summary>
public sealed class Numerals
{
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

    /// <summary>Draws a number centred on a position in the node.</summary>
    public void Show(DrawList list, int number, Vector2 center)
    {
        Span<int> digits = stackalloc int[10];
        var count = 0;
        var width = 0f;
        do
        {
            digits[count++] = number % 10;
            width += _sizes[number % 10].X;
            number /= 10;
        }
        while (number > 0);
        Show(_outline, digits[..count]);
        Show(_face, digits[..count]);

        void Show(TextStyle style, ReadOnlySpan<int> shown)
        {
            var x = center.X - width / 2;
            for (var i = shown.Length - 1; i >= 0; i--)
            {
                var size = _sizes[shown[i]];
                var painted = TextCache.Get(new(Digits[shown[i]], style, TextAlign.Center, float.PositiveInfinity, int.MaxValue, false, list.Density));
                var corner = new Vector2(x, -center.Y - size.Y / 2) + painted.Corner / list.Density;
                list.Image(
                    painted.Image, SKRect.Create(corner.X, corner.Y, painted.Image.Width / list.Density, painted.Image.Height / list.Density), Color.White);
                x += size.X;
            }
        }
    }
}
