using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>
/// Provides a clock that is synchronised with time servers, and checks whether the game is online, that is, whether the cloud with the
/// player's saves responds. Updates both every minute and on request. If no time server responds, the last offset stays in use.
/// </summary>
public sealed partial class TimeService(TimeProvider? clock = null) : BaseService(autoInitialize: true)
{
    private const int RetryCount = 5;

    private static readonly TimeSpan
        WaitTime = TimeSpan.FromSeconds(60),
        RetryDelay = TimeSpan.FromSeconds(1);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly CancellationTokenSource _cancellationTokenSource = new();

    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial INetworkTime? NetworkTime { get; }
    [Injected] private partial ICloud Cloud { get; }

    private long _localTimeOffset;
    private bool _isSyncing;

    /// <summary>Raised with the new state whenever the game goes online or offline.</summary>
    public event Action<bool>? OnConnectivityToggle
    {
        add => OwnCloudMonitor.OnToggle += value;
        remove => OwnCloudMonitor.OnToggle -= value;
    }

    /// <summary>
    /// Monitors the cloud for playing with others. This may be a friend's server, which can be down while the player's own
    /// cloud works. So only duels, friends and leagues may depend on it.
    /// </summary>
    public CloudMonitor OnlinePlayMonitor => field ??= Cloud.IsFriendsServer ? new(Cloud.Check, _clock) : OwnCloudMonitor;

    /// <summary>Monitors the cloud with the player's saves. The game is online if it responds.</summary>
    private CloudMonitor OwnCloudMonitor => field ??= new(cancellation => Cloud.OwnCloud.Check(cancellation), _clock);

    /// <summary>Returns the current time, corrected by the last result from a time server.</summary>
    public DateTime GetOffsetUtcDateTime() => _clock.GetUtcNow().UtcDateTime.AddTicks(Interlocked.Read(ref _localTimeOffset));

    /// <summary>Whether the game was online at the last check. True before the first one.</summary>
    public bool GetCurrentConnectedStatus() => OwnCloudMonitor.IsReachable;

    /// <summary>Returns whether the game is online. Waits for a check in progress.</summary>
    /// <param name="trySyncTime">Whether to check again and to synchronise the clock in the background.</param>
    public Task<bool> GetIsConnectedAsync(bool trySyncTime)
    {
        if (trySyncTime) _ = TrySyncTime();
        return OwnCloudMonitor.CheckReachable(recheck: trySyncTime);
    }

    public void StopService() => _cancellationTokenSource.Cancel();

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        Hooks.OnApplicationQuitEvent += StopService;
        OnConnectivityToggle += static isConnected => Log.Info($"[TimeService] - Connectivity status changed. Connected: {isConnected}");
        Own(new Subscription(StopService), new Subscription(() => Hooks.OnApplicationQuitEvent -= StopService));
    }

    protected override Task OnInitialize()
    {
        _ = SyncTimePeriodically(_cancellationTokenSource.Token);
        return Hooks.Initialize();
    }

    private async Task SyncTimePeriodically(CancellationToken cancellation)
    {
        while (!cancellation.IsCancellationRequested)
        {
            await Task.WhenAll(
                OwnCloudMonitor.CheckNow(),
                Cloud.IsFriendsServer ? OnlinePlayMonitor.CheckNow() : Task.CompletedTask,
                TrySyncTime());
            await Task.Delay(WaitTime, _clock, cancellation)
                .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        }
    }

    private async Task TrySyncTime()
    {
        if (_isSyncing || NetworkTime == null) return;
        _isSyncing = true;
        for (var attempt = 0; attempt < RetryCount; attempt++)
        {
            if (attempt > 0) await Task.Delay(RetryDelay, _clock);
            var server = NetworkTime.Servers[attempt % NetworkTime.Servers.Count];
            if (await TrySyncWith(server, isLast: attempt == RetryCount - 1)) break;
        }
        _isSyncing = false;
    }

    private async Task<bool> TrySyncWith(string server, bool isLast)
    {
        try
        {
            var offset = await NetworkTime!.Ask(server) - _clock.GetUtcNow().UtcDateTime;
            Interlocked.Exchange(ref _localTimeOffset, offset.Ticks);
            Log.Info($"[TimeService] - Successfully synced with {server} using IPv4/IPv6 fallback. Offset: {offset.TotalSeconds} seconds");
            return true;
        }
        catch (Exception exception)
        {
            Log.Warning($"[TimeService] - Failed to sync with {server}. Error: {exception.Message}");
            if (isLast) Log.Warning($"[TimeService] - All sync attempts failed after trying {RetryCount} servers. Last error: {exception.Message}");
            return false;
        }
    }
}
