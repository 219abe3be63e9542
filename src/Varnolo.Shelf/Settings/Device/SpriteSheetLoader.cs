using Stagix;
using Varnolo.Tracking;

namespace Varnolo.Settings.Device;

/// <summary>
/// Finds sprite sheets in the game's resources by tag. Machines with little memory get smaller ones. Each sheet is only looked up once.
/// </summary>
/// <param name="memory">The machine's memory, in megabytes.</param>
internal sealed class SpriteSheetLoader(Resources resources, ICrashReporter crashReporter, long memory)
{
    private const long MinMemoryForLargeSheets = 4000;

    // Null for sheets that don't exist.
    private readonly Dictionary<string, IReadOnlyList<Sprite>?> _atlasCache = [];

    /// <summary>Calls back with the sheet, or with null if it doesn't exist.</summary>
    public void OnAtlasRequested(string tag, Action<IReadOnlyList<Sprite>?> callback)
    {
        var path = GetAtlasName(tag);
        if (!_atlasCache.TryGetValue(path, out var atlas))
        {
            atlas = resources.Find<IReadOnlyList<Sprite>>(path);
            _atlasCache[path] = atlas;
            if (atlas != null) crashReporter.Log($"[Atlas Loaded & Cached] {path}");
            else crashReporter.LogException(new FileNotFoundException($"SpriteSheetLoader Error: [Atlas Load Failed] Couldn't find atlas '{path}'"));
        }
        callback(atlas);
    }

    public string GetAtlasName(string tag) => memory < MinMemoryForLargeSheets ? GetSmallName(tag) : GetLargeName(tag);

    public void ClearCache() => _atlasCache.Clear();

    /// <summary>Makes the next request look up the sheet again.</summary>
    public void RemoveFromCache(string tag)
    {
        _atlasCache.Remove(GetSmallName(tag));
        _atlasCache.Remove(GetLargeName(tag));
    }

    public void LogCacheStats()
    {
        var loadedCount = _atlasCache.Values.Count(static atlas => atlas != null);
        var failedCount = _atlasCache.Count - loadedCount;
        crashReporter.Log($"[Atlas Cache] Loaded: {loadedCount}, Failed: {failedCount}");
    }

    private static string GetSmallName(string tag) => $"Atlases/Low-End/{tag}_low";

    private static string GetLargeName(string tag) => $"Atlases/High-End/{tag}";
}
