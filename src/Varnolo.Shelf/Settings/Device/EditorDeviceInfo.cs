using Stagix;

namespace Varnolo.Settings.Device;

/// <summary>
/// The device information for development tools. Each call to <see cref="ApplyOptimizations"/> lowers the quality, to show what the game looks like on weak
/// machines.
/// </summary>
internal sealed class EditorDeviceInfo(Stage stage) : DeviceInfo(new(), Machine.Current, stage)
{
    public override bool IsLowEndDevice => false;

    public override void ApplyOptimizations()
    {
        RestrictionLevel++;
        ApplyOptimizationsForLevel(RestrictionLevel);
        Log.Info($"Editor: Applied optimizations for restriction level {RestrictionLevel}");
    }

    public override string[]? GetAdUnitIDs() => null;

    public override string GetAdUnitID(AdType type) => "editorAdID";

    public override DeviceSnapshot CaptureDeviceSnapshot() => base.CaptureDeviceSnapshot() with
    {
        DeviceModel = "Stagix Editor",
        CpuUsage = 0,
        AdditionalInfo = $"Stagix Version: {typeof(Stage).Assembly.GetName().Version}",
    };
}
