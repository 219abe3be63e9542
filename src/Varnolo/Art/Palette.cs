using SkiaSharp;

namespace Varnolo.Art;

/// <summary>
/// The base colours of all pictures in the game. Blue stands for the player, coral for the opponent, gold for the goal
/// or the next thing to tap, and green for "go". Violet is for text and panels.
/// </summary>
public static class Palette
{
    public static readonly SKColor Night = new(0x1B, 0x12, 0x38);
    public static readonly SKColor Dusk = new(0x38, 0x24, 0x7A);
    public static readonly SKColor Violet = new(0x4A, 0x31, 0x91);
    public static readonly SKColor Cream = new(0xFF, 0xF4, 0xDF);
    public static readonly SKColor Player = new(0x4C, 0xB5, 0xFF);
    public static readonly SKColor Opponent = new(0xFF, 0x6B, 0x5E);
    public static readonly SKColor Sun = new(0xFF, 0xC5, 0x3D);
    public static readonly SKColor Go = new(0x35, 0xD0, 0xA5);
    public static readonly SKColor Lilac = new(0xB5, 0x7B, 0xFF);

    /// <summary>The colours of the stones. They differ enough in lightness and hue for colour-blind players.</summary>
    public static readonly SKColor[] Stones =
    [
        new(0x57, 0xBE, 0xFE), new(0xF9, 0x57, 0x6A), new(0xFF, 0xC3, 0x33),
        new(0x40, 0xE3, 0xA2), new(0xA7, 0x76, 0xFF), new(0xF4, 0x87, 0x3E),
    ];

    /// <summary>Mixes two colours. The result is always opaque.</summary>
    public static SKColor Toward(this SKColor from, SKColor to, float amount) => new(
        (byte)(from.Red + (to.Red - from.Red) * amount),
        (byte)(from.Green + (to.Green - from.Green) * amount),
        (byte)(from.Blue + (to.Blue - from.Blue) * amount));

    /// <summary>Returns the colour in shadow: darker and more saturated, so that yellow becomes amber instead of grey.</summary>
    public static SKColor Shaded(this SKColor colour, float amount)
    {
        // The exponent darkens weak channels more than strong ones, and so increases the saturation.
        var exponent = 1 + 1.6f * amount;
        var brightness = 1 - .5f * amount;
        return new(Shade(colour.Red), Shade(colour.Green), Shade(colour.Blue), colour.Alpha);

        byte Shade(byte channel) => (byte)(255 * MathF.Pow(channel / 255f, exponent) * brightness);
    }
}
