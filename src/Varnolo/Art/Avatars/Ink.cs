using Stagix;

namespace Varnolo.Art.Avatars;

/// <summary>The colour of a shape: either fixed, or a shade of a colour that players can choose, such as that of their hair.</summary>
/// <param name="Trait">The name of the colour that players can choose, or empty for a fixed colour.</param>
readonly record struct Ink(string Trait, Color Color)
{
    public static readonly Ink Skin = Of("Skin"), Hair = Of("Hair"), Eyes = Of("Eyes"), Clothes = Of("Clothes"), Hats = Of("Hats"), Glasses = Of("Glasses");
    public static readonly Ink White = Plain(0xFFFFFF), Gold = Plain(0xFFC53D), DarkGold = Plain(0xD9921E), Silver = Plain(0xDCE3F2),
        Dark = Plain(0x2B1E3A), Cream = Plain(0xFFF1DC);

    /// <summary>The colour in shadow: darker, with a hint of purple.</summary>
    public Ink Shade => this with { Color = Color * new Color(.78f, .72f, .78f) };

    public Ink Deep => this with { Color = Color * new Color(.56f, .48f, .58f) };

    public static Ink Plain(uint colour, float alpha = 1) => new("", Color.Hex(colour, alpha));

    /// <summary>A highlight on top of other shapes.</summary>
    public static Ink Light(float alpha = .25f) => Plain(0xFFFFFF, alpha);

    public static Ink Shadow(float alpha = .2f) => Plain(0x3A1E4A, alpha);

    public Ink Faint(float alpha) => this with { Color = Color with { A = alpha } };

    private static Ink Of(string trait) => new(trait, Color.White);
}
