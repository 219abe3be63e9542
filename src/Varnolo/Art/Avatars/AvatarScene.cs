using SkiaSharp;

namespace Varnolo.Art.Avatars;

/// <summary>The current background of avatars: a scene and, during a change, the next one fading in over it.</summary>
/// <param name="NextOpacity">The opacity of the next scene, from 0 to 1.</param>
public readonly record struct SceneChange(AvatarScene Scene, AvatarScene? Next = null, float NextOpacity = 0);

/// <summary>The background of an avatar's frame: the colours of a landscape and a single line of hills.</summary>
public sealed record AvatarScene(string Id, SKColor Sky, SKColor Haze, SKColor Hill)
{
    public static readonly AvatarScene Dawn = new("backdrop_dawn", new(0xDC, 0xF1, 0xFF), new(0x9C, 0xCF, 0xF2), new(0x8A, 0xC0, 0xE8));

    public static readonly AvatarScene[] All =
    [
        Dawn,
        new("backdrop_dusk", new(0xFF, 0xD9, 0xC0), new(0xD9, 0xA6, 0xE0), new(0xB4, 0x86, 0xD2)),
        new("backdrop_forest", new(0xE4, 0xF7, 0xD2), new(0xA4, 0xDC, 0xB4), new(0x7E, 0xC4, 0x9A)),
        new("backdrop_reef", new(0xC6, 0xF6, 0xF4), new(0x7E, 0xD0, 0xE8), new(0x5E, 0xB4, 0xDC)),
        new("backdrop_snow", new(0xF4, 0xF8, 0xFF), new(0xBC, 0xD0, 0xF2), new(0xE6, 0xEE, 0xFC)),
        new("backdrop_desert", new(0xFF, 0xEE, 0xC8), new(0xFF, 0xCB, 0x94), new(0xF2, 0xB2, 0x7A)),
        new("backdrop_garden", new(0xFF, 0xE8, 0xF2), new(0xBC, 0xE4, 0xF4), new(0xA6, 0xDC, 0xA8)),
    ];

    /// <summary>Returns the scene with this id, or the first one if it doesn't exist.</summary>
    public static AvatarScene Find(string? id) => Array.Find(All, scene => scene.Id == id) ?? Dawn;

    /// <summary>Returns the scene for the landscape that a level is in.</summary>
    public static AvatarScene OfLevel(int level) => Find($"backdrop_{Landscape.OfLevel(level).Id.ToLowerInvariant()}");

    internal void Paint(SKCanvas canvas, SKRect area)
    {
        using var sky = Painters.Vertical(area, Sky, Haze);
        using var paint = Painters.Brush(sky);
        canvas.DrawRect(area, paint);
        paint.Shader = null;
        paint.Color = Hill.WithAlpha(150);
        canvas.DrawOval(area.Left + area.Width * .22f, area.Bottom + area.Height * .1f, area.Width * .62f, area.Height * .36f, paint);
        paint.Color = Hill;
        canvas.DrawOval(area.Left + area.Width * .92f, area.Bottom + area.Height * .12f, area.Width * .56f, area.Height * .3f, paint);
    }
}
