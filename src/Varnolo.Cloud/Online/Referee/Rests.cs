using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Whoever has let a stranger wait in vain meets nobody for a while, whatever name he takes; and whoever has just met somebody
/// meets nobody else until both can have come.
/// </summary>
internal static class Rests
{
    private const string Account = "COALESCE((SELECT account FROM players WHERE id = $0), $0)";

    public static readonly TimeSpan Long = TimeSpan.FromMinutes(1);

    public static void Begin(CloudSession session, string player, TimeSpan length) => session.Execute(
        $"""
        INSERT INTO rests (account, until) VALUES ({Account}, $1)
        ON CONFLICT (account) DO UPDATE SET until = CASE WHEN excluded.until > rests.until THEN excluded.until ELSE rests.until END
        """,
        player, (session.Now.ToDateTime() + length).Ticks);

    /// <summary>The other one did not come: the player may go on at once. A rest that he has earned himself is longer.</summary>
    public static void End(CloudSession session, string player, TimeSpan length) => session.Execute(
        $"UPDATE rests SET until = 0 WHERE account = {Account} AND until <= $1", player, (session.Now.ToDateTime() + length).Ticks);

    /// <summary>In the past for whoever need not rest.</summary>
    public static DateTime FindEnd(CloudSession session, string player) =>
        new(session.Query($"SELECT until FROM rests WHERE account = {Account}", static row => row.GetInt64(0), player).FirstOrDefault(), DateTimeKind.Utc);

    /// <summary>All who would rest with the player.</summary>
    public static List<string> FindFellows(CloudSession session, string player) =>
        session.Query($"SELECT id FROM players WHERE account = {Account} UNION ALL SELECT {Account}", static row => row.GetString(0), player);
}
