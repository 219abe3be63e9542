using E = Varnolo.Tracking.Constants.Events;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    extension(ITrackingManager tracking)
    {
        /// <summary>Reports that the player is looking for an online opponent.</summary>
        public void LogPvpFindMatch() => tracking.Log(E.GameInitiate, static player =>
        [
            (P.GameCount, player.OnlineMatchesPlayed),
            (P.PerkEquipped, player.PerkEquipped),
            (P.GameMode, "pvp"),
            (P.IsInfiniteLives, player.HasInfiniteLives),
        ]);

        public void LogSinglePlayerMatchStart(bool isEvent, int level)
        {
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
                (P.BoostsActivated, Counts(boostsUsed)),
                (P.GameScore, points),
                (P.FirstMoveIf, 1),
                (P.GameMode, ModeOf(isEvent)),
                (P.StarsGained, starsGained),
                (P.MapLevel, level),
            ]);

        public void LogMultiplayerMatchFinish(
            string? matchId, bool firstMove, bool win, int coinsEarned, int perkUsedCount, IReadOnlyDictionary<string, int> boostsUsed) =>
            tracking.Log(E.GameFinish, player =>
            [
                (P.GameId, matchId),
                (P.GameCount, player.OnlineMatchesPlayed),
                (P.GameOutcome, win ? "win" : "loss"),
                (P.PerkEquipped, player.PerkEquipped),
                (P.PerkActivatedCount, perkUsedCount),
                (P.BoostsActivated, Counts(boostsUsed)),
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
                (P.BoostsActivated, Counts(boostsUsed)),
                (P.GameScore, points),
                (P.FirstMoveIf, 1),
                (P.GameMode, ModeOf(isEvent)),
                (P.MapLevel, level),
            ]);

        public void LogMultiplayerMatchQuit(string? matchId, bool firstMove, long matchDuration, IReadOnlyDictionary<string, int> boostsUsed) =>
            tracking.Log(E.GameQuit, player =>
            [
                (P.GameId, matchId),
                (P.GameCount, player.OnlineMatchesPlayed),
                (P.GameDurationS, matchDuration),
                (P.PerkEquipped, player.PerkEquipped),
                (P.BoostsActivated, Counts(boostsUsed)),
                (P.GameScore, 0),
                (P.FirstMoveIf, firstMove),
                (P.GameMode, "pvp"),
                (P.MapLevel, 0),
            ]);

        public void LogOutOfLives() => tracking.Log(E.OutOfLives, static player => [(P.IsInfiniteLives, player.HasInfiniteLives)]);

        /// <param name="gameType">The name of the game's type, for example "Saga".</param>
        public void StartLevelTracking(string? gameId, string gameType, bool isRoundBased) => tracking.Level.Start(gameId, gameType, isRoundBased);

        public void TrackKeepPlayingUsingRV() => tracking.Level.KeptPlayingUsingRv = true;

        public void TrackKeepPlayingUsingGems() => tracking.Level.KeptPlayingUsingGems = true;

        /// <summary>Counts a move in which a side has sown stones.</summary>
        /// <param name="storeCount">The number of stones in that side's store after the move.</param>
        public void TrackMove(bool isLocalPlayer, int storeCount) => tracking.Level.CountMove(isLocalPlayer, storeCount);

        public void TrackRoundScore(bool isLocalPlayer, int storeCount) => tracking.Level.RecordScore(isLocalPlayer, storeCount);

        /// <summary>Reports the end of a round and starts counting the next one.</summary>
        /// <param name="currentRound">Not used, because <see cref="ITrackingManager.Level"/> counts the rounds itself.</param>
        /// <param name="isRoundWinner">Whether the local player has won the round.</param>
        public void TrackRound(int currentRound, bool isRoundWinner)
        {
            tracking.LogRoundFinished(isRoundWinner);
            tracking.Level.StartNextRound();
        }

        public void LogRoundFinished(bool isRoundWinner) =>
            tracking.Log(E.RoundFinish, player => tracking.Level.Report(isRoundWinner, player.PerkEquipped));
    }

    private static string ModeOf(bool isEvent) => isEvent ? "streak" : "saga";
}
