using System.Numerics;
using System.Runtime.CompilerServices;
using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Defines how a <see cref="Mover"/> gets to its target. Instances are shared, so the state of each move is kept in its mover.</summary>
public abstract class Movement
{
    /// <summary>Whether to update every frame instead of every fixed step. Only for movements whose position depends on nothing but the time.</summary>
    public virtual bool UpdatesEveryFrame => false;

    public abstract void OnMoverTargetSet(Mover mover);

    /// <summary>Advances the move, and notifies the mover when it has arrived.</summary>
    public abstract void UpdateMover(Mover mover);

    internal Movement Copy() => (Movement)MemberwiseClone();
}

/// <summary>
/// Keeps one copy of each movement, which all movers use. Code can change the copy, for example to speed up all moves of a kind, and the original keeps
/// the designed values.
/// </summary>
internal static class MovementPool
{
    private static readonly ConditionalWeakTable<Movement, Movement> Copies = [];

    /// <summary>Returns the copy of a movement. If the movement is such a copy itself, it is returned unchanged.</summary>
    public static T GetMovement<T>(T movement) where T : Movement
    {
        if (Copies.TryGetValue(movement, out var existingCopy)) return (T)existingCopy;
        var copy = movement.Copy();
        Copies.Add(movement, copy);
        // So that a mover that is given the copy uses it as it is, instead of copying it again.
        Copies.Add(copy, copy);
        return (T)copy;
    }
}

/// <summary>Moves a node in a set time. Curves define its speed, its offset from the direct path, and its size on the way.</summary>
public sealed class CurveMovement : Movement
{
    /// <summary>An offset that depends on the progress of the move.</summary>
    public sealed record Lean(Curve? X = null, Curve? Y = null, float Multiplier = 1)
    {
        /// <param name="missing">The value to use for a missing curve.</param>
        internal Vector2 At(float time, float missing = 0)
        {
            var x = X?.Evaluate(time) ?? missing;
            var y = Y?.Evaluate(time) ?? missing;
            return Multiplier * new Vector2(x, y);
        }
    }

    /// <summary>The duration in seconds, measured by the mover's clock.</summary>
    public float Time { get; set; } = 1;
    public Curve Displacement { get; init; } = Curve.Linear;
    public Curve Scale { get; init; } = Curve.Linear;
    public Curve Rotation { get; init; } = Curve.Linear;

    /// <summary>Whether the following offsets keep pace with <see cref="Displacement"/> and <see cref="Scale"/>. Otherwise they depend on the time.</summary>
    public bool LeanByDisplacement { get; init; }
    public Lean GlobalOffset { get; init; } = new();

    /// <summary>An offset relative to the direction of the move: X is sideways and Y is forward.</summary>
    public Lean LocalOffset { get; init; } = new();

    /// <summary>Factors by which the node is scaled during the move.</summary>
    public Lean? ScaleOffset { get; init; }

    public override bool UpdatesEveryFrame => true;

    public override void OnMoverTargetSet(Mover mover) =>
        mover.StartTransformState = TransformState.Get(mover.Node, mover.TargetTransformState.Space);

    public override void UpdateMover(Mover mover)
    {
        var time = Time > 0 ? (float)(mover.Age / Time) : 1;
        var displacement = Displacement.Evaluate(time);
        var rotation = Rotation.Evaluate(time);
        var scale = Scale.Evaluate(time);
        // The offsets follow either the time, or the curve of the value that they change.
        var offsetProgress = LeanByDisplacement ? displacement : time;
        var scaleOffsetProgress = LeanByDisplacement ? scale : time;
        var start = mover.StartTransformState;
        var target = mover.TargetTransformState;
        var state = TransformState.Lerp(start, target, locationRatio: displacement, rotationRatio: rotation, scaleRatio: scale);

        var path = target.Location - start.Location;
        var forward = path == default ? Vector2.UnitY : Vector2.Normalize(path);
        var sideways = new Vector2(forward.Y, -forward.X);
        var localOffset = LocalOffset.At(offsetProgress);
        var location = state.Location + localOffset.X * sideways + localOffset.Y * forward + GlobalOffset.At(offsetProgress);

        var scaleFactor = ScaleOffset?.At(scaleOffsetProgress, missing: 1) ?? Vector2.One;

        state = state with { Location = location, Scale = state.Scale * scaleFactor };
        state.Apply(mover.Node, mover.TransformAffect);
        if (time >= 1) mover.OnMoverReachTarget();
    }
}
