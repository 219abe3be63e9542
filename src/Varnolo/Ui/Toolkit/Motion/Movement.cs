using System.Numerics;
using System.Runtime.CompilerServices;
using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>How movers get from one place to another. It is shared: whatever belongs to one move lies with its mover.</summary>
public abstract class Movement
{
    /// <summary>Whether it can be asked in every frame, because it follows the time and not the steps.</summary>
    public virtual bool FollowsFrames => false;

    public abstract void OnMoverTargetSet(Mover mover);

    /// <summary>Moves on, and tells the mover when it has arrived.</summary>
    public abstract void UpdateMover(Mover mover);

    internal Movement Copy() => (Movement)MemberwiseClone();
}

/// <summary>The one working copy of each movement: what is changed in it counts for all movers and leaves the original alone.</summary>
internal static class MovementPool
{
    private static readonly ConditionalWeakTable<Movement, Movement> Instances = [];

    public static T GetMovement<T>(T movement) where T : Movement => (T)Instances.GetValue(movement, static movement =>
    {
        var copy = movement.Copy();
        // Who asks for the copy's copy means the copy.
        Instances.Add(copy, copy);
        return copy;
    });
}

/// <summary>Follows curves for a set time, leaning aside and growing on the way.</summary>
public sealed class CurveMovement : Movement
{
    /// <summary>An offset by the share of the way.</summary>
    public sealed record Lean(Curve? X = null, Curve? Y = null, float Multiplier = 1)
    {
        /// <param name="missing">What a curve that is not there stands for.</param>
        internal Vector2 At(float time, float missing = 0) => Multiplier * new Vector2(X?.Evaluate(time) ?? missing, Y?.Evaluate(time) ?? missing);
    }

    /// <summary>In seconds of the mover's own clock.</summary>
    public float Time { get; set; } = 1;
    public Curve Displacement { get; init; } = Curve.Linear;
    public Curve Scale { get; init; } = Curve.Linear;
    public Curve Rotation { get; init; } = Curve.Linear;

    /// <summary>Offsets follow how far the thing has come in place of how long it has flown.</summary>
    public bool LeanByDisplacement { get; init; }
    public Lean GlobalOffset { get; init; } = new();

    /// <summary>Counted across and along the way.</summary>
    public Lean LocalOffset { get; init; } = new();

    /// <summary>Factors of the size.</summary>
    public Lean? ScaleOffset { get; init; }

    public override bool FollowsFrames => true;

    public override void OnMoverTargetSet(Mover mover) =>
        mover.StartTransformState = TransformState.Get(mover.Node, mover.TargetTransformState.Space);

    public override void UpdateMover(Mover mover)
    {
        var time = Time > 0 ? (float)(mover.Age / Time) : 1;
        var displacement = Displacement.Evaluate(time);
        var scale = Scale.Evaluate(time);
        var start = mover.StartTransformState;
        var target = mover.TargetTransformState;
        var state = TransformState.Lerp(start, target, new Vector3(displacement, Rotation.Evaluate(time), scale));

        var way = target.Location - start.Location;
        var along = way == default ? Vector2.UnitY : Vector2.Normalize(way);
        var lean = LocalOffset.At(LeanByDisplacement ? displacement : time);
        var location = state.Location + lean.X * new Vector2(along.Y, -along.X) + lean.Y * along
            + GlobalOffset.At(LeanByDisplacement ? displacement : time);
        var size = state.Scale * (ScaleOffset?.At(LeanByDisplacement ? scale : time, missing: 1) ?? Vector2.One);
        (state with { Location = location, Scale = size }).Apply(mover.Node, mover.TransformAffect);
        if (time >= 1) mover.OnMoverReachTarget();
    }
}
