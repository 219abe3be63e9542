using Newtonsoft.Json;
using Varnolo.Match.Duels;

namespace Varnolo.Config;

public interface IGeneralConfigProvider : IRemoteConfigDataProvider<GeneralConfigData>;

/// <summary>Settings that many parts of the game use. Times are in seconds unless the name says otherwise.</summary>
public sealed class GeneralConfigData
{
    /// <summary>The maximum thinking time of a level's opponent.</summary>
    [JsonProperty("sagaBotThinkingTimeoutSeconds")] public float SagaBotThinkingTimeoutSeconds { get; init; }

    /// <summary>The minimum pause before the moves of a level's opponent.</summary>
    [JsonProperty("sagaBotMinYieldingTimeSeconds")] public float SagaBotMinYieldingTimeSeconds { get; init; }

    /// <summary>The maximum pause before the moves of a level's opponent.</summary>
    [JsonProperty("sagaBotMaxYieldingTimeSeconds")] public float SagaBotMaxYieldingTimeSeconds { get; init; }

    [JsonProperty("pvpBotMinThinkingTimeSeconds")] public float PvpBotMinThinkingTimeSeconds { get; init; }
    [JsonProperty("pvpBotMaxThinkingTimeSeconds")] public float PvpBotMaxThinkingTimeSeconds { get; init; }
    [JsonProperty("matchmakingTimeoutMinSeconds")] public float MatchmakingTimeoutMinSeconds { get; init; }
    [JsonProperty("matchmakingTimeoutMaxSeconds")] public float MatchmakingTimeoutMaxSeconds { get; init; }

    /// <summary>The score that wins a duel. For duels between two people, the cloud uses its own copy of this setting.</summary>
    [JsonProperty("pvpDefaultWinTargetScore")] public int PvpDefaultWinTargetScore { get; init; } = DuelTerms.DefaultTargetScore;

    /// <summary>The gems for winning a level that doesn't have its own rewards.</summary>
    [JsonProperty("gemsPerWin")] public int GemsPerWin { get; init; }

    [JsonProperty("gemsMultiplierOnWinRV")] public int GemsMultiplierOnWinRV { get; init; }
    [JsonProperty("autoMoveDelayMinSeconds")] public float AutoMoveDelayMinSeconds { get; init; }
    [JsonProperty("autoMoveDelayMaxSeconds")] public float AutoMoveDelayMaxSeconds { get; init; }

    /// <summary>How long a player may think in a duel. For duels between two people, the cloud uses its own copy of this setting.</summary>
    [JsonProperty("timePerRoundSeconds")] public float TimePerRoundSeconds { get; init; } = DuelTerms.DefaultTurnSeconds;

    [JsonProperty("pvpDisconnectBufferSeconds")] public float PvpDisconnectBufferSeconds { get; init; }
    [JsonProperty("timeExtensionPerMoveSeconds")] public float TimeExtensionPerMoveSeconds { get; init; }
    [JsonProperty("roundTimerLerpDuration")] public float RoundTimerLerpDuration { get; init; }
    [JsonProperty("leaderboardEntriesToDisplay")] public int LeaderboardEntriesToDisplay { get; init; }

    // The table also has these settings, but the game doesn't use them. For the lives, see SagaLivesConfig.
    [JsonProperty("starsPerStarChest")] public int StarsPerStarChest { get; init; }
    [JsonProperty("maxLives")] public int MaxLives { get; init; }
    [JsonProperty("livesRegainMinutes")] public int LivesRegainMinutes { get; init; }
    [JsonProperty("livesIntroLevel")] public int LivesIntroLevel { get; init; }
    [JsonProperty("sagaDefaultWinTargetScore")] public int SagaDefaultWinTargetScore { get; init; }
    [JsonProperty("defaultMinStones")] public int DefaultMinStones { get; init; }
    [JsonProperty("defaultMaxStones")] public int DefaultMaxStones { get; init; }
    [JsonProperty("extraStartChance")] public float ExtraStartChance { get; init; }
}

public sealed class GeneralConfig : RemoteConfig<GeneralConfig, GeneralConfigData>, IGeneralConfigProvider
{
    private GeneralConfig() { }

    protected override string DataPath => "Data/General";
    protected override string RemoteConfigPath => "general";
}
