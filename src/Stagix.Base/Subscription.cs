namespace Stagix;

/// <summary>Undoes something once when it is disposed, for example by removing a sink or an event handler.</summary>
public sealed class Subscription(Action giveBack) : IDisposable
{
    private Action? _giveBack = giveBack;

    public void Dispose() => Interlocked.Exchange(ref _giveBack, null)?.Invoke();
}
