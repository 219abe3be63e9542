using System.Collections.Concurrent;
using System.Diagnostics;
using Varnolo.Online.Cloud;

namespace Varnolo.Server;

/// <summary>
/// Limits how much of something each player may use. Players who have used too much must wait until
/// they have regained some of it.
/// </summary>
/// <param name="most">How much may be used at once, and how much is regained in each period.</param>
sealed class RateLimit(string what, int most, TimeSpan period)
{
    private const int UsesBetweenCleaning = 10_000;

    /// <summary>In seconds. After this long, a player who has used up everything goes before anybody who arrives then.</summary>
    private const double LongestStay = 5;

    /// <summary>When each player will have regained everything, in seconds.</summary>
    private readonly ConcurrentDictionary<string, double> _ends = [];

    private int _uses;

    private static double Now => Stopwatch.GetElapsedTime(0).TotalSeconds;

    /// <summary>Returns the share that the player has used. 1 or more means that nothing is left.</summary>
    public double GetUsed(string whose) => Math.Max(0, _ends.GetValueOrDefault(whose) - Now) / period.TotalSeconds;

    /// <summary>
    /// Returns the player's rank in a queue. Players who have used more are overtaken by others who arrive later, but not for ever.
    /// </summary>
    public double GetRank(string whose) => Now + LongestStay * Math.Min(1, GetUsed(whose));

    /// <summary>
    /// Records a use whose amount is only known afterwards. A single use never counts for more than the whole allowance,
    /// because players can't help it if they are served slowly.
    /// </summary>
    public void Use(string whose, int amount) => TryUse(whose, amount, isDone: true);

    /// <returns>False if less than this amount is left. Nothing is used then.</returns>
    public bool TryUse(string whose, int amount) => TryUse(whose, amount, isDone: false);

    /// <exception cref="CloudException">Less than this amount is left. Nothing is used then.</exception>
    public void Count(string whose, int amount = 1)
    {
        if (!TryUse(whose, amount)) throw Refuse();
    }

    /// <exception cref="CloudException">There is nothing left.</exception>
    public void Check(string whose)
    {
        if (GetUsed(whose) >= 1) throw Refuse();
    }

    public CloudException Refuse() => new(CloudError.Unavailable, $"Too many {what} at once");

    private bool TryUse(string whose, int amount, bool isDone)
    {
        var time = Math.Min(amount, most) * period.TotalSeconds / most;
        while (true)
        {
            var now = Now;
            var isKnown = _ends.TryGetValue(whose, out var end);
            var next = Math.Max(end, now) + time;
            if (!isDone && next > now + period.TotalSeconds) return false;
            if (!(isKnown ? _ends.TryUpdate(whose, next, end) : _ends.TryAdd(whose, next))) continue;
            if (Interlocked.Increment(ref _uses) % UsesBetweenCleaning == 0)
                foreach (var even in _ends.Where(known => known.Value < now)) _ends.TryRemove(even);
            return true;
        }
    }
}
