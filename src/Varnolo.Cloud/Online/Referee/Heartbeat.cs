using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Shows since when players could reach the cloud without a break. All processes of a cloud beat on one row; where nobody
/// did for a while, there was an outage, and no player may lose his turn by it.
/// </summary>
internal static class Heartbeat
{
    public static readonly TimeSpan Period = TimeSpan.FromSeconds(2);

    /// <summary>Whatever lasts longer is an outage.</summary>
    public static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(8);

    /// <summary>Tells all that this process is there; call it every <see cref="Period"/>.</summary>
    /// <returns>Since when the heart has been beating.</returns>
    public static DateTime Beat(CloudSession session)
    {
        // While an operator keeps this table to himself, nobody can reach his match.
        session.Query("SELECT 1 FROM documents LIMIT 1", static _ => true);
        return new(
            session.Query("""
                INSERT INTO heartbeat (id, last, since) VALUES (0, $0, $0)
                ON CONFLICT (id) DO UPDATE SET last = excluded.last,
                    since = CASE WHEN abs(excluded.last - heartbeat.last) > $1 THEN excluded.last ELSE heartbeat.since END
                RETURNING since
                """,
                static row => row.GetInt64(0), session.Now.ToDateTime().Ticks, LongestPause.Ticks)[0],
            DateTimeKind.Utc);
    }

    /// <summary>Since when it has been beating. Whoever asks first after an outage ends it, so that all reckon with the same moment.</summary>
    public static DateTime ReadStart(CloudSession session)
    {
        var (last, since) = session.Query("SELECT last, since FROM heartbeat", static row => (row.GetInt64(0), row.GetInt64(1))).FirstOrDefault();
        return Math.Abs(session.Now.ToDateTime().Ticks - last) > LongestPause.Ticks ? Beat(session) : new(since, DateTimeKind.Utc);
    }
}
