using SkiaSharp;
using Stagix;
using Varnolo.Avatars.Rig;

namespace Varnolo.Art.Avatars;

/// <summary>The colours available for avatars.</summary>
public static class AvatarColours
{
    public static readonly ColorSet Skin = Of(0xFCE3D0, 0xF6D0B1, 0xEDBD95, 0xE2AB7C, 0xD39462, 0xBC7D50, 0xA06843, 0x85543A, 0x6B4330, 0x543327);

    public static readonly ColorSet Hair = Of(
        0x241B2A, 0x3F281F, 0x5C3523, 0x7A351F, 0xA5642F, 0xD86A2B, 0xC9402F, 0xE8A43C, 0xF3CB74, 0xE4E2F0, 0x9C93A8, 0xF07FB2, 0xA873F0, 0x2FA89C);

    public static readonly ColorSet Eyes = Of(0x6B3F22, 0xA8742C, 0x3E9A5A, 0x3A86D8, 0x7D8CA6, 0x8457CE);

    public static readonly ColorSet Cloth = Of(
        0x4CB5FF, 0x3A6EA8, 0x5B4A9C, 0xB57BFF, 0xE86B9A, 0xFF6B5E, 0xD8473F, 0xFF8F3F, 0xFFC53D, 0x6E9B4B, 0x35D0A5, 0x2FA89C, 0xF3E3C6, 0xF4F2FF,
        0x8A5A3C, 0x342A45);

    /// <summary>The colours for each trait, by name.</summary>
    public static readonly IReadOnlyDictionary<string, ColorSet> Traits = new Dictionary<string, ColorSet>
    {
        ["Skin"] = Skin, ["Hair"] = Hair, ["Eyes"] = Eyes, ["Clothes"] = Cloth, ["Hats"] = Cloth, ["Glasses"] = Cloth,
    };

    /// <summary>Derives a person's eye colour from their name. It doesn't need to match the face, because eyes are so small.</summary>
    internal static uint EyesOf(string name) => (uint)((SKColor)Eyes.Colors[name.Sum(static letter => letter) % Eyes.Colors.Count]) & 0xFFFFFF;

    private static ColorSet Of(params uint[] colours) => new(colours.Select(static colour => Color.Hex(colour)));
}
