using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Shows since when players could reach the cloud without a break. All processes of a cloud beat on one row; where nobody
/// did for a while, there was an outage, and no player may lose his turn by it.
/// </summary>
internal static class Heartbeat
{
    public static readonly TimeSpan Period = TimeSpan.FromSeconds(2);

    private static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(8);

    /// <summary>Tells all that this process is there; call it every <see cref="Period"/>.</summary>
    public static bool Beat(CloudSession session)
    {
        var now = session.Now.ToDateTime();
        var since = ReadStart(session);
        session.Execute(
            "INSERT INTO heartbeat (id, last, since) VALUES (0, $0, $1) ON CONFLICT (id) DO UPDATE SET last = excluded.last, since = excluded.since",
            now.Ticks,
            since.Ticks);
        return true;
    }

    /// <summary>Since when it has been beating.</summary>
    public static DateTime ReadStart(CloudSession session)
    {
        var now = session.Now.ToDateTime();
        var (last, since) = Read(session);
        return (now - last).Duration() > LongestPause ? now : since;
    }

    private static (DateTime Last, DateTime Since) Read(CloudSession session) =>
        session.Query(
                "SELECT last, since FROM heartbeat",
                static row => (new DateTime(row.GetInt64(0), DateTimeKind.Utc), new DateTime(row.GetInt64(1), DateTimeKind.Utc)))
            .FirstOrDefault();
}
