using System.Numerics;
using Stagix;
using Varnolo.Core.Utilities;

namespace Varnolo.Ui.Toolkit.Motion;

/// <summary>Moves its node to another node or to a position, as its <see cref="Movement"/> defines.</summary>
public sealed class Mover : Stagelet
{
    /// <summary>A component on the mover's own node that is notified of its moves.</summary>
    public interface MoverComponent
    {
        void OnMoveStart();
        void OnMoveComplete();
    }

    /// <summary>A listener elsewhere, added with <see cref="AddMoveCompleteListener"/>.</summary>
    public interface MoveComplete { void OnMoveComplete(Mover mover); }

    /// <summary>How far from its parent a node can land at most, along each axis, if its target is invalid.</summary>
    private const float MaxRecoveryOffset = 25;

    private readonly List<MoveComplete> _moveCompleteListeners = [];
    private Callback? _moveCallback;
    private TimeControl? _clock;
    private double _startTime;

    public Movement? Movement { get; set => field = value == null ? null : MovementPool.GetMovement(value); }
    public bool AtTarget { get; private set; } = true;

    /// <summary>Whether positions are in world coordinates or relative to the parent.</summary>
    public Space TargetSpace { get; set; } = Space.World;
    public TransformStateAffect TransformAffect { get; private set; } = TransformStateAffect.Full;
    public TransformState TargetTransformState { get; private set; }
    public TransformState StartTransformState { get; set; }

    /// <summary>The target's position relative to the parent.</summary>
    public Vector2 TargetPosition
    {
        get
        {
            var target = TargetTransformState.Location;
            if (TargetSpace == Space.Self) return target;
            return Node.Parent?.ToLocal(target) ?? Vector2.Zero;
        }
    }

    // The mover keeps these for movements that cover a growing share of the remaining way with each fixed step.

    /// <summary>The position at which the move began.</summary>
    public Vector2 StartingPoint { get; set; }

    /// <summary>The current position on the direct way, without the bend that the movement adds.</summary>
    public Vector2 Unleaned { get; set; }

    /// <summary>The share of the remaining way that the next step covers.</summary>
    public float InterpolationConstantMultiplied { get; set; }

    /// <summary>How long the move has lasted, by the clock that applied when it began.</summary>
    public double Age => Now - _startTime;

    private double Now => _clock.IfAlive()?.Time ?? Stage.Clock.Time;

    public Callback MoveTo(Stagenode target, TransformStateAffect affect = TransformStateAffect.Full)
    {
        TransformAffect = affect;
        var callback = RenewCallback();
        SetMovementTarget(target);
        return callback;
    }

    /// <summary>Jumps to the source, then moves to the target.</summary>
    public Callback MoveFromTo(Stagenode source, Stagenode target, TransformStateAffect affect = TransformStateAffect.Full)
    {
        SetOrigin(source, affect);
        return MoveTo(target, affect);
    }

    /// <param name="affect">Has no effect, because a position says nothing about rotation and scale.</param>
    public Callback MoveToLocal(Vector2 position, TransformStateAffect affect = TransformStateAffect.Location)
    {
        var callback = RenewCallback();
        SetMovementTarget(position);
        return callback;
    }

    /// <summary>Jumps to the place of another node.</summary>
    public void SetOrigin(Stagenode origin, TransformStateAffect affect) => SetOrigin(TransformState.Get(origin, Node), affect);

    public void SetOrigin(Stagenode origin, TransformStateAffect affect, Space space) => SetOrigin(TransformState.Get(origin, space), affect);

    // The following methods start a move without returning a callback.

    public void SetMovementTarget(Stagenode target) => Begin(TransformState.Get(target, TargetSpace));

    /// <param name="position">Relative to the parent.</param>
    public void SetMovementTarget(Vector2 position)
    {
        if (IsInvalid(position))
        {
            Log.Error("[SetMovementTarget]invalid target setting zero");
            position = default;
        }
        TargetSpace = Space.Self;
        TransformAffect = TransformStateAffect.Location;
        Begin(TransformState.Normal with { Location = position });
    }

    /// <param name="position">In world coordinates.</param>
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
        else localPosition = Node.Parent?.ToLocal(position) ?? position * Canvas.PixelsPerUnit;
        TargetSpace = Space.Self;
        TransformAffect = affect | TransformStateAffect.Location;
        Begin(TransformState.Normal with { Location = localPosition });

        static float RandomOffset() => float.Lerp(-MaxRecoveryOffset, MaxRecoveryOffset, System.Random.Shared.NextSingle());
    }

    public void SetMovement(Movement movement) => Movement = movement;

    public void AddMoveCompleteListener(MoveComplete listener) => _moveCompleteListeners.AddUnique(listener);

    /// <summary>Removes a listener that was added with <see cref="AddMoveCompleteListener"/>.</summary>
    public void RemoveMoverListener(MoveComplete listener) => _moveCompleteListeners.Remove(listener);

    /// <summary>Called by the movement when it has arrived.</summary>
    public void OnMoverReachTarget()
    {
        AtTarget = true;
        var callback = _moveCallback;
        _moveCallback = null;
        callback?.Call();
        foreach (var component in Node.GetAll<MoverComponent>().ToArray()) component.OnMoveComplete();
        foreach (var listener in _moveCompleteListeners.ToArray()) listener.OnMoveComplete(this);
    }

    protected override void FixedUpdate()
    {
        if (!AtTarget && Movement is { UpdatesEveryFrame: false } movement) movement.UpdateMover(this);
    }

    protected override void Update()
    {
        if (!AtTarget && Movement is { UpdatesEveryFrame: true } movement) movement.UpdateMover(this);
    }

    protected override void OnDestroy() => _moveCallback?.Settle();

    private static bool IsInvalid(Vector2 position) => float.IsNaN(position.X) || float.IsNaN(position.Y);

    private void SetOrigin(TransformState origin, TransformStateAffect affect)
    {
        origin.Apply(Node, affect);
        TargetSpace = origin.Space;
    }

    private Callback RenewCallback()
    {
        _moveCallback?.Settle();
        var callback = new Callback();
        _moveCallback = callback;
        return callback;
    }

    private void Begin(TransformState target)
    {
        var movement = Movement ?? throw new InvalidOperationException($"[Mover] '{Node.Name}' has no movement");
        AtTarget = false;
        foreach (var component in Node.GetAll<MoverComponent>().ToArray()) component.OnMoveStart();
        TargetTransformState = target;
        _clock = TimeControl.GetTimeControl(this);
        _startTime = Now;
        movement.OnMoverTargetSet(this);
    }
}
