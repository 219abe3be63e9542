using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Varnolo.Core.Utilities;

public sealed record CachedContent(string Key, string Metadata, byte[] Data);

/// <summary>
/// Keeps content by key, in memory while the game runs and in files until it expires. One file is written and one
/// read at a time, in the order of the calls. It belongs to the main thread.
/// </summary>
public sealed class ContentCacheManager(string path, TimeSpan contentExpiryTime, TimeProvider? clock = null)
{
    private const string Splitter = "_@TxMETA @_";

    private readonly TimeProvider _clock = clock ?? TimeProvider.System;
    private readonly Dictionary<string, CachedContent> _liveCacheValues = [];
    private Task _caching = Task.CompletedTask;
    private Task _loading = Task.CompletedTask;

    /// <summary>Keeps the content; the first under a key stays in memory. Done when its files are written.</summary>
    public Task Cache(string key, string metadata, byte[] data)
    {
        var content = new CachedContent(key, metadata, data);
        _liveCacheValues.TryAdd(key, content);
        return _caching = After(_caching, () => Write(content));
    }

    /// <summary>The content, at once when it is in memory; null when it is not cached, expired or unreadable.</summary>
    public Task<CachedContent?> Load(string key)
    {
        if (_liveCacheValues.TryGetValue(key, out var live)) return Task.FromResult<CachedContent?>(live);
        if (!File.Exists(ContentFile(key))) return Task.FromResult<CachedContent?>(null);
        var load = LoadNext(_loading, key);
        _loading = load;
        return load;
    }

    /// <summary>Whether there is content, even if it has expired meanwhile.</summary>
    public bool IsCached(string key) => _liveCacheValues.ContainsKey(key) || File.Exists(ContentFile(key));

    private async Task<CachedContent?> LoadNext(Task previous, string key)
    {
        CachedContent? content = null;
        await After(previous, () => content = Read(key));
        // What was cached while this waited is the newer one.
        if (content != null && !_liveCacheValues.TryAdd(key, content)) content = _liveCacheValues[key];
        return content;
    }

    private static async Task After(Task previous, Action work)
    {
        await previous.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        await Task.Run(work);
    }

    private void Write(CachedContent content)
    {
        try
        {
            Directory.CreateDirectory(path);
            // Without its metadata, half-written content counts as unreadable.
            File.Delete(MetadataFile(content.Key));
            File.WriteAllText(ContentFile(content.Key), Convert.ToBase64String(content.Data));
            File.WriteAllText(MetadataFile(content.Key), $"{_clock.GetUtcNow().ToUnixTimeSeconds()}{Splitter}{content.Metadata}");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(exception, $"[ContentCacheManager] '{content.Key}' is kept in memory only");
        }
    }

    private CachedContent? Read(string key)
    {
        try
        {
            if (File.ReadAllText(MetadataFile(key)).Split(Splitter, 2) is not [var stamp, var metadata]) throw new FormatException("Its metadata is incomplete");
            var written = DateTimeOffset.FromUnixTimeSeconds(long.Parse(stamp, CultureInfo.InvariantCulture));
            if (_clock.GetUtcNow() - written <= contentExpiryTime)
                return new(key, metadata, Convert.FromBase64String(File.ReadAllText(ContentFile(key))));
            Forget(key);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or FormatException or OverflowException or ArgumentException)
        {
            Log.Warning($"[ContentCacheManager] '{key}' is not readable and counts as not cached: {exception.Message}");
            Forget(key);
        }
        return null;
    }

    private void Forget(string key)
    {
        try
        {
            File.Delete(ContentFile(key));
            File.Delete(MetadataFile(key));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[ContentCacheManager] The files of '{key}' stay: {exception.Message}");
        }
    }

    private string ContentFile(string key) => Path.Combine(path, NameOf(key));

    private string MetadataFile(string key) => Path.Combine(path, NameOf(key + ".meta"));

    private static string NameOf(string key) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key)).AsSpan(0, 16));
}
