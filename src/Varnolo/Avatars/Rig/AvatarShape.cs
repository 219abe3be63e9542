using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>
/// A flat shape of an avatar. It is drawn in the units of the whole figure, half the width of its frame each, with the
/// middle of the face at zero and y downward; its node turns and moves it about the node's own place.
/// </summary>
public class AvatarShape(SKPath path, Vector2 origin = default) : RigStagelet
{
    public SKPath Path { get; } = path;

    /// <summary>Where in the figure its node lies at rest.</summary>
    public Vector2 Origin { get; } = origin;

    /// <summary>How wide its outline is drawn; 0 for a filled shape.</summary>
    public float Stroke { get; init; }

    /// <summary>Whether it is part of a body on which light falls. Eyes and mouth are not: they move by themselves.</summary>
    public bool IsLit { get; init; } = true;

    public Color Color { get; set; } = Color.White;
    public int Order { get; set; }

    /// <param name="color">Its own, as it was when the picture was ordered.</param>
    public virtual void Paint(SKCanvas canvas, SKPaint paint, Color color)
    {
        paint.Color = color;
        paint.Style = Stroke > 0 ? SKPaintStyle.Stroke : SKPaintStyle.Fill;
        paint.StrokeWidth = Stroke;
        canvas.DrawPath(Path, paint);
    }
}
