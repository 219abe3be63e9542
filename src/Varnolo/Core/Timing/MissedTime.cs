namespace Varnolo.Core.Timing;

/// <summary>
/// Notices time that nobody here has seen pass. The world stands still with a machine that sleeps for a moment, but the clock of
/// somebody elsewhere goes on.
/// </summary>
internal sealed class MissedTime(TimeProvider clock)
{
    /// <summary>Less is only what two clocks differ by.</summary>
    private const double Least = 1;

    private DateTimeOffset? _last;
    private double _missed;

    /// <param name="seconds">So long ago it was asked last, as far as anybody has noticed.</param>
    public bool HasPassed(float seconds)
    {
        var now = clock.GetUtcNow();
        _missed = Math.Max(0, _missed + (now - (_last ?? now)).TotalSeconds - seconds);
        _last = now;
        if (_missed < Least) return false;
        _missed = 0;
        return true;
    }
}
