namespace Varnolo.Match.Duels;

/// <summary>
/// Measures how long a player may think. The time starts when a board can have finished showing the previous move.
/// Otherwise a chain of extra moves sent at once would use up the opponent's turn.
/// </summary>
/// <param name="upSince">The end of the last outage. The turn that was interrupted by it starts again with its full time.</param>
/// <param name="now">The current time. Recorded times far ahead of it come from a clock that has been corrected since.</param>
public sealed class DuelClock(float turnSeconds, DateTime start, DateTime upSince, DateTime now)
{
    public const float ExtensionSeconds = 3;

    private const double SecondsToShowMove = 1, SecondsToShowStone = .35;

    /// <summary>The longest time between the creation and the beginning of a match.</summary>
    private static readonly TimeSpan LongestLead = TimeSpan.FromMinutes(1);

    private DateTime _shown = Correct(start, upSince, now);
    private double _left = turnSeconds;

    /// <summary>When the current turn's time is up.</summary>
    public DateTime TurnEnd => upSince > _shown ? upSince.AddSeconds(turnSeconds) : _shown.AddSeconds(_left);

    /// <param name="at">When the referee recorded the action.</param>
    /// <param name="stones">How many stones it moved.</param>
    /// <param name="goesOn">Whether the same player moves next.</param>
    public void OnAction(DateTime at, int stones, bool goesOn)
    {
        at = Correct(at, upSince, now);
        if (at >= upSince && upSince > _shown)
        {
            _shown = upSince;
            _left = turnSeconds;
        }
        var thought = Math.Max(0, (at - _shown).TotalSeconds);
        _left = goesOn ? Math.Min(Math.Max(0, _left - thought) + ExtensionSeconds, turnSeconds) : turnSeconds;
        _shown = (at > _shown ? at : _shown).AddSeconds(SecondsToShowMove + SecondsToShowStone * stones);
    }

    /// <summary>A clock that was corrected counts as an outage, too.</summary>
    private static DateTime Correct(DateTime at, DateTime upSince, DateTime now) => at > now + LongestLead ? upSince : at;
}
