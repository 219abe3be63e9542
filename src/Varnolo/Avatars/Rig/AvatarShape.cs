using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A flat shape of an avatar. Its path uses avatar units: half the frame's width is 1, the middle of
/// the face is the origin, and y points down. The node rotates and moves it around the node's own position.
/// </summary>
public class AvatarShape(SKPath path, Vector2 origin = default) : RigStagelet
{
    public SKPath Path { get; } = path;

    /// <summary>The position of the node in the avatar at rest.</summary>
    public Vector2 Origin { get; } = origin;

    /// <summary>The width of the outline, or 0 for a filled shape.</summary>
    public float Stroke { get; init; }

    /// <summary>Whether the shape is shaded together with the body. The eyes and mouth aren't, because they move independently.</summary>
    public bool IsLit { get; init; } = true;

    public Color Color { get; set; } = Color.White;
    public int Order { get; set; }

    /// <param name="color">The shape's colour when the picture was requested.</param>
    public virtual void Paint(SKCanvas canvas, SKPaint paint, Color color)
    {
        paint.Color = color;
        paint.Style = Stroke > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill;
        paint.StrokeWidth = Stroke;
        canvas.DrawPath(Path, paint);
    }
}
