namespace Varnolo.Core.Utilities;

/// <summary>Members of <see cref="CoreU"/> that the game doesn't use.</summary>
internal static partial class CoreUExtensions
{
    private static readonly TimeSpan ClockFormatLimit = TimeSpan.FromDays(3);

    extension(CoreU)
    {
        /// <summary>Returns the player's local time in seconds since 1970. This isn't a timestamp for the next two methods, which use UTC.</summary>
        public static double Now() => (GameClock.Now - DateTime.UnixEpoch).TotalSeconds;

        /// <summary>Returns a timestamp: the time since 1970 in UTC.</summary>
        /// <param name="useSeconds">Whether the timestamp is in seconds. Otherwise, it is in milliseconds.</param>
        public static long DateTimeToUnixTimeStamp(DateTime dateTime, bool useSeconds) =>
            (dateTime.ToUniversalTime() - DateTime.UnixEpoch).Ticks / (useSeconds ? TimeSpan.TicksPerSecond : TimeSpan.TicksPerMillisecond);

        /// <summary>Returns the local time of a timestamp.</summary>
        /// <param name="useSeconds">Whether the timestamp is in seconds. Otherwise, it is in milliseconds.</param>
        public static DateTime UnixTimeStampToDateTime(long unixTimeStamp, bool useSeconds) =>
            (useSeconds ? DateTime.UnixEpoch.AddSeconds(unixTimeStamp) : DateTime.UnixEpoch.AddMilliseconds(unixTimeStamp)).ToLocalTime();

        /// <summary>Formats the time for a countdown: "4d 5h", "49:05:07", "1:00:00" or "59:59". Negative times are shown as zero.</summary>
        public static string GetRemainingTimeString(TimeSpan remaining)
        {
            if (remaining > ClockFormatLimit) return $"{remaining.Days}d {remaining.Hours}h";
            if (remaining < TimeSpan.Zero) remaining = TimeSpan.Zero;
            return remaining.TotalHours >= 1 ? $"{(int)remaining.TotalHours}:{remaining:mm\\:ss}" : $"{remaining:m\\:ss}";
        }
    }
}
