using Varnolo.Match.Duels;

namespace Varnolo.Online.Referee;

/// <summary>Knows when the current turn of a duel ends, and how late each player's moves were.</summary>
/// <param name="started">When the clock of the first turn starts.</param>
/// <param name="outageEnd">The end of the last outage.</param>
/// <param name="now">The time by the cloud's own clock.</param>
internal sealed class DuelTimekeeper(DuelTerms terms, DateTime started, DateTime outageEnd, DateTime now)
{
    // The allowed difference between a player's clock and the cloud's.
    private static readonly TimeSpan Tolerance = TimeSpan.FromSeconds(1);

    private readonly DuelClock _clock = new(terms.TurnSeconds, started, outageEnd, now);
    private readonly Dictionary<string, double> _lateSeconds = [];

    /// <summary>When the current turn's time is up.</summary>
    public DateTime TurnEnd => _clock.TurnEnd;

    public bool IsTimeUp => now >= TurnEnd - Tolerance;

    /// <summary>Whether the current turn ended so long ago that its player counts as having left.</summary>
    public bool IsPlayerSilent => now >= TurnEnd.AddSeconds(DuelReferee.DisconnectBufferSeconds);

    /// <summary>Whether it's too late for the player to move. They have less time to spare the later their earlier moves were.</summary>
    public bool IsTooLate(string player)
    {
        var delay = FindDelay(now);
        return delay > Tolerance.TotalSeconds && _lateSeconds.GetValueOrDefault(player) + delay > DuelReferee.LateSecondsToSpare;
    }

    /// <summary>Called before <see cref="OnAction"/> if the action is a move.</summary>
    public void OnMove(string player, DateTime at) => _lateSeconds[player] = _lateSeconds.GetValueOrDefault(player) + FindDelay(at);

    /// <inheritdoc cref="DuelClock.OnAction"/>
    public void OnAction(DateTime recordedAt, int stones, bool goesOn) => _clock.OnAction(recordedAt, stones, goesOn);

    /// <summary>
    /// How many seconds after the end of its turn a move came. The delay is capped at the time after which the opponent can report the player.
    /// </summary>
    private double FindDelay(DateTime at) => Math.Clamp((at - TurnEnd).TotalSeconds, 0, DuelReferee.DisconnectBufferSeconds);
}
