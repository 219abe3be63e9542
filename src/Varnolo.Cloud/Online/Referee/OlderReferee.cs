using Varnolo.Match.Duels;
using Varnolo.Match.Older;

namespace Varnolo.Online.Referee;

/// <summary>A move on the older board, with the time at which the cloud recorded it.</summary>
internal readonly record struct RecordedMove(BoardMove Move, DateTime At);

internal enum MoveVerdict
{
    /// <summary>The move was made on an earlier board. This isn't treated as illegal, because an illegal move loses the match.</summary>
    Outdated,
    Illegal,
    Accepted,
}

/// <summary>
/// Judges a duel on the older board. Its moves have no numbers: each is identified by the hash of the board on which it was made, which also shows
/// the order of the moves.
/// </summary>
/// <param name="started">When the clock of the first turn starts.</param>
/// <param name="record">All accepted moves, by the hash of the board on which they were made.</param>
/// <param name="outageEnd">The end of the last outage.</param>
/// <param name="now">The time by the cloud's own clock.</param>
internal sealed class OlderReferee(DuelTerms terms, DateTime started, IReadOnlyDictionary<string, RecordedMove> record, DateTime outageEnd, DateTime now)
{
    /// <summary>Judges a move that hasn't been recorded.</summary>
    /// <param name="hash">The hash of the board on which the move was made.</param>
    /// <param name="move">Null if the request isn't a move.</param>
    /// <param name="winner">The player who wins with the move, or null while the match goes on.</param>
    public MoveVerdict Judge(string sender, string hash, BoardMove? move, out string? winner)
    {
        winner = null;
        var (board, _) = Replay();
        if (board.Winner != null || board.State.GetHash() != hash) return MoveVerdict.Outdated;
        if (move is not { } made || made.PlayerId != sender || !board.TryPlay(made)) return MoveVerdict.Illegal;
        winner = board.Winner;
        return MoveVerdict.Accepted;
    }

    /// <summary>Returns the player whose turn it is, and when their time is up. The player is null after the match.</summary>
    public (string? Player, DateTime End) FindTurn()
    {
        var (board, timekeeper) = Replay();
        return (board.Winner == null ? board.State.ActivePlayerId : null, timekeeper.TurnEnd);
    }

    /// <summary>Whether it's too late for the player to move.</summary>
    public bool IsTooLate(string player) => Replay().Timekeeper.IsTooLate(player);

    /// <summary>Plays all recorded moves.</summary>
    private (OlderDuelBoard Board, DuelTimekeeper Timekeeper) Replay()
    {
        if (!DuelTerms.AreRulesSupported(terms.Rules)) throw new DamagedRecordException(terms.MatchId);
        var board = new OlderDuelBoard(terms);
        var timekeeper = new DuelTimekeeper(terms, started, outageEnd, now);
        while (record.TryGetValue(board.State.GetHash(), out var next))
        {
            var before = board.State;
            if (!board.TryPlay(next.Move)) throw new DamagedRecordException(terms.MatchId);
            var mover = before.ActivePlayerId!;
            timekeeper.OnMove(mover, next.At);
            timekeeper.OnAction(next.At, CountMoved(before, board.State), goesOn: mover == board.State.ActivePlayerId);
        }
        return (board, timekeeper);
    }

    private static int CountMoved(BoardState before, BoardState after) =>
        before.ToCounts().Zip(after.ToCounts(), static (countBefore, countAfter) => Math.Max(0, countBefore - countAfter)).Sum();
}
