using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// Draws a live avatar. The node's rectangle is its frame, but hats and shoulders may extend beyond it. Several figures
/// can show the same avatar.
/// </summary>
public sealed class AvatarFigure : Graphic
{
    private const float SmallWidth = 200;
    private const int MaxCachedPaintings = 8;

    /// <summary>The area that layers without an image can reach, where the frame extends from −1 to 1. It ends at the frame's lower edge.</summary>
    private static readonly SKRect PaintedReach = AvatarDrawList.Reach with { Bottom = 1 };

    private readonly Dictionary<AvatarLayer, Painting> _paintings = [];

    public AvatarControl? Avatar { get; set; }

    /// <summary>The size of the avatar relative to its frame.</summary>
    public float Scale { get; init; } = 1;

    /// <summary>
    /// Whether a small avatar moves in even (0) or odd (1) frames. Two small faces then never move in the same frame,
    /// and the lower rate isn't noticeable.
    /// </summary>
    public int FrameParity { get; init; }

    protected override void Update() => Avatar?.FrameParity = Node.Size.X < SmallWidth ? FrameParity : null;

    protected override void Draw(DrawList list)
    {
        if (Avatar is not { IsDestroyed: false } avatar) return;
        var frame = Node.Rect;
        var unit = frame.Height / 2 * Scale;
        // On the stage, y points up. On a painted canvas, it points down.
        var stageCenter = frame.Center;
        var canvasCenter = new Vector2(stageCenter.X, -stageCenter.Y);
        var imageArea = GetImageArea(stageCenter, unit);
        var paintedArea = GetPaintedArea(canvasCenter, unit);
        foreach (var layer in avatar.DrawList.Layers)
        {
            if (layer is ImageLayer imageLayer) list.Sprite(imageLayer.Image, imageArea, GetMovement(imageLayer.Movement, unit, canvasCenter), Color);
            else list.Paint(GetPainting(layer), avatar.DrawList.Version, Color, paintedArea);
        }
    }

    /// <summary>Returns the area that a layer's image covers on the stage.</summary>
    private static Rect GetImageArea(Vector2 stageCenter, float unit)
    {
        var reach = AvatarDrawList.Reach;
        return new Rect(stageCenter.X + reach.Left * unit, stageCenter.Y - reach.Bottom * unit, reach.Width * unit, reach.Height * unit);
    }

    /// <summary>Returns the area that layers without an image can reach on the canvas.</summary>
    private static SKRect GetPaintedArea(Vector2 canvasCenter, float unit) => new(
        canvasCenter.X + PaintedReach.Left * unit,
        canvasCenter.Y + PaintedReach.Top * unit,
        canvasCenter.X + PaintedReach.Right * unit,
        canvasCenter.Y + PaintedReach.Bottom * unit);

    /// <summary>Converts a layer's movement from avatar units to canvas pixels. The avatar turns and grows around its centre.</summary>
    private static Matrix3x2 GetMovement(SKMatrix layer, float unit, Vector2 canvasCenter)
    {
        var movement = new Matrix3x2(layer.ScaleX, layer.SkewY, layer.SkewX, layer.ScaleY, layer.TransX * unit, layer.TransY * unit);
        if (movement.IsIdentity) return movement;
        return Matrix3x2.CreateTranslation(-canvasCenter) * movement * Matrix3x2.CreateTranslation(canvasCenter);
    }

    // Reuse the delegate for as long as the layer exists. The stage would treat a new one as a change and paint it again.
    private Painting GetPainting(AvatarLayer layer)
    {
        if (_paintings.TryGetValue(layer, out var painting)) return painting;
        // Clear the cache, because most of its paintings belong to layers that no longer exist.
        if (_paintings.Count > MaxCachedPaintings) _paintings.Clear();
        painting = (canvas, color) =>
        {
            var frame = Node.Rect;
            canvas.Translate(frame.Center.X, -frame.Center.Y);
            canvas.Scale(frame.Height / 2 * Scale);
            if (color.A < 1)
            {
                using var faint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(color.A * 255)) };
                // Without the bounds, the layer would be as large as the window. The renderer restores the canvas afterwards.
                canvas.SaveLayer(PaintedReach, faint);
            }
            layer.Paint(canvas);
        };
        _paintings[layer] = painting;
        return painting;
    }
}
