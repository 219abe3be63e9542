using Stagix;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Keeps track of whether a cloud is reachable, as of the last check.</summary>
/// <param name="ask">Checks the cloud's status.</param>
public sealed class CloudMonitor(Func<CancellationToken, Task<CloudStatus>> ask, TimeProvider clock)
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    private readonly Lock _lock = new();
    private Task _look = Task.CompletedTask;
    private volatile bool _isThere = true;

    /// <summary>Raised with the new state whenever the cloud becomes reachable or unreachable.</summary>
    public event Action<bool>? OnToggle;

    /// <summary>True before the first check.</summary>
    public bool IsReachable => _isThere;

    /// <summary>Whether the cloud is reachable. Waits for a check in progress.</summary>
    /// <param name="afresh">Whether to check again.</param>
    public async Task<bool> CheckReachable(bool afresh)
    {
        await _look;
        if (afresh) await CheckNow();
        return _isThere;
    }

    public Task CheckNow()
    {
        return _look = Check();

        async Task Check()
        {
            using var limit = new CancellationTokenSource(Timeout, clock);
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
        OnToggle.Raise(isThere, nameof(CloudMonitor));
    }
}
