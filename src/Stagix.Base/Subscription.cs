namespace Stagix;

/// <summary>Gives back once whatever was taken: a sink, a handler, a registration.</summary>
public sealed class Subscription(Action giveBack) : IDisposable
{
    private Action? _giveBack = giveBack;

    public void Dispose() => Interlocked.Exchange(ref _giveBack, null)?.Invoke();
}
