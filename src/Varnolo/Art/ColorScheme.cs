using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// The three colours of a solid object. Text on it is outlined in the object's own darker shade instead of grey or black.
/// </summary>
public sealed record ColorScheme(SKColor Top, SKColor Bottom, SKColor Edge)
{
    /// <summary>For the most important action. Used once per screen.</summary>
    public static readonly ColorScheme Go = new(new(0x5C, 0xE0, 0xA0), new(0x23, 0xB0, 0x7A), new(0x0F, 0x72, 0x52));

    /// <summary>For goals, the next level and the best of several options.</summary>
    public static readonly ColorScheme Sun = new(new(0xFF, 0xDA, 0x66), new(0xFB, 0xAE, 0x28), new(0xBE, 0x6C, 0x0E));

    /// <summary>For what the player owns or has completed.</summary>
    public static readonly ColorScheme Player = new(new(0x6C, 0xC6, 0xFF), new(0x2E, 0x98, 0xF0), new(0x14, 0x5C, 0xAC));

    /// <summary>For opponents, bosses and losses, and for the tags of special offers.</summary>
    public static readonly ColorScheme Opponent = new(new(0xFF, 0x8C, 0x7E), new(0xEE, 0x50, 0x4A), new(0xA4, 0x28, 0x32));

    /// <summary>For ordinary buttons.</summary>
    public static readonly ColorScheme Lilac = new(new(0xA0, 0x7E, 0xF6), new(0x76, 0x52, 0xD6), new(0x2F, 0x1A, 0x6E));

    /// <summary>For the first card of a page.</summary>
    public static readonly ColorScheme Hero = new(new(0x8C, 0x66, 0xEC), new(0x5C, 0x3A, 0xBC), new(0x30, 0x1B, 0x70));

    public static readonly ColorScheme Panel = new(new(0x6A, 0x4A, 0xCA), new(0x45, 0x2A, 0x92), new(0x28, 0x16, 0x54));

    /// <summary>For the frame of every screen: counters and the navigation bar.</summary>
    public static readonly ColorScheme Frame = new(new(0x4E, 0x35, 0xA0), new(0x32, 0x1F, 0x70), new(0x1E, 0x12, 0x4A));

    /// <summary>For anything that isn't available at the moment.</summary>
    public static readonly ColorScheme Off = new(new(0x7C, 0x6C, 0xB4), new(0x5A, 0x4A, 0x92), new(0x36, 0x28, 0x66));

    /// <summary>For speech bubbles and notices.</summary>
    public static readonly ColorScheme Cream = new(new(0xFF, 0xFC, 0xF4), new(0xF8, 0xE8, 0xCC), new(0xCF, 0xA8, 0x82));

    /// <summary>Creates a colour scheme from a single colour.</summary>
    public static ColorScheme Of(SKColor colour) => new(colour.Toward(SKColors.White, .24f), colour.Shaded(.16f), colour.Shaded(.6f));

    /// <summary>Returns the text style for this colour scheme. On a button, use half the button's height as the size.</summary>
    public TextStyle TextStyle(float size) =>
        BoardTypography.Button with { Size = size, Outline = Edge.Toward(Palette.Night, .35f), OutlineWidth = .17f, LetterSpacing = .02f };
}
