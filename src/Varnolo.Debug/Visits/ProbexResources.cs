using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Debug.Visits;

/// <summary>How a replay visualises its actions. Sizes are in canvas pixels, times in seconds.</summary>
internal static class ProbexResources
{
    public const float TapSize = 150, TapTime = .5f;

    public static readonly Sprite TapTexture = new(static (canvas, area) =>
    {
        using var ring = new SKPaint { Color = SKColors.White, IsStroke = true, StrokeWidth = area.Width / 12, IsAntialias = true };
        canvas.DrawCircle(area.MidX, area.MidY, area.Width * .42f, ring);
    });

    public static readonly Sprite ConfirmTexture = new(static (canvas, area) => canvas.DrawRect(area, new() { Color = SKColors.White }));

    public static readonly Sprite View = new(static (canvas, area) =>
    {
        using var frame = new SKPaint { Color = SKColors.Yellow, IsStroke = true, StrokeWidth = 6 };
        canvas.DrawRect(area, frame);
    });

    /// <summary>Draws the marker of a tap at a position on the stage.</summary>
    public static void DrawTap(DrawList list, Vector2 position, float progress) =>
        list.Sprite(TapTexture, Rect.Around(position * Canvas.PixelsPerUnit, new(TapSize * TapScale(progress))), Color.White);

    /// <summary>The scale of a tap's marker. It grows quickly at first.</summary>
    public static float TapScale(float progress) => .4f + .6f * MathF.Sqrt(progress);

    /// <summary>The opacity of the flash for a check. It starts at its maximum and fades slowly.</summary>
    public static float ConfirmAlpha(float progress) => .35f * (1 - progress) * (1 - progress);
}
