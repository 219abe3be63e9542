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

    /// <summary>A listener on any other node, which is only notified of the end. Added with <see cref="AddMoveCompleteListener"/>.</summary>
    public interface MoveComplete { void OnMoveComplete(Mover mover); }

    private readonly List<MoveComplete> _moveCompleteListeners = [];
    private Callback? _moveCallback;
    private TimeControl? _clock;
    private double _startTime;

    /// <summary>How the node moves. Returns the copy that all movers with this movement share, see <see cref="Movement.WorkingCopy"/>.</summary>
    public Movement? Movement { get; set => field = value?.WorkingCopy; }
    public bool AtTarget { get; private set; } = true;

    /// <summary>Whether positions are in world coordinates or relative to the parent.</summary>
    public Space TargetSpace { get; set; } = Space.World;

    /// <summary>Which properties of the node the move changes.</summary>
    public TransformStateAffect TransformAffect { get; internal set; } = TransformStateAffect.Full;

    public TransformState TargetTransformState { get; private set; }

    /// <summary>The node's state at the start of the move. Set by the movement.</summary>
    public TransformState StartTransformState { get; set; }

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

    /// <summary>Jumps to the place of another node.</summary>
    public void SetOrigin(Stagenode origin, TransformStateAffect affect) => SetOrigin(TransformState.Get(origin, Node), affect);

    /// <summary>Starts a move to another node without a callback.</summary>
    public void SetMovementTarget(Stagenode target) => Begin(TransformState.Get(target, TargetSpace));

    public void AddMoveCompleteListener(MoveComplete listener) => _moveCompleteListeners.AddUnique(listener);

    /// <summary>Removes a listener that was added with <see cref="AddMoveCompleteListener"/>.</summary>
    public void RemoveMoverListener(MoveComplete listener) => _moveCompleteListeners.Remove(listener);

    /// <summary>Called by the movement when it has arrived.</summary>
    public void OnMoverReachTarget()
    {
        AtTarget = true;
        NotifyOfArrival();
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

    internal void SetOrigin(TransformState origin, TransformStateAffect affect)
    {
        origin.Apply(Node, affect);
        TargetSpace = origin.Space;
    }

    /// <summary>Returns the callback for the next move. The caller of the previous one is no longer notified.</summary>
    internal Callback RenewCallback()
    {
        _moveCallback?.Settle();
        var callback = new Callback();
        _moveCallback = callback;
        return callback;
    }

    internal void Begin(TransformState target)
    {
        var movement = Movement ?? throw new InvalidOperationException($"[Mover] '{Node.Name}' has no movement");
        AtTarget = false;
        foreach (var component in Node.GetAll<MoverComponent>().ToArray()) component.OnMoveStart();
        TargetTransformState = target;
        _clock = TimeControl.GetTimeControl(this);
        _startTime = Now;
        movement.OnMoverTargetSet(this);
    }

    /// <summary>Notifies the caller that started the move, then the components on the node, and finally the listeners elsewhere.</summary>
    private void NotifyOfArrival()
    {
        var callback = _moveCallback;
        _moveCallback = null;
        callback?.Call();
        foreach (var component in Node.GetAll<MoverComponent>().ToArray()) component.OnMoveComplete();
        foreach (var listener in _moveCompleteListeners.ToArray()) listener.OnMoveComplete(this);
    }
}
