using System.Collections.Concurrent;
using System.Diagnostics;
using Varnolo.Online.Cloud;

namespace Varnolo.Server;

/// <summary>
/// Limits how much of something each player, address or other key may use. Those who have used too much must wait until
/// they have regained some of it.
/// </summary>
/// <param name="resource">What is limited, for the error message.</param>
/// <param name="allowance">How much may be used at once, and how much is regained in each period.</param>
sealed class RateLimit(string resource, int allowance, TimeSpan period)
{
    private const int UsesBetweenCleaning = 10_000;

    /// <summary>
    /// By how many seconds players who have used up their allowance are moved back in a queue. They still go before players who arrive even later.
    /// </summary>
    private const double MaxDelay = 5;

    /// <summary>When each key will have regained its whole allowance, in seconds.</summary>
    private readonly ConcurrentDictionary<string, double> _recoveryTimes = [];

    private int _useCount;

    private static double Now => Stopwatch.GetElapsedTime(0).TotalSeconds;

    /// <summary>Returns the fraction of the allowance that has been used. At 1 or more, nothing is left.</summary>
    public double GetUsedShare(string key) => Math.Max(0, _recoveryTimes.GetValueOrDefault(key) - Now) / period.TotalSeconds;

    /// <summary>
    /// Returns the player's rank in a queue. Players who have used more are overtaken by others who arrive later, but not for ever.
    /// </summary>
    public double GetRank(string key) => Now + MaxDelay * Math.Min(1, GetUsedShare(key));

    /// <summary>
    /// Records a use whose amount is only known afterwards. A single use never counts for more than the whole allowance,
    /// because players can't help it if the server is slow.
    /// </summary>
    public void Use(string key, int amount) => TryUse(key, amount, hasHappened: true);

    /// <returns>False if less than this amount is left. In that case, nothing is used.</returns>
    public bool TryUse(string key, int amount) => TryUse(key, amount, hasHappened: false);

    /// <exception cref="CloudException">Less than this amount is left. In that case, nothing is used.</exception>
    public void UseOrThrow(string key, int amount = 1)
    {
        if (!TryUse(key, amount)) throw CreateException();
    }

    /// <exception cref="CloudException">There is nothing left.</exception>
    public void ThrowIfUsedUp(string key)
    {
        if (GetUsedShare(key) >= 1) throw CreateException();
    }

    public CloudException CreateException() => new(CloudError.Unavailable, $"The limit for {resource} has been reached. Try again later");

    private bool TryUse(string key, int amount, bool hasHappened)
    {
        var recoveryDuration = Math.Min(amount, allowance) * period.TotalSeconds / allowance;
        while (true)
        {
            var now = Now;
            var exists = _recoveryTimes.TryGetValue(key, out var recoveryTime);
            var newRecoveryTime = Math.Max(recoveryTime, now) + recoveryDuration;
            if (!hasHappened && newRecoveryTime > now + period.TotalSeconds) return false;
            // Another thread may have changed the time since it was read.
            var isSaved = exists ? _recoveryTimes.TryUpdate(key, newRecoveryTime, recoveryTime) : _recoveryTimes.TryAdd(key, newRecoveryTime);
            if (!isSaved) continue;
            if (Interlocked.Increment(ref _useCount) % UsesBetweenCleaning == 0) RemoveRecovered(now);
            return true;
        }
    }

    private void RemoveRecovered(double now)
    {
        foreach (var recovered in _recoveryTimes.Where(entry => entry.Value < now)) _recoveryTimes.TryRemove(recovered);
    }
}
