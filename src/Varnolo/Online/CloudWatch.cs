using Stagix;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Knows whether a cloud answers, as of when somebody last looked.</summary>
/// <param name="ask">Asks the cloud.</param>
public sealed class CloudWatch(Func<CancellationToken, Task<CloudStatus>> ask, TimeProvider clock)
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(5);

    private readonly Lock _lock = new();
    private Task _look = Task.CompletedTask;
    private volatile bool _isThere = true;

    /// <summary>Raised with the new state whenever the cloud comes or goes.</summary>
    public event Action<bool>? OnToggle;

    /// <summary>True before anybody has looked.</summary>
    public bool IsThere => _isThere;

    /// <summary>Whether it answers, once a look that is under way has ended.</summary>
    /// <param name="afresh">Looks again.</param>
    public async Task<bool> Ask(bool afresh)
    {
        await _look;
        if (afresh) await Look();
        return _isThere;
    }

    public Task Look()
    {
        return _look = Check();

        async Task Check()
        {
            using var limit = new CancellationTokenSource(Patience, clock);
            try
            {
                Update(await ask(limit.Token) == CloudStatus.Available);
            }
            catch (OperationCanceledException)
            {
                Update(false);
            }
        }
    }

    private void Update(bool isThere)
    {
        lock (_lock)
        {
            if (isThere == _isThere) return;
            _isThere = isThere;
        }
        OnToggle.Tell(isThere, nameof(CloudWatch));
    }
}
