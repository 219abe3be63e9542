using Varnolo.Match.Duels;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Until when accounts can't be matched with strangers, because they are banned or in a match.</summary>
internal static class MatchmakingPauses
{
    private static readonly TimeSpan MaxMatchDuration = TimeSpan.FromMinutes(15);

    /// <summary>The longest possible pause. One that ends later was recorded while the cloud's clock was ahead, and is ignored.</summary>
    private static readonly TimeSpan MaxDuration = MatchmakingBans.MaxDuration;

    /// <summary>Begins a pause of the player's account, unless it already has one that ends later.</summary>
    public static void Begin(CloudSession session, string player, TimeSpan duration)
    {
        var now = session.Now.ToDateTime();
        session.Execute(
            $"""
            INSERT INTO rests (account, until) VALUES ({AccountPlayers.AccountOfPlayer}, $1)
            ON CONFLICT (account) DO UPDATE SET until = excluded.until WHERE rests.until < excluded.until OR rests.until > $2
            """,
            player, (now + duration).Ticks, (now + MaxDuration).Ticks);
    }

    /// <summary>Keeps both players from being matched with anybody else during a match against each other.</summary>
    public static void BeginForMatch(CloudSession session, DuelTerms terms)
    {
        foreach (var player in CloudMatch.OrderForChanges(terms.Players)) Begin(session, player, MaxMatchDuration);
    }

    /// <summary>Ends a match's own pause. A ban that has replaced it ends at another time, and stays.</summary>
    /// <param name="openedAt">When the match was created.</param>
    public static void EndForMatch(CloudSession session, string player, DateTime openedAt) =>
        session.Execute(
            $"UPDATE rests SET until = 0 WHERE account = {AccountPlayers.AccountOfPlayer} AND until = $1", player, (openedAt + MaxMatchDuration).Ticks);

    /// <summary>Ends the account's pause if no more than this time is left.</summary>
    public static void EndIfShort(CloudSession session, string player, TimeSpan maxTimeLeft) =>
        session.Execute(
            $"UPDATE rests SET until = 0 WHERE account = {AccountPlayers.AccountOfPlayer} AND until <= $1",
            player, (session.Now.ToDateTime() + maxTimeLeft).Ticks);

    /// <summary>The end of the account's pause. It's in the past if the player can be matched.</summary>
    public static DateTime FindEnd(CloudSession session, string player)
    {
        var latestPossibleEnd = session.Now.ToDateTime() + MaxDuration;
        var ends = session.Query(
            $"SELECT until FROM rests WHERE account = {AccountPlayers.AccountOfPlayer} AND until <= $1",
            static row => row.GetInt64(0), player, latestPossibleEnd.Ticks);
        return new(ends.FirstOrDefault(), DateTimeKind.Utc);
    }
}
