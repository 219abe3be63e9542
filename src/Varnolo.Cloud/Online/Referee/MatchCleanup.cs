using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Ends matches that both players have left, and deletes old ones.</summary>
internal static class MatchCleanup
{
    private static readonly TimeSpan TimeToKeep = TimeSpan.FromDays(1), TimeToKeepResult = TimeSpan.FromDays(28), TimeToReport = TimeSpan.FromMinutes(1);

    /// <summary>How long both players can be disconnected before the match ends, for example while a router restarts.</summary>
    private static readonly TimeSpan MaxOutage = TimeSpan.FromMinutes(10);

    /// <summary>Schedules the first check of a new match, in case its players leave.</summary>
    public static void Schedule(CloudSession session, string id) =>
        session.Execute("INSERT INTO matches (id, look_at) VALUES ($0, $1)", id, (session.Now.ToDateTime() + TimeToReport).Ticks);

    /// <summary>Returns the matches that are due for a check, the longest overdue first.</summary>
    public static List<string> FindDue(CloudSession session, int maxCount) =>
        session.Query(
            $"SELECT id FROM matches WHERE look_at < $0 ORDER BY look_at LIMIT {maxCount}", static row => row.GetString(0), session.Now.ToDateTime().Ticks);

    /// <summary>
    /// Ends a match that both players have left. Deletes the moves of an ended match after a day, and its result after four weeks.
    /// </summary>
    /// <returns>Whether the match was due.</returns>
    public static bool Sweep(CloudSession session, string id)
    {
        // The match may have been rescheduled since the query because it has just ended. Its players still need the result.
        var dueTimes = session.Query("SELECT look_at FROM matches WHERE id = $0", static row => row.GetInt64(0), id);
        if (dueTimes.Count == 0 || dueTimes[0] >= session.Now.ToDateTime().Ticks) return false;
        var document = new DocumentTable(session).Read(DuelDocument.GetPath(id));
        if (DuelDocument.HasOnlyResult(document))
        {
            // The result has been kept for long enough, or the match wouldn't be due.
            Remove(session, document);
            return true;
        }
        var result = DuelDocument.ReadResult(document);
        if (result == null) EndOrReschedule(session, CloudMatch.Of(session, document));
        // Players treat a missing match as void, so void matches don't need to be kept.
        else if (result.IsVoid) Remove(session, document);
        else KeepOnlyResult(session, document);
        return true;
    }

    /// <summary>Checks the match again tomorrow.</summary>
    public static bool PutOff(CloudSession session, string id) => Reschedule(session, id, TimeToKeep);

    private static void EndOrReschedule(CloudSession session, CloudMatch match) => MatchCoordinator.VoidIfDamaged(match, () =>
    {
        if (!TryEndAbandoned(session, match)) Reschedule(session, match.Document.Id, TimeToReport);
    });

    /// <summary>
    /// Ends a match that both players have left, or that at least one of them never joined. If only one had left, the other would have reported them.
    /// </summary>
    private static bool TryEndAbandoned(CloudSession session, CloudMatch match)
    {
        if (!match.AreBothPresent)
        {
            match.End(winner: null);
            return true;
        }
        var outageEnd = Heartbeat.DetermineOutageEnd(session);
        var (silentPlayer, deadline) = match.FindDeadline(outageEnd);
        if (silentPlayer == null) return false;
        var overdue = session.Now.ToDateTime() - deadline;
        // Leave it to the opponent to report the silent player, if they are still there.
        if (overdue <= TimeToReport) return false;
        // A match without any actions is void. The cloud may have failed before the players saw the board.
        if (new DocumentTable(session).Count(new(DuelDocument.GetRecordPath(match.Terms.MatchId))) == 0)
        {
            match.End(winner: null);
            return true;
        }
        // Both may be disconnected, and come back.
        if (overdue <= MaxOutage) return false;
        return match.ReportSilence(silentPlayer) == Verdict.Accepted;
    }

    private static void KeepOnlyResult(CloudSession session, CloudDocument match)
    {
        ForgetRecord(session, match);
        string[] keptFields =
        [
            .. DuelDocument.PlayerFields, DuelDocument.Mode, DuelDocument.Winner, DuelDocument.EndedAt,
            $"{DuelDocument.Change}1", $"{DuelDocument.Change}2", $"{DuelDocument.Total}1", $"{DuelDocument.Total}2",
        ];
        new DocumentTable(session).Write(DocumentWrite.Set(match.Path, match.Fields!.Where(field => keptFields.Contains(field.Key)).ToDictionary()));
        Reschedule(session, match.Id, TimeToKeepResult);
    }

    private static void ForgetRecord(CloudSession session, CloudDocument match) =>
        session.Execute("DELETE FROM documents WHERE collection = $0", DuelDocument.GetRecordPath(match.Id).ToString());

    /// <summary>Deletes a match, unless one of its players still needs to see how it ended.</summary>
    private static void Remove(CloudSession session, CloudDocument match)
    {
        // Even a void match can have recorded moves.
        ForgetRecord(session, match);
        var isNeeded = DuelDocument.PlayerFields.Any(field => match.TryGet<string>(field, out var player) && Invitations.Exists(session, player, match.Id));
        if (isNeeded)
        {
            Reschedule(session, match.Id, TimeToKeepResult);
            return;
        }
        if (match.Exists) new DocumentTable(session).Write(DocumentWrite.Delete(match.Path));
        session.Execute("DELETE FROM matches WHERE id = $0", match.Id);
    }

    private static bool Reschedule(CloudSession session, string id, TimeSpan pause) =>
        session.Execute("UPDATE matches SET look_at = $1 WHERE id = $0", id, (session.Now.ToDateTime() + pause).Ticks) > 0;
}
