using System.Diagnostics;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// Caches the remote values, which override the game's built-in tables. Every game requests them at startup and gets the same response, which can be a
/// megabyte long.
/// </summary>
sealed class RemoteValues(ICloudDatabase database)
{
    private static readonly TimeSpan CacheDuration = TimeSpan.FromSeconds(5);

    private readonly Lock _lock = new();
    private Task<string>? _response;
    private long _readAt;

    /// <summary>Returns the response, serialised in the format of <see cref="CloudWire"/>.</summary>
    public Task<string> GetResponse()
    {
        lock (_lock)
        {
            var isFresh = Stopwatch.GetElapsedTime(_readAt) < CacheDuration;
            if (isFresh && _response is { IsFaulted: false }) return _response;
            _readAt = Stopwatch.GetTimestamp();
            _response = Read();
            return _response;
        }
    }

    private async Task<string> Read()
    {
        var values = await database.Query(static session => session.Query(
            "SELECT key, text FROM remote_values", static row => (Key: row.GetString(0), Text: row.GetString(1))));
        return CloudWire.WriteResponse(values.ToDictionary(static value => value.Key, static value => value.Text));
    }
}
