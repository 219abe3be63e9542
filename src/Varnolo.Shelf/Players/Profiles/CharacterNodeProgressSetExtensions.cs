namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="CharacterNodeProgressSet"/> that the game doesn't use.</summary>
internal static class CharacterNodeProgressSetExtensions
{
    private const int FirstLevel = 1;

    extension(CharacterNodeProgressSet characterNodeProgressSet)
    {
        /// <summary>Returns the progress on the highest unlocked level. If there is none yet, unlocks level 1 first.</summary>
        public CharacterNodeProgress GetCurrentChallenger()
        {
            var unlockedLevels = characterNodeProgressSet.ChallengerRanks;
            if (unlockedLevels.Count == 0) characterNodeProgressSet.UnlockChallenger(FirstLevel);
            return unlockedLevels.MaxBy(static progress => progress.Level)!;
        }

        /// <summary>Returns the progress on a level, or an empty record if it was never unlocked.</summary>
        public CharacterNodeProgress GetChallengerProgress(int level) =>
            characterNodeProgressSet.ChallengerRanks.Find(progress => progress.Level == level) ?? new();

        public bool IsLevelCompleted(int level)
        {
            var highestLevel = characterNodeProgressSet.ChallengerRanks.MaxBy(static progress => progress.Level)?.Level ?? FirstLevel;
            return level < highestLevel;
        }

        public bool IsIntroduced(int bossLevel) => characterNodeProgressSet.IntroducedBosses >= bossLevel;

        public int GetNumberOfTimesPlayed() => characterNodeProgressSet.ChallengerRanks.Sum(static progress => progress.NumberOfTimesPlayed);
    }
}
