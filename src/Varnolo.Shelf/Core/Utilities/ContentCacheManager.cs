using SkiaSharp;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities.Authoring;

namespace Varnolo.Core.Utilities;

/// <summary>The scene's <see cref="ContentCache"/>, for those who want to be called back.</summary>
internal sealed class ContentCacheManager : Manager<ContentCacheManager>
{
    /// <summary>An image that was entered by hand under a key.</summary>
    public sealed record PseudoCacheValue(string Key, SKImage Image)
    {
        public string GetMetaData() => $"{Image.Width}-{Image.Height}";

        public byte[] GetData() => Image.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    private ContentCache? _cache;

    /// <summary>After how many seconds stored content expires.</summary>
    public int ContentExpiryTime { get; init; }

    [List, VerticalFieldLayout]
    public List<PseudoCacheValue> Pseudocache { get; init; } = [];

    private ContentCache Content => _cache ?? throw new InvalidOperationException("[ContentCacheManager] is not initialised yet");

    public override void Initialize()
    {
        Instance = this;
        _cache = new(Path.Combine(Stage.DataFolder ?? Path.GetTempPath(), "cache"), TimeSpan.FromSeconds(ContentExpiryTime));
    }

    public bool IsCached(string key) => Content.IsCached(key);

    public async void Cache(string key, string metadata, byte[] data, Action? cacheCompleteCallback = null)
    {
        await Content.Cache(key, metadata, data);
        cacheCompleteCallback?.Invoke();
    }

    /// <summary>Hands over the content, at once when it is in memory. Answers false when there is none that is still good.</summary>
    public bool Load(string key, Action<CachedContent> loadCompleteCallback)
    {
        if (Content.Find(key) is { } live) loadCompleteCallback(live);
        else if (Content.IsFresh(key)) LoadFiles();
        else return false;
        return true;

        async void LoadFiles()
        {
            if (await Content.Load(key) is { } content) loadCompleteCallback(content);
        }
    }
}
