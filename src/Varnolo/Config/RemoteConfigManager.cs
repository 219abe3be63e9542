using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Config;

public enum LastFetchStatus { Success = 0, Failure = 1, Pending = 2 }

/// <summary>Fetches the remote values once, for all tables. Without them the shipped tables serve.</summary>
public sealed class RemoteConfigManager(TimeSpan? patience = null) : ValueInitializationService<LastFetchStatus>
{
    private readonly TimeSpan _patience = patience ?? TimeSpan.FromSeconds(10);
    private ICloud _cloud = null!;
    private IReadOnlyDictionary<string, string> _values = new Dictionary<string, string>();

    /// <summary>The text under a key; empty where there is none.</summary>
    public string GetValue(string key) => _values.GetValueOrDefault(key, "");

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _cloud);

    protected override async Task<LastFetchStatus> OnInitializationStep()
    {
        try
        {
            await _cloud.Initialize();
            _values = await _cloud.FetchRemoteValues().WaitAsync(_patience);
            Log.Info($"[RemoteConfigManager] Remote data loaded and ready for use: {_values.Count} values");
            return LastFetchStatus.Success;
        }
        catch (Exception exception)
        {
            Log.Warning($"[RemoteConfigManager] Config.FetchAsync was unsuccessful: {exception.Message}");
            return exception is TimeoutException ? LastFetchStatus.Pending : LastFetchStatus.Failure;
        }
    }
}
