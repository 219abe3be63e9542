namespace Varnolo.Core.Timing;

/// <summary>A placeholder for a state machine. It has no states, ignores all actions, and never makes its caller wait.</summary>
internal sealed class StateMachine
{
    public sealed class State;

    public void Then(Action action) { }

    public void Or() { }

    public void Reset() { }

    public bool Proceed() => true;

    public bool IsAt(int level) => false;
}
