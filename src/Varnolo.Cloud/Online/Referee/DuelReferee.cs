using Varnolo.Match.Duels;
using Varnolo.Match.Engine;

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

/// <summary>The referee's decision about a submitted action.</summary>
/// <param name="ActionToRecord">
/// The next entry in the record, or null if there is none. If the submitted move came too late, this is a missed turn instead or, after too many of those,
/// that the player has left.
/// </param>
/// <param name="Winner">The player who wins with the action, or null while the match goes on.</param>
public sealed record Ruling(Verdict Verdict, DuelAction? ActionToRecord = null, string? Winner = null);

/// <summary>Judges a duel on the newer board. Everything it needs is stored with the match, so any process can judge any match.</summary>
/// <param name="started">When the clock of the first turn starts.</param>
/// <param name="record">All accepted actions, in order.</param>
/// <param name="outageEnd">The end of the last outage.</param>
/// <param name="now">The time by the cloud's own clock.</param>
public sealed class DuelReferee(DuelTerms terms, DateTime started, IReadOnlyList<RecordedAction> record, DateTime outageEnd, DateTime now)
{
    /// <summary>How long a player can stay silent after their time is up.</summary>
    public const float DisconnectBufferSeconds = 15;

    /// <summary>
    /// The total number of seconds by which a player's moves can be late during a match, to make up for broken connections and slow boards. After
    /// that, late moves are refused and the turn passes. Otherwise players could prolong every turn.
    /// </summary>
    public const float LateSecondsToSpare = 60;

    /// <summary>
    /// A player who lets this many turns in a row pass counts as having left. The phrases score.you-silent and score.they-silent contain this number.
    /// </summary>
    public const int TimeOutsToLose = 3;

    /// <param name="sender">The player who submits the action.</param>
    /// <param name="number">The position in the record that the sender expects the action to get.</param>
    public Ruling Judge(string sender, int number, DuelAction action)
    {
        if (!terms.IsPlayer(sender) || !terms.IsPlayer(action.Player) || number < 0) return new(Verdict.Refused);
        if (number < record.Count && record[number].Action == action) return new(Verdict.Known);
        if (record.Count == DuelDocument.MaxRecordLength) return new(Verdict.Refused);

        var (board, timekeeper) = Replay();
        if (board.HasEnded) return new(Verdict.Refused);
        var isOwn = action.Player == sender;
        var isNext = number == record.Count;
        var isAllowed = action.Kind switch
        {
            DuelActionKind.Left when isOwn => true,
            DuelActionKind.Left => action.Player == board.TurnPlayer && timekeeper.IsPlayerSilent,
            DuelActionKind.TimedOut => isOwn && isNext && timekeeper.IsTimeUp,
            _ => isOwn && isNext,
        };
        if (!isAllowed) return new(Verdict.Refused);

        // Only the referee decides whether a player has let too many turns pass, so ignore what the sender claims.
        var claimed = action with { HasLetTurnsPass = false };
        var accepted = ApplyTimeLimits(claimed, board.TurnPlayer, timekeeper);
        return board.TryPlay(accepted) ? new(Verdict.Accepted, accepted, board.Winner) : new(Verdict.Refused);
    }

    /// <summary>The winner, or null while the match goes on.</summary>
    public string? FindWinner() => Replay().Board.Winner;

    /// <summary>Returns the player whose turn it is, and when their time is up.</summary>
    public (string Player, DateTime End) FindTurn()
    {
        var (board, timekeeper) = Replay();
        return (board.TurnPlayer ?? throw new InvalidOperationException("The match is over"), timekeeper.TurnEnd);
    }

    /// <summary>Returns the action to record: a move that comes too late is a missed turn, and missing too many turns in a row means leaving.</summary>
    private DuelAction ApplyTimeLimits(DuelAction action, string? turnPlayer, DuelTimekeeper timekeeper)
    {
        var player = action.Player;
        // The board refuses moves outside the player's turn.
        if (action.Kind == DuelActionKind.Left || player != turnPlayer) return action;
        if (action.Kind != DuelActionKind.TimedOut && !timekeeper.IsTooLate(player)) return action;
        return CountTimeOuts(player) + 1 < TimeOutsToLose
            ? new() { Kind = DuelActionKind.TimedOut, Player = player }
            : new() { Kind = DuelActionKind.Left, Player = player, HasLetTurnsPass = true };
    }

    /// <summary>Plays all recorded actions.</summary>
    private (DuelBoard Board, DuelTimekeeper Timekeeper) Replay()
    {
        if (!DuelTerms.AreRulesSupported(terms.Rules)) throw new DamagedRecordException(terms.MatchId);
        var board = new DuelBoard(terms, terms.Player1);
        var timekeeper = new DuelTimekeeper(terms, started, outageEnd, now);
        foreach (var (action, at) in record)
        {
            var mover = board.TurnPlayer;
            var isMove = action.Kind is DuelActionKind.Sow or DuelActionKind.Boost;
            if (isMove) timekeeper.OnMove(action.Player, at);
            var stones = isMove ? CountStones(board, action) : 0;
            if (!board.TryPlay(action)) throw new DamagedRecordException(terms.MatchId);
            timekeeper.OnAction(at, stones, goesOn: board.TurnPlayer == mover);
        }
        return (board, timekeeper);
    }

    /// <summary>Returns the number of stones in the slot that a move is about to use.</summary>
    private int CountStones(DuelBoard board, DuelAction move)
    {
        // The board is seen from the side of player 1, but players number the slots from their own side.
        var slot = move.Player == terms.Player1 ? move.Slot : Seat.Rotate(move.Slot);
        return board.Stones[slot];
    }

    /// <summary>How many turns in a row the player has just missed.</summary>
    private int CountTimeOuts(string player)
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
