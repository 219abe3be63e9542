namespace Varnolo.Boards.Stones.Actions;

/// <summary>One part of a stone's motion. Each instance can only be used once, for one stone.</summary>
public abstract class StoneEntityAction
{
    public virtual void StartAction(StoneEntityAgent agent) { }

    /// <summary>Advances the action by one frame.</summary>
    public abstract void Execute(StoneEntityAgent agent);

    public abstract bool IsComplete(StoneEntityAgent agent);

    /// <summary>Called after the action has been removed from the stone. It may set the stone's next action.</summary>
    public virtual void EndAction(StoneEntityAgent agent) { }
}

/// <summary>Runs several actions in sequence.</summary>
internal abstract class StoneActionSequence : StoneEntityAction
{
    private readonly Queue<StoneEntityAction> _actions = new();

    public sealed override void StartAction(StoneEntityAgent agent)
    {
        foreach (var action in BuildActions(agent)) _actions.Enqueue(action);
        if (_actions.TryPeek(out var first)) first.StartAction(agent);
    }

    public sealed override void Execute(StoneEntityAgent agent)
    {
        if (!_actions.TryPeek(out var action)) return;
        action.Execute(agent);
        // An action can give the stone a new one, which ends this sequence and clears the queue.
        var hasSequenceEnded = _actions.Count == 0;
        if (hasSequenceEnded || !action.IsComplete(agent)) return;

        _actions.Dequeue();
        action.EndAction(agent);
        if (_actions.TryPeek(out var next)) next.StartAction(agent);
    }

    public sealed override bool IsComplete(StoneEntityAgent agent) => _actions.Count == 0;

    public sealed override void EndAction(StoneEntityAgent agent) => _actions.Clear();

    /// <summary>Creates the actions, starting from the stone's current position.</summary>
    protected abstract IEnumerable<StoneEntityAction> BuildActions(StoneEntityAgent agent);
}
