using Varnolo.Players.Profiles;

namespace Varnolo.Match.Session.Sagas;

/// <summary>Members of <see cref="Saga"/> and <see cref="CharacterNodeManager"/> that the game doesn't use. A challenger is the opponent at a level.</summary>
public static class SagaExtensions
{
    extension(Saga saga)
    {
        /// <summary>The number of bosses that the player has reached.</summary>
        public int CurrentBossLevel => saga.CurrentChallengerLevel / Saga.LevelsPerBoss;
    }

    extension(CharacterNodeManager levels)
    {
        public CharacterProfile CurrentChallenger => levels.GetCharacterAtLevel(levels.CurrentChallengerLevel);

        /// <summary>Returns the stars that the player has earned in a level, or 0 if they haven't won it yet.</summary>
        public int GetChallengerBestRank(int level) => levels.GetStars(level);

        public bool IsUnlocked(int level) => levels.SagaProgressionFacade.IsLevelPlayable(level);

        public bool IsBossChestUnlocked(int bossLevel) => levels.CharacterNodeProgressSet!.IsBossChestUnlocked(bossLevel);

        public bool IsChallengersComplete() => levels.CharacterNodeProgressSet!.IsChallengersComplete();
    }
}
