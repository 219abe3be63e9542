using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Defines how a <see cref="Mover"/> gets to its target. Instances are shared, so the state of each move is kept in its mover.</summary>
public abstract class Movement
{
    private Movement? _workingCopy;

    /// <summary>
    /// The copy that all movers use. Code can change it, for example to speed up all moves of a kind, while the original keeps the designed values. The copy of
    /// a copy is the copy itself.
    /// </summary>
    internal Movement WorkingCopy => _workingCopy ??= CreateWorkingCopy();

    /// <summary>Whether to update every frame instead of every fixed step. Only for movements whose position depends on nothing but the time.</summary>
    public virtual bool UpdatesEveryFrame => false;

    public abstract void OnMoverTargetSet(Mover mover);

    /// <summary>Advances the move, and notifies the mover when it has arrived.</summary>
    public abstract void UpdateMover(Mover mover);

    private Movement CreateWorkingCopy()
    {
        var copy = (Movement)MemberwiseClone();
        copy._workingCopy = copy;
        return copy;
    }
}

/// <summary>Moves a node in a set time. Curves define its speed, its offset from the direct path, and its size on the way.</summary>
public sealed class CurveMovement : Movement
{
    /// <summary>An offset or a scale factor for each axis, which depends on the progress of the move.</summary>
    public sealed record Lean(Curve? X = null, Curve? Y = null, float Multiplier = 1)
    {
        /// <param name="defaultValue">The value for an axis without a curve.</param>
        internal Vector2 At(float progress, float defaultValue)
        {
            var x = X?.Evaluate(progress) ?? defaultValue;
            var y = Y?.Evaluate(progress) ?? defaultValue;
            return Multiplier * new Vector2(x, y);
        }
    }

    /// <summary>The duration in seconds, measured by the mover's clock.</summary>
    public float Time { get; set; } = 1;
    public Curve Displacement { get; init; } = Curve.Linear;
    public Curve Scale { get; init; } = Curve.Linear;
    public Curve Rotation { get; init; } = Curve.Linear;

    /// <summary>
    /// Whether the following offsets depend on <see cref="Displacement"/>, and the scale factors on <see cref="Scale"/>. Otherwise, they depend on the time.
    /// </summary>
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
        var start = mover.StartTransformState;
        var target = mover.TargetTransformState;
        var state = TransformState.Lerp(start, target, locationRatio: displacement, rotationRatio: rotation, scaleRatio: scale);

        var offsetProgress = LeanByDisplacement ? displacement : time;
        var scaleProgress = LeanByDisplacement ? scale : time;
        var location = AddOffsets(state.Location, path: target.Location - start.Location, offsetProgress);
        var scaleFactor = ScaleOffset?.At(scaleProgress, defaultValue: 1) ?? Vector2.One;
        state = state with { Location = location, Scale = state.Scale * scaleFactor };
        state.Apply(mover.Node, mover.TransformAffect);
        if (time >= 1) mover.OnMoverReachTarget();
    }

    private Vector2 AddOffsets(Vector2 location, Vector2 path, float progress)
    {
        var forward = path == default ? Vector2.UnitY : Vector2.Normalize(path);
        var sideways = new Vector2(forward.Y, -forward.X);
        var localOffset = LocalOffset.At(progress, defaultValue: 0);
        var globalOffset = GlobalOffset.At(progress, defaultValue: 0);
        return location + localOffset.X * sideways + localOffset.Y * forward + globalOffset;
    }
}
