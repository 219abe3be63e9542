namespace Varnolo.Core.Timing;

/// <summary>
/// Notices time that nobody here has seen pass. The world stands still with a machine that sleeps for a moment, but the clock of
/// somebody elsewhere goes on.
/// </summary>
internal sealed class MissedTime(TimeProvider clock)
{
    /// <summary>Less is only what two clocks differ by.</summary>
    private const float Least = 1;

    private DateTimeOffset? _last;

    /// <param name="seconds">So long ago it was asked last, as far as anybody has noticed.</param>
    public bool HasPassed(float seconds)
    {
        var now = clock.GetUtcNow();
        var hasPassed = (now - _last)?.TotalSeconds >= seconds + Least;
        _last = now;
        return hasPassed;
    }
}
