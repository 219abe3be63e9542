using Varnolo.Match.Duels;

namespace Varnolo.Online.Referee;

/// <summary>An action, with the time at which the cloud recorded it.</summary>
public readonly record struct RecordedAction(DuelAction Action, DateTime At);

public enum Verdict
{
    Refused,

    /// <summary>The action has already been recorded.</summary>
    Known,
    Accepted,
}

/// <summary>Judges duels on the newer board. Everything it needs is stored with the match, so any process can judge any match.</summary>
public static class DuelReferee
{
    /// <summary>How long a player can stay silent after their time is up.</summary>
    public const float DisconnectBufferSeconds = 15;

    /// <summary>
    /// The total number of seconds by which a player's moves can be late during a match, to make up for broken connections and slow boards. After
    /// that, late moves are refused and the turn passes. Otherwise players could prolong every turn.
    /// </summary>
    public const float LateSecondsToSpare = 60;

    /// <summary>A player who lets this many turns in a row pass counts as having left.</summary>
    public const int TimeOutsToLose = 3;

    // The allowed difference between a player's clock and the cloud's.
    private static readonly TimeSpan Tolerance = TimeSpan.FromSeconds(1);

    /// <param name="started">When the clock of the first turn starts.</param>
    /// <param name="record">All accepted actions, in order.</param>
    /// <param name="sender">The player who submits the action.</param>
    /// <param name="number">The position in the record that the sender expects the action to get.</param>
    /// <param name="now">The time by the cloud's own clock.</param>
    /// <param name="upSince">The end of the last outage.</param>
    /// <param name="accepted">The action to record as the next entry.</param>
    /// <param name="winner">The player who wins with the action, or null while the match goes on.</param>
    public static Verdict Judge(
        DuelTerms terms, DateTime started, IReadOnlyList<RecordedAction> record,
        string sender, int number, DuelAction action, DateTime now, DateTime upSince, out DuelAction accepted, out string? winner)
    {
        accepted = action with { IsOutOfTime = false };
        winner = null;
        if (!terms.IsPlayer(sender) || !terms.IsPlayer(action.Player) || number < 0) return Verdict.Refused;
        if (number < record.Count && record[number].Action == action) return Verdict.Known;

        var (board, clock, lateSeconds) = Replay(terms, started, record, upSince, now);
        if (board.HasEnded) return Verdict.Refused;
        var isAllowed = action.Kind switch
        {
            DuelActionKind.Left when action.Player == sender => true,
            DuelActionKind.Left => action.Player == board.TurnPlayer && now >= clock.TurnEnd.AddSeconds(DisconnectBufferSeconds),
            DuelActionKind.TimedOut => action.Player == sender && number == record.Count && now >= clock.TurnEnd - Tolerance,
            _ => action.Player == sender && number == record.Count,
        };
        if (!isAllowed) return Verdict.Refused;
        if (action.Player == board.TurnPlayer
                && action.Kind is DuelActionKind.Sow or DuelActionKind.Boost
                && IsTooLate(lateSeconds.GetValueOrDefault(sender), now, clock))
            accepted = new() { Kind = DuelActionKind.TimedOut, Player = sender };
        if (accepted.Kind == DuelActionKind.TimedOut && accepted.Player == board.TurnPlayer && CountTimeOuts(record, sender) + 1 >= TimeOutsToLose)
            accepted = new() { Kind = DuelActionKind.Left, Player = sender, IsOutOfTime = true };
        if (!board.TryPlay(accepted)) return Verdict.Refused;
        winner = board.Winner;
        return Verdict.Accepted;
    }

    /// <summary>The winner, or null while the match goes on.</summary>
    public static string? FindWinner(DuelTerms terms, DateTime started, IReadOnlyList<RecordedAction> record) =>
        Replay(terms, started, record, upSince: default, now: started).Board.Winner;

    /// <summary>Returns the player whose turn it is, and when their time is up.</summary>
    /// <param name="upSince">The end of the last outage.</param>
    public static (string Player, DateTime End) FindTurn(
        DuelTerms terms, DateTime started, IReadOnlyList<RecordedAction> record, DateTime upSince, DateTime now)
    {
        var (board, clock, _) = Replay(terms, started, record, upSince, now);
        return (board.TurnPlayer ?? throw new InvalidOperationException("The match is over"), clock.TurnEnd);
    }

    /// <param name="lateSeconds">How many seconds the player's earlier moves were late in total.</param>
    internal static bool IsTooLate(double lateSeconds, DateTime now, DuelClock clock)
    {
        var delay = FindDelay(now, clock);
        return delay > Tolerance.TotalSeconds && lateSeconds + delay > LateSecondsToSpare;
    }

    /// <summary>
    /// How many seconds after the end of its turn a move came. The delay is capped at the time after which the opponent can report the player.
    /// </summary>
    internal static double FindDelay(DateTime at, DuelClock clock) => Math.Clamp((at - clock.TurnEnd).TotalSeconds, 0, DisconnectBufferSeconds);

    /// <returns>The board and the clock after the last action, and how many seconds each player's moves were late in total.</returns>
    private static (DuelBoard Board, DuelClock Clock, Dictionary<string, double> LateSeconds) Replay(
        DuelTerms terms, DateTime started, IReadOnlyList<RecordedAction> record, DateTime upSince, DateTime now)
    {
        if (!DuelTerms.AreRulesSupported(terms.Rules)) throw new DamagedRecordException(terms.MatchId);
        var board = new DuelBoard(terms, terms.Player1);
        var clock = new DuelClock(terms.TurnSeconds, started, upSince, now);
        var lateSeconds = new Dictionary<string, double>();
        foreach (var (action, at) in record)
        {
            if (action.Kind is DuelActionKind.Sow or DuelActionKind.Boost)
                lateSeconds[action.Player] = lateSeconds.GetValueOrDefault(action.Player) + FindDelay(at, clock);
            var mover = board.TurnPlayer;
            var stones = action.Kind is DuelActionKind.Sow or DuelActionKind.Boost
                ? board.Stones[action.Player == terms.Player1 ? action.Slot : Seat.Rotate(action.Slot)]
                : 0;
            if (!board.TryPlay(action)) throw new DamagedRecordException(terms.MatchId);
            clock.OnAction(at, stones, goesOn: board.TurnPlayer == mover);
        }
        return (board, clock, lateSeconds);
    }

    /// <summary>How many turns in a row the player has just missed.</summary>
    private static int CountTimeOuts(IReadOnlyList<RecordedAction> record, string player)
    {
        var count = 0;
        for (var i = record.Count - 1; i >= 0; i--)
        {
            if (record[i].Action.Player != player) continue;
            if (record[i].Action.Kind != DuelActionKind.TimedOut) break;
            count++;
        }
        return count;
    }
}
