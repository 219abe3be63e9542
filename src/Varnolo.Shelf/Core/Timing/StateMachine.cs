namespace Varnolo.Core.Timing;

/// <summary>
/// A state machine without states, for code that expects one but has nothing to wait for. It ignores everything that is added to it, and can always proceed.
/// </summary>
internal sealed class StateMachine
{
    public sealed class State;

    public void Then(Action action) { }

    public void Or() { }

    public void Reset() { }

    public bool Proceed() => true;

    /// <summary>Whether the machine is at this state. It never is, because it has none.</summary>
    public bool IsAt(int level) => false;
}
