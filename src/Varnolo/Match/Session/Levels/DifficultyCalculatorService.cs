using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.Loadouts;

namespace Varnolo.Match.Session.Levels;

/// <summary>
/// Makes levels harder for players who are winning, and easier for players who are losing. An opponent's skill is a percentage: at 100, they always play the
/// best move. The tables call it difficulty or percentile.
/// </summary>
public sealed partial class DifficultyCalculatorService() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IResponsiveWinDifficultyConfigProvider WinDifficulty { get; }
    [Injected] private partial IResponsiveLoseDifficultyConfigProvider LoseDifficulty { get; }
    [Injected] private partial ILegacySkillDifficultyFilterConfigProvider SkillDifficulties { get; }
    [Injected] private partial PlayerState PlayerState { get; }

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

    /// <summary>Creates the filters that decide which of their possible moves the opponent plays.</summary>
    public List<IFilterConfig> CreateMoveFilterConfigs(AIDifficultyConfigItem difficulty, int level) =>
        [.. (difficulty.Filters ?? []).Select(type => CreateFilterConfig(type, difficulty, level)).OfType<IFilterConfig>()];

    protected override Task OnInitialize() => Task.CompletedTask;

    /// <summary>Returns the range of the opponent's skill. It's easier for players who have tried the level many times.</summary>
    internal (float Min, float Max) FindSkillRange(AIDifficultyConfigItem difficulty, int level)
    {
        // The threshold in the table is compared with all attempts, because the player has lost nearly all of them.
        var attempts = CountAttempts(level);
        var easierRange = difficulty.DifficultyOverrides?.FindLast(row => row.LossCountThreshold <= attempts);
        if (easierRange != null) return (easierRange.MinBotDifficulty, easierRange.MaxBotDifficulty);
        return (difficulty.MinBotDifficulty, difficulty.MaxBotDifficulty);
    }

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
        var (minSkill, maxSkill) = FindSkillRange(difficulty, level);
        var normalSkill = difficulty.MinBotDifficulty;
        var thresholds = SkillDifficulties.GetLegacySkillDifficultyFilterConfig(difficulty.LegacySkillDifficultyId);
        return new LegacySkillFilterData
        {
            BaseDifficultyPercentile = AdjustSkill(minSkill, normalSkill, level),
            // The further the skill has been reduced, the more often the bot makes a mistake.
            TunedPercentile = normalSkill,
            DifficultySpread = maxSkill - minSkill,
            BoostThreshold = thresholds.BoostThreshold,
            LossThreshold = thresholds.LossThreshold,
            LossDifficultyBonus = thresholds.LossDifficultyBonus,
        };
    }

    /// <summary>Raises or reduces the skill after the player's last results.</summary>
    private float AdjustSkill(float skill, float normalSkill, int level)
    {
        var adjustedSkill = Math.Max(0, skill + GetFactors(level).DifficultyChange);
        if (adjustedSkill >= normalSkill || !Saga.IsBoss(level)) return adjustedSkill;
        // A boss plays three rounds and makes more mistakes in each of them, so half the reduction is enough.
        return (adjustedSkill + normalSkill) / 2;
    }
}
