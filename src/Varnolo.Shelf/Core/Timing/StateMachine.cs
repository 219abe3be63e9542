namespace Varnolo.Core.Timing;

/// <summary>A placeholder for a state machine without states. It is never at any level and always allows the caller to proceed.</summary>
internal sealed class StateMachine
{
    public void Then(Action action) { }

    public void Or() { }

    public void Reset() { }

    public bool Proceed() => true;

    public bool IsAt(int level) => false;

    public sealed class State;
}
