/*
 * Holds colours as floats for blending and tinting, and converts them implicitly to and from
 * Skia's byte colours, where out-of-range components are clamped.
 */
using SkiaSharp;

namespace Stagix;

/// <summary>A colour with components from 0 to 1, not premultiplied.</summary>
public readonly record struct Color(float R, float G, float B, float A = 1)
{
    public static readonly Color White = new(1, 1, 1);
    public static readonly Color Black = new(0, 0, 0);
    /// <summary>
    /// Transparent black, so halfway to White, Lerp gives half-transparent grey (.5, .5, .5, .5).
    /// </summary>
    public static readonly Color Clear = new(0, 0, 0, 0);

    /// <summary>Creates a colour from 0xRRGGBB.</summary>
    public static Color Hex(uint rgb, float alpha = 1) =>
        new((rgb >> 16 & 0xFF) / 255f, (rgb >> 8 & 0xFF) / 255f, (rgb & 0xFF) / 255f, alpha);

    public static Color Lerp(Color from, Color to, float share)
    {
        share = Math.Clamp(share, 0, 1);
        return new(
            from.R + (to.R - from.R) * share,
            from.G + (to.G - from.G) * share,
            from.B + (to.B - from.B) * share,
            from.A + (to.A - from.A) * share);
    }

    /// <summary>
    /// Tints per component, alpha included: White changes nothing, and results above 1 are kept.
    /// </summary>
    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static implicit operator SKColor(Color c) => new(ToByte(c.R), ToByte(c.G), ToByte(c.B), ToByte(c.A));

    public static implicit operator Color(SKColor c) => new(c.Red / 255f, c.Green / 255f, c.Blue / 255f, c.Alpha / 255f);

    /// <summary>
    /// Adding .5 makes the truncating cast round to nearest: .5 gives 127.5 + .5 = 128. Clamping
    /// first keeps the result within 0 to 255.
    /// </summary>
    private static byte ToByte(float part) => (byte)(Math.Clamp(part, 0, 1) * 255 + .5f);
}
