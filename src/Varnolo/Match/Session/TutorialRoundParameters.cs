using Newtonsoft.Json;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Levels;

namespace Varnolo.Match.Session;

/// <summary>A round of a lesson's match, as the table of lessons describes it.</summary>
public sealed class TutorialRoundParameters
{
    private const int PitsPerSide = 6;

    [JsonProperty("playerSlotStones")] public int[]? PlayerSlotStones { get; init; }
    [JsonProperty("opponentSlotStones")] public int[]? OpponentSlotStones { get; init; }
    [JsonProperty("playerHomeStones")] public int PlayerHomeStones { get; init; }
    [JsonProperty("opponentHomeStones")] public int OpponentHomeStones { get; init; }

    /// <summary>If set, used instead of the stone counts for each side.</summary>
    [JsonProperty("boardLayout")] public TutorialBoardLayoutData? BoardLayout { get; init; }
    [JsonProperty("targetScore")] public int TargetScore { get; init; }
    [JsonProperty("roundModifiers")] public List<TutorialRoundModifierData>? RoundModifiers { get; init; }

    /// <summary>Whether the round can start. It needs either a complete layout or stones on both sides.</summary>
    internal bool IsPlayable => BoardLayout != null || (HasStones(PlayerSlotStones) && HasStones(OpponentSlotStones));

    internal RoundParameters ConvertToRoundParameters() => new()
    {
        BoardLayout = BoardLayoutConfigItem.ConvertToBoardLayout(BoardLayout?.SlotStoneCounts ?? GetStoneCounts(), "of a tutorial"),
        TargetScore = TargetScore,
        RoundModifiers = [.. (RoundModifiers ?? []).Select(static modifier => modifier.ConvertToRoundModifier()).OfType<RoundModifier>()],
    };

    private int[] GetStoneCounts() => [.. GetSideStones(PlayerSlotStones), PlayerHomeStones, .. GetSideStones(OpponentSlotStones), OpponentHomeStones];

    private static bool HasStones(int[]? side) => GetSideStones(side).Any(static count => count > 0);

    /// <summary>Returns the number of stones in each pit of a side. A side with the wrong number of pits is empty.</summary>
    private static int[] GetSideStones(int[]? stones) => stones?.Length == PitsPerSide ? stones : new int[PitsPerSide];
}

public sealed class TutorialBoardLayoutData
{
    [JsonProperty("slotStoneCounts")] public int[]? SlotStoneCounts { get; init; }
    [JsonProperty("type")] public string? Type { get; init; }
}

/// <summary>The opponent in a round of a lesson.</summary>
public sealed class TutorialRoundModifierData
{
    [JsonProperty("name")] public string? Name { get; init; }
    [JsonProperty("modifierConfig")] public TutorialAIConfigData? ModifierConfig { get; init; }

    /// <summary>Returns the settings for the opponent's bot. Other modifiers aren't supported, so the result is null for them.</summary>
    internal RoundModifier? ConvertToRoundModifier() => Name == RoundModifierType.AI && ModifierConfig != null
        ? new() { Name = Name, ModifierConfig = ModifierConfig.ConvertToAIConfig() }
        : null;
}

/// <summary>How the opponent's bot plays. The fields have the same names and meanings as in <see cref="AIConfig"/>.</summary>
public sealed class TutorialAIConfigData
{
    [JsonProperty("minimumWaitSeconds")] public int MinimumWaitSeconds { get; init; }
    [JsonProperty("maximumWaitSeconds")] public int MaximumWaitSeconds { get; init; }
    [JsonProperty("thinkingBufferSeconds")] public float ThinkingBufferSeconds { get; init; }
    [JsonProperty("searchDepthOverride")] public int SearchDepthOverride { get; init; }
    [JsonProperty("botProfile")] public string? BotProfile { get; init; }
    [JsonProperty("minBotDifficulty")] public int MinBotDifficulty { get; init; }
    [JsonProperty("maxBotDifficulty")] public int MaxBotDifficulty { get; init; }
    [JsonProperty("keepPlayingDifficultyDecrease")] public int KeepPlayingDifficultyDecrease { get; init; }
    [JsonProperty("boostUsageDifficultyDecrease")] public int BoostUsageDifficultyDecrease { get; init; }
    [JsonProperty("moveFilterConfigs")] public List<TutorialMoveFilterConfigData>? MoveFilterConfigs { get; init; }

    internal AIConfig ConvertToAIConfig() => new()
    {
        MinimumWaitSeconds = MinimumWaitSeconds,
        MaximumWaitSeconds = MaximumWaitSeconds,
        ThinkingBufferSeconds = ThinkingBufferSeconds,
        SearchDepthOverride = SearchDepthOverride,
        BotProfile = BotProfile,
        MinBotDifficulty = MinBotDifficulty,
        MaxBotDifficulty = MaxBotDifficulty,
        KeepPlayingDifficultyDecrease = KeepPlayingDifficultyDecrease,
        BoostUsageDifficultyDecrease = BoostUsageDifficultyDecrease,
        MoveFilterConfigs = [.. (MoveFilterConfigs ?? []).Select(static filter => filter.ConvertToFilterConfig()).OfType<IFilterConfig>()],
    };
}

/// <summary>How well the bot plays. The fields have the same names and meanings as in <see cref="LegacySkillFilterData"/>.</summary>
public sealed class TutorialMoveFilterConfigData
{
    /// <summary>One of <see cref="MoveFilterType"/>.</summary>
    [JsonProperty("filterType")] public string? FilterType { get; init; }
    [JsonProperty("baseDifficultyPercentile")] public float BaseDifficultyPercentile { get; init; }
    [JsonProperty("boostThreshold")] public float BoostThreshold { get; init; }
    [JsonProperty("lossThreshold")] public float LossThreshold { get; init; }
    [JsonProperty("lossDifficultyBonus")] public float LossDifficultyBonus { get; init; }

    internal IFilterConfig? ConvertToFilterConfig() => FilterType switch
    {
        MoveFilterType.LegacySkillDifficulty => new LegacySkillFilterData
        {
            BaseDifficultyPercentile = BaseDifficultyPercentile, BoostThreshold = BoostThreshold, LossThreshold = LossThreshold,
            LossDifficultyBonus = LossDifficultyBonus,
        },
        MoveFilterType.Random => new RandomConfig(),
        _ => null,
    };
}
