using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>The coordinates of a position: world coordinates in scene units, or relative to the parent in canvas pixels.</summary>
public enum Space { World = 0, Self = 1 }

[Flags]
public enum TransformStateAffect { Location = 1, Rotation = 2, Scale = 4, Full = 7 }

/// <summary>A node's location, rotation and scale.</summary>
public readonly record struct TransformState(Vector2 Location, float Rotation, Vector2 Scale, Space Space)
{
    public static readonly TransformState Normal = new(default, 0, Vector2.One, Space.Self);

    public static TransformState GetLocal(Stagenode node) => new(node.Position, node.Rotation, node.Scale, Space.Self);

    public static TransformState GetWorld(Stagenode node) => new(node.WorldPosition, node.WorldRotation, node.WorldScale, Space.World);

    public static TransformState Get(Stagenode node, Space space) => space == Space.Self ? GetLocal(node) : GetWorld(node);

    /// <summary>Returns the node's state, relative to the parent if both nodes have the same one, otherwise in world coordinates.</summary>
    public static TransformState Get(Stagenode node, Stagenode reference) => node.Parent == reference.Parent ? GetLocal(node) : GetWorld(node);

    /// <summary>Interpolates between two states, or extrapolates beyond them.</summary>
    public static TransformState Lerp(TransformState start, TransformState end, float ratio) => Lerp(start, end, ratio, ratio, ratio);

    public static TransformState Lerp(TransformState start, TransformState end, float locationRatio, float rotationRatio, float scaleRatio) => new(
        start.Location + (end.Location - start.Location) * locationRatio,
        start.Rotation + ShortestRotation(start.Rotation, end.Rotation) * rotationRatio,
        start.Scale + (end.Scale - start.Scale) * scaleRatio,
        start.Space);

    public void Apply(Stagenode node, TransformStateAffect affect)
    {
        var hasLocation = affect.HasFlag(TransformStateAffect.Location);
        var hasRotation = affect.HasFlag(TransformStateAffect.Rotation);
        var hasScale = affect.HasFlag(TransformStateAffect.Scale);
        if (Space == Space.Self)
        {
            if (hasLocation) node.Position = Location;
            if (hasRotation) node.Rotation = Rotation;
            if (hasScale) node.Scale = Scale;
        }
        else
        {
            if (hasLocation) node.WorldPosition = Location;
            if (hasRotation) node.WorldRotation = Rotation;
            if (hasScale) node.WorldScale = Scale;
        }
    }

    private static float ShortestRotation(float from, float to) => MathF.IEEERemainder(to - from, 360);
}
