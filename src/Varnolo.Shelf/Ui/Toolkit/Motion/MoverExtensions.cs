using System.Numerics;
using Stagix;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Further ways to start a move, above all to a position instead of a node.</summary>
internal static class MoverExtensions
{
    /// <summary>How far from its parent a node can land at most, along each axis, if its target is invalid.</summary>
    private const float MaxRecoveryOffset = 25;

    extension(Mover mover)
    {
        /// <summary>The target's position relative to the parent.</summary>
        public Vector2 TargetPosition
        {
            get
            {
                var target = mover.TargetTransformState.Location;
                if (mover.TargetSpace == Space.Self) return target;
                return mover.Node.Parent?.ToLocal(target) ?? Vector2.Zero;
            }
        }

        /// <summary>Puts the node at the place of another one at once. This is usually the start of a move.</summary>
        /// <param name="space">The coordinates in which the other node's place is read.</param>
        public void SetOrigin(Stagenode origin, TransformStateAffect affect, Space space) => mover.SetOrigin(TransformState.Get(origin, space), affect);

        /// <summary>Jumps to the source, then moves to the target.</summary>
        public Callback MoveFromTo(Stagenode source, Stagenode target, TransformStateAffect affect = TransformStateAffect.Full)
        {
            mover.SetOrigin(source, affect);
            return mover.MoveTo(target, affect);
        }

        /// <summary>Moves to a position relative to the parent. The returned callback is called on arrival.</summary>
        public Callback MoveToLocal(Vector2 position)
        {
            var callback = mover.RenewCallback();
            mover.SetMovementTarget(position);
            return callback;
        }

        /// <summary>Moves to a position relative to the parent, without a callback.</summary>
        public void SetMovementTarget(Vector2 position)
        {
            if (IsInvalid(position))
            {
                Log.Error("[SetMovementTarget]invalid target setting zero");
                position = default;
            }
            BeginTo(mover, position, TransformStateAffect.Location);
        }

        /// <summary>Moves to a position in world coordinates, without a callback.</summary>
        /// <param name="affect">Whether the node also returns to its normal rotation and scale.</param>
        public void SetWorldMovementTarget(Vector2 position, TransformStateAffect affect = TransformStateAffect.Location)
        {
            Vector2 localPosition;
            if (IsInvalid(position))
            {
                Log.Error("[SetWorldMovementTarget] invalid target setting zero, going into recovery mode");
                // Land near zero, but not all at the same point, where several nodes would hide each other.
                localPosition = new Vector2(RandomOffset(), RandomOffset());
            }
            else localPosition = mover.Node.Parent?.ToLocal(position) ?? position * Canvas.PixelsPerUnit;
            BeginTo(mover, localPosition, affect | TransformStateAffect.Location);
        }
    }

    private static void BeginTo(Mover mover, Vector2 localPosition, TransformStateAffect affect)
    {
        mover.TargetSpace = Space.Self;
        mover.TransformAffect = affect;
        mover.Begin(TransformState.Normal with { Location = localPosition });
    }

    private static bool IsInvalid(Vector2 position) => float.IsNaN(position.X) || float.IsNaN(position.Y);

    private static float RandomOffset() => float.Lerp(-MaxRecoveryOffset, MaxRecoveryOffset, System.Random.Shared.NextSingle());
}
