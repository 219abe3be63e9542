namespace Varnolo.Core.Timing;

/// <summary>
/// Detects time that has passed unnoticed. When the machine sleeps for a moment, the game stands still, but the clocks
/// of other machines continue.
/// </summary>
internal sealed class MissedTime(TimeProvider clock)
{
    /// <summary>The minimum to report, in seconds. Anything less is just inaccuracy between the two clocks.</summary>
    private const double Least = 1;

    private DateTimeOffset? _last;
    private double _missed;

    /// <param name="seconds">The time since the last call, as measured by the game.</param>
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
