using Varnolo.Core.Services;
using Varnolo.Tracking;

namespace Varnolo.Config;

/// <summary>
/// A data table of the game. Its initial version ships with the game. A remote value then replaces it or, for tables with
/// a baseline, changes parts of it. An invalid remote value is logged and otherwise ignored.
/// </summary>
public abstract class RemoteConfig<TConfig, TConfigData> : Singleton<TConfig>, IRemoteConfigDataProvider<TConfigData>
    where TConfig : class
    where TConfigData : class, new()
{
    private Task? _initTask;
    private RemoteConfigManager _remoteConfigManager = null!;
    private ILoadingPhaseTrackingManager _loadingPhaseTracker = null!;
    private ExceptionsStore _exceptionsStore = null!;
    private ConfigFiles _files = null!;
    private BaselineStore _baselines = null!;

    public TConfigData Data { get; private set; } = new();

    public string ConfigTypeName => GetType().Name;

    public bool AutoInitialize => false;

    /// <summary>Whether the shipped table has the same baseline as the current one. Always true for tables without baselines.</summary>
    public bool IsBakedBaselineDataUpToDate
    {
        get
        {
            if (Data is not IDiffableRemoteConfigData current) return true;
            var shipped = (IDiffableRemoteConfigData)_files.ReadShipped<TConfigData>(DataPath);
            return current.Baseline == shipped.Baseline;
        }
    }

    /// <summary>The path of the table that ships with the game, for example "Data/Features".</summary>
    protected abstract string DataPath { get; }

    /// <summary>The key of the remote value.</summary>
    protected abstract string RemoteConfigPath { get; }

    /// <summary>Prepares lookups on a worker thread. If this throws for a remote table, the shipped one is used instead.</summary>
    protected virtual void OnLoadedData() { }

    public Task Initialize() => Initialize(force: false);

    public Task Initialize(bool force)
    {
        if (force) _initTask = null;
        return _initTask ??= _loadingPhaseTracker.TrackLoadingPhaseTask(LoadAndInitialize, $"config_initialised_{ConfigTypeName}");
    }

    public void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _remoteConfigManager);
        dependencyResolver.Inject(out _loadingPhaseTracker);
        dependencyResolver.Inject(out _exceptionsStore);
        dependencyResolver.Inject(out _files);
        _baselines = new(this, DataPath, RemoteConfigPath, _files, _remoteConfigManager);
        dependencyResolver.GetDependency<ConfigsInitializer>().RegisterConfig(this);
    }

    private async Task LoadAndInitialize()
    {
        var shipped = Task.Run(LoadShipped);
        await Task.WhenAll(shipped, _remoteConfigManager.Initialize());
        var remote = _remoteConfigManager.GetValue(RemoteConfigPath);
        if (remote.Length > 0 && await TryPublishRemote(remote, await shipped)) return;
        await Publish(await shipped);
    }

    protected TConfigData LoadShipped()
    {
        try
        {
            // The tests check these tables, so that the startup doesn't have to.
            return _files.ReadShipped<TConfigData>(DataPath);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"Failed to load {ConfigTypeName} json from {DataPath}");
            return new();
        }
    }

    private async Task<bool> TryPublishRemote(string text, TConfigData shipped)
    {
        try
        {
            var remote = await Task.Run(() => ConfigFiles.ParseRemote<TConfigData>(text));
            if (remote is IDiffableRemoteConfigData diff)
                remote = await _baselines.Merge<TConfigData>(diff, (IDiffableRemoteConfigData)shipped);
            await Publish(TableCheck.Validate(remote));
            return true;
        }
        catch (Exception exception)
        {
            _exceptionsStore.StoreHarmlessException(exception, $"Failed to load {ConfigTypeName} json from remote {RemoteConfigPath}");
            return false;
        }
    }

    private Task Publish(TConfigData data)
    {
        Data = data;
        return Task.Run(OnLoadedData);
    }
}
