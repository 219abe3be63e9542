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

    /// <summary>Returns whole minutes, rounded up once a full second of the next minute has passed.</summary>
    public static string ShowTotalMinutes(this TimeSpan time)
    {
        var minutes = (int)Math.Floor(time.TotalMinutes);
        if (time.Seconds >= 1) minutes++;
        return $"{minutes} {(minutes > 1 ? "mins" : "min")}";
    }

    public static TimeSpan TakeLarger(this TimeSpan time, TimeSpan other) => time > other ? time : other;
}
