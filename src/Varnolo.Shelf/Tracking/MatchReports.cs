/*
 * Builds the start, finish and quit reports of matches, with one method for single-player and one
 * for multiplayer in each case. Each method passes Log an event name and a lambda, which builds
 * the parameters from the method's arguments and the player that Log hands it. The two start
 * methods also log the session start, and do so before the match event. Single-player reports get
 * their mode from ModeOf, while multiplayer ones use "pvp" with map level 0.
 */
using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>
/// Reports the start and the end of matches. Parameters that don't apply to a mode have a fixed value there, such as 0.
/// </summary>
public static class MatchReports
{
    extension(ITrackingManager tracking)
    {
        // GameId is the text "null" here, not a null reference, and FirstMoveIf is the number 1,
        // whereas multiplayer reports send a bool. PerkEquipped comes from the player, so callers
        // don't pass it.
        public void LogSinglePlayerMatchStart(bool isEvent, int level)
        {
            // Comes first so that the session start is requested before the match event that
            // belongs to it.
            tracking.LogSessionStart();
            tracking.Log(E.GameStart, player =>
            [
                (P.GameId, "null"),
                (P.GameCount, 0),
                (P.GameLoadingTimeS, 0),
                (P.PerkEquipped, player.PerkEquipped),
                (P.FirstMoveIf, 1),
                (P.GameMode, ModeOf(isEvent)),
                (P.MapLevel, level),
            ]);
        }

        // A null matchId is passed on as it is, without the "null" text of single-player reports.
        // GameCount is the player's OnlineMatchesPlayed at the moment the lambda runs, so it
        // depends on whether the caller has already counted this match.
        public void LogMultiplayerMatchStart(string? matchId, bool firstMove)
        {
            tracking.LogSessionStart();
            tracking.Log(E.GameStart, player =>
            [
                (P.GameId, matchId),
                (P.GameCount, player.OnlineMatchesPlayed),
                (P.GameLoadingTimeS, 0),
                (P.PerkEquipped, player.PerkEquipped),
                (P.FirstMoveIf, firstMove),
                (P.GameMode, "pvp"),
                (P.MapLevel, 0),
                (P.IsInfiniteLives, player.HasInfiniteLives),
            ]);
        }

        /// <param name="boostsUsed">The number of times each boost was used, by id.</param>
        public void LogSinglePlayerMatchFinish(
            bool isEvent, int level, string? gameOutcome, int points, int perkUsedCount, IReadOnlyDictionary<string, int> boostsUsed, int starsGained) =>
            tracking.Log(E.GameFinish, player =>
            [
                (P.GameId, tracking.Level.GameId),
                (P.GameCount, 0),
                (P.GameOutcome, gameOutcome),
                (P.PerkEquipped, player.PerkEquipped),
                (P.PerkActivatedCount, perkUsedCount),
                (P.BoostsActivated, TrackingCatalogue.Counts(boostsUsed)),
                (P.GameScore, points),
                (P.FirstMoveIf, 1),
                (P.GameMode, ModeOf(isEvent)),
                (P.StarsGained, starsGained),
                (P.MapLevel, level),
            ]);

        // A life counts as lost only after a defeat without infinite lives: win = false and
        // HasInfiniteLives = false give true, while a win, or a loss with infinite lives, gives
        // false. The score and stars are fixed at 0, and the result shows in GameOutcome and
        // CoinsGained instead.
        public void LogMultiplayerMatchFinish(
            string? matchId, bool firstMove, bool win, int coinsEarned, int perkUsedCount, IReadOnlyDictionary<string, int> boostsUsed) =>
            tracking.Log(E.GameFinish, player =>
            [
                (P.GameId, matchId),
                (P.GameCount, player.OnlineMatchesPlayed),
                (P.GameOutcome, win ? "win" : "loss"),
                (P.PerkEquipped, player.PerkEquipped),
                (P.PerkActivatedCount, perkUsedCount),
                (P.BoostsActivated, TrackingCatalogue.Counts(boostsUsed)),
                (P.GameScore, 0),
                (P.FirstMoveIf, firstMove),
                (P.GameMode, "pvp"),
                (P.StarsGained, 0),
                (P.MapLevel, 0),
                (P.LivesLost, !win && !player.HasInfiniteLives),
                (P.IsInfiniteLives, player.HasInfiniteLives),
                (P.CoinsGained, coinsEarned),
            ]);

        /// <param name="matchDuration">In seconds.</param>
        public void LogSinglePlayerMatchQuit(
            bool isEvent, int level, long matchDuration, int points, int perkUsedCount, IReadOnlyDictionary<string, int> boostsUsed) =>
            tracking.Log(E.GameQuit, player =>
            [
                (P.GameId, "null"),
                (P.GameCount, 0),
                (P.GameDurationS, matchDuration),
                (P.PerkEquipped, player.PerkEquipped),
                (P.PerkActivatedCount, perkUsedCount),
                (P.BoostsActivated, TrackingCatalogue.Counts(boostsUsed)),
                (P.GameScore, points),
                (P.FirstMoveIf, 1),
                (P.GameMode, ModeOf(isEvent)),
                (P.MapLevel, level),
            ]);

        // Takes no perk count, so unlike the single-player quit report this one has no
        // PerkActivatedCount. It sends no outcome or lost life either.
        public void LogMultiplayerMatchQuit(string? matchId, bool firstMove, long matchDuration, IReadOnlyDictionary<string, int> boostsUsed) =>
            tracking.Log(E.GameQuit, player =>
            [
                (P.GameId, matchId),
                (P.GameCount, player.OnlineMatchesPlayed),
                (P.GameDurationS, matchDuration),
                (P.PerkEquipped, player.PerkEquipped),
                (P.BoostsActivated, TrackingCatalogue.Counts(boostsUsed)),
                (P.GameScore, 0),
                (P.FirstMoveIf, firstMove),
                (P.GameMode, "pvp"),
                (P.MapLevel, 0),
            ]);
    }

    /// <summary>
    /// Shared by the single-player start, finish and quit reports, so that one match has the same
    /// mode in each: "streak" for an event, otherwise "saga".
    /// </summary>
    private static string ModeOf(bool isEvent) => isEvent ? "streak" : "saga";
}
