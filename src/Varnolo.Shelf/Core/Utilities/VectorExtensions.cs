using System.Numerics;

namespace Varnolo.Core.Utilities;

internal static class VectorExtensions
{
    public static Vector2 WithX(this Vector2 v, float x) => v with { X = x };
    public static Vector2 WithY(this Vector2 v, float y) => v with { Y = y };
    public static Vector4 WithW(this Vector3 v, float w) => new(v, w);

    /// <param name="i">0 for x, 1 for y, 2 for z.</param>
    public static Vector3 WithComponent(this Vector3 v, int i, float val)
    {
        v[i] = val;
        return v;
    }

    /// <summary>Scales the vector to length 1. A zero vector stays zero.</summary>
    public static Vector2 NormalizedSafe(this Vector2 v) => v == Vector2.Zero ? v : Vector2.Normalize(v);

    public static Vector3 NormalizedSafe(this Vector3 v) => v == Vector3.Zero ? v : Vector3.Normalize(v);

    public static Vector2 WithMagnitude(this Vector2 v, float magnitude) => v.NormalizedSafe() * magnitude;
    public static Vector3 WithMagnitude(this Vector3 v, float magnitude) => v.NormalizedSafe() * magnitude;
    public static Vector3 OnXZPlane(this Vector2 v) => new(v.X, 0, v.Y);
    public static Vector3 OnXYPlane(this Vector2 v) => new(v, 0);
    public static Vector2 XY(this Vector3 vector) => new(vector.X, vector.Y);
    public static Vector2 XZ(this Vector3 vector) => new(vector.X, vector.Z);
    public static float Component(this Vector3 vector, Mathfx.Axis axis) => vector[(int)axis];
    public static float Component(this Vector2 vector, Mathfx.Axis axis) => vector[(int)axis];
}
