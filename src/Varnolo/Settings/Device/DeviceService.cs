using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;

namespace Varnolo.Settings.Device;

/// <summary>
/// Knows the machine: what it is, whether it is weak, and where its advertisements come from. Before its table is
/// loaded, or without one, the machine counts as a healthy one.
/// </summary>
public sealed class DeviceService(Stage stage, Machine? machine = null) : BaseService(autoInitialize: true)
{
    private readonly Machine _machine = machine ?? Machine.Current;
    private IDeviceInfo _deviceInfo = new DeviceInfo(new(), machine ?? Machine.Current, stage);
    private IDevicePlatformConfigProvider _deviceConfig = null!;
    private IFeaturesConfigProvider _featuresConfig = null!;

    public string[]? GetAdUnitIDs => _deviceInfo.GetAdUnitIDs();

    public string? GetAdUnitID(AdType type) => _deviceInfo.GetAdUnitID(type);

    public IReadOnlyDictionary<AdType, string?> GetAdUnitIDsForAllTypes() => Enum.GetValues<AdType>().ToDictionary(static type => type, GetAdUnitID);

    public DeviceSnapshot CaptureDeviceSnapshot() => _deviceInfo.CaptureDeviceSnapshot();

    public void TryApplyOptimizations() => _deviceInfo.ApplyOptimizations();

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _deviceConfig);
        dependencyResolver.Inject(out _featuresConfig);
    }

    protected override async Task OnInitialize()
    {
        await _deviceConfig.Initialize(force: false);
        await _featuresConfig.Initialize(force: false);
        _deviceInfo = new DeviceInfo(_deviceConfig.Data.PlatformData, _machine, stage);
        if (_featuresConfig.GetFeatureState("deviceRestriction") && _deviceInfo.IsLowEndDevice) TryApplyOptimizations();
    }
}
