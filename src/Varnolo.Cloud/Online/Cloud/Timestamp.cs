namespace Varnolo.Online.Cloud;

/// <summary>A moment as the cloud keeps it: whole seconds since the beginning of 1970 in UTC, and nanoseconds.</summary>
public readonly record struct Timestamp(long Seconds, int Nanoseconds) : IComparable<Timestamp>
{
    private const int NanosecondsPerTick = 100;

    /// <summary>A time that is not marked as UTC is local, but for the smallest one: that means "none" everywhere.</summary>
    public static Timestamp From(DateTime time)
    {
        var utc = time == DateTime.MinValue ? time : time.ToUniversalTime();
        var (seconds, ticks) = Math.DivRem(utc.Ticks - DateTime.UnixEpoch.Ticks, TimeSpan.TicksPerSecond);
        return ticks < 0 ? new(seconds - 1, (int)(ticks + TimeSpan.TicksPerSecond) * NanosecondsPerTick) : new(seconds, (int)ticks * NanosecondsPerTick);
    }

    public DateTime ToDateTime() => DateTime.UnixEpoch.AddTicks(Seconds * TimeSpan.TicksPerSecond + Nanoseconds / NanosecondsPerTick);

    public int CompareTo(Timestamp other) => (Seconds, Nanoseconds).CompareTo((other.Seconds, other.Nanoseconds));
}

/// <summary>Stands in a write for the time at which the cloud carries it out.</summary>
internal sealed class ServerTime
{
    public static readonly ServerTime Now = new();

    private ServerTime() { }
}
