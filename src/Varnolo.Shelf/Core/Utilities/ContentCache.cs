using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Varnolo.Core.Utilities;

internal sealed record CachedContent(string Key, string Metadata, byte[] Data);

/// <summary>
/// Caches content by key: in memory while the game is running, and in files until it expires. The files for a key are written and read one at a time, in the
/// order of the calls. Only for use on the main thread.
/// </summary>
internal sealed class ContentCache(string path, TimeSpan contentExpiryTime, TimeProvider? clock = null)
{
    private const string Separator = "_@TxMETA @_";

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly Dictionary<string, CachedContent> _liveCacheValues = [];
    private readonly Dictionary<string, Task> _fileWork = [];

    /// <summary>
    /// Writes the content to files, and completes when they are written. If the key already has content in memory, the game uses that until it restarts.
    /// </summary>
    public Task Cache(string key, string metadata, byte[] data)
    {
        var content = new CachedContent(key, metadata, data);
        _liveCacheValues.TryAdd(key, content);
        return Enqueue(key, () => Write(content));
    }

    /// <summary>Returns the content, immediately if it is in memory. Null if it isn't cached, has expired or can't be read.</summary>
    public async Task<CachedContent?> Load(string key)
    {
        if (_liveCacheValues.TryGetValue(key, out var live)) return live;
        if (!File.Exists(ContentFile(key))) return null;
        CachedContent? storedContent = null;
        await Enqueue(key, () => storedContent = Read(key));
        // Content that was cached in the meantime is already in memory, and stays there.
        if (storedContent != null) _liveCacheValues.TryAdd(key, storedContent);
        return _liveCacheValues.GetValueOrDefault(key);
    }

    /// <summary>Returns the content if it is in memory, without checking the files.</summary>
    public CachedContent? Find(string key) => _liveCacheValues.GetValueOrDefault(key);

    /// <summary>Whether there is content for the key, even if it has expired.</summary>
    public bool IsCached(string key) => _liveCacheValues.ContainsKey(key) || File.Exists(ContentFile(key));

    /// <summary>Whether the key has content that is in memory or hasn't expired.</summary>
    public bool IsFresh(string key)
    {
        if (_liveCacheValues.ContainsKey(key)) return true;
        return File.Exists(ContentFile(key)) && TryRead(key, () => ReadMetadata(key)) != null;
    }

    /// <summary>Runs the work after all earlier work for the same key.</summary>
    private Task Enqueue(string key, Action work)
    {
        var previousWork = _fileWork.GetValueOrDefault(key, Task.CompletedTask);
        var newWork = WorkAfter(previousWork);
        _fileWork[key] = newWork;
        return newWork;

        async Task WorkAfter(Task previous)
        {
            await previous.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
            await Task.Run(work).ConfigureAwait(false);
        }
    }

    private void Write(CachedContent content)
    {
        try
        {
            Directory.CreateDirectory(path);
            // The metadata is written last. Without it, partially written content counts as unreadable.
            File.Delete(MetadataFile(content.Key));
            File.WriteAllText(ContentFile(content.Key), Convert.ToBase64String(content.Data));
            File.WriteAllText(MetadataFile(content.Key), $"{_clock.GetUtcNow().ToUnixTimeSeconds()}{Separator}{content.Metadata}");
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Exception(exception, $"[ContentCache] Could not store '{content.Key}' on disk, so it is only in memory");
        }
    }

    private CachedContent? Read(string key) => TryRead(key, () =>
    {
        var metadata = ReadMetadata(key);
        if (metadata == null) return null;
        var data = Convert.FromBase64String(File.ReadAllText(ContentFile(key)));
        return new CachedContent(key, metadata, data);
    });

    /// <summary>Returns the metadata, or deletes the content and returns null if it has expired.</summary>
    private string? ReadMetadata(string key)
    {
        if (File.ReadAllText(MetadataFile(key)).Split(Separator, 2) is not [var stamp, var metadata]) throw new FormatException("The metadata is incomplete");
        var written = DateTimeOffset.FromUnixTimeSeconds(long.Parse(stamp, CultureInfo.InvariantCulture));
        if (_clock.GetUtcNow() - written <= contentExpiryTime) return metadata;
        DeleteFiles(key);
        return null;
    }

    /// <summary>Returns what the function has read. If it fails, deletes the content and returns null.</summary>
    private T? TryRead<T>(string key, Func<T?> read) where T : class
    {
        try
        {
            return read();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or FormatException or OverflowException or ArgumentException)
        {
            Log.Warning($"[ContentCache] Could not read '{key}' from the cache: {exception.Message}");
            DeleteFiles(key);
            return null;
        }
    }

    private void DeleteFiles(string key)
    {
        try
        {
            File.Delete(ContentFile(key));
            File.Delete(MetadataFile(key));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[ContentCache] Could not delete the files of '{key}': {exception.Message}");
        }
    }

    private string ContentFile(string key) => Path.Combine(path, NameOf(key));

    private string MetadataFile(string key) => Path.Combine(path, NameOf(key + ".meta"));

    private static string NameOf(string key) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(key)).AsSpan(0, 16));
}
