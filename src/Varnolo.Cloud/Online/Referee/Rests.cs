using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Whoever has let a stranger wait in vain meets nobody for a while, whatever name he takes.</summary>
internal static class Rests
{
    private const string Account = "COALESCE((SELECT account FROM players WHERE id = $0), $0)";

    private static readonly TimeSpan Length = TimeSpan.FromMinutes(1);

    public static void Begin(CloudSession session, string player) => session.Execute(
        $"INSERT INTO rests (account, until) VALUES ({Account}, $1) ON CONFLICT (account) DO UPDATE SET until = excluded.until",
        player, (session.Now.ToDateTime() + Length).Ticks);

    /// <summary>In the past for whoever need not rest.</summary>
    public static DateTime FindEnd(CloudSession session, string player) =>
        new(session.Query($"SELECT until FROM rests WHERE account = {Account}", static row => row.GetInt64(0), player).FirstOrDefault(), DateTimeKind.Utc);
}
