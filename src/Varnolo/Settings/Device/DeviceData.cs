using Newtonsoft.Json;
using Varnolo.Config;

namespace Varnolo.Settings.Device;

public enum AdType { Interstitial, Rewarded }

/// <summary>Defines which machines are weak, and which ad units they use. This build uses the data under "androidData".</summary>
internal sealed class DeviceData
{
    [JsonProperty("androidData")] public PlatformDeviceData PlatformData { get; set; } = new();
    [JsonProperty("iosData")] public PlatformDeviceData? IosData { get; set; }
}

internal sealed class PlatformDeviceData
{
    [JsonProperty("deviceConfig")] public DeviceConfig DeviceConfig { get; set; } = new();
    [JsonProperty("restrictions")] public DeviceRestrictionConfig Restrictions { get; set; } = new();
}

internal sealed class DeviceConfig
{
    [JsonProperty("adUnits")] public Dictionary<AdType, string> AdUnits { get; set; } = [];
}

/// <summary>Defines when a machine is weak. Sizes are in megabytes, or −1 for no limit. Models and processors match by part of their name.</summary>
internal sealed class DeviceRestrictionConfig
{
    [JsonProperty("minimumSystemMemorySize")] public int MinimumSystemMemorySize { get; set; } = -1;
    [JsonProperty("minimumProcessorCount")] public int MinimumProcessorCount { get; set; } = -1;
    [JsonProperty("minimumGraphicsMemorySize")] public int MinimumGraphicsMemorySize { get; set; } = -1;
    [JsonProperty("restrictedModels")] public string[]? RestrictedModels { get; set; } = [];
    [JsonProperty("restrictedCPUs")] public string[]? RestrictedCPUs { get; set; } = [];
    [JsonProperty("restrictedAdUnits")] public Dictionary<AdType, string> RestrictedAdUnits { get; set; } = [];
}

internal interface IDevicePlatformConfigProvider : IRemoteConfigDataProvider<DeviceData>;

internal sealed class DevicePlatformConfig : RemoteConfig<DevicePlatformConfig, DeviceData>, IDevicePlatformConfigProvider
{
    private DevicePlatformConfig() { }

    protected override string DataPath => "Data/DeviceData";
    protected override string RemoteConfigPath => "deviceData";
}
