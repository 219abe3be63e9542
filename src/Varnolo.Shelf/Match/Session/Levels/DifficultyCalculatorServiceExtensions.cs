namespace Varnolo.Match.Session.Levels;

/// <summary>Single values of what <see cref="DifficultyCalculatorService.GetFactors"/> returns.</summary>
public static class DifficultyCalculatorServiceExtensions
{
    extension(DifficultyCalculatorService service)
    {
        /// <summary>Returns the change to the opponent's boosts: the number of extra boosts or, if negative, of boost kinds to take away.</summary>
        public int CalculateBoosterModifier(int level) => service.GetFactors(level).BoosterChange;

        public float CalculateStartingChanceMultiplier(int level) => service.GetFactors(level).StartingChanceMultiplier;

        public int CalculateLookaheadIncrease(int level) => service.GetFactors(level).LookaheadIncrease;

        /// <summary>Returns the opponent's minimum skill in percent, adjusted to the player's last results.</summary>
        public float CalculateBaseDifficultyPercentile(AIDifficultyConfigItem difficulty, int level) =>
            Math.Max(0, service.FindSkillRange(difficulty, level).Min + service.GetFactors(level).DifficultyChange);
    }
}
