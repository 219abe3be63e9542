namespace Varnolo.Core.Timing;

/// <summary>Detects when the machine has been asleep. The game's own time stops while it sleeps, but other machines continue.</summary>
internal sealed class MissedTime(TimeProvider clock)
{
    /// <summary>The shortest gap to report. Shorter ones can be inaccuracies between the system clock and the game's time.</summary>
    private const double MinSeconds = 1;

    private DateTimeOffset? _lastCall;
    private double _missedSeconds;

    /// <param name="seconds">The time since the last call, as measured by the game.</param>
    public bool HasPassed(float seconds)
    {
        var now = clock.GetUtcNow();
        _missedSeconds = Math.Max(0, _missedSeconds + (now - (_lastCall ?? now)).TotalSeconds - seconds);
        _lastCall = now;
        if (_missedSeconds < MinSeconds) return false;
        _missedSeconds = 0;
        return true;
    }
}
