using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Bans accounts from matchmaking for a while after they leave a stranger waiting. Players who are in a match against a stranger can't be
/// matched with anyone else either.
/// </summary>
internal static class MatchmakingBans
{
    private const string AccountOfPlayer = "COALESCE((SELECT account FROM players WHERE id = $0), $0)";

    public static readonly TimeSpan BaseDuration = TimeSpan.FromMinutes(1);

    private static readonly TimeSpan MaxMatchDuration = TimeSpan.FromMinutes(15), RepetitionPeriod = TimeSpan.FromDays(1);

    /// <summary>How long after a ban or an excuse a player can be excused again.</summary>
    private static readonly TimeSpan BetweenExcuses = TimeSpan.FromMinutes(10);

    private const int MaxDoublings = 6;

    /// <summary>The longest possible ban. One that ends later was recorded while the cloud's clock was ahead, and is ignored.</summary>
    private static readonly TimeSpan MaxDuration = BaseDuration * (1 << MaxDoublings);

    public static void Begin(CloudSession session, string player, TimeSpan length) => session.Execute(
        $"""
        INSERT INTO rests (account, until) VALUES ({AccountOfPlayer}, $1)
        ON CONFLICT (account) DO UPDATE SET until = CASE WHEN rests.until BETWEEN excluded.until AND $2 THEN rests.until ELSE excluded.until END
        """,
        player, (session.Now.ToDateTime() + length).Ticks, (session.Now.ToDateTime() + MaxDuration).Ticks);

    /// <summary>Starts a ban. Each subsequent ban within a day lasts twice as long as the last.</summary>
    /// <param name="isExcusable">Whether the player may have cancelled while offline.</param>
    public static void BeginLonger(CloudSession session, string player, bool isExcusable = false)
    {
        var at = session.Now.ToDateTime();
        // Date the ban back, because players can't be excused soon after a ban.
        if (isExcusable) at -= BetweenExcuses;
        var count = session.Query(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({AccountOfPlayer}, 0, $1)
            ON CONFLICT (account) DO UPDATE SET count = CASE WHEN excluded.at - idlers.at < $2 THEN idlers.count + 1 ELSE 0 END, at = excluded.at
            RETURNING count
            """,
            static row => row.GetInt32(0), player, at.Ticks, RepetitionPeriod.Ticks)[0];
        Begin(session, player, BaseDuration * (1 << Math.Min(count, MaxDoublings)));
    }

    /// <summary>Bans a player who never joined their match. On a shared cloud, each repetition costs more.</summary>
    public static void BeginForAbsence(CloudSession session, string player)
    {
        if (session.IsShared) BeginLonger(session, player, isExcusable: true);
        else Begin(session, player, BaseDuration);
    }

    /// <summary>Lifts the ban of a player who reports that they had cancelled their search, unless they do so repeatedly.</summary>
    public static void Excuse(CloudSession session, string player)
    {
        var now = session.Now.ToDateTime();
        if (FindEnd(session, player) <= now) return;
        // With a count of -1, the next ban is as short as the first.
        var isExcused = session.Execute(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({AccountOfPlayer}, -1, $1)
            ON CONFLICT (account) DO UPDATE SET count = CASE WHEN excluded.at - idlers.at < $2 THEN idlers.count ELSE -1 END, at = excluded.at
            WHERE abs(excluded.at - idlers.at) >= $3
            """,
            player, now.Ticks, RepetitionPeriod.Ticks, BetweenExcuses.Ticks) > 0;
        if (isExcused) session.Execute($"UPDATE rests SET until = 0 WHERE account = {AccountOfPlayer} AND until <= $1", player, (now + BaseDuration).Ticks);
    }

    public static void BeginMatch(CloudSession session, string player) => Begin(session, player, MaxMatchDuration);

    /// <summary>Lets the player start another match, unless they have been banned in the meantime.</summary>
    /// <param name="begun">When the match was created.</param>
    public static void EndMatch(CloudSession session, string player, DateTime begun) =>
        session.Execute($"UPDATE rests SET until = 0 WHERE account = {AccountOfPlayer} AND until = $1", player, (begun + MaxMatchDuration).Ticks);

    /// <summary>The end of the player's ban. It's in the past if they aren't banned.</summary>
    public static DateTime FindEnd(CloudSession session, string player) =>
        new(
            session.Query(
                $"SELECT until FROM rests WHERE account = {AccountOfPlayer} AND until <= $1",
                static row => row.GetInt64(0), player, (session.Now.ToDateTime() + MaxDuration).Ticks).FirstOrDefault(),
            DateTimeKind.Utc);

    /// <summary>All players of the same account. They share their bans.</summary>
    public static List<string> FindAccountPlayers(CloudSession session, string player) =>
        session.Query($"SELECT id FROM players WHERE account = {AccountOfPlayer} UNION ALL SELECT {AccountOfPlayer}", static row => row.GetString(0), player);
}
