using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Records when the cloud's last outage ended. All processes of a cloud update the same row. A gap between two updates is an outage, which
/// must not cost a player their turn.
/// </summary>
internal static class Heartbeat
{
    public static readonly TimeSpan Period = TimeSpan.FromSeconds(2);

    /// <summary>The longest gap that doesn't count as an outage.</summary>
    public static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(8);

    /// <summary>Reports that this process is running. Call it every <see cref="Period"/>.</summary>
    /// <returns>The end of the last outage.</returns>
    public static DateTime Beat(CloudSession session)
    {
        // Deletes nothing, but fails while one of these tables is locked, for example because an operator is rebuilding its indexes. Moves or wins can't be
        // stored then, so it counts as an outage.
        foreach (var (table, key) in new[] { ("documents", "path"), ("cards", "player"), ("matches", "id"), ("wins", "winner"), ("rests", "account") })
            session.Execute($"DELETE FROM {table} WHERE {key} = ''");
        return Record(session);
    }

    /// <summary>Reports that this process is running, but can't store moves. Call it instead of <see cref="Beat"/> until it can.</summary>
    public static int BeatDuringOutage(CloudSession session) =>
        session.Execute("UPDATE heartbeat SET last = $0, since = $0", session.Now.ToDateTime().Ticks);

    /// <summary>Returns the end of the last outage. If it hasn't been recorded yet, records the current time, so that all later callers agree.</summary>
    public static DateTime DetermineOutageEnd(CloudSession session)
    {
        var (last, since) = session.Query("SELECT last, since FROM heartbeat", static row => (row.GetInt64(0), row.GetInt64(1))).FirstOrDefault();
        var isOutage = Math.Abs(session.Now.ToDateTime().Ticks - last) > LongestPause.Ticks;
        // While only wins can't be stored, matches go on. So this doesn't fail if a table is locked.
        return isOutage ? Record(session) : new(since, DateTimeKind.Utc);
    }

    private static DateTime Record(CloudSession session) => new(
        session.Query("""
            INSERT INTO heartbeat (id, last, since) VALUES (0, $0, $0)
            ON CONFLICT (id) DO UPDATE SET last = excluded.last,
                since = CASE WHEN abs(excluded.last - heartbeat.last) > $1 THEN excluded.last ELSE heartbeat.since END
            RETURNING since
            """,
            static row => row.GetInt64(0), session.Now.ToDateTime().Ticks, LongestPause.Ticks)[0],
        DateTimeKind.Utc);
}
