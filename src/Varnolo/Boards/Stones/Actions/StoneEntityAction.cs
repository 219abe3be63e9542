namespace Varnolo.Boards.Stones.Actions;

/// <summary>One piece of a stone's motion. It belongs to one stone, from its start to its end, and is never used again.</summary>
public abstract class StoneEntityAction
{
    public virtual void StartAction(StoneEntityAgent agent) { }

    /// <summary>Moves the stone on by one frame.</summary>
    public abstract void Execute(StoneEntityAgent agent);

    public abstract bool IsComplete(StoneEntityAgent agent);

    /// <summary>Runs when the stone has dropped the action; it may give the stone its next one.</summary>
    public virtual void EndAction(StoneEntityAgent agent) { }
}

/// <summary>Several actions, one after the other.</summary>
internal abstract class SequenialStoneAction : StoneEntityAction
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
        if (!action.IsComplete(agent) || !_actions.TryDequeue(out _)) return;
        action.EndAction(agent);
        if (_actions.TryPeek(out var next)) next.StartAction(agent);
    }

    public sealed override bool IsComplete(StoneEntityAgent agent) => _actions.Count == 0;

    /// <summary>
    /// What has not begun never will. One of the actions may itself have given the stone something else to do, so this
    /// can happen in the middle of <see cref="Execute"/>.
    /// </summary>
    public sealed override void EndAction(StoneEntityAgent agent) => _actions.Clear();

    /// <summary>Plans the way from where the stone is now.</summary>
    protected abstract IEnumerable<StoneEntityAction> BuildActions(StoneEntityAgent agent);
}
