namespace Varnolo.Core.Utilities;

public static partial class CoreU
{
    private static readonly TimeSpan LongestClock = TimeSpan.FromDays(3);

    /// <summary>Seconds since 1970 as the clock on the wall counts them, time zone included.</summary>
    public static double Now() => (GameClock.Now - DateTime.UnixEpoch).TotalSeconds;

    /// <summary>Whole seconds or milliseconds since 1970 in universal time.</summary>
    public static long DateTimeToUnixTimeStamp(DateTime dateTime, bool useSeconds) =>
        (dateTime.ToUniversalTime() - DateTime.UnixEpoch).Ticks / (useSeconds ? TimeSpan.TicksPerSecond : TimeSpan.TicksPerMillisecond);

    public static DateTime UnixTimeStampToDateTime(long unixTimeStamp, bool useSeconds) =>
        (useSeconds ? DateTime.UnixEpoch.AddSeconds(unixTimeStamp) : DateTime.UnixEpoch.AddMilliseconds(unixTimeStamp)).ToLocalTime();

    /// <summary>What a countdown shows: "4d 5h", "49:05:07", "1:00:00" or "59:59". It stops at zero.</summary>
    public static string GetRemainingTimeString(TimeSpan left)
    {
        if (left > LongestClock) return $"{left.Days}d {left.Hours}h";
        if (left < TimeSpan.Zero) left = TimeSpan.Zero;
        return left.TotalHours >= 1 ? $"{(int)left.TotalHours}:{left:mm\\:ss}" : $"{left:m\\:ss}";
    }
}
