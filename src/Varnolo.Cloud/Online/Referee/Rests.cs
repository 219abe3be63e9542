using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Whoever has let a stranger wait in vain meets nobody for a while, whatever name he takes; and whoever plays against one
/// meets nobody else until that match is over.
/// </summary>
internal static class Rests
{
    private const string Account = "COALESCE((SELECT account FROM players WHERE id = $0), $0)";

    public static readonly TimeSpan Long = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan LongestMatch = TimeSpan.FromMinutes(15), Memory = TimeSpan.FromDays(1);

    /// <summary>After any other fault there is none for so long, either.</summary>
    private static readonly TimeSpan BetweenExcuses = TimeSpan.FromMinutes(10);

    private const int MostDoublings = 6;

    /// <summary>Whoever should rest longer was told so while the cloud's clock ran ahead.</summary>
    private static readonly TimeSpan Longest = Long * (1 << MostDoublings);

    public static void Begin(CloudSession session, string player, TimeSpan length) => session.Execute(
        $"""
        INSERT INTO rests (account, until) VALUES ({Account}, $1)
        ON CONFLICT (account) DO UPDATE SET until = CASE WHEN rests.until BETWEEN excluded.until AND $2 THEN rests.until ELSE excluded.until END
        """,
        player, (session.Now.ToDateTime() + length).Ticks, (session.Now.ToDateTime() + Longest).Ticks);

    /// <summary>Again and again within a day: each rest is twice as long as the last one.</summary>
    /// <param name="isExcusable">His line may have been away when he cancelled.</param>
    public static void BeginLonger(CloudSession session, string player, bool isExcusable = false)
    {
        var at = session.Now.ToDateTime() - (isExcusable ? BetweenExcuses : TimeSpan.Zero);
        var count = session.Query(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({Account}, 0, $1)
            ON CONFLICT (account) DO UPDATE SET count = CASE WHEN excluded.at - idlers.at < $2 THEN idlers.count + 1 ELSE 0 END, at = excluded.at
            RETURNING count
            """,
            static row => row.GetInt32(0), player, at.Ticks, Memory.Ticks)[0];
        Begin(session, player, Long * (1 << Math.Min(count, MostDoublings)));
    }

    /// <summary>Whoever says that he does not want to play any more may go on at once, unless he does so again and again.</summary>
    public static void Excuse(CloudSession session, string player)
    {
        var now = session.Now.ToDateTime();
        if (FindEnd(session, player) <= now) return;
        var isExcused = session.Execute(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({Account}, -1, $1)
            ON CONFLICT (account) DO UPDATE SET count = CASE WHEN excluded.at - idlers.at < $2 THEN idlers.count ELSE -1 END, at = excluded.at
            WHERE abs(excluded.at - idlers.at) >= $3
            """,
            player, now.Ticks, Memory.Ticks, BetweenExcuses.Ticks) > 0;
        if (isExcused) session.Execute($"UPDATE rests SET until = 0 WHERE account = {Account} AND until <= $1", player, (now + Long).Ticks);
    }

    public static void BeginMatch(CloudSession session, string player) => Begin(session, player, LongestMatch);

    /// <summary>The player may go on at once, unless he has earned a rest meanwhile.</summary>
    /// <param name="begun">When the match was made.</param>
    public static void EndMatch(CloudSession session, string player, DateTime begun) =>
        session.Execute($"UPDATE rests SET until = 0 WHERE account = {Account} AND until = $1", player, (begun + LongestMatch).Ticks);

    /// <summary>In the past for whoever need not rest.</summary>
    public static DateTime FindEnd(CloudSession session, string player) =>
        new(
            session.Query(
                $"SELECT until FROM rests WHERE account = {Account} AND until <= $1",
                static row => row.GetInt64(0), player, (session.Now.ToDateTime() + Longest).Ticks).FirstOrDefault(),
            DateTimeKind.Utc);

    /// <summary>All who would rest with the player.</summary>
    public static List<string> FindFellows(CloudSession session, string player) =>
        session.Query($"SELECT id FROM players WHERE account = {Account} UNION ALL SELECT {Account}", static row => row.GetString(0), player);
}
