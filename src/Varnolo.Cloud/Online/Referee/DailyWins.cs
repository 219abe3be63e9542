using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>
/// Counts how often one account beats another in a day. This stops people from earning endless trophies by playing against themselves in two
/// windows, whatever names they use.
/// </summary>
internal static class DailyWins
{
    private const int MaxRewardedWinsPerDay = 3;

    private static readonly string WinnersAccount = AccountPlayers.AccountOf("$0"), LosersAccount = AccountPlayers.AccountOf("$1");

    /// <summary>Whether the next win would still earn trophies.</summary>
    public static bool Pays(CloudSession session, string winner, string loser)
    {
        var winsToday = session.Query(
            $"SELECT count FROM wins WHERE winner = {WinnersAccount} AND loser = {LosersAccount} AND day = $2",
            static row => row.GetInt32(0), winner, loser, session.Now.ToDateTime().Date.Ticks).FirstOrDefault();
        return winsToday < MaxRewardedWinsPerDay;
    }

    /// <summary>Counts a win.</summary>
    /// <returns>Whether it earns trophies.</returns>
    public static bool Add(CloudSession session, string winner, string loser)
    {
        var winsToday = session.Query(
            $"""
            INSERT INTO wins (winner, loser, day, count) VALUES ({WinnersAccount}, {LosersAccount}, $2, 1)
            ON CONFLICT (winner, loser) DO UPDATE SET count = CASE WHEN wins.day = excluded.day THEN wins.count + 1 ELSE 1 END, day = excluded.day
            RETURNING count
            """,
            static row => row.GetInt32(0), winner, loser, session.Now.ToDateTime().Date.Ticks)[0];
        return winsToday <= MaxRewardedWinsPerDay;
    }

    /// <summary>Deletes the wins of earlier days, which no longer count.</summary>
    public static int Forget(CloudSession session) => session.Execute("DELETE FROM wins WHERE day < $0", session.Now.ToDateTime().Date.Ticks);
}
