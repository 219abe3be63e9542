using System.Numerics;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The parts of a pose that are changed or followed.</summary>
[Flags]
public enum BlendAffect { None = 0, Location = 1, Rotation = 2, Scale = 4, All = Location | Rotation | Scale }

/// <summary>
/// A pose of a node: its position, rotation and scale. They're stored in three dimensions, as avatar editors save them, but nodes only use two. Local positions are
/// in canvas pixels, and world positions in scene units.
/// </summary>
public readonly struct BlendEnd(Vector3 location, Quaternion rotation, Vector3 scale) : IEquatable<BlendEnd>
{
    public static readonly BlendEnd Normal = new(Vector3.Zero, Quaternion.Identity, Vector3.One);

    public BlendEnd(float x, float y, float z, float qx, float qy, float qz, float qw, float sx, float sy, float sz)
        : this(new(x, y, z), new(qx, qy, qz, qw), new(sx, sy, sz)) { }

    /// <summary>Reads a node's local pose.</summary>
    public BlendEnd(Stagenode node) : this(new(node.Position, 0), ToQuaternion(node.Rotation), new(node.Scale, 1)) { }

    public Vector3 Location { get; init; } = location;
    public Quaternion Rotation { get; init; } = rotation;
    public Vector3 Scale { get; init; } = scale;

    public static BlendEnd GetWorld(Stagenode node) => new(new(node.WorldPosition, 0), ToQuaternion(node.WorldRotation), new(node.WorldScale, 1));

    /// <summary>Creates a two-dimensional pose.</summary>
    /// <param name="degrees">Counter-clockwise.</param>
    public static BlendEnd Flat(float x = 0, float y = 0, float degrees = 0, float scaleX = 1, float scaleY = 1) =>
        new(new(x, y, 0), ToQuaternion(degrees), new(scaleX, scaleY, 1));

    /// <summary>Adds the positions, and multiplies the rotations and scales.</summary>
    public static BlendEnd Add(BlendEnd a, BlendEnd b) => new(a.Location + b.Location, a.Rotation * b.Rotation, a.Scale * b.Scale);

    /// <summary>Like <see cref="Add"/>, but first multiplies the second position by the first pose's scale.</summary>
    public static BlendEnd AddInWorld(BlendEnd a, BlendEnd b) => Add(a, b) with { Location = a.Location + a.Scale * b.Location };

    public static BlendEnd Lerp(BlendEnd a, BlendEnd b, float t)
    {
        t = Math.Clamp(t, 0, 1);
        return new(Vector3.Lerp(a.Location, b.Location, t), Quaternion.Lerp(a.Rotation, b.Rotation, t), Vector3.Lerp(a.Scale, b.Scale, t));
    }

    public void Apply(Stagenode node, BlendAffect affect = BlendAffect.All)
    {
        if (affect.HasFlag(BlendAffect.Location)) node.Position = new(Location.X, Location.Y);
        if (affect.HasFlag(BlendAffect.Rotation)) node.Rotation = ToDegrees(Rotation);
        if (affect.HasFlag(BlendAffect.Scale)) node.Scale = new(Scale.X, Scale.Y);
    }

    public void ApplyInWorld(Stagenode node, BlendAffect affect = BlendAffect.All)
    {
        if (affect.HasFlag(BlendAffect.Location)) node.WorldPosition = new(Location.X, Location.Y);
        if (affect.HasFlag(BlendAffect.Rotation)) node.WorldRotation = ToDegrees(Rotation);
        if (affect.HasFlag(BlendAffect.Scale)) node.WorldScale = new(Scale.X, Scale.Y);
    }

    /// <summary>Whether the poses are the same apart from rounding errors.</summary>
    public bool Equals(BlendEnd other) =>
        Vector3.DistanceSquared(Location, other.Location) < 1e-10f
        && Quaternion.Dot(Rotation, other.Rotation) > .999999f
        && Vector3.DistanceSquared(Scale, other.Scale) < 1e-10f;

    public override bool Equals(object? other) => other is BlendEnd pose && Equals(pose);

    // Nearly equal poses count as equal, so they need the same hash code. Only a constant guarantees that.
    public override int GetHashCode() => 0;

    public static bool operator ==(BlendEnd a, BlendEnd b) => a.Equals(b);

    public static bool operator !=(BlendEnd a, BlendEnd b) => !a.Equals(b);

    public override string ToString() => $"Position: {Location} Rotation: {new Vector3(0, 0, (ToDegrees(Rotation) + 360) % 360)} Scale: {Scale}";

    private static Quaternion ToQuaternion(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees * MathF.PI / 180);

    private static float ToDegrees(Quaternion rotation) => 2 * MathF.Atan2(rotation.Z, rotation.W) * 180 / MathF.PI;
}
