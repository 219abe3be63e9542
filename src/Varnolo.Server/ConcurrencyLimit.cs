using System.Runtime.InteropServices;
using Stagix;

namespace Varnolo.Server;

/// <summary>Limits how many of something, such as connections, each player or address may have at the same time.</summary>
sealed class ConcurrencyLimit<T>(int limit) where T : notnull
{
    private readonly Dictionary<T, int> _counts = [];

    /// <returns>The reservation, which is released when it is disposed. Null if the limit has been reached.</returns>
    public IDisposable? TryTake(T key)
    {
        lock (_counts)
        {
            ref var count = ref CollectionsMarshal.GetValueRefOrAddDefault(_counts, key, out _);
            if (count == limit) return null;
            count++;
        }
        return new Subscription(() => Release(key));
    }

    private void Release(T key)
    {
        lock (_counts)
            if (--CollectionsMarshal.GetValueRefOrNullRef(_counts, key) == 0) _counts.Remove(key);
    }
}
