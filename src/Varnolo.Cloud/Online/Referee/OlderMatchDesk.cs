using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Keeps the matches on the older board, whose record holds nothing but moves.</summary>
internal static class OlderMatchDesk
{
    /// <param name="hash">That of the board on which the move was made.</param>
    public static void Judge(CloudSession session, CloudDocument match, DuelTerms terms, string sender, string hash, string text)
    {
        var documents = new DocumentTable(session);
        var record = ReadRecord(documents, match.Id);
        BoardMove? move = BoardMove.TryParse(text, out var made) ? made : null;
        // The answer to it was lost.
        if (record.TryGetValue(hash, out var known) && known.Move == move) return;
        if (DuelDocument.ReadResult(match) != null || DuelDocument.FindAbsent(match).Length > 0 || record.Count == DuelDocument.LongestRecord)
            throw MatchDesk.Refuse();
        // Nothing in this record says that a turn was let pass; so he is silent, and the other one reports him.
        var isTooLate = !record.ContainsKey(hash)
            && OlderReferee.IsTooLate(terms, DuelDocument.ReadStart(match), record, sender, Heartbeat.ReadStart(session), session.Now.ToDateTime());
        if (isTooLate) throw MatchDesk.Refuse();
        var verdict = OlderReferee.Judge(terms, record, sender, hash, move, out var winner);
        if (verdict == Verdict.Accepted) MatchDesk.Record(documents, match, hash, move!.Value.ToJson());
        if (verdict != Verdict.Refused && winner != null)
            MatchDesk.EndPlayed(session, match, terms, winner, [.. record.Values.Select(static entry => entry.Move.PlayerId), sender]);
        else if (winner != null) Remove(session, match, terms, sender);
        else if (verdict == Verdict.Refused) throw MatchDesk.Refuse();
    }

    /// <summary>Whoever leaves has lost, and so has the one who was silent in his turn.</summary>
    /// <param name="counts">Whether anybody has won by it.</param>
    public static bool TryLeave(CloudSession session, CloudDocument match, DuelTerms terms, string sender, DuelAction wish, DateTime upSince, bool counts)
    {
        if (wish.Kind != DuelActionKind.Left || !terms.IsPlayer(wish.Player) || DuelDocument.ReadResult(match) != null) return false;
        if (wish.Player != sender)
        {
            var (player, end) = FindTurn(session, match, terms, upSince);
            if (wish.Player != player || session.Now.ToDateTime() < end.AddSeconds(DuelReferee.DisconnectBufferSeconds)) return false;
        }
        Remove(session, match, terms, wish.Player, counts);
        return true;
    }

    /// <summary>There is no entry for that in the older board's record; the other one hears of it by the player's absence.</summary>
    private static void Remove(CloudSession session, CloudDocument match, DuelTerms terms, string player, bool counts = true)
    {
        new DocumentTable(session).Write(DuelDocument.Announce(terms, player, isPresent: false));
        MatchDesk.End(session, match, terms, counts ? terms.OtherOf(player) : null);
        if (!counts) return;
        MatchDesk.FollowLeaving(
            session, match, terms, player, [.. ReadRecord(new(session), match.Id).Values.Select(static entry => entry.Move.PlayerId)]);
    }

    public static bool HasMoved(CloudSession session, CloudDocument match, string player) =>
        ReadRecord(new(session), match.Id).Values.Any(entry => entry.Move.PlayerId == player);

    /// <summary>Whose turn it is, and until when; nobody's after the end.</summary>
    /// <param name="upSince">Since when players could reach the cloud without a break.</param>
    public static (string? Player, DateTime End) FindTurn(CloudSession session, CloudDocument match, DuelTerms terms, DateTime upSince) =>
        OlderReferee.FindTurn(terms, DuelDocument.ReadStart(match), ReadRecord(new(session), match.Id), upSince, session.Now.ToDateTime());

    private static Dictionary<string, (BoardMove Move, DateTime At)> ReadRecord(DocumentTable documents, string matchId)
    {
        var record = new Dictionary<string, (BoardMove, DateTime)>();
        foreach (var entry in documents.Find(new(DuelDocument.Record(matchId))))
            record[entry.Id] = entry.TryGet<string>(FirestoreConstants.MoveDataFieldName, out var text)
                    && BoardMove.TryParse(text, out var move)
                    && entry.TryGet<Timestamp>(FirestoreConstants.TimestampFieldName, out var at)
                ? (move, at.ToDateTime())
                : throw new DamagedRecordException(matchId);
        return record;
    }
}
