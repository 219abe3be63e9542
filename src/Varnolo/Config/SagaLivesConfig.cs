/*
 * Holds the rules for lives in levels. The provider's properties read Data on each call, so their
 * values change as soon as RemoteConfig publishes another table.
 */
using Newtonsoft.Json;

namespace Varnolo.Config;

public interface ISagaLivesConfigProvider : IRemoteConfigDataProvider<SagaLivesConfigData>
{
    int MaxSagaLives { get; }
    int SecondsToRegenerateSagaLife { get; }

    /// <summary>The highest level at which losing a match doesn't cost a life.</summary>
    int MaxSafeLevel { get; }
}

public sealed class SagaLivesConfigData : IValidatedConfigData
{
    [JsonProperty("livesRegenTimeInSeconds")] public int LivesRegenTimeInSeconds { get; set; } = 900;
    [JsonProperty("maxLives")] public int MaxLives { get; set; } = 5;
    [JsonProperty("maxSafeLevel")] public int MaxSafeLevel { get; set; } = 4;

    /// <summary>
    /// TableCheck throws when this is false, so a remote table with, for example, 0 lives is
    /// dropped and the shipped one is published instead.
    /// </summary>
    public bool ValidateData() => MaxLives >= 1 && LivesRegenTimeInSeconds > 0;
}

internal sealed class SagaLivesConfig : RemoteConfig<SagaLivesConfig, SagaLivesConfigData>, ISagaLivesConfigProvider
{
    private SagaLivesConfig() { }

    public int MaxSagaLives => Data.MaxLives;
    public int SecondsToRegenerateSagaLife => Data.LivesRegenTimeInSeconds;
    public int MaxSafeLevel => Data.MaxSafeLevel;

    protected override string DataPath => "Data/SagaLives";
    protected override string RemoteConfigPath => "sagalives";
}
