using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Config;

/// <summary>Loads all tables at once when the game starts.</summary>
public sealed class ConfigsInitializer() : BaseService(autoInitialize: false)
{
    private readonly List<IRemoteConfig> _remoteConfigs = [];
    private ILoadingPhaseTrackingManager _loadingPhaseTracker = null!;

    public IReadOnlyList<IRemoteConfig> RemoteConfigs => _remoteConfigs;

    /// <summary>Tables add themselves when they receive their services.</summary>
    public void RegisterConfig(IRemoteConfig config) => _remoteConfigs.Add(config);

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _loadingPhaseTracker);

    protected override Task OnInitialize() => _loadingPhaseTracker.TrackLoadingPhaseTask(
        () => Task.WhenAll(_remoteConfigs.Select(static config => config.Initialize(force: false)).ToArray()), "remote_configs_initialised");
}
