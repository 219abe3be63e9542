using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Loadouts;

namespace Varnolo.Match.Session.Levels;

/// <summary>Makes levels harder for players who are winning, and easier for players who are losing.</summary>
public sealed partial class DifficultyCalculatorService() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IResponsiveWinDifficultyConfigProvider WinDifficulty { get; }
    [Injected] private partial IResponsiveLoseDifficultyConfigProvider LoseDifficulty { get; }
    [Injected] private partial ILegacySkillDifficultyFilterConfigProvider SkillDifficulties { get; }
    [Injected] private partial PlayerState PlayerState { get; }

    /// <summary>Returns the change to the opponent's boosts: the number of extra boosts or, if negative, of boost kinds to take away.</summary>
    public int CalculateBoosterModifier(int level) => GetFactors(level).BoosterChange;

    public float CalculateStartingChanceMultiplier(int level) => GetFactors(level).StartingChanceMultiplier;

    public int CalculateLookaheadIncrease(int level) => GetFactors(level).LookaheadIncrease;

    /// <summary>
    /// Returns how the last matches affect the next one. If only losing streaks are taken into account, a winning streak changes nothing.
    /// </summary>
    public ResponsiveDifficultyFactors GetFactors(int level)
    {
        var wins = PlayerState.Streaks.WinStreak;
        var losses = PlayerState.Streaks.LoseStreak;
        var factors = FindFactors(wins, losses, level) ?? ResponsiveDifficultyFactors.None;
        if (factors != ResponsiveDifficultyFactors.None)
            Log.Info($"[DifficultyCalculatorService] Adjusted level {level} after {wins} wins and {losses} losses in a row: {factors}");
        return factors;
    }

    /// <summary>Returns the opponent's minimum skill in percent: 100 plays the best moves. It's also called difficulty or percentile.</summary>
    public float CalculateBaseDifficultyPercentile(AIDifficultyConfigItem difficulty, int level)
    {
        var minSkill = FindSkillRange(difficulty, level).Min + GetFactors(level).DifficultyChange;
        return Math.Max(0, minSkill);
    }

    /// <summary>Returns the range of the opponent's skill. It's easier for players who have tried the level many times.</summary>
    private (float Min, float Max) FindSkillRange(AIDifficultyConfigItem difficulty, int level)
    {
        // The threshold in the table is compared with all attempts, because the player has lost nearly all of them.
        var attempts = CountAttempts(level);
        var easierRange = difficulty.DifficultyOverrides?.FindLast(row => row.LossCountThreshold <= attempts);
        if (easierRange != null) return (easierRange.MinBotDifficulty, easierRange.MaxBotDifficulty);
        return (difficulty.MinBotDifficulty, difficulty.MaxBotDifficulty);
    }

    public List<IFilterConfig> CreateMoveFilterConfigs(AIDifficultyConfigItem difficulty, int level) =>
        [.. (difficulty.Filters ?? []).Select(type => CreateFilterConfig(type, difficulty, level)).OfType<IFilterConfig>()];

    /// <summary>Returns the number of times that the player has played the level.</summary>
    public int CountAttempts(int level) => PlayerState.GetAttempts(level) ?? 0;

    /// <summary>Returns a copy of the opponent's boosts with some added or taken away.</summary>
    /// <param name="change">A positive number adds as many boosts of random kinds. A negative number takes away as many kinds, starting with the last.</param>
    public static List<BoostData> ChangeBoosts(IReadOnlyList<BoostData> boosts, int change)
    {
        var removedKinds = Math.Max(0, -change);
        List<BoostData> changed = [.. boosts.SkipLast(removedKinds)];
        if (changed.Count == 0) return changed;
        for (var added = 0; added < change; added++)
        {
            var index = ThreadSafeRandom.Next(changed.Count);
            changed[index] = changed[index] with { Count = changed[index].Count + 1 };
        }
        return changed;
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private ResponsiveDifficultyFactors? FindFactors(int wins, int losses, int level)
    {
        if (wins != 0) return Features.GetFeatureState("ResponsiveWinDifficulty") ? WinDifficulty.GetFactors(wins, level) : null;
        return Features.GetFeatureState("ResponsiveLoseDifficulty") ? LoseDifficulty.GetFactors(losses, level) : null;
    }

    private IFilterConfig? CreateFilterConfig(string type, AIDifficultyConfigItem difficulty, int level)
    {
        switch (type)
        {
            case MoveFilterType.Random:
                return new RandomConfig();
            case MoveFilterType.LegacySkillDifficulty when string.IsNullOrEmpty(difficulty.LegacySkillDifficultyId):
                return new LegacySkillFilterData();
            case MoveFilterType.LegacySkillDifficulty:
                return CreateSkillFilter(difficulty, level);
            default:
                Log.Warning($"[DifficultyCalculatorService] Unknown filter type: {type}");
                return null;
        }
    }

    private LegacySkillFilterData CreateSkillFilter(AIDifficultyConfigItem difficulty, int level)
    {
        var (min, max) = FindSkillRange(difficulty, level);
        var thresholds = SkillDifficulties.GetLegacySkillDifficultyFilterConfig(difficulty.LegacySkillDifficultyId);
        var normalSkill = difficulty.MinBotDifficulty;
        var adjustedSkill = CalculateBaseDifficultyPercentile(difficulty, level);
        var isEasier = adjustedSkill < normalSkill;
        // A boss plays three rounds and makes more mistakes in each of them, so half the reduction is enough.
        if (isEasier && Saga.IsBoss(level)) adjustedSkill = (adjustedSkill + normalSkill) / 2;
        return new LegacySkillFilterData
        {
            BaseDifficultyPercentile = adjustedSkill,
            // The further the skill has been reduced, the more often the bot makes a mistake.
            TunedPercentile = normalSkill,
            DifficultySpread = max - min,
            BoostThreshold = thresholds.BoostThreshold,
            LossThreshold = thresholds.LossThreshold,
            LossDifficultyBonus = thresholds.LossDifficultyBonus,
        };
    }
}
