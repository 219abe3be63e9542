using SkiaSharp;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities.Authoring;

namespace Varnolo.Core.Utilities;

/// <summary>The scene's <see cref="ContentCache"/>, with callbacks instead of tasks.</summary>
internal sealed class ContentCacheManager : Manager<ContentCacheManager>
{
    /// <summary>A sample image with its key.</summary>
    public sealed record PseudoCacheValue(string Key, SKImage Image)
    {
        public string GetMetaData() => $"{Image.Width}-{Image.Height}";

        public byte[] GetData() => Image.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    private ContentCache? _cache;

    /// <summary>How long stored content remains valid, in seconds.</summary>
    public int ContentExpiryTime { get; init; }

    /// <summary>Sample images that callers can show instead of cached ones. They aren't part of the cache.</summary>
    [List, VerticalFieldLayout]
    public List<PseudoCacheValue> Pseudocache { get; init; } = [];

    private ContentCache Content => _cache ?? throw new InvalidOperationException("[ContentCacheManager] The cache is not initialised yet");

    public override void Initialize()
    {
        Instance = this;
        _cache = new(Path.Combine(Stage.DataFolder ?? Path.GetTempPath(), "cache"), TimeSpan.FromSeconds(ContentExpiryTime));
    }

    public bool IsCached(string key) => Content.IsCached(key);

    /// <param name="cacheCompleteCallback">Called when the files are written. Also called if that fails, which the cache logs.</param>
    public async void Cache(string key, string metadata, byte[] data, Action? cacheCompleteCallback = null)
    {
        await Content.Cache(key, metadata, data);
        cacheCompleteCallback?.Invoke();
    }

    /// <summary>Passes the content to the callback, immediately if it is in memory. Returns false if there is no valid content.</summary>
    public bool Load(string key, Action<CachedContent> loadCompleteCallback)
    {
        var contentInMemory = Content.Find(key);
        if (contentInMemory != null)
        {
            loadCompleteCallback(contentInMemory);
            return true;
        }
        if (!Content.IsFresh(key)) return false;
        LoadFiles(key, loadCompleteCallback);
        return true;
    }

    /// <summary>Passes the content of the files to the callback. If they can't be read, the cache logs that, and the callback isn't called.</summary>
    private async void LoadFiles(string key, Action<CachedContent> loadCompleteCallback)
    {
        var content = await Content.Load(key);
        if (content != null) loadCompleteCallback(content);
    }
}
