using SkiaSharp;

namespace Varnolo.Art;

/// <summary>The boards that players win later in the game, each with its own material and light.</summary>
internal static class MoreBoards
{
    /// <summary>Clear water in a glass bowl, with sunlight on the sand and small fish.</summary>
    public static readonly BoardLook Lagoon = new("Lagoon",
        BoardArt.Slab(new(
            Face: [new(0x9C, 0xF2, 0xE2), new(0x3C, 0xCF, 0xCE), new(0x14, 0x93, 0xB4)],
            Side: [new(0x1C, 0x8F, 0xAC), new(0x0A, 0x44, 0x6C)],
            Rim: SKColors.White,
            LagoonArt.Paint)),
        BoardArt.Pit(new(Top: new(0x06, 0x3A, 0x5C), Bottom: new(0x12, 0x70, 0x90), Shade: new(0x02, 0x1C, 0x38, 190), Lip: new(0xD8, 0xFF, 0xF4))));

    /// <summary>Broken porcelain, repaired with gold.</summary>
    public static readonly BoardLook Rose = new("Rose",
        BoardArt.Slab(new(
            Face: [new(0xFF, 0xE9, 0xEA), new(0xFB, 0xC6, 0xD2), new(0xE9, 0x9A, 0xB4)],
            Side: [new(0xC9, 0x6C, 0x92), new(0x7C, 0x2E, 0x5E)],
            Rim: SKColors.White,
            GoldSeams.Paint)),
        BoardArt.Pit(new(Top: new(0x4A, 0x14, 0x40), Bottom: new(0x8A, 0x38, 0x6C), Shade: new(0x28, 0x06, 0x28, 180), Lip: new(0xFF, 0xDF, 0x8C))));

    /// <summary>Old ice with cracks inside, covered with frost.</summary>
    public static readonly BoardLook Ice = new("Ice",
        BoardArt.Slab(new(
            Face: [new(0xF4, 0xFC, 0xFF), new(0xBF, 0xE4, 0xFA), new(0x7E, 0xB6, 0xEC)],
            Side: [new(0x6C, 0xB4, 0xF0), new(0x24, 0x56, 0xA8)],
            Rim: SKColors.White,
            IceArt.Paint)),
        BoardArt.Pit(new(Top: new(0x0E, 0x2E, 0x74), Bottom: new(0x1E, 0x58, 0xA8), Shade: new(0x08, 0x1C, 0x58, 180), Lip: SKColors.White)));

    /// <summary>Black plates with fire shining through the gaps.</summary>
    public static readonly BoardLook Ember = new("Ember",
        BoardArt.Slab(new(
            Face: [new(0xFF, 0xC0, 0x3C), new(0xFF, 0x7A, 0x1C), new(0xE0, 0x3A, 0x18)],
            Side: [new(0x6E, 0x28, 0x20), new(0x22, 0x0C, 0x14)],
            Rim: new(0xFF, 0xB8, 0x78),
            EmberArt.Paint)),
        BoardArt.Pit(new(Top: new(0x2A, 0x08, 0x0C), Bottom: new(0x8E, 0x2C, 0x10), Shade: new(0x10, 0x02, 0x08, 200), Lip: new(0xFF, 0xA0, 0x40))));

    /// <summary>Gold with engraved vines, and velvet pits.</summary>
    public static readonly BoardLook Royal = new("Royal",
        BoardArt.Slab(new(
            Face: [new(0xFF, 0xE9, 0x9E), new(0xF6, 0xBE, 0x42), new(0xD9, 0x8C, 0x1E)],
            Side: [new(0xB4, 0x66, 0x14), new(0x66, 0x2C, 0x08)],
            Rim: new(0xFF, 0xFB, 0xE0),
            GoldArt.Paint)),
        GoldArt.Framed(
            BoardArt.Pit(new(Top: new(0x3C, 0x06, 0x1E), Bottom: new(0x84, 0x16, 0x3C), Shade: new(0x20, 0x00, 0x10, 190), Lip: new(0xFF, 0xF0, 0xB0)))));
}
