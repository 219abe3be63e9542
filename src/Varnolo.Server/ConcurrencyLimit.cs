using System.Runtime.InteropServices;
using Stagix;

namespace Varnolo.Server;

/// <summary>Limits how many of something each player or address may have at a time.</summary>
sealed class ConcurrencyLimit<T>(int most) where T : notnull
{
    private readonly Dictionary<T, int> _taken = [];

    /// <returns>One more, until it is disposed, or null if the limit has been reached.</returns>
    public IDisposable? TryTake(T whose)
    {
        lock (_taken)
        {
            ref var count = ref CollectionsMarshal.GetValueRefOrAddDefault(_taken, whose, out _);
            if (count == most) return null;
            count++;
        }
        return new Subscription(() => GiveBack(whose));
    }

    private void GiveBack(T whose)
    {
        lock (_taken)
            if (--CollectionsMarshal.GetValueRefOrNullRef(_taken, whose) == 0) _taken.Remove(whose);
    }
}
