using System.Diagnostics.CodeAnalysis;
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Match.Ai;
using Varnolo.Match.Ai.Filters;
using Varnolo.Match.Engine;
using Varnolo.Match.Session.Levels;
using Varnolo.Players.Powerups;

namespace Varnolo.Match.Session;

/// <summary>
/// The lessons that are played on the board. Each row has the steps and, if
/// needed, a board. Everything else is taken from the level's own match.
/// </summary>
public interface ITutorialConfigProvider : IRemoteConfigDataProvider<TutorialConfigData>
{
    /// <summary>Finds a lesson by its key. The parameters are a new object each time, with only the values that the row defines.</summary>
    bool TryGetTutorialMatchParametersByBoardRuleKey(string? boardRuleKey, [NotNullWhen(true)] out MatchParameters? matchParameters);
    List<string> GetAllTutorialKeys();
}

public sealed class TutorialConfigData
{
    [JsonProperty("tutorialMatches")] public List<TutorialMatchConfig>? TutorialMatches { get; init; }
}

public sealed class TutorialMatchConfig
{
    /// <summary>The key of the rule, boost or perk that the lesson teaches.</summary>
    [JsonProperty("boardRuleKey")] public string? BoardRuleKey { get; init; }
    [JsonProperty("matchParameters")] public TutorialMatchParametersData? MatchParameters { get; init; }
}

public sealed class TutorialMatchParametersData
{
    [JsonProperty("playerId")] public string? PlayerId { get; init; }
    [JsonProperty("opponentId")] public string? OpponentId { get; init; }
    [JsonProperty("startingPlayerId")] public string? StartingPlayerId { get; init; }
    [JsonProperty("gameMode")] public string? GameMode { get; init; }
    [JsonProperty("playerStoneSkin")] public string? PlayerStoneSkin { get; init; }
    [JsonProperty("opponentStoneSkin")] public string? OpponentStoneSkin { get; init; }
    [JsonProperty("boardSkin")] public string? BoardSkin { get; init; }
    [JsonProperty("playerMatchInventory")] public MatchInventory? PlayerMatchInventory { get; init; }
    [JsonProperty("opponentMatchInventory")] public MatchInventory? OpponentMatchInventory { get; init; }
    [JsonProperty("roundParameters")] public List<TutorialRoundParameters>? RoundParameters { get; init; }
    [JsonProperty("matchModifiers")] public List<TutorialMatchModifierData>? MatchModifiers { get; init; }
    [JsonProperty("drawAddStonesLayout")] public TutorialDrawAddStonesData? DrawAddStonesLayout { get; init; }
    [JsonProperty("tutorialSteps")] public List<TutorialStep>? TutorialSteps { get; init; }

    internal MatchParameters ConvertToMatchParameters()
    {
        MatchParameters match = new()
        {
            PlayerId = PlayerId,
            OpponentId = OpponentId,
            StartingPlayerId = StartingPlayerId ?? PlayerId,
            GameMode = GameMode ?? GameModeType.PvE,
            PlayerStoneSkin = PlayerStoneSkin ?? "default",
            OpponentStoneSkin = OpponentStoneSkin ?? "default",
            BoardSkin = BoardSkin ?? "default",
            PlayerMatchInventory = Copy(PlayerMatchInventory),
            OpponentMatchInventory = Copy(OpponentMatchInventory),
            RoundParameters = [.. (RoundParameters ?? []).Where(static round => round.IsPlayable).Select(static round => new RoundParameters
            {
                BoardLayout = round.ConvertToBoardLayout(),
                TargetScore = round.TargetScore,
                RoundModifiers = [.. (round.RoundModifiers ?? []).Where(static modifier => modifier is { Name: RoundModifierType.AI, ModifierConfig: not null })
                    .Select(static modifier => new RoundModifier
                    {
                        Name = RoundModifierType.AI,
                        ModifierConfig = modifier.ModifierConfig!.ConvertToAIConfig(),
                    })],
            })],
            MatchModifiers = [.. (MatchModifiers ?? []).Select(static modifier => modifier.ConvertToMatchModifier()).OfType<IMatchModifier>()],
            DrawAddStonesLayout = DrawAddStonesLayout == null ? null : TutorialDrawAddStonesData.ConvertToBoardLayout(DrawAddStonesLayout),
        };
        if (TutorialSteps is { Count: > 0 }) match.MatchModifiers.Add(new TutorialMatchModifier { TutorialSteps = [.. TutorialSteps] });
        return match;
    }

    private static MatchInventory? Copy(MatchInventory? inventory) => inventory == null ? null : new()
    {
        Items = [.. (inventory.Items ?? []).Select(static item => new MatchInventoryItem { Id = item.Id, Count = item.Count })],
    };
}

public sealed class TutorialRoundParameters
{
    [JsonProperty("playerSlotStones")] public int[]? PlayerSlotStones { get; init; }
    [JsonProperty("opponentSlotStones")] public int[]? OpponentSlotStones { get; init; }
    [JsonProperty("playerHomeStones")] public int PlayerHomeStones { get; init; }
    [JsonProperty("opponentHomeStones")] public int OpponentHomeStones { get; init; }

