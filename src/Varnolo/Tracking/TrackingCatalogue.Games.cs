using Event = Varnolo.Tracking.Constants.Events;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

public static partial class TrackingCatalogue
{
    extension(ITrackingManager tracking)
    {
        /// <summary>Reports that the player is looking for an online opponent.</summary>
        public void LogPvpFindMatch() => tracking.Log(Event.GameInitiate, static player =>
        [
            (Parameter.GameCount, player.OnlineMatchesPlayed),
            (Parameter.PerkEquipped, player.PerkEquipped),
            (Parameter.GameMode, "pvp"),
            (Parameter.IsInfiniteLives, player.HasInfiniteLives),
        ]);

        public void LogOutOfLives() => tracking.Log(Event.OutOfLives, static player => [(Parameter.IsInfiniteLives, player.HasInfiniteLives)]);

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
            tracking.Log(Event.RoundFinish, player => tracking.Level.DescribeRound(isRoundWinner, player.PerkEquipped));
    }
}
