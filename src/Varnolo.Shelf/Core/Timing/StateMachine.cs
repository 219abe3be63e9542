namespace Varnolo.Core.Timing;

/// <summary>The name of a machine that was never given any states: it is at none of them and always lets one go on.</summary>
internal sealed class StateMachine
{
    public void Then(Action action) { }

    public void Or() { }

    public void Reset() { }

    public bool Proceed() => true;

    public bool IsAt(int level) => false;

    public sealed class State;
}
