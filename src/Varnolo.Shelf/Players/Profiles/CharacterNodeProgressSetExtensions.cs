namespace Varnolo.Players.Profiles;

/// <summary>Members of <see cref="CharacterNodeProgressSet"/> that the game doesn't use.</summary>
internal static class CharacterNodeProgressSetExtensions
{
    extension(CharacterNodeProgressSet characterNodeProgressSet)
    {
        public bool IsIntroduced(int bossLevel) => characterNodeProgressSet.IntroducedBosses >= bossLevel;

        public int GetNumberOfTimesPlayed() => characterNodeProgressSet.ChallengerRanks.Sum(static progress => progress.NumberOfTimesPlayed);
    }
}
