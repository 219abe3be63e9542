using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Keeps accounts from being matched with strangers: for a while after they have wasted a stranger's time, and while they are in a match against one.
/// </summary>
/// <remarks>
/// There are two tables. "rests" contains the current bans, with the time at which each ends ("until"). "idlers" contains the history that makes bans longer:
/// how often a ban was followed by another one within a day ("count"), and when the account was last banned or excused ("at").
/// </remarks>
internal static class MatchmakingBans
{
    /// <summary>
    /// The "count" of an account that has been excused, but not banned in the day before. One less than after a first ban, because each ban adds 1.
    /// It's text because some operators' languages have a minus sign that SQL doesn't know.
    /// </summary>
    private const string NoRecentBan = "-1";

    /// <summary>How often the duration of a ban can double.</summary>
    private const int MaxDoublings = 6;

    public static readonly TimeSpan BaseDuration = TimeSpan.FromMinutes(1);

    /// <summary>The longest possible ban. One that ends later was recorded while the cloud's clock was ahead, and is ignored.</summary>
    private static readonly TimeSpan MaxDuration = BaseDuration * (1 << MaxDoublings);

    /// <summary>A ban that comes later than this after the last one is as short as the first.</summary>
    private static readonly TimeSpan RepetitionPeriod = TimeSpan.FromDays(1);

    /// <summary>How long after a ban or an excuse a player can be excused again.</summary>
    private static readonly TimeSpan BetweenExcuses = TimeSpan.FromMinutes(10);

    private static readonly TimeSpan MaxMatchDuration = TimeSpan.FromMinutes(15);

    /// <summary>Bans the player's account for this long, unless it has a ban that ends later.</summary>
    public static void Begin(CloudSession session, string player, TimeSpan duration)
    {
        var end = session.Now.ToDateTime() + duration;
        var latestPossibleEnd = session.Now.ToDateTime() + MaxDuration;
        session.Execute(
            $"""
            INSERT INTO rests (account, until) VALUES ({AccountPlayers.AccountOfPlayer}, $1)
            ON CONFLICT (account) DO UPDATE SET until = excluded.until WHERE rests.until < excluded.until OR rests.until > $2
            """,
            player, end.Ticks, latestPossibleEnd.Ticks);
    }

    /// <summary>Starts a ban that is twice as long as the last one, if that was less than a day ago.</summary>
    public static void BeginEscalating(CloudSession session, string player) => BeginEscalating(session, player, session.Now.ToDateTime());

    /// <summary>Bans a player who never joined their match. On a shared cloud, each repetition costs more.</summary>
    public static void BeginForAbsence(CloudSession session, string player)
    {
        if (!session.IsShared)
        {
            Begin(session, player, BaseDuration);
            return;
        }
        // The player may have cancelled while offline, and should be excused when they report it. That's only possible some time
        // after the last recorded ban, so record this one as if that time had already passed.
        var recordedTime = session.Now.ToDateTime() - BetweenExcuses;
        BeginEscalating(session, player, recordedTime);
    }

    /// <summary>
    /// Lifts the ban of a player who has cancelled their search, unless they were already banned or excused in the last ten minutes. Bans for absence
    /// don't count.
    /// </summary>
    public static void ExcuseUnlessRepeated(CloudSession session, string player)
    {
        var now = session.Now.ToDateTime();
        if (FindEnd(session, player) <= now) return;
        if (!TryRecordExcuse(session, player, now)) return;
        // Only lift a short ban. The player got a longer one for something else.
        session.Execute($"UPDATE rests SET until = 0 WHERE account = {AccountPlayers.AccountOfPlayer} AND until <= $1", player, (now + BaseDuration).Ticks);
    }

    /// <summary>Keeps a player from being matched with anybody else during a match against a stranger.</summary>
    public static void BlockDuringMatch(CloudSession session, string player) => Begin(session, player, MaxMatchDuration);

    /// <summary>Lets the player start another match, unless they have been banned in the meantime.</summary>
    /// <param name="openedAt">When the match was created.</param>
    public static void UnblockAfterMatch(CloudSession session, string player, DateTime openedAt)
    {
        // The exact time distinguishes the match's own block from a ban that has replaced it.
        var endOfBlock = openedAt + MaxMatchDuration;
        session.Execute($"UPDATE rests SET until = 0 WHERE account = {AccountPlayers.AccountOfPlayer} AND until = $1", player, endOfBlock.Ticks);
    }

    /// <summary>The end of the player's ban. It's in the past if they aren't banned.</summary>
    public static DateTime FindEnd(CloudSession session, string player)
    {
        // Ignore a ban that ends later than possible. It was recorded while the cloud's clock was ahead.
        var latestPossibleEnd = session.Now.ToDateTime() + MaxDuration;
        var ends = session.Query(
            $"SELECT until FROM rests WHERE account = {AccountPlayers.AccountOfPlayer} AND until <= $1", static row => row.GetInt64(0), player, latestPossibleEnd.Ticks);
        return new(ends.FirstOrDefault(), DateTimeKind.Utc);
    }

    /// <param name="recordedTime">When the ban counts as having begun. The ban itself begins now.</param>
    private static void BeginEscalating(CloudSession session, string player, DateTime recordedTime)
    {
        var repetitions = session.Query(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({AccountPlayers.AccountOfPlayer}, 0, $1)
            ON CONFLICT (account) DO UPDATE SET
                count = CASE WHEN excluded.at - idlers.at < {RepetitionPeriod.Ticks} THEN idlers.count + 1 ELSE 0 END,
                at = excluded.at
            RETURNING count
            """,
            static row => row.GetInt32(0), player, recordedTime.Ticks)[0];
        var doublings = Math.Min(repetitions, MaxDoublings);
        Begin(session, player, BaseDuration * (1 << doublings));
    }

    /// <summary>Records an excuse, if the player hasn't been banned or excused in the last ten minutes.</summary>
    private static bool TryRecordExcuse(CloudSession session, string player, DateTime now) =>
        session.Execute(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({AccountPlayers.AccountOfPlayer}, {NoRecentBan}, $1)
            ON CONFLICT (account) DO UPDATE SET
                count = CASE WHEN excluded.at - idlers.at < {RepetitionPeriod.Ticks} THEN idlers.count ELSE {NoRecentBan} END,
                at = excluded.at
            WHERE abs(excluded.at - idlers.at) >= {BetweenExcuses.Ticks}
            """,
            player, now.Ticks) > 0;
}
