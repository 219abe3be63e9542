using System.Text.RegularExpressions;

namespace Varnolo.Config;

/// <summary>Merges a remote change into the baseline that it's based on: the shipped table, a cached file, or one from the cloud.</summary>
internal sealed partial class BaselineStore(IRemoteConfig table, string dataPath, string remoteKey, ConfigFiles files, RemoteConfigManager remote)
{
    /// <summary>Returns the baseline with the change applied, as a new table. The shipped one is never changed.</summary>
    public async Task<T> Merge<T>(IDiffableRemoteConfigData diff, IDiffableRemoteConfigData shipped) where T : class
    {
        var baseline = diff.Baseline == shipped.Baseline ? await ReadShipped<T>() : await FindNewer<T>(diff.Baseline);
        await Task.Run(() => DiffApplication.Apply(baseline, diff));
        return baseline;
    }

    private Task<T> ReadShipped<T>()
    {
        Log.Info($"[{table.ConfigTypeName}] Already up to date with baseline, skipping fetch!");
        return Task.Run(() => files.ReadShipped<T>(dataPath));
    }

    private async Task<T> FindNewer<T>(string? id) where T : class
    {
        Log.Warning("[RemoteConfig] Baseline file is not up to date! Falling back to cache!\nEverything will still work as expected but the baked in config baseline should be updated!");
        if (id == null || !SafeId().IsMatch(id)) throw new ArgumentException($"'{id}' is not a valid baseline id");
        return await ReadCached<T>(id) ?? await remote.RunWithTimeout(() => Fetch<T>(id));
    }

    private async Task<T?> ReadCached<T>(string id) where T : class
    {
        try
        {
            return await Task.Run(() => ReadBaseline<T>(files.GetBaselineCache(remoteKey), id));
        }
        catch (Exception)
        {
            // The cached file is missing, outdated or damaged. A new one replaces it.
            return null;
        }
    }

    private async Task<T> Fetch<T>(string id) where T : class
    {
        var path = files.GetBaselineCache(remoteKey);
        var downloadedFile = path + ".new";
        await remote.Download($"config_baselines/{remoteKey}/{id}.json", downloadedFile);
        var baseline = await Task.Run(() => ReadBaseline<T>(downloadedFile, id));

        // Only a complete file replaces the old one.
        File.Move(downloadedFile, path, overwrite: true);
        Log.Info($"[{table.ConfigTypeName}] Done loading baseline {id}");
        return baseline;
    }

    private static T ReadBaseline<T>(string path, string id) where T : class
    {
        var baseline = ConfigFiles.Read<T>(path);
        var found = ((IDiffableRemoteConfigData)baseline).Baseline;
        if (found != id) throw new InvalidDataException($"The file contains the baseline '{found}', not '{id}'");
        return baseline;
    }

    [GeneratedRegex(@"^[A-Za-z0-9._-]+\z")]
    private static partial Regex SafeId();
}
