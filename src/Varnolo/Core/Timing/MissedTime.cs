namespace Varnolo.Core.Timing;

/// <summary>Detects when the machine has been asleep. The game's own time stops while it sleeps, but other machines continue.</summary>
internal sealed class MissedTime(TimeProvider clock)
{
    /// <summary>The shortest gap to report. Shorter ones can be inaccuracies between the system clock and the game's time.</summary>
    private const double MinSeconds = 1;

    private DateTimeOffset? _lastCall;
    private double _missedSeconds;

    /// <summary>Returns whether the machine has been asleep. Call this in every frame. Each sleep is only reported once.</summary>
    /// <param name="gameSeconds">The time since the last call, as measured by the game.</param>
    public bool DetectSleep(float gameSeconds)
    {
        var now = clock.GetUtcNow();
        var realSeconds = _lastCall == null ? 0 : (now - _lastCall.Value).TotalSeconds;
        _lastCall = now;
        _missedSeconds = Math.Max(0, _missedSeconds + realSeconds - gameSeconds);
        if (_missedSeconds < MinSeconds) return false;
        _missedSeconds = 0;
        return true;
    }
}
