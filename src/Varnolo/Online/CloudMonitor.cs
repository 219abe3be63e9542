using Stagix;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Keeps track of whether a cloud is reachable.</summary>
/// <param name="getStatus">Checks the cloud's status.</param>
public sealed class CloudMonitor(Func<CancellationToken, Task<CloudStatus>> getStatus, TimeProvider clock)
{
    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    private readonly Lock _lock = new();
    private Task _lastCheck = Task.CompletedTask;
    private volatile bool _isReachable = true;

    /// <summary>Raised with the new state whenever the cloud becomes reachable or unreachable.</summary>
    public event Action<bool>? OnToggle;

    /// <summary>Whether the cloud was reachable at the last check. True before the first one.</summary>
    public bool IsReachable => _isReachable;

    /// <summary>Whether the cloud is reachable. Waits for a check in progress.</summary>
    /// <param name="recheck">Whether to check again instead of using the last result.</param>
    public async Task<bool> CheckReachable(bool recheck)
    {
        await _lastCheck;
        if (recheck) await CheckNow();
        return _isReachable;
    }

    public Task CheckNow()
    {
        return _lastCheck = Check();

        async Task Check()
        {
            using var timeout = new CancellationTokenSource(Timeout, clock);
            try
            {
                Update(await getStatus(timeout.Token) == CloudStatus.Available);
            }
            catch (OperationCanceledException)
            {
                Update(false);
            }
        }
    }

    private void Update(bool isReachable)
    {
        lock (_lock)
        {
            if (isReachable == _isReachable) return;
            _isReachable = isReachable;
        }
        OnToggle.Raise(isReachable, nameof(CloudMonitor));
    }
}
