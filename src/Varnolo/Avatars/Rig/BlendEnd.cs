using System.Numerics;
using Stagix;

namespace Varnolo.Avatars.Rig;

/// <summary>The parts of a pose that are changed or followed.</summary>
[Flags]
public enum BlendAffect { None = 0, Location = 1, Rotation = 2, Scale = 4, All = Location | Rotation | Scale }

/// <summary>
/// A pose: position, rotation and scale in three dimensions, of which nodes only use two. Local positions are in canvas pixels, world positions in scene units.
/// </summary>
public readonly struct BlendEnd(Vector3 location, Quaternion rotation, Vector3 scale) : IEquatable<BlendEnd>
{
    private const float LocationError = .001f, RotationError = .001f, ScaleError = .0001f;

    public static readonly BlendEnd Normal = new(Vector3.Zero, Quaternion.Identity, Vector3.One);

    public BlendEnd(float x, float y, float z, float qx, float qy, float qz, float qw, float sx, float sy, float sz)
        : this(new(x, y, z), new(qx, qy, qz, qw), new(sx, sy, sz)) { }

    public BlendEnd(Stagenode node) : this(new(node.Position, 0), ToQuaternion(node.Rotation), new(node.Scale, 1)) { }

    public Vector3 Location { get; init; } = location;
    public Quaternion Rotation { get; init; } = rotation;
    public Vector3 Scale { get; init; } = scale;

    public static BlendEnd Get(Stagenode node) => new(node);

    public static BlendEnd GetWorld(Stagenode node) => new(new(node.WorldPosition, 0), ToQuaternion(node.WorldRotation), new(node.WorldScale, 1));

    /// <summary>Creates a two-dimensional pose.</summary>
    /// <param name="degrees">Counter-clockwise.</param>
    public static BlendEnd Flat(float x = 0, float y = 0, float degrees = 0, float scaleX = 1, float scaleY = 1) =>
        new(new(x, y, 0), ToQuaternion(degrees), new(scaleX, scaleY, 1));

    public static BlendEnd Add(BlendEnd a, BlendEnd b) => new(a.Location + b.Location, a.Rotation * b.Rotation, a.Scale * b.Scale);

    /// <summary>Like <see cref="Add"/>, but multiplies the second location by the first pose's scale.</summary>
    public static BlendEnd AddInWorld(BlendEnd a, BlendEnd b) => Add(a, b) with { Location = a.Location + a.Scale * b.Location };

    public static BlendEnd Difference(BlendEnd a, BlendEnd b) => new(a.Location - b.Location, Quaternion.Inverse(b.Rotation) * a.Rotation, a.Scale / b.Scale);

    /// <summary>Divides the location by the node's world scale.</summary>
    public static BlendEnd Transform(BlendEnd a, Stagenode node) => a with { Location = a.Location / new Vector3(node.WorldScale, 1) };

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

    /// <summary>
    /// Calculates how a node's pose differs from another one. If the position, rotation or scale hardly differs, that part of
    /// <paramref name="difference"/> stays unchanged. Returns whether anything differs.
    /// </summary>
    public static bool BeDifferenceValue(ref BlendEnd difference, Stagenode node, BlendEnd from) =>
        BeDifferenceValue(ref difference, node, from, LocationError, RotationError, ScaleError);

    internal static bool BeDifferenceValue(ref BlendEnd difference, Stagenode node, BlendEnd from, float locationError, float rotationError, float scaleError)
    {
        var pose = new BlendEnd(node);
        var change = Difference(pose, from);
        var hasMoved = Vector3.Distance(pose.Location, from.Location) > locationError;
        var hasTurned = Angle(pose.Rotation, from.Rotation) > rotationError;
        var hasScaled = Vector3.Distance(pose.Scale, from.Scale) > scaleError;
        difference = new(
            hasMoved ? change.Location : difference.Location, hasTurned ? change.Rotation : difference.Rotation, hasScaled ? change.Scale : difference.Scale);
        return hasMoved || hasTurned || hasScaled;
    }

    /// <summary>Compares exactly, whereas <see cref="Equals(BlendEnd)"/> tolerates rounding errors.</summary>
    internal bool HasSameParts(BlendEnd other) => (Location, Rotation, Scale) == (other.Location, other.Rotation, other.Scale);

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

    private static float Angle(Quaternion a, Quaternion b)
    {
        var dot = Math.Abs(Quaternion.Dot(a, b));
        return dot > .999999f ? 0 : 2 * MathF.Acos(Math.Min(dot, 1)) * 180 / MathF.PI;
    }
}
