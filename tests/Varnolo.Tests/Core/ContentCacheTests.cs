/*
 * Tests a cache that keeps content in a folder and lets it expire after one minute. Every call to
 * Open creates a new cache on the same folder and clock, which stands for a restart of the game.
 * Tests move the clock by hand instead of waiting.
 */
using Varnolo.Core.Utilities;

namespace Varnolo.Tests.Core;

public sealed class ContentCacheTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so tests don't share a folder.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly TestClock _clock = new();

    public void Dispose() => TestFolder.Delete(_folder);

    [Fact]
    public async Task Cached_content_survives_a_restart_until_it_expires()
    {
        var cache = Open();
        var writing = cache.Cache("map", "512-256", [1, 2, 3]);
        // The write hasn't been awaited yet, but the content must already be available.
        Assert.Equal([1, 2, 3], (await cache.Load("map"))!.Data);
        await writing;

        var restored = await Open().Load("map");
        Assert.Equal("512-256", restored!.Metadata);
        Assert.Equal(3, restored.Data.Length);

        _clock.Now += TimeSpan.FromSeconds(61);
        var expiredCache = Open();
        // Expired content still counts as cached until it is loaded. Loading then returns null and
        // deletes the file.
        Assert.True(expiredCache.IsCached("map"));
        Assert.False(expiredCache.IsFresh("map"));
        Assert.Null(await expiredCache.Load("map"));
        Assert.Empty(Directory.GetFiles(_folder));
    }

    [Fact]
    public async Task A_corrupt_file_counts_as_not_cached_and_does_not_affect_others()
    {
        using var log = new ErrorLog();
        await Open().Cache("a", "", [1]);
        // Only "a" has a file at this point, so "b", which is cached afterwards, stays intact.
        foreach (var file in Directory.GetFiles(_folder)) File.WriteAllText(file, "?");
        await Open().Cache("b", "", [2]);

        var cache = Open();
        // Both loads are started before either is awaited, so the corrupt entry could disturb the
        // other.
        var corrupt = cache.Load("a");
        var intact = cache.Load("b");
        Assert.Equal([2], (await intact)!.Data);
        Assert.Null(await corrupt);
        Assert.False(cache.IsCached("a"));
        Assert.Single(log.Warnings);
    }

    [Fact]
    public async Task Loading_an_expired_entry_does_not_delete_newer_content()
    {
        await Open().Cache("map", "old", new byte[1 << 20]);
        _clock.Now += TimeSpan.FromSeconds(61);
        var cache = Open();
        // The load isn't awaited before the new content is cached, so its clean-up of the expired
        // entry can overlap with the write.
        var loading = cache.Load("map");
        await cache.Cache("map", "new", [2]);
        await loading;
        Assert.Equal("new", (await Open().Load("map"))?.Metadata);
    }

    private ContentCache Open() => new(_folder, TimeSpan.FromMinutes(1), _clock);
}
