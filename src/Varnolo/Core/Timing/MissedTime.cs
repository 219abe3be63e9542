namespace Varnolo.Core.Timing;

/// <summary>
/// The time that frames leave out. The world stands still with a machine that sleeps for a moment, but the clock of somebody
/// elsewhere goes on.
/// </summary>
internal sealed class MissedTime(TimeProvider clock)
{
    /// <summary>Less is only what two clocks differ by, and after more no duel is as it was: then the clock was put right.</summary>
    private const float Least = 1, Most = 60;

    private DateTimeOffset? _last;

    /// <param name="seconds">How long this frame is.</param>
    /// <returns>How much longer ago the last one was.</returns>
    public float Take(float seconds)
    {
        var now = clock.GetUtcNow();
        var missed = (float)((now - _last)?.TotalSeconds ?? 0) - seconds;
        _last = now;
        return missed is >= Least and <= Most ? missed : 0;
    }
}
