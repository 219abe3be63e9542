using Stagix;
using Varnolo.Core;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Checks whether <see cref="ICloud"/> is available, and logs the environment that the game was built for. The store waits for this.</summary>
public sealed partial class StagixServicesInitializer() : BaseOnlineService("StagixServices", "stagix_services_initialised", autoInitialize: false)
{
    private const string EnvironmentKey = "ServerEnvironment", DefaultEnvironment = "development";

    private static readonly TimeSpan Timeout = TimeSpan.FromMilliseconds(10000);

    [Injected] private partial ICloud Cloud { get; }

    private bool _initialized;

    /// <summary>Whether the cloud has been available at any time in this run. Unlike for other services, the gateway can't reset this.</summary>
    public override bool IsOnline
    {
        get => _initialized;
        set { }
    }

    public override async Task<bool> TryConnect()
    {
        using var timeout = new CancellationTokenSource(Timeout);
        try
        {
            Log.Info($"[StagixServicesInitializer] Environment: {ReadEnvironment()}");
            await Cloud.Initialize();
            var status = await Cloud.OwnCloud.Check(timeout.Token);
            if (status != CloudStatus.Available)
                throw new CloudException(status == CloudStatus.Away ? CloudError.Unavailable : CloudError.Internal, $"The cloud is {status}");
            _initialized = true;
            return true;
        }
        // Only log a warning if the cloud is unreachable, because the gateway tries again later.
        catch (OperationCanceledException) when (timeout.IsCancellationRequested)
        {
            Log.Warning("Stagix Services initialization timed out.");
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
        {
            Log.Warning($"Stagix Services initialization failed: {exception.Message}");
        }
        catch (Exception exception)
        {
            Log.Error($"Stagix Services initialization failed: {exception.Message}");
        }
        return false;
    }

    private static string ReadEnvironment()
    {
        if (BuildSettings.Read(Stage.Current.Resources, EnvironmentKey) is { } environment) return environment;
        Log.Error("Missing ServerEnvironment, using development instead");
        return DefaultEnvironment;
    }
}
