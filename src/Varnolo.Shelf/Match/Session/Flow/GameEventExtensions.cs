using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>Members of <see cref="GameEvent"/> that the game doesn't use.</summary>
public static class GameEventExtensions
{
    extension(GameEvent gameEvent)
    {
        /// <summary>Whether the player can play with friends, but hasn't been told yet.</summary>
        public bool IsFirstTimePwfUnlock => gameEvent.Popups.FindUnlocks().Contains(PopupMenu.PwfUnlock);

        /// <summary>Whether the player can play against strangers, but hasn't been told yet.</summary>
        public bool ShouldShowPvpUnlockPopup => gameEvent.Popups.FindUnlocks().Contains(PopupMenu.PvpUnlock);

        /// <summary>Sets the stars of a level without a match.</summary>
        /// <param name="rank">A level's rank is its number of stars.</param>
        public void UpdateChallengerRank(int level, Rank rank) => gameEvent.PlayerState.Progress.SetLevelResult(level, stars: (int)rank);

        /// <summary>Sets the stars of a level without a match, and unlocks the next one.</summary>
        public void UpdatePlayerProgress(int level, Rank rank)
        {
            gameEvent.UpdateChallengerRank(level, rank);
            if (gameEvent.Settlement.TryUnlockNextLevel(level)) SagaManagerEventSystem.RaiseMainSagaLevelUp();
        }
    }
}
