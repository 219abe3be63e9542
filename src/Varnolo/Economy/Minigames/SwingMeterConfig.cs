using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Economy.Minigames;

/// <summary>What a won level pays, and the meter that can multiply it.</summary>
public sealed class MiniGameData : IValidatedConfigData
{
    [JsonProperty("rvMiniGameConfig")] public RvMiniGameConfig RvMiniGameConfig { get; init; } = new();

    /// <summary>By where they begin.</summary>
    [JsonProperty("multiplierZones")] public List<MultiplierZone> MultiplierZones { get; init; } = [];

    public bool ValidateData() => RvMiniGameConfig is { DefaultGemValue: >= 0, NeedleSpeedSeconds: > 0 };
}

public sealed record RvMiniGameConfig
{
    /// <summary>The meter shows on the levels above it.</summary>
    [JsonProperty("unlockLevel")] public int UnlockLevel { get; init; }

    /// <summary>The gems of a level that is won for the first time.</summary>
    [JsonProperty("defaultGemValue")] public int DefaultGemValue { get; init; }

    /// <summary>What an advert makes of them where there is no meter.</summary>
    [JsonProperty("defaultGemMultiplier")] public int DefaultGemMultiplier { get; init; }

    /// <summary>How long the needle takes from one end to the other.</summary>
    [JsonProperty("needleSpeedSeconds")] public float NeedleSpeedSeconds { get; init; } = 1.5f;
}

/// <param name="ZoneStartValue">Between 0 and 1.</param>
public sealed record MultiplierZone([property: JsonProperty("multiplier")] float Multiplier, [property: JsonProperty("zoneStartValue")] float ZoneStartValue);

internal interface ISwingMeterMiniGameDataConfigProvider : IRemoteConfigDataProvider<MiniGameData>
{
    MiniGameData GetMiniGameConfig();
}

internal sealed class SwingMeterMiniGameDataConfigProvider
    : RemoteConfig<SwingMeterMiniGameDataConfigProvider, MiniGameData>, ISwingMeterMiniGameDataConfigProvider
{
    private SwingMeterMiniGameDataConfigProvider() { }

    protected override string DataPath => "Data/RVMiniGame";
    protected override string RemoteConfigPath => "RVMiniGame";

    public MiniGameData GetMiniGameConfig() => Data;
}
