using Stagix;

namespace Varnolo.Server;

/// <summary>Limits how many of something, such as connections, each player or address may have at the same time.</summary>
sealed class ConcurrencyLimit<T>(int limit) where T : notnull
{
    /// <summary>How many each key has. Keys without any are removed.</summary>
    private readonly Dictionary<T, int> _counts = [];

    /// <returns>The reservation, which is released when it is disposed. Null if the limit has been reached.</returns>
    public IDisposable? TryTake(T key)
    {
        lock (_counts)
        {
            var count = _counts.GetValueOrDefault(key);
            if (count == limit) return null;
            _counts[key] = count + 1;
        }
        return new Subscription(() => Release(key));
    }

    private void Release(T key)
    {
        lock (_counts)
        {
            _counts[key]--;
            if (_counts[key] == 0) _counts.Remove(key);
        }
    }
}
