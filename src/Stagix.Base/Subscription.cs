namespace Stagix;

/// <summary>Runs an action once when disposed, for example to remove a sink or an event handler.</summary>
public sealed class Subscription(Action undo) : IDisposable
{
    private Action? _undo = undo;

    public void Dispose() => Interlocked.Exchange(ref _undo, null)?.Invoke();
}
