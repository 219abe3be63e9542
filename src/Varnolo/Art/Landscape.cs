using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>One layer behind the islands, standing on the canvas's foot. It repeats without a seam.</summary>
/// <param name="Speed">How far it goes when the islands go 1.</param>
public sealed record Backdrop(Sprite Sprite, float Height, float Speed);

/// <summary>
/// What a part of the map looks like. Landscapes differ in their colours, the outline of their islands, one plant, the
/// shapes behind, a landmark and small life; road, stones, beads and bosses stay.
/// </summary>
/// <param name="Dream">The colour of land where nobody has been.</param>
/// <param name="Halo">The light around the next level.</param>
/// <param name="Life">Small things in the air or in the water, placed on the canvas.</param>
public sealed record Landscape(string Id, Ground Ground, SKColor Dream, Color Halo, Backdrop[] Backdrops, Sprite Landmark, Vector2 LandmarkSize, (Sprite Sprite, Rect Place, float Alpha)[] Life)
{
    private static readonly Sprite Fish = ReefArt.Fish(new(0xFF, 0x9A, 0x4A), SKColors.White);

    public static readonly Landscape Dusk = new("Dusk", Ground.Meadow, new(0x5A, 0x3F, 0x96), Color.Hex(0xFFD98A, .55f),
        [new(DuskArt.Far, 1920, .05f), new(DuskArt.Middle, 720, .2f), new(DuskArt.Near, 500, .45f)],
        DuskArt.Windmill, new(320, 376),
        [
            (DuskArt.Cloud, Rect.Around(-380, 396, 420, 110), .34f), (DuskArt.Cloud, Rect.Around(400, 470, 380, 100), .42f), (DuskArt.Cloud, Rect.Around(250, 250, 300, 78), .26f),
            (DuskArt.Lantern, Rect.Around(330, 470, 50, 60), 1), (DuskArt.Lantern, Rect.Around(440, 330, 36, 43), 1),
            (DuskArt.Bird, Rect.Around(300, 640, 64, 32), 1), (DuskArt.Bird, Rect.Around(376, 672, 50, 25), 1), (DuskArt.Bird, Rect.Around(426, 622, 42, 21), 1),
        ]);

    public static readonly Landscape Reef = new("Reef", Ground.Coral, new(0x3E, 0x4A, 0xA6), Color.Hex(0x9FF0FF, .5f),
        [new(ReefArt.Far, 1920, .05f), new(ReefArt.Middle, 980, .2f), new(ReefArt.Near, 540, .45f)],
        ReefArt.Wreck, new(330, 314),
        [
            (Fish, Rect.Around(-420, 560, 96, 60), 1), (Fish, Rect.Around(-330, 500, 70, 43), 1), (Fish, Rect.Around(-440, 470, 60, 37), 1),
            (ReefArt.Bubble, Rect.Around(-170, 300, 30, 30), 1), (ReefArt.Bubble, Rect.Around(-150, 350, 18, 18), 1), (ReefArt.Bubble, Rect.Around(-178, 392, 24, 24), 1),
            (ReefArt.Bubble, Rect.Around(400, -60, 26, 26), 1), (ReefArt.Bubble, Rect.Around(424, -10, 16, 16), 1), (ReefArt.Bubble, Rect.Around(396, 30, 20, 20), 1),
        ]);

    public static readonly Landscape[] All = [Dusk, Reef];

    /// <summary>The layers and the small life, from behind.</summary>
    public IEnumerable<Stagenode> BuildBackground() =>
    [
        .. Backdrops.Select(static layer => new Stagenode("Layer", Rect.Around(0, layer.Height / 2 - 960, 1080, layer.Height)) { new Picture(layer.Sprite) }),
        .. Life.Select(static thing => new Stagenode("Life", thing.Place) { new Picture(thing.Sprite) { Color = Color.White with { A = thing.Alpha } } }),
    ];
}
