/*
 * Checks how DeviceInfo rates a machine against a table of limits, and how the rating affects
 * render quality and ad units. The cases weaken StrongMachine, which meets all limits in
 * StrictConfig, and expect one level more for each limit missed. The last test uses DeviceService
 * without such a table and expects level 0.
 */
using Stagix;
using Varnolo.Settings.Device;

namespace Varnolo.Tests.Settings;

public class DeviceTests
{
    private static readonly Machine StrongMachine = new(8000, null, 4, 3000, "Quick Processor 5", "Desk 7", "home", "any");

    /// <summary>
    /// Interstitials alone have a restricted ID, so rewarded ads must keep theirs on weak machines.
    /// The null CPU list must count as no restriction.
    /// </summary>
    private static readonly PlatformDeviceData StrictConfig = new()
    {
        DeviceConfig = new() { AdUnits = { [AdType.Interstitial] = "i", [AdType.Rewarded] = "r" } },
        Restrictions = new()
        {
            MinimumSystemMemorySize = 4000,
            MinimumProcessorCount = 4,
            MinimumGraphicsMemorySize = 1000,
            RestrictedModels = ["toaster"],
            RestrictedCPUs = null,
            RestrictedAdUnits = { [AdType.Interstitial] = "weak" },
        },
    };

    /// <summary>
    /// Models match by part and regardless of case, so "Old Toaster" hits "toaster". In the last
    /// row, 1 core of 4, 500 of 4000 memory and the model add up to 3.
    /// </summary>
    public static TheoryData<int, Machine> Machines => new()
    {
        { 0, StrongMachine },
        { 1, StrongMachine with { Cores = 2 } },
        { 1, StrongMachine with { GraphicsMemory = 500 } },
        { 2, StrongMachine with { Cores = 2, Model = "Old Toaster" } },
        { 3, StrongMachine with { Cores = 1, Memory = 500, Model = "TOASTER" } },
    };

    [Theory]
    [MemberData(nameof(Machines))]
    public void Graphics_quality_is_reduced_only_on_weak_machines(int level, Machine machine)
    {
        using var host = new HeadlessHost();
        var device = new DeviceInfo(StrictConfig, machine, host.Stage);
        // Even a weak machine has the normal ID at this point, so the replacement has to happen in
        // ApplyOptimizations.
        Assert.Equal("i", device.GetAdUnitID(AdType.Interstitial));
        device.ApplyOptimizations();
        Assert.Equal(level, device.CaptureDeviceSnapshot().RestrictionLevel);
        Assert.Equal(level > 0, device.IsLowEndDevice);
        Assert.Equal(level == 0, host.Stage.Quality == RenderQuality.Full);
        Assert.Equal(level == 0 ? "i" : "weak", device.GetAdUnitID(AdType.Interstitial));
        Assert.Equal("r", device.GetAdUnitID(AdType.Rewarded));
        Assert.Equal(level == 0 ? null : ["weak"], device.GetAdUnitIDs());
    }

    [Fact]
    public void Without_a_device_table_every_machine_gets_full_graphics_quality()
    {
        using var host = new HeadlessHost();
        var service = new DeviceService(host.Stage);
        service.TryApplyOptimizations();
        Assert.Same(RenderQuality.Full, host.Stage.Quality);
        var report = $"{service.CaptureDeviceSnapshot()}".Split(Environment.NewLine);
        // Index 18 is the report's 19th line, so a line added above it breaks this check. The
        // empty last entry means that the report ends with a line break.
        Assert.Equal(["Restriction Level: 0", "CPU Restricted: False", ""], [report[18], .. report[^2..]]);
    }
}
