using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Tracking;

namespace Varnolo.Online;

/// <summary>
/// Connects to the cloud and provides it to other services. The log calls the cloud "Firebase", although it is the game's own <see cref="ICloud"/>: a server
/// or a file on this machine.
/// </summary>
internal sealed partial class FirebaseInitializer() : BaseOnlineService("Firebase", "firebase_signed_in", autoInitialize: false), IFirebaseInitializer
{
    private const string InstallationIdKey = "installation_id";

    private static readonly TimeSpan Timeout = TimeSpan.FromSeconds(5);

    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial IFirebaseAnalyticsProvider FirebaseAnalytics { get; }
    [Injected] private partial ICloud Cloud { get; }

    public string? SessionId { get; private set; }

    /// <summary>Identifies this installation. Empty until the cloud has connected once.</summary>
    public string InstallationId { get; private set; } = "";

    public ICloud? AvailableCloud { get; private set; }

    public override async Task<bool> TryConnect()
    {
        var status = await CheckDependencies();
        AvailableCloud = status == CloudStatus.Available ? Cloud : null;
        if (AvailableCloud == null)
        {
            var message = $"Could not resolve all Firebase dependencies: {status}\nFirebase Stagix SDK is not safe to use here";
            // An unreachable cloud is only a warning, because it will come back. A cloud that responds but doesn't work is an error.
            if (status == CloudStatus.Away) Log.Warning(message);
            else Log.Error(message);
            return false;
        }
        SessionId = $"{Guid.NewGuid()}";
        CrashReporter.SetCustomKey("SessionID", SessionId);
        if (InstallationId == "") await SetInstallationIdUserProperty();
        return true;
    }

    private async Task<CloudStatus> CheckDependencies()
    {
        using var timeout = new CancellationTokenSource(Timeout);
        try
        {
            await Cloud.Initialize();
            var status = await Cloud.OwnCloud.Check(timeout.Token);
            // While the player uses a friend's server, there are two clouds. One of them is enough.
            if (status != CloudStatus.Available && Cloud.IsFriendsServer) status = await Cloud.Check(timeout.Token);
            return status;
        }
        catch (OperationCanceledException)
        {
            return CloudStatus.Away;
        }
    }

    private async Task SetInstallationIdUserProperty()
    {
        try
        {
            InstallationId = await Cloud.Account.GetInstallationId();
            Log.Info($"[FirebaseInitializer] Installation ID: {InstallationId}");
            FirebaseAnalytics.SetUserProperty(InstallationIdKey, InstallationId);
            CrashReporter.SetCustomKey(InstallationIdKey, InstallationId);
        }
        catch (Exception exception)
        {
            Log.Error($"[FirebaseInitializer] Failed to retrieve Installation ID: {exception.Message}");
        }
    }
}
