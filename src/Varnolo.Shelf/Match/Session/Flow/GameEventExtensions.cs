using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Navigation;

namespace Varnolo.Match.Session.Flow;

/// <summary>Members of <see cref="GameEvent"/> that the game doesn't use, and other names for those that it does.</summary>
public static class GameEventExtensions
{
    extension(GameEvent gameEvent)
    {
        /// <summary>Whether the player can play with friends, but hasn't been told yet.</summary>
        public bool IsFirstTimePwfUnlock => gameEvent.Popups.FindUnlocks().Contains(PopupMenu.PwfUnlock);

        /// <summary>Whether the player can play against strangers, but hasn't been told yet.</summary>
        public bool ShouldShowPvpUnlockPopup => gameEvent.Popups.FindUnlocks().Contains(PopupMenu.PvpUnlock);

        /// <summary>Continues after a won level: with the map or the next level. Doesn't claim or unlock anything for a tutorial.</summary>
        public void ClaimTutorialUnlock() => gameEvent.ContinueAfterWin();

        public void SagaNextGame() => gameEvent.OpenMapOrStartNextLevel();

        public void NextSagaChallenger() => gameEvent.StartNextLevel();

        public void ScheduleSave() => gameEvent.PlayerState.ScheduleSave();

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
