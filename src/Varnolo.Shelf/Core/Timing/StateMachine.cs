namespace Varnolo.Core.Timing;

/// <summary>A state machine that isn't implemented yet. It has no states, and its methods do nothing. Nothing uses it at present.</summary>
internal sealed class StateMachine
{
    public sealed class State;

    public void Then(Action action) { }

    public void Or() { }

    public void Reset() { }

    /// <summary>Always true, so that no caller waits for a state.</summary>
    public bool Proceed() => true;

    /// <summary>Always false, because there are no states.</summary>
    public bool IsAt(int level) => false;
}
