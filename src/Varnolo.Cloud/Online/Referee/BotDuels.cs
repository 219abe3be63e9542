using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Duels against bots have no referee, so the cloud trusts the game's result, but limits how often a player can win.</summary>
internal static class BotDuels
{
    private const string Change = "change", Trophies = "trophies";

    // The shortest possible time between two wins, including the time to open the board. Not even the best players are faster.
    private static readonly TimeSpan MinDuelDuration = TimeSpan.FromSeconds(60);

    /// <summary>Lets a game that was offline report up to five wins at once.</summary>
    private static readonly TimeSpan MaxBacklog = 5 * MinDuelDuration;

    public static object Settle(CloudSession session, string player, string matchId, IReadOnlyDictionary<string, object?> request)
    {
        if (request.GetValueOrDefault("isWon") is not bool isWon)
            throw new CloudException(CloudError.InvalidArgument, "The request does not say whether the player won");
        var opponentTrophies = (int)Math.Clamp(request.GetValueOrDefault("opponentTrophies") as long? ?? 0, 0, 100_000);
        var cards = new CardTable(session);
        var leagues = Leagues.Read(session);
        var now = session.Now.ToDateTime();
        // Don't record a duel for an unknown player. They may be moving here from another cloud, and the trophies they bring will already include this duel.
        if (cards.FindTrophies(player) is not { } trophiesBefore) throw new CloudException(CloudError.NotFound, "The player is not known yet");
        var last = session.Query(
                "SELECT match, change, at FROM bot_duels WHERE player = $0",
                static row => (Match: row.GetString(0), Change: row.GetInt32(1), At: row.GetInt64(2)),
                player)
            .FirstOrDefault();
        if (last.Match == matchId) return Answer(last.Change, trophiesBefore);

        // Ignore a time in the future, which was recorded while the machine's clock was ahead.
        var lastEnd = last.At > now.Ticks ? 0 : last.At;
        var end = Math.Max(lastEnd, (now - MaxBacklog).Ticks) + MinDuelDuration.Ticks;
        var isTooSoon = isWon && end > now.Ticks;
        var trophiesAfter = isTooSoon || isWon && session.IsShared && leagues.IsHighest(trophiesBefore)
            ? trophiesBefore
            : cards.Book(player, leagues.GetChange(isWon, trophiesBefore, opponentTrophies));
        session.Execute("""
            INSERT INTO bot_duels (player, match, change, at) VALUES ($0, $1, $2, $3)
            ON CONFLICT (player) DO UPDATE SET match = excluded.match, change = excluded.change, at = excluded.at
            """,
            player, matchId, trophiesAfter - trophiesBefore, isTooSoon ? last.At : Math.Min(end, now.Ticks));
        return Answer(trophiesAfter - trophiesBefore, trophiesAfter);
    }

    private static Dictionary<string, object?> Answer(int change, int trophies) => new() { [Change] = change, [Trophies] = trophies };
}
