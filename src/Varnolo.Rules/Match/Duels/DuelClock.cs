namespace Varnolo.Match.Duels;

/// <summary>
/// Measures the time of a turn. The clock only starts once a board has had time to show the previous move. Otherwise a chain of extra moves
/// that were sent together would use up the opponent's turn.
/// </summary>
/// <param name="outageEnd">The end of the last outage. A turn that the outage interrupted starts again with its full time.</param>
/// <param name="now">The current time. Recorded times far ahead of it come from a clock that has been corrected since.</param>
public sealed class DuelClock(float turnSeconds, DateTime start, DateTime outageEnd, DateTime now)
{
    public const float ExtensionSeconds = 3;

    private const double SecondsToShowMove = 1, SecondsToShowStone = .35;

    /// <summary>How far in the future a valid time can be, because a match is created up to a minute before it begins.</summary>
    private static readonly TimeSpan MaxTimeAhead = TimeSpan.FromMinutes(1);

    /// <summary>Since when the player can think about the next move.</summary>
    private DateTime _thinkingStart = Correct(start, outageEnd, now);

    /// <summary>How many seconds the player had left at that time.</summary>
    private double _secondsLeft = turnSeconds;

    /// <summary>When the current turn's time is up.</summary>
    public DateTime TurnEnd => BeganBeforeOutageEnd ? outageEnd.AddSeconds(turnSeconds) : _thinkingStart.AddSeconds(_secondsLeft);

    /// <summary>Whether the current turn began before the end of the last outage. If it goes on after that, the outage has interrupted it.</summary>
    private bool BeganBeforeOutageEnd => _thinkingStart < outageEnd;

    /// <param name="recordedAt">When the referee recorded the action.</param>
    /// <param name="stones">How many stones it moved.</param>
    /// <param name="goesOn">Whether the same player moves next.</param>
    public void OnAction(DateTime recordedAt, int stones, bool goesOn)
    {
        recordedAt = Correct(recordedAt, outageEnd, now);
        var wasInterrupted = BeganBeforeOutageEnd && recordedAt >= outageEnd;
        if (wasInterrupted) RestartTurn();

        // A move that was sent together with the previous one arrives before that one has been shown. It takes no time, and is shown after it.
        var thinkingEnd = recordedAt > _thinkingStart ? recordedAt : _thinkingStart;
        var thinkingSeconds = (thinkingEnd - _thinkingStart).TotalSeconds;
        var secondsLeft = Math.Max(0, _secondsLeft - thinkingSeconds);
        _secondsLeft = goesOn ? Math.Min(secondsLeft + ExtensionSeconds, turnSeconds) : turnSeconds;

        var showingSeconds = SecondsToShowMove + SecondsToShowStone * stones;
        _thinkingStart = thinkingEnd.AddSeconds(showingSeconds);
    }

    /// <summary>Starts the interrupted turn again at the end of the outage.</summary>
    private void RestartTurn()
    {
        _thinkingStart = outageEnd;
        _secondsLeft = turnSeconds;
    }

    /// <summary>Treats a corrected clock like an outage: replaces times in the future with the end of the last outage.</summary>
    private static DateTime Correct(DateTime time, DateTime outageEnd, DateTime now) => time > now + MaxTimeAhead ? outageEnd : time;
}
