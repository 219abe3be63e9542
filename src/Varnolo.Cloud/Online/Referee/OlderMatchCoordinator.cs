using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Manages the matches on the older board, whose record contains only moves.</summary>
internal static class OlderMatchCoordinator
{
    /// <param name="hash">The hash of the board on which the move was made.</param>
    public static void Judge(CloudSession session, CloudDocument match, DuelTerms terms, string sender, string hash, string text)
    {
        var documents = new DocumentTable(session);
        var record = ReadRecord(documents, match.Id);
        BoardMove? move = BoardMove.TryParse(text, out var made) ? made : null;
        // Ignore a move that is already recorded. The game repeats a request if the response was lost.
        if (record.TryGetValue(hash, out var recorded) && recorded.Move == move) return;
        if (DuelDocument.ReadResult(match) != null || DuelDocument.FindAbsent(match).Length > 0 || record.Count == DuelDocument.MaxRecordLength)
            throw MatchCoordinator.Refuse();
        if (record.ContainsKey(hash)) throw MatchCoordinator.Refuse();
        var referee = new OlderReferee(terms, DuelDocument.ReadStart(match), record, Heartbeat.ReadStart(session), session.Now.ToDateTime());
        // Refuse late moves. The record of the older board can't contain missed turns, so the opponent has to report the player as silent.
        if (referee.IsTooLate(sender)) throw MatchCoordinator.Refuse();
        switch (referee.Judge(sender, hash, move, out var winner))
        {
            case MoveVerdict.Accepted:
                MatchCoordinator.Record(documents, match, hash, move!.Value.ToJson());
                if (winner != null)
                    MatchCoordinator.EndPlayed(session, match, terms, winner, [.. record.Values.Select(static entry => entry.Move.PlayerId), sender]);
                break;
            case MoveVerdict.Illegal:
                EndByLeaving(session, match, terms, sender);
                break;
            default:
                throw MatchCoordinator.Refuse();
        }
    }

    /// <summary>Ends the match if the sender leaves, or reports an opponent who has been silent for too long during their turn.</summary>
    /// <param name="counts">Whether the opponent of the player who left wins the match.</param>
    public static bool TryLeave(CloudSession session, CloudDocument match, DuelTerms terms, string sender, DuelAction action, DateTime upSince, bool counts)
    {
        if (action.Kind != DuelActionKind.Left || !terms.IsPlayer(action.Player) || DuelDocument.ReadResult(match) != null) return false;
        if (action.Player != sender)
        {
            var (player, end) = FindTurn(session, match, terms, upSince);
            if (action.Player != player || session.Now.ToDateTime() < end.AddSeconds(DuelReferee.DisconnectBufferSeconds)) return false;
        }
        EndByLeaving(session, match, terms, action.Player, counts);
        return true;
    }

    /// <summary>Ends a match that the player has left. The record can't contain this, so the opponent is told that the player is absent.</summary>
    private static void EndByLeaving(CloudSession session, CloudDocument match, DuelTerms terms, string player, bool counts = true)
    {
        new DocumentTable(session).Write(DuelDocument.Announce(terms, player, isPresent: false));
        MatchCoordinator.End(session, match, terms, counts ? terms.GetOpponent(player) : null);
        if (!counts) return;
        MatchCoordinator.BanForLeaving(
            session, match, terms, player, [.. ReadRecord(new(session), match.Id).Values.Select(static entry => entry.Move.PlayerId)]);
    }

    public static bool HasMoved(CloudSession session, CloudDocument match, string player) =>
        ReadRecord(new(session), match.Id).Values.Any(entry => entry.Move.PlayerId == player);

    /// <summary>Returns the player whose turn it is, and when their time is up. The player is null after the match.</summary>
    /// <param name="upSince">The end of the last outage.</param>
    public static (string? Player, DateTime End) FindTurn(CloudSession session, CloudDocument match, DuelTerms terms, DateTime upSince) =>
        new OlderReferee(terms, DuelDocument.ReadStart(match), ReadRecord(new(session), match.Id), upSince, session.Now.ToDateTime()).FindTurn();

    private static Dictionary<string, RecordedMove> ReadRecord(DocumentTable documents, string matchId)
    {
        var record = new Dictionary<string, RecordedMove>();
        foreach (var entry in documents.Find(new(DuelDocument.Record(matchId))))
            record[entry.Id] = entry.TryGet<string>(FirestoreConstants.MoveDataFieldName, out var text)
                    && BoardMove.TryParse(text, out var move)
                    && entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out var at)
                ? new(move, at.ToDateTime())
                : throw new DamagedRecordException(matchId);
        return record;
    }
}
