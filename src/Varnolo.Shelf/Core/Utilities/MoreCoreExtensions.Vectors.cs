using System.Numerics;
using Stagix;

namespace Varnolo.Core.Utilities;

public readonly record struct MinMax<T>(T Min, T Max);

/// <summary>An axis-aligned box, given by its centre and half its size.</summary>
public readonly record struct Box(Vector3 Center, Vector3 Extents);

/// <summary>Extension methods that the game doesn't use. <see cref="CoreExtensions"/> has the others.</summary>
internal static partial class MoreCoreExtensions
{
    /// <summary>Returns the lower left and the upper right corner, and then the other two.</summary>
    public static Vector3[] GetCorners(this Rect rect) =>
        [new(rect.XMin, rect.YMin, 0), new(rect.XMax, rect.YMax, 0), new(rect.XMax, rect.YMin, 0), new(rect.XMin, rect.YMax, 0)];

    /// <summary>Returns four of the eight corners, which are enough to find the box's bounds: the first two are opposite.</summary>
    public static Vector3[] GetCorners(this Box box)
    {
        var min = box.Center - box.Extents;
        var max = box.Center + box.Extents;
        var lowerRight = max.WithY(min.Y);
        var upperLeft = max.WithX(min.X);
        return [min, max, lowerRight, upperLeft];
    }

    public static MinMax<Vector3> GetBounds(this IReadOnlyList<Vector3> vectors) =>
        vectors.Count == 0 ? default : new(vectors.Aggregate(Vector3.Min), vectors.Aggregate(Vector3.Max));

    public static Rect GetRect(this MinMax<Vector3> minMax) =>
        new(minMax.Min.X, minMax.Min.Y, minMax.Max.X - minMax.Min.X, minMax.Max.Y - minMax.Min.Y);

    public static Rect GetRect(this IReadOnlyList<Box> bounds) => bounds.SelectMany(GetCorners).ToArray().GetBounds().GetRect();

    public static Vector3 Clamp(this MinMax<Vector3> minMax, Vector3 vector) => Vector3.Min(Vector3.Max(vector, minMax.Min), minMax.Max);

    /// <summary>Clamps each component between two bounds, which may be in either order.</summary>
    public static Vector3 Clamp(this Vector3 vector, Vector3 min, Vector3 max) =>
        new MinMax<Vector3>(Vector3.Min(min, max), Vector3.Max(min, max)).Clamp(vector);

    public static Color WithAlpha(this Color color, float alpha) => color with { A = alpha };

    public static Color WithAlpha(this Color color, Color alpha) => color with { A = alpha.A };

    public static Vector3 WithX(this Vector3 vector3, float x) => vector3 with { X = x };

    public static Vector3 WithY(this Vector3 vector3, float y) => vector3 with { Y = y };

    public static Vector3 WithZ(this Vector3 vector3, float z) => vector3 with { Z = z };

    /// <summary>Divides component by component. A division by 0 gives 0.</summary>
    public static Vector3 Divide(this Vector3 vectora, Vector3 vectorb) => new(
        vectorb.X == 0 ? 0 : vectora.X / vectorb.X,
        vectorb.Y == 0 ? 0 : vectora.Y / vectorb.Y,
        vectorb.Z == 0 ? 0 : vectora.Z / vectorb.Z);
}
