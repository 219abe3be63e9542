namespace Varnolo.Online.Cloud;

/// <summary>A time as the cloud stores it: the whole seconds since the beginning of 1970 in UTC, and nanoseconds.</summary>
public readonly record struct Timestamp(long Seconds, int Nanoseconds) : IComparable<Timestamp>
{
    private const int NanosecondsPerTick = 100;

    /// <summary>Converts a time, which is local unless it's marked as UTC. The smallest value means "none" and stays the same.</summary>
    public static Timestamp From(DateTime time)
    {
        var utc = time == DateTime.MinValue ? time : time.ToUniversalTime();
        var (seconds, ticks) = Math.DivRem(utc.Ticks - DateTime.UnixEpoch.Ticks, TimeSpan.TicksPerSecond);
        if (ticks < 0)
        {
            // Before 1970, both numbers are negative or 0, but the nanoseconds must count forwards.
            seconds--;
            ticks += TimeSpan.TicksPerSecond;
        }
        return new Timestamp(seconds, (int)ticks * NanosecondsPerTick);
    }

    public DateTime ToDateTime() => DateTime.UnixEpoch.AddTicks(Seconds * TimeSpan.TicksPerSecond + Nanoseconds / NanosecondsPerTick);

    public int CompareTo(Timestamp other) => (Seconds, Nanoseconds).CompareTo((other.Seconds, other.Nanoseconds));
}

/// <summary>A placeholder in a write for the time at which the cloud executes it.</summary>
internal sealed class ServerTime
{
    public static readonly ServerTime Now = new();

    private ServerTime() { }
}
