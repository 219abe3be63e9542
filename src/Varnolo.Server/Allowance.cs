using System.Collections.Concurrent;
using System.Diagnostics;
using Varnolo.Online.Cloud;

namespace Varnolo.Server;

/// <summary>How much each player may use of something. Whoever has used too much gets nothing more until he has made up for it by waiting.</summary>
/// <param name="most">So much at once, and again so much within each period.</param>
sealed class Allowance(string what, int most, TimeSpan period)
{
    private const int UsesBetweenCleaning = 10_000;

    /// <summary>In seconds. By then, whoever has used all that he may has his turn before anybody who comes now.</summary>
    private const double LongestStay = 5;

    /// <summary>When each will have made up for all that he has used, in seconds.</summary>
    private readonly ConcurrentDictionary<string, double> _ends = [];

    private int _uses;

    private static double Now => Stopwatch.GetElapsedTime(0).TotalSeconds;

    /// <summary>Which part of it the player has used; 1 and more if there is nothing left.</summary>
    public double GetUsed(string whose) => Math.Max(0, _ends.GetValueOrDefault(whose) - Now) / period.TotalSeconds;

    /// <summary>Where the player stands among those who wait: whoever has used more lets others pass who come later, but not for ever.</summary>
    public double GetRank(string whose) => Now + LongestStay * Math.Min(1, GetUsed(whose));

    /// <summary>
    /// For what is known only afterwards. No single use counts more than all that one may have: whoever is served slowly cannot
    /// help it.
    /// </summary>
    public void Use(string whose, int amount) => TryUse(whose, amount, isDone: true);

    /// <returns>False, and nothing is used, if there is not so much left.</returns>
    public bool TryUse(string whose, int amount) => TryUse(whose, amount, isDone: false);

    /// <exception cref="CloudException">There is not so much left, and nothing is used.</exception>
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
