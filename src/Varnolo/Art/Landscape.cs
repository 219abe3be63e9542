using System.Numerics;
using SkiaSharp;
using Stagix;
using Varnolo.Art.Landscapes;

namespace Varnolo.Art;

/// <summary>One layer behind the islands, aligned to the bottom of the window. It repeats seamlessly.</summary>
/// <param name="Height">0 for the full height of the window.</param>
/// <param name="Speed">How far the layer moves when the islands move by 1.</param>
/// <param name="CoveredHeight">The height of the strip at the layer's bottom that the next layer always covers.</param>
public sealed record Backdrop(Sprite Sprite, float Height, float Speed, float CoveredHeight = 0);

/// <summary>A large object beside the road, one for every ten levels.</summary>
public sealed record Landmark(Sprite Sprite, float Width, float Height)
{
    public Vector2 Size => new(Width, Height);
}

/// <summary>A small detail in the air or water, such as a bird or a fish, and its place on the canvas.</summary>
public sealed record SmallLife(Sprite Sprite, Rect Place, float Alpha = 1);

/// <summary>The islands of a landscape, with the plant at the left or right.</summary>
public sealed record Islands(Sprite[] Reached, Sprite[] Unreached, Sprite Next, Sprite Boss, Sprite Landmark)
{
    public static readonly Vector2 PlainSize = new(210, 157), NextSize = new(300, 180), BossSize = new(300, 225), LandmarkSize = new(350, 262);

    internal static Islands Of(Ground ground, SKColor fadedColour) => new(
        Reached: Both(ground),
        Unreached: Both(ground.Faded(fadedColour)),
        Next: IslandArt.Island(ground with { Plant = null }),
        Boss: IslandArt.Island(ground.Boss),
        Landmark: IslandArt.Island(ground.Hazy(fadedColour)));

    private static Sprite[] Both(Ground ground) => [IslandArt.Island(ground), IslandArt.Island(ground, isMirrored: true)];
}

/// <summary>
/// The look of one part of the map. Landscapes differ in colours, island outlines, plants, background shapes, landmarks
/// and small details. The road, stones, beads and bosses are always the same.
/// </summary>
/// <param name="UnreachedColour">The colour of islands that the player hasn't reached.</param>
/// <param name="Halo">The light around the next level.</param>
public sealed record Landscape(string Id, Ground Ground, SKColor UnreachedColour, SKColor Halo, Backdrop[] Backdrops, Landmark[] Landmarks, SmallLife[] Life)
{
    /// <summary>The width after which a layer repeats, in canvas pixels.</summary>
    public const float Period = 1080;

    /// <summary>The number of map segments in one landscape. Each segment has its own landmark.</summary>
    public const int Segments = 5;

    public static readonly Landscape[] All = [DuskArt.Landscape, ForestArt.Landscape, ReefArt.Landscape, SnowArt.Landscape, DesertArt.Landscape, GardenArt.Landscape];

    /// <summary>
    /// Objects in the sky that don't scroll, such as a moon or a rainbow. Each appears only once, however wide the window is.
    /// </summary>
    public SmallLife[] SkyObjects { get; init; } = [];

    public Islands Islands { get; } = Islands.Of(Ground, UnreachedColour);

    /// <summary>How much to darken the landscape behind a match. Lower for evening and night landscapes, which are already dark.</summary>
    public float Daylight { get; init; } = 1;

    /// <summary>The whole landscape as the background of a match.</summary>
    public Sprite MatchBackground => field ??= MatchBackgroundArt.Of(this);

    /// <summary>
    /// The light around the next level, with rays. It's painted in its own colour, because tinting such a large picture takes ten times as long as copying it.
    /// </summary>
    public Sprite Light { get; } = new((canvas, area) =>
    {
        var x = area.MidX;
        var y = area.MidY;
        var radius = area.Width / 2;
        using (var halo = Painters.Round(
            new(x, y), radius, Halo.WithAlpha((byte)(Halo.Alpha * .45f)), Halo.WithAlpha((byte)(Halo.Alpha * .2f)), Halo.WithAlpha(0)))
        using (var paint = Painters.Brush(halo))
            canvas.DrawOval(area, paint);
        CardArt.PaintRays(canvas, new(x, y), radius * .85f, new(0xFF, 0xF3, 0xC8, 87));
    });

    /// <param name="segment">Counted from the start of the map. The landscapes repeat after the last one.</param>
    public static Landscape At(int segment) => All[segment / Segments % All.Length];

    public static Landscape OfLevel(int level) => At(Math.Max(0, level - 1) / Road.Levels);

    public static Landmark LandmarkAt(int segment)
    {
        var landmarks = At(segment).Landmarks;
        return landmarks[segment % Segments % landmarks.Length];
    }
}
