using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>How one side's bot plays one round.</summary>
public sealed class AIConfig : RoundModifierConfig
{
    public string? Type { get; set; }

    /// <summary>The pause before an easy move.</summary>
    public float MinimumWaitSeconds { get; set; }

    /// <summary>The pause before a hard one, and the longest thinking.</summary>
    public float MaximumWaitSeconds { get; set; }

    /// <summary>What is left of a turn's time in any case.</summary>
    public float ThinkingBufferSeconds { get; set; }

    /// <summary>The search depth in place of the profile's own.</summary>
    public int? SearchDepthOverride { get; set; }

    public string? BotProfile { get; set; }
    public int MinBotDifficulty { get; set; }
    public int MaxBotDifficulty { get; set; }

    /// <summary>How much weaker the bot gets when its opponent goes on after a lost round.</summary>
    public int KeepPlayingDifficultyDecrease { get; set; }

    /// <summary>How much weaker the bot gets when its opponent uses a boost.</summary>
    public int BoostUsageDifficultyDecrease { get; set; }

    /// <summary>What chooses among the ranked moves, in this order.</summary>
    public List<IFilterConfig>? MoveFilterConfigs { get; set; }

    internal LegacySkillFilterData? SkillFilter =>
        MoveFilterConfigs?.Find(static filter => filter.FilterType == MoveFilterType.LegacySkillDifficulty) as LegacySkillFilterData;
}
