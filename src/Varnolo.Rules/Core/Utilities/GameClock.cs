namespace Varnolo.Core.Utilities;

/// <summary>
/// The clock of the whole game. Everything that a player can notice uses it, so that testers can move it forward. Only
/// log lines, file names and measured durations use the machine's clock.
/// </summary>
public sealed class GameClock : TimeProvider
{
    private static long _shift;

    private GameClock() { }

    /// <summary>The clock that the game's time is based on: the system clock or, in recorded sessions, one that advances with each frame.</summary>
    public static TimeProvider Source { get; set; } = System;

    /// <summary>The game's clock for services that take a <see cref="TimeProvider"/>.</summary>
    public static TimeProvider Instance { get; } = new GameClock();

    public static DateTime UtcNow => Source.GetUtcNow().UtcDateTime + Shift;

    /// <summary>The game's time in the player's time zone.</summary>
    public static DateTime Now => UtcNow.ToLocalTime();

    /// <summary>How far the game's clock is ahead of the machine's. Always zero unless a tester changes it.</summary>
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
