namespace Varnolo.Core.Utilities;

/// <summary>Formats times for countdowns.</summary>
public static class TimeSpanExtension
{
    /// <summary>Returns the two largest units: "1d 5h", "5h 9m", "9m 30s" or "30s".</summary>
    public static string ShowBiggestTime(this TimeSpan time) => time switch
    {
        { Ticks: <= 0 } => "0s",
        { Days: > 0 } => $"{time.Days}d {time.Hours}h",
        { Hours: > 0 } => $"{time.Hours}h {time.Minutes}m",
        { Minutes: > 0 } => $"{time.Minutes}m {time.Seconds}s",
        _ => $"{time.Seconds}s",
    };

    public static TimeSpan TakeLarger(this TimeSpan time, TimeSpan other) => time > other ? time : other;
}
