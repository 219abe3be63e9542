using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Ai;

/// <summary>How one side's bot plays one round.</summary>
public sealed class AIConfig : RoundModifierConfig
{
    public string? Type { get; set; }

    /// <summary>The pause before an easy move.</summary>
    public float MinimumWaitSeconds { get; set; }

    /// <summary>The pause before a hard move, and the maximum time to think.</summary>
    public float MaximumWaitSeconds { get; set; }

    /// <summary>How many seconds before the end of its turn the bot must stop waiting.</summary>
    public float ThinkingBufferSeconds { get; set; }

    /// <summary>Replaces the search depth of the bot's profile.</summary>
    public int? SearchDepthOverride { get; set; }

    public string? BotProfile { get; set; }
    public int MinBotDifficulty { get; set; }
    public int MaxBotDifficulty { get; set; }

    /// <summary>How much weaker the bot gets when its opponent plays on after losing a round.</summary>
    public int KeepPlayingDifficultyDecrease { get; set; }

    /// <summary>How much weaker the bot gets when its opponent uses a boost.</summary>
    public int BoostUsageDifficultyDecrease { get; set; }

    /// <summary>The filters that choose among the ranked moves, in order.</summary>
    public List<IFilterConfig>? MoveFilterConfigs { get; set; }

    internal LegacySkillFilterData? SkillFilter =>
        MoveFilterConfigs?.Find(static filter => filter.FilterType == MoveFilterType.LegacySkillDifficulty) as LegacySkillFilterData;
}
