using Varnolo.Match.Duels;
using Varnolo.Match.Older;

namespace Varnolo.Online.Referee;

/// <summary>
/// Judges duels on the older board. Its moves have no numbers: each is identified by the hash of the board on which it was made, which also shows
/// the order of the moves.
/// </summary>
internal static class OlderReferee
{
    /// <param name="record">All accepted moves, by the hash of the board on which they were made.</param>
    /// <param name="move">Null if the request isn't a move.</param>
    /// <param name="winner">The player who has won, or null while the match goes on. A player who submits an illegal move loses.</param>
    public static Verdict Judge(
        DuelTerms terms, IReadOnlyDictionary<string, (BoardMove Move, DateTime At)> record, string sender, string hash, BoardMove? move, out string? winner)
    {
        winner = null;
        if (record.TryGetValue(hash, out var recorded)) return recorded.Move == move ? Verdict.Known : Verdict.Refused;
        var board = Replay(terms, record);
        // Refuse a move that was made on an earlier board, but don't treat it as illegal, because an illegal move loses the match.
        if (board.Winner != null || board.State.GetHash() != hash) return Verdict.Refused;
        var isAllowed = move is { } made && made.PlayerId == sender && board.TryPlay(made);
        winner = isAllowed ? board.Winner : terms.GetOpponent(sender);
        return isAllowed ? Verdict.Accepted : Verdict.Refused;
    }

    /// <summary>Returns the player whose turn it is, and when their time is up. The player is null after the match.</summary>
    /// <param name="upSince">The end of the last outage.</param>
    public static (string? Player, DateTime End) FindTurn(
        DuelTerms terms, DateTime started, IReadOnlyDictionary<string, (BoardMove Move, DateTime At)> record, DateTime upSince, DateTime now)
    {
        var (board, clock, _) = Replay(terms, started, record, upSince, now);
        return (board.Winner == null ? board.State.ActivePlayedId : null, clock.TurnEnd);
    }

    /// <summary>Whether it's too late for the player to move. They have less time to spare the later their earlier moves were.</summary>
    public static bool IsTooLate(
        DuelTerms terms, DateTime started, IReadOnlyDictionary<string, (BoardMove Move, DateTime At)> record, string player, DateTime upSince, DateTime now)
    {
        var (_, clock, lateSeconds) = Replay(terms, started, record, upSince, now);
        return DuelReferee.IsTooLate(lateSeconds.GetValueOrDefault(player), now, clock);
    }

    /// <returns>The board and the clock after the last move, and how many seconds each player's moves were late in total.</returns>
    private static (OlderDuelBoard Board, DuelClock Clock, Dictionary<string, double> LateSeconds) Replay(
        DuelTerms terms, DateTime started, IReadOnlyDictionary<string, (BoardMove Move, DateTime At)> record, DateTime upSince, DateTime now)
    {
        var clock = new DuelClock(terms.TurnSeconds, started, upSince, now);
        var lateSeconds = new Dictionary<string, double>();
        var board = Replay(terms, record, (before, after, at) =>
        {
            var mover = before.ActivePlayedId!;
            lateSeconds[mover] = lateSeconds.GetValueOrDefault(mover) + DuelReferee.FindDelay(at, clock);
            clock.OnAction(at, CountMoved(before, after), goesOn: mover == after.ActivePlayedId);
        });
        return (board, clock, lateSeconds);
    }

    private static OlderDuelBoard Replay(
        DuelTerms terms, IReadOnlyDictionary<string, (BoardMove Move, DateTime At)> record, Action<BoardState, BoardState, DateTime>? onMove = null)
    {
        if (!DuelTerms.AreRulesSupported(terms.Rules)) throw new DamagedRecordException(terms.MatchId);
        var board = new OlderDuelBoard(terms);
        while (record.TryGetValue(board.State.GetHash(), out var next))
        {
            var before = board.State;
            if (!board.TryPlay(next.Move)) throw new DamagedRecordException(terms.MatchId);
            onMove?.Invoke(before, board.State, next.At);
        }
        return board;
    }

    private static int CountMoved(BoardState before, BoardState after) =>
        before.ToCounts().Zip(after.ToCounts(), static (countBefore, countAfter) => Math.Max(0, countBefore - countAfter)).Sum();
}
