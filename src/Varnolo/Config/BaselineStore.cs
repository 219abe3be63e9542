using System.Text.RegularExpressions;
using Varnolo.Online.Cloud;

namespace Varnolo.Config;

/// <summary>Finds the baseline that a remote change was made against: the shipped table, a cached file, or the cloud.</summary>
internal sealed partial class BaselineStore(ICloud cloud, ConfigFiles files)
{
    /// <summary>Answers a new table; the shipped one is left as it is, whatever happens.</summary>
    public async Task<T> Merge<T>(IDiffableRemoteConfigData diff, IDiffableRemoteConfigData shipped, string dataPath, string remoteKey) where T : class
    {
        var baseline = diff.Baseline == shipped.Baseline
            ? await Task.Run(() => files.ReadShipped<T>(dataPath))
            : await GetCached<T>(diff.Baseline, remoteKey) ?? await Fetch<T>(diff.Baseline, remoteKey);
        await Task.Run(() => DiffApplication.Apply(baseline, diff));
        return baseline;
    }

    private async Task<T?> GetCached<T>(string? id, string remoteKey) where T : class
    {
        var path = files.GetBaselineCache(remoteKey);
        if (!File.Exists(path)) return null;
        try
        {
            return await Task.Run(() => ReadBaseline<T>(path, id));
        }
        catch (Exception exception)
        {
            Log.Info($"[RemoteConfig] The cached baseline of {remoteKey} is of no use now: {exception.Message}");
            return null;
        }
    }

    private async Task<T> Fetch<T>(string? id, string remoteKey) where T : class
    {
        if (id == null || !SafeId().IsMatch(id)) throw new ArgumentException($"'{id}' is no baseline id");
        var path = files.GetBaselineCache(remoteKey);
        var fresh = path + ".new";
        await cloud.Download($"config_baselines/{remoteKey}/{id}.json", fresh);
        var baseline = await Task.Run(() => ReadBaseline<T>(fresh, id));

        // Only a whole file takes the place of the old one.
        File.Move(fresh, path, overwrite: true);
        Log.Info($"[RemoteConfig] Fetched the baseline {id} of {remoteKey}; the shipped table should be brought up to it");
        return baseline;
    }

    private static T ReadBaseline<T>(string path, string? id) where T : class
    {
        var table = ConfigFiles.Read<T>(path);
        var found = ((IDiffableRemoteConfigData)table).Baseline;
        return found == id ? table : throw new InvalidDataException($"It holds the baseline '{found}', not '{id}'");
    }

    [GeneratedRegex(@"^[A-Za-z0-9._-]+\z")]
    private static partial Regex SafeId();
}
