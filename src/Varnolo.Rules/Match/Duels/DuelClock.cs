namespace Varnolo.Match.Duels;

/// <summary>
/// How long a player may think, reckoned from when a board can have shown what came before: else a chain of extra moves
/// sent at once would eat up the opponent's turn.
/// </summary>
/// <param name="upSince">Nobody could play just before that moment, so the turn that ran then began anew.</param>
/// <param name="now">Times far ahead of it are those of a clock that has been put right since.</param>
public sealed class DuelClock(float turnSeconds, DateTime start, DateTime upSince, DateTime now)
{
    public const float ExtensionSeconds = 3;

    private const double SecondsToShowMove = 1, SecondsToShowStone = .35;

    /// <summary>No match begins later than so after it was made.</summary>
    private static readonly TimeSpan LongestLead = TimeSpan.FromMinutes(1);

    private DateTime _shown = Correct(start, upSince, now);
    private double _left = turnSeconds;

    /// <summary>When the running turn is over.</summary>
    public DateTime TurnEnd => upSince > _shown ? upSince.AddSeconds(turnSeconds) : _shown.AddSeconds(_left);

    /// <param name="at">When the referee wrote it down.</param>
    /// <param name="stones">How many stones it moved.</param>
    /// <param name="goesOn">Whether the same player has the next move.</param>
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

    /// <summary>When a clock is put right, that counts as an outage, too.</summary>
    private static DateTime Correct(DateTime at, DateTime upSince, DateTime now) => at > now + LongestLead ? upSince : at;
}
