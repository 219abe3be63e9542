using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Config;

/// <summary>Loads all tables in parallel when the game starts.</summary>
public sealed partial class ConfigsInitializer() : BaseService(autoInitialize: false)
{
    private readonly List<IRemoteConfig> _remoteConfigs = [];

    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }

    public IReadOnlyList<IRemoteConfig> RemoteConfigs => _remoteConfigs;

    /// <summary>Called by each table when it receives its services.</summary>
    public void RegisterConfig(IRemoteConfig config) => _remoteConfigs.Add(config);

    protected override Task OnInitialize() => LoadingPhaseTracker.TrackLoadingPhaseTask(
        () => Task.WhenAll(_remoteConfigs.Select(static config => config.Initialize(force: false)).ToArray()), "remote_configs_initialised");
}
