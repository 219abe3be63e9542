using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Remembers the latest ban or excuse of each account, and how many bans in a row came within a day of the one before.</summary>
internal static class BanHistory
{
    /// <summary>
    /// The "count" of an account that has been excused, but not banned in the day before. The next ban adds 1 and therefore counts as the first.
    /// It's text because some operators' languages have a minus sign that SQL doesn't know.
    /// </summary>
    private const string NoRecentBan = "-1";

    /// <summary>A ban that comes later than this after the last one isn't a repetition.</summary>
    private static readonly TimeSpan RepetitionPeriod = TimeSpan.FromDays(1);

    /// <summary>How long after a ban or an excuse a player can be excused again.</summary>
    private static readonly TimeSpan BetweenExcuses = TimeSpan.FromMinutes(10);

    /// <summary>Records a ban.</summary>
    /// <param name="canBeExcused">Whether the player can be excused from it immediately.</param>
    /// <returns>How many repetitions there have been, or 0 for a first ban.</returns>
    public static int AddBan(CloudSession session, string player, bool canBeExcused)
    {
        var time = session.Now.ToDateTime();
        // Excuses are only possible some time after the last ban, so record this one as if that time had already passed.
        if (canBeExcused) time -= BetweenExcuses;
        return session.Query(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({AccountPlayers.AccountOfPlayer}, 0, $1)
            ON CONFLICT (account) DO UPDATE SET
                count = CASE WHEN excluded.at - idlers.at < {RepetitionPeriod.Ticks} THEN idlers.count + 1 ELSE 0 END,
                at = excluded.at
            RETURNING count
            """,
            static row => row.GetInt32(0), player, time.Ticks)[0];
    }

    /// <summary>Records an excuse. Returns false if the last ban or excuse was too recent for one.</summary>
    public static bool TryAddExcuse(CloudSession session, string player) =>
        session.Execute(
            $"""
            INSERT INTO idlers (account, count, at) VALUES ({AccountPlayers.AccountOfPlayer}, {NoRecentBan}, $1)
            ON CONFLICT (account) DO UPDATE SET
                count = CASE WHEN excluded.at - idlers.at < {RepetitionPeriod.Ticks} THEN idlers.count ELSE {NoRecentBan} END,
                at = excluded.at
            WHERE abs(excluded.at - idlers.at) >= {BetweenExcuses.Ticks}
            """,
            player, session.Now.ToDateTime().Ticks) > 0;
}