    /// <summary>If set, used instead of the stone counts for each side.</summary>
    [JsonProperty("boardLayout")] public TutorialBoardLayoutData? BoardLayout { get; init; }
    [JsonProperty("targetScore")] public int TargetScore { get; init; }
    [JsonProperty("roundModifiers")] public List<TutorialRoundModifierData>? RoundModifiers { get; init; }

    /// <summary>Whether the round can start. It needs either a complete layout or stones on both sides.</summary>
    internal bool IsPlayable =>
        BoardLayout != null
        || GetSideStones(PlayerSlotStones).Any(static count => count > 0) && GetSideStones(OpponentSlotStones).Any(static count => count > 0);

    internal BoardLayout ConvertToBoardLayout() => BoardLayoutConfigItem.ConvertToBoardLayout(
        BoardLayout?.SlotStoneCounts
            ?? [.. GetSideStones(PlayerSlotStones), PlayerHomeStones, .. GetSideStones(OpponentSlotStones), OpponentHomeStones],
        "of a tutorial");

    private static int[] GetSideStones(int[]? stones) => stones is { Length: 6 } ? stones : new int[6];
}

public sealed class TutorialBoardLayoutData
{
    [JsonProperty("slotStoneCounts")] public int[]? SlotStoneCounts { get; init; }
    [JsonProperty("type")] public string? Type { get; init; }
}

public sealed class TutorialRoundModifierData
{
    [JsonProperty("name")] public string? Name { get; init; }
    [JsonProperty("modifierConfig")] public TutorialAIConfigData? ModifierConfig { get; init; }
}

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

public sealed class TutorialMatchModifierData
{
    /// <summary>One of <see cref="MatchModifierType"/>. Only the five that lessons need are supported.</summary>
    [JsonProperty("matchHandlerType")] public string? MatchHandlerType { get; init; }
    [JsonProperty("playerBoostsEnabled")] public bool PlayerBoostsEnabled { get; init; }
    [JsonProperty("opponentBoostsEnabled")] public bool OpponentBoostsEnabled { get; init; }
    [JsonProperty("boostCosts")] public TutorialBoostCostData? BoostCosts { get; init; }
    [JsonProperty("enableHints")] public bool EnableHints { get; init; }
    [JsonProperty("addStonesLayout")] public TutorialDrawAddStonesData? AddStonesLayout { get; init; }
    [JsonProperty("stoneSpeedConfig")] public StoneSpeedConfig? StoneSpeedConfig { get; init; }

    internal IMatchModifier? ConvertToMatchModifier() => MatchHandlerType switch
    {
        MatchModifierType.BoostMode => new BoostModifier
        {
            PlayerBoostsEnabled = PlayerBoostsEnabled, OpponentBoostsEnabled = OpponentBoostsEnabled,
            BoostCosts = PowerUpsConfig.Instance.GetBoostCosts(BoostCosts?.ToTable()),
        },
        MatchModifierType.KeepPlaying => new KeepPlayingModifier { AddStonesLayout = TutorialDrawAddStonesData.ConvertToBoardLayout(AddStonesLayout) },
        MatchModifierType.ExtraMoveMode => new ExtraMoveModifier { EnableHints = EnableHints },
        MatchModifierType.CaptureMode => new CaptureModifier { EnableHints = EnableHints },
        MatchModifierType.StoneSpeed => new StoneSpeedMatchModifier(StoneSpeedConfig),
        _ => null,
    };
}

/// <summary>The price of each boost in stones, for lessons with their own prices.</summary>
public sealed class TutorialBoostCostData
{
    public int TakeOne { get; init; }
    public int Incinerate { get; init; }
    public int BackOne { get; init; }
    public int Swap { get; init; }
    public int KeepPlayingToken { get; init; }

    internal Dictionary<string, int> ToTable() => new()
    {
        [BoostType.TakeOne] = TakeOne, [BoostType.Incinerate] = Incinerate, [BoostType.BackOne] = BackOne, [BoostType.Swap] = Swap,
        [BoostType.KeepPlayingToken] = KeepPlayingToken,
    };
}

public sealed class TutorialDrawAddStonesData
{
    [JsonProperty("totalStones")] public int TotalStones { get; init; }
    [JsonProperty("type")] public string? Type { get; init; }

    /// <summary>Returns a layout that distributes the given total or, by default, adds a few stones to every pit.</summary>
    internal static BoardLayout ConvertToBoardLayout(TutorialDrawAddStonesData? data) =>
        data is { Type: BoardLayoutType.Distributed, TotalStones: var total } ? new DistributedBoardLayout(total) : new RandomBoardLayout(1, 3);
}

internal sealed class TutorialConfigProvider : RemoteConfig<TutorialConfigProvider, TutorialConfigData>, ITutorialConfigProvider
{
    private TutorialConfigProvider() { }

    protected override string DataPath => "Data/InGameTutorial";
    protected override string RemoteConfigPath => "inGameTutorial";

    public bool TryGetTutorialMatchParametersByBoardRuleKey(string? boardRuleKey, [NotNullWhen(true)] out MatchParameters? matchParameters) =>
        (matchParameters = Data.TutorialMatches?.Find(match => match.BoardRuleKey == boardRuleKey)?.MatchParameters?.ConvertToMatchParameters()) != null;

    public List<string> GetAllTutorialKeys() => [.. (Data.TutorialMatches ?? []).Select(static match => match.BoardRuleKey ?? "")];
}
