using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>The look and sound of a chest wherever it appears.</summary>
/// <param name="Pitch">The pitch of the opening sounds. It's lower for chests that look heavy.</param>
public sealed record ChestGraphics(string Id, ChestLook Look, float Pitch = 1)
{
    public Sprite Icon => Closed;
    public Sprite Closed => ChestArt.Closed(Look);
    public Sprite LargeClosed => ChestArt.LargeClosed(Look);
    public Sprite Top => OpenChestArt.Lid(Look);
    public Sprite Bottom => OpenChestArt.Body(Look);
}

/// <summary>The colours of the light from an opening chest, from the centre outwards.</summary>
public sealed record ChestBackground(string Id, SKColor Centre, SKColor Rim)
{
    public Sprite Glow { get; } = LightArt.Glow(Centre.WithAlpha(150), Rim.WithAlpha(80), new(0x70, 0x40, 0xE0, 0));
}

/// <summary>Finds chests and their lights by the names used in tables. Returns the first one if the name is unknown.</summary>
public static class ChestGraphicsCollection
{
    public static readonly IReadOnlyList<ChestGraphics> Chests =
    [
        new("star", ChestLook.Star),
        new("firststar", ChestLook.FirstStar, Pitch: 1.06f),
        new("boss", ChestLook.Boss, Pitch: .84f),
        new("adchest", ChestLook.Film, Pitch: 1.12f),
        new("powerup", ChestLook.Boosts, Pitch: .94f),
        new("style", ChestLook.Style, Pitch: 1.08f),
        new("gala", ChestLook.Gala, Pitch: .9f),
    ];

    public static readonly IReadOnlyList<ChestBackground> Backgrounds =
    [
        new("dusk", Centre: new(0xFF, 0xB0, 0x38), Rim: new(0xE8, 0x58, 0x78)),
        new("ember", Centre: new(0xFF, 0x88, 0x38), Rim: new(0xE0, 0x38, 0x60)),
        new("lagoon", Centre: new(0xA8, 0xD8, 0xFF), Rim: new(0x50, 0x70, 0xF0)),
    ];

    public static ChestGraphics GetChestGraphics(string id) => Chests.FirstOrDefault(chest => chest.Id == id) ?? Chests[0];

    public static ChestBackground GetBackground(string id) => Backgrounds.FirstOrDefault(background => background.Id == id) ?? Backgrounds[0];
}
