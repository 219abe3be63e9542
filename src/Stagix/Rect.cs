using System.Numerics;
using SkiaSharp;

namespace Stagix;

/// <summary>An axis-aligned rectangle. Y points up, so <see cref="YMin"/> is its lower edge.</summary>
public readonly record struct Rect(float X, float Y, float Width, float Height)
{
    public static Rect Around(Vector2 centre, Vector2 size) => new(centre.X - size.X / 2, centre.Y - size.Y / 2, size.X, size.Y);

    public static Rect Around(float x, float y, float width, float height) => Around(new(x, y), new(width, height));

    public float XMin => X;
    public float YMin => Y;
    public float XMax => X + Width;
    public float YMax => Y + Height;
    public Vector2 Size => new(Width, Height);
    public Vector2 Center => new(X + Width / 2, Y + Height / 2);

    /// <summary>Whether a window of this size has room to place things side by side that stand above each other on the canvas.</summary>
    public bool IsWide => Width >= Height;

    /// <summary>Returns the rectangle for a canvas, where y points down.</summary>
    internal SKRect ToSkia() => new(XMin, -YMax, XMax, -YMin);

    public bool Contains(Vector2 point) => point.X >= XMin && point.X < XMax && point.Y >= YMin && point.Y < YMax;
}
