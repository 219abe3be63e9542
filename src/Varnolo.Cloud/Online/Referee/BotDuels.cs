using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Referee;

/// <summary>Duels against bots have no referee, so the cloud trusts the game's result, but limits how often a player can win.</summary>
internal static class BotDuels
{
    private const string Change = "change", Trophies = "trophies";
    private const int MaxOpponentTrophies = 100_000;

    // The shortest possible time between two wins, including the time to open the board. Not even the best players are faster.
    private static readonly TimeSpan MinDuelDuration = TimeSpan.FromSeconds(60);

    /// <summary>How much time without duels a player can save up. A game that was offline can then report up to five wins at once.</summary>
    private static readonly TimeSpan MaxSavedTime = 5 * MinDuelDuration;

    /// <summary>The last duel that a player has reported.</summary>
    /// <param name="Match">Null if there is none.</param>
    /// <param name="Change">The change in the player's trophies.</param>
    /// <param name="UsedUntil">
    /// The end of the time that the player's duels have used up, in ticks. Each duel uses up a minute at most. The database calls this "at".
    /// </param>
    private readonly record struct SettledDuel(string? Match, int Change, long UsedUntil);

    public static object Settle(CloudSession session, string player, string matchId, IReadOnlyDictionary<string, object?> request)
    {
        if (request.GetValueOrDefault("isWon") is not bool isWon)
            throw new CloudException(CloudError.InvalidArgument, "The request does not say whether the player won");
        var claimedTrophies = request.GetValueOrDefault("opponentTrophies") as long? ?? 0;
        var opponentTrophies = (int)Math.Clamp(claimedTrophies, 0, MaxOpponentTrophies);
        var cards = new CardTable(session);
        var leagues = Leagues.Read(session);
        var now = session.Now.ToDateTime();
        // Don't record a duel for an unknown player. They may be moving here from another cloud, and the trophies they bring will already include this duel.
        if (cards.FindTrophies(player) is not { } trophiesBefore) throw new CloudException(CloudError.NotFound, "The player is not known yet");
        var last = FindLast(session, player);
        if (last.Match == matchId) return Answer(last.Change, trophiesBefore);

        var earliestEnd = FindEarliestEnd(last.UsedUntil, now);
        var isTooSoon = isWon && earliestEnd > now.Ticks;
        var isAtTop = isWon && session.IsShared && leagues.IsHighest(trophiesBefore);
        var trophiesAfter = trophiesBefore;
        if (!isTooSoon && !isAtTop) trophiesAfter = cards.AddTrophies(player, leagues.GetChange(isWon, trophiesBefore, opponentTrophies));
        var change = trophiesAfter - trophiesBefore;
        // A defeat counts however soon it comes, but uses up no time in the future.
        var usedUntil = Math.Min(earliestEnd, now.Ticks);
        // A win that came too soon is ignored, so it uses up no time.
        if (isTooSoon) usedUntil = last.UsedUntil;
        Record(session, player, new(matchId, change, usedUntil));
        return Answer(change, trophiesAfter);
    }

    /// <summary>
    /// Returns when the next duel can end at the earliest, in ticks: a minute after the time that earlier duels have used up. Of the time since then,
    /// only the last five minutes are available.
    /// </summary>
    private static long FindEarliestEnd(long usedUntil, DateTime now)
    {
        // Ignore a time in the future, which was recorded while the machine's clock was ahead.
        if (usedUntil > now.Ticks) usedUntil = 0;
        var start = Math.Max(usedUntil, (now - MaxSavedTime).Ticks);
        return start + MinDuelDuration.Ticks;
    }

    private static SettledDuel FindLast(CloudSession session, string player) =>
        session.Query(
                "SELECT match, change, at FROM bot_duels WHERE player = $0",
                static row => new SettledDuel(row.GetString(0), row.GetInt32(1), row.GetInt64(2)),
                player)
            .FirstOrDefault();

    private static void Record(CloudSession session, string player, SettledDuel duel) =>
        session.Execute("""
            INSERT INTO bot_duels (player, match, change, at) VALUES ($0, $1, $2, $3)
            ON CONFLICT (player) DO UPDATE SET match = excluded.match, change = excluded.change, at = excluded.at
            """,
            player, duel.Match, duel.Change, duel.UsedUntil);

    private static Dictionary<string, object?> Answer(int change, int trophies) => new() { [Change] = change, [Trophies] = trophies };
}
