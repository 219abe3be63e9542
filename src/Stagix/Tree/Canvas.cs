using System.Numerics;

namespace Stagix;

/// <summary>
/// The size of all screens. Nodes are placed in canvas pixels. World positions use larger scene units, so that speeds and distances are small, readable
/// numbers.
/// </summary>
public static class Canvas
{
    public const float Width = 1080;
    public const float Height = 1920;
    public const float PixelsPerUnit = 100;

    public static readonly Vector2 Size = new(Width, Height);

    internal static readonly Matrix3x2 ToWorld = Matrix3x2.CreateScale(1 / PixelsPerUnit);
}
