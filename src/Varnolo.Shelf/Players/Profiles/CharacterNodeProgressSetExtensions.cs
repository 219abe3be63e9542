namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="CharacterNodeProgressSet"/> that the game doesn't use.</summary>
internal static class CharacterNodeProgressSetExtensions
{
    private const int FirstLevel = 1;

    extension(CharacterNodeProgressSet characterNodeProgressSet)
    {
        // Former names. A "challenger" is a level, because each level has one opponent.
        public List<CharacterNodeProgress> ChallengerRanks => characterNodeProgressSet.UnlockedLevels;
        public int OpenedBossChests => characterNodeProgressSet.HighestOpenedBossChest;
        public int IntroducedBosses => characterNodeProgressSet.HighestIntroducedBoss;
        public void UnlockChallenger(int level) => characterNodeProgressSet.UnlockLevel(level);

        /// <summary>Returns the progress on the highest unlocked level. If there is none yet, unlocks level 1 first.</summary>
        public CharacterNodeProgress GetCurrentChallenger()
        {
            var unlockedLevels = characterNodeProgressSet.UnlockedLevels;
            if (unlockedLevels.Count == 0) characterNodeProgressSet.UnlockLevel(FirstLevel);
            return unlockedLevels.MaxBy(static progress => progress.Level)!;
        }

        /// <summary>Returns the progress on a level, or an empty record if it was never unlocked.</summary>
        public CharacterNodeProgress GetChallengerProgress(int level) => characterNodeProgressSet.FindProgress(level) ?? new();

        public bool IsLevelCompleted(int level)
        {
            var highestLevel = characterNodeProgressSet.UnlockedLevels.MaxBy(static progress => progress.Level)?.Level ?? FirstLevel;
            return level < highestLevel;
        }

        /// <summary>Whether the player has played all levels that they have unlocked.</summary>
        public bool IsChallengersComplete()
        {
            if (characterNodeProgressSet.UnlockedLevels.MaxBy(static progress => progress.Level) is not { } current) return false;
            // Levels are unlocked one by one, so all levels below the current one have been played.
            var playedCount = current.NumberOfTimesPlayed > 0 ? current.Level : current.Level - 1;
            var unlockedCount = characterNodeProgressSet.UnlockedLevels.Count;
            return playedCount >= unlockedCount;
        }

        /// <summary>Whether the player has opened the boss's chest.</summary>
        public bool IsBossChestUnlocked(int bossLevel) => characterNodeProgressSet.HighestOpenedBossChest >= bossLevel;

        public bool IsIntroduced(int bossLevel) => characterNodeProgressSet.HighestIntroducedBoss >= bossLevel;

        public int GetNumberOfTimesPlayed() => characterNodeProgressSet.UnlockedLevels.Sum(static progress => progress.NumberOfTimesPlayed);
    }
}
