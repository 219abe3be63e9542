using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Economy.Minigames;

/// <summary>The gems for winning a level, and the meter that can multiply them.</summary>
public sealed class MiniGameData : IValidatedConfigData
{
    [JsonProperty("rvMiniGameConfig")] public RvMiniGameConfig RvMiniGameConfig { get; init; } = new();

    /// <summary>Sorted by start position.</summary>
    [JsonProperty("multiplierZones")] public List<MultiplierZone> MultiplierZones { get; init; } = [];

    public bool ValidateData() => RvMiniGameConfig is { DefaultGemValue: >= 0, NeedleSpeedSeconds: > 0 };
}

public sealed record RvMiniGameConfig
{
    /// <summary>The meter appears on levels above this one.</summary>
    [JsonProperty("unlockLevel")] public int UnlockLevel { get; init; }

    /// <summary>The gems for winning a level for the first time.</summary>
    [JsonProperty("defaultGemValue")] public int DefaultGemValue { get; init; }

    /// <summary>The factor by which an advert multiplies the gems if there is no meter.</summary>
    [JsonProperty("defaultGemMultiplier")] public int DefaultGemMultiplier { get; init; }

    /// <summary>How long the needle takes to swing from one end to the other.</summary>
    [JsonProperty("needleSpeedSeconds")] public float NeedleSpeedSeconds { get; init; } = 1.5f;
}

/// <param name="ZoneStartValue">Between 0 and 1.</param>
public sealed record MultiplierZone([property: JsonProperty("multiplier")] float Multiplier, [property: JsonProperty("zoneStartValue")] float ZoneStartValue)
    : IValidatedConfigData
{
    public bool ValidateData() => Multiplier >= 1;
}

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
