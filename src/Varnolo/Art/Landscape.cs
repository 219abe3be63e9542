using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art.Landscapes;

namespace Varnolo.Art;

/// <summary>One layer behind the islands, standing on the window's foot. It repeats without a seam.</summary>
/// <param name="Height">0 for all of the window.</param>
/// <param name="Speed">How far it goes when the islands go 1.</param>
/// <param name="Hidden">So much at its foot always lies behind the next layer.</param>
public sealed record Backdrop(Sprite Sprite, float Height, float Speed, float Hidden = 0);

/// <summary>Something large that ten levels are remembered by.</summary>
public sealed record Landmark(Sprite Sprite, float Width, float Height)
{
    public Vector2 Size => new(Width, Height);
}

/// <summary>Small things in the air or in the water, placed on the canvas.</summary>
public sealed record SmallLife(Sprite Sprite, Rect Place, float Alpha = 1);

/// <summary>The islands of a landscape, each with its plant at the left or at the right.</summary>
public sealed record Islands(Sprite[] Awake, Sprite[] Asleep, Sprite Next, Sprite Boss, Sprite Landmark)
{
    public static readonly Vector2 PlainSize = new(210, 157), NextSize = new(300, 180), BossSize = new(300, 225), LandmarkSize = new(350, 262);

    internal static Islands Of(Ground ground, SKColor dream) => new(Both(ground), Both(ground.Asleep(dream)),
        IslandArt.Island(ground with { Plant = null }), IslandArt.Island(ground.Boss), IslandArt.Island(ground.Hazy(dream)));

    private static Sprite[] Both(Ground ground) => [IslandArt.Island(ground), IslandArt.Island(ground, isMirrored: true)];
}

/// <summary>
/// What a part of the map looks like. Landscapes differ in their colours, the outline of their islands, one plant, the
/// shapes behind, landmarks and small life; road, stones, beads and bosses stay.
/// </summary>
/// <param name="Dream">The colour of land where nobody has been.</param>
/// <param name="Halo">The light around the next level.</param>
public sealed record Landscape(string Id, Ground Ground, SKColor Dream, SKColor Halo, Backdrop[] Backdrops, Landmark[] Landmarks, SmallLife[] Life)
{
    /// <summary>After how many canvas pixels a layer repeats.</summary>
    public const float Period = 1080;

    /// <summary>So many segments of the map lie in one landscape, each with a landmark of its own.</summary>
    public const int Segments = 5;

    public static readonly Landscape[] All = [DuskArt.Landscape, ForestArt.Landscape, ReefArt.Landscape, SnowArt.Landscape, DesertArt.Landscape, GardenArt.Landscape];

    /// <summary>What hangs in the sky and never passes by: a moon, a rainbow. There is one of each, however wide the window.</summary>
    public SmallLife[] Heaven { get; init; } = [];

    public Islands Islands { get; } = Islands.Of(Ground, Dream);

    /// <summary>How much there is to darken behind a match: less where it is evening or night anyway.</summary>
    public float Daylight { get; init; } = 1;

    /// <summary>The whole land as it stands behind a match.</summary>
    public Sprite Calm => field ??= CalmArt.Of(this);

    /// <summary>The light around the next level, with rays. It is large, so it is painted in its own colour: tinting costs ten times as much as copying.</summary>
    public Sprite Light { get; } = new((canvas, area) =>
    {
        var x = area.MidX;
        var y = area.MidY;
        var radius = area.Width / 2;
        using (var halo = Painters.Round(new(x, y), radius, Halo.WithAlpha((byte)(Halo.Alpha * .45f)), Halo.WithAlpha((byte)(Halo.Alpha * .2f)), Halo.WithAlpha(0)))
        using (var paint = new SKPaint { IsAntialias = true, Shader = halo })
            canvas.DrawOval(area, paint);
        CardArt.PaintRays(canvas, new(x, y), radius * .85f, new(0xFF, 0xF3, 0xC8, 87));
    });

    /// <param name="segment">Counted from the beginning of the map; after the last landscape comes the first again.</param>
    public static Landscape At(int segment) => All[segment / Segments % All.Length];

    public static Landscape OfLevel(int level) => At(Math.Max(0, level - 1) / Road.Levels);

    public static Landmark LandmarkAt(int segment) => At(segment).Landmarks[segment % Segments % At(segment).Landmarks.Length];
}
