using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Settings.Device;

/// <summary>
/// Provides information about the machine: its hardware, whether it is weak, and which ad units it uses. No machine counts as
/// weak until the table has been loaded.
/// </summary>
public sealed partial class DeviceService(Stage stage, Machine? machine = null) : BaseService(autoInitialize: true)
{
    private readonly Machine _machine = machine ?? Machine.Current;
    private IDeviceInfo _deviceInfo = new DeviceInfo(new(), machine ?? Machine.Current, stage);

    [Injected] private partial IDevicePlatformConfigProvider DeviceConfig { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }

    /// <summary>The ad units that are only for weak machines. Null on all others.</summary>
    public string[]? GetAdUnitIDs => _deviceInfo.GetAdUnitIDs();

    /// <summary>Returns the ad unit for one type of advert, on any machine.</summary>
    public string? GetAdUnitID(AdType type) => _deviceInfo.GetAdUnitID(type);

    public IReadOnlyDictionary<AdType, string?> GetAdUnitIDsForAllTypes() => Enum.GetValues<AdType>().ToDictionary(static type => type, GetAdUnitID);

    public DeviceSnapshot CaptureDeviceSnapshot() => _deviceInfo.CaptureDeviceSnapshot();

    /// <summary>Reduces the render quality as far as the machine's weaknesses require.</summary>
    public void TryApplyOptimizations() => _deviceInfo.ApplyOptimizations();

    protected override async Task OnInitialize()
    {
        await DeviceConfig.Initialize(force: false);
        await Features.Initialize(force: false);
        _deviceInfo = new DeviceInfo(DeviceConfig.Data.PlatformData, _machine, stage);
        if (Features.GetFeatureState("deviceRestriction") && _deviceInfo.IsLowEndDevice) TryApplyOptimizations();
    }
}
