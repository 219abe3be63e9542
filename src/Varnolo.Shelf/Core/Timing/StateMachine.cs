namespace Varnolo.Core.Timing;

/// <summary>A placeholder for a state machine. It has no states, so <see cref="IsAt"/> always returns false and <see cref="Proceed"/> true.</summary>
internal sealed class StateMachine
{
    public void Then(Action action) { }

    public void Or() { }

    public void Reset() { }

    public bool Proceed() => true;

    public bool IsAt(int level) => false;

    public sealed class State;
}
