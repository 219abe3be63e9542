using Varnolo.Match.Duels;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Ends the matches that both players have left, and clears away those that are over.</summary>
internal static class OldMatches
{
    private static readonly TimeSpan TimeToKeep = TimeSpan.FromDays(1), TimeToKeepResult = TimeSpan.FromDays(28), TimeToReport = TimeSpan.FromMinutes(1);

    /// <summary>Both may still sit at their boards and wait for the line, as long as routers take to start anew.</summary>
    private static readonly TimeSpan LongestOutage = TimeSpan.FromMinutes(10);

    /// <summary>Looks after a new match as soon as its players may have left it.</summary>
    public static void Follow(CloudSession session, string id) =>
        session.Execute("INSERT INTO matches (id, look_at) VALUES ($0, $1)", id, (session.Now.ToDateTime() + TimeToReport).Ticks);

    /// <summary>Matches that ended a day or some weeks ago, and those that have been going on for a while.</summary>
    public static List<string> FindDue(CloudSession session, int most) =>
        session.Query(
            $"SELECT id FROM matches WHERE look_at < $0 ORDER BY look_at LIMIT {most}", static row => row.GetString(0), session.Now.ToDateTime().Ticks);

    /// <summary>Ends a match that both players have left, forgets how one of yesterday was played, and one of last month for good.</summary>
    public static bool Sweep(CloudSession session, string id)
    {
        // It may have ended since it was found, and then players still want to know how.
        if (session.Query("SELECT look_at FROM matches WHERE id = $0", static row => row.GetInt64(0), id) is not [var due]
                || due >= session.Now.ToDateTime().Ticks)
            return true;
        var match = new DocumentTable(session).Read(DuelDocument.Of(id));
        // A void one is the same to its players as none.
        if (!match.Exists || DuelDocument.IsForgotten(match) || DuelDocument.ReadResult(match) is { IsVoid: true }) Remove(session, match);
        else if (DuelDocument.ReadResult(match) != null) Forget(session, match);
        else
        {
            MatchDesk.VoidIfDamaged(session, match, () =>
            {
                if (!TryEndSilent(session, match)) LookAgain(session, id, TimeToReport);
            });
        }
        return true;
    }

    /// <summary>Looks after the match tomorrow.</summary>
    public static bool PutOff(CloudSession session, string id) => LookAgain(session, id, TimeToKeep);

    /// <summary>Somebody should have reported a silent player by now. If nobody did, both are gone, and perhaps never came.</summary>
    private static bool TryEndSilent(CloudSession session, CloudDocument match)
    {
        var terms = DuelDocument.ReadTerms(match);
        if (DuelDocument.FindAbsent(match).Length > 0)
        {
            MatchDesk.End(session, match, terms, null);
            return true;
        }
        var (player, turnEnd) = MatchDesk.FindTurn(session, match, terms, Heartbeat.ReadStart(session));
        var silence = session.Now.ToDateTime() - turnEnd.AddSeconds(DuelReferee.DisconnectBufferSeconds);
        if (player == null || silence <= TimeToReport) return false;
        // The cloud may have gone away just as they met, and then neither has ever seen the board.
        if (new DocumentTable(session).Count(new(DuelDocument.Record(match.Id))) == 0)
        {
            MatchDesk.End(session, match, terms, null);
            return true;
        }
        return silence > LongestOutage
            && MatchDesk.Judge(session, match, terms.OtherOf(player), 0, new() { Kind = DuelActionKind.Left, Player = player }) == Verdict.Accepted;
    }

    private static void Forget(CloudSession session, CloudDocument match)
    {
        ForgetRecord(session, match);
        string[] kept = [FirestoreConstants.PlayerId1FieldName, FirestoreConstants.PlayerId2FieldName, DuelDocument.Mode, DuelDocument.Winner,
            DuelDocument.EndedAt,
            DuelDocument.Change + 1, DuelDocument.Change + 2, DuelDocument.Total + 1, DuelDocument.Total + 2];
        new DocumentTable(session).Write(DocumentWrite.Set(match.Path, match.Fields!.Where(field => kept.Contains(field.Key)).ToDictionary()));
        LookAgain(session, match.Id, TimeToKeepResult);
    }

    private static void ForgetRecord(CloudSession session, CloudDocument match) =>
        session.Execute("DELETE FROM documents WHERE collection = $0", DuelDocument.Record(match.Id).ToString());

    /// <summary>Whoever has not come back since still finds how his last match ended.</summary>
    private static void Remove(CloudSession session, CloudDocument match)
    {
        // Somebody may have moved before the match was void.
        ForgetRecord(session, match);
        foreach (var side in (string[])[FirestoreConstants.PlayerId1FieldName, FirestoreConstants.PlayerId2FieldName])
            if (match.TryGet<string>(side, out var player) && MatchQueue.IsLast(session, player, match.Id))
            {
                LookAgain(session, match.Id, TimeToKeepResult);
                return;
            }
        if (match.Exists) new DocumentTable(session).Write(DocumentWrite.Delete(match.Path));
        session.Execute("DELETE FROM matches WHERE id = $0", match.Id);
    }

    private static bool LookAgain(CloudSession session, string id, TimeSpan pause) =>
        session.Execute("UPDATE matches SET look_at = $1 WHERE id = $0", id, (session.Now.ToDateTime() + pause).Ticks) > 0;
}
