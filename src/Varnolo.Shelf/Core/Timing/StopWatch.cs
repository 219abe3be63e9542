/*
 * Start stores a timestamp for a name in a shared, thread-safe table, and Lap logs the time since
 * then.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Globalization;

namespace Varnolo.Core.Timing;

/// <summary>Logs how long things take, by name.</summary>
public static class StopWatch
{
    private static readonly ConcurrentDictionary<string, long> StartTimes = new();

    public static void Start(string key = "") => StartTimes[key] = Stopwatch.GetTimestamp();

    /// <summary>
    /// Keeps the start time, so later laps count from the same start. Logs nothing for a name that
    /// wasn't started.
    /// </summary>
    public static void Lap(string key = "")
    {
        if (!StartTimes.TryGetValue(key, out var start)) return;
        var seconds = Stopwatch.GetElapsedTime(start).TotalSeconds.ToString(CultureInfo.InvariantCulture);
        Log.Info(key == "" ? $"Lapped at {seconds} seconds" : $"Lapped {key} at {seconds} seconds");
    }
}
