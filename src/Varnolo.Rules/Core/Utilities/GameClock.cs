namespace Varnolo.Core.Utilities;

/// <summary>
/// The time of the whole game: everything that a player can notice asks it, so testers can put it on. Only log lines,
/// file names and measured durations keep the machine's time.
/// </summary>
public sealed class GameClock : TimeProvider
{
    private static long _shift;

    private GameClock() { }

    /// <summary>The machine's clock, in whose place recorded visits have one that follows the frames.</summary>
    public static TimeProvider Source { get; set; } = System;

    /// <summary>For services that take a <see cref="TimeProvider"/>.</summary>
    public static TimeProvider Instance { get; } = new GameClock();

    public static DateTime UtcNow => Source.GetUtcNow().UtcDateTime + Shift;

    /// <summary>In the player's time zone.</summary>
    public static DateTime Now => UtcNow.ToLocalTime();

    /// <summary>How far the game is ahead of the machine; zero wherever no tester plays.</summary>
    public static TimeSpan Shift
    {
        get => new(Interlocked.Read(ref _shift));
        set => Interlocked.Exchange(ref _shift, value.Ticks);
    }

    public override long TimestampFrequency => Source.TimestampFrequency;

    public override DateTimeOffset GetUtcNow() => new(UtcNow);

    public override long GetTimestamp() => Source.GetTimestamp();

    public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
        Source.CreateTimer(callback, state, dueTime, period);
}
