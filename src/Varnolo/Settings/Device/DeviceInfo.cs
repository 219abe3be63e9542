using System.Diagnostics;
using Stagix;

namespace Varnolo.Settings.Device;

internal interface IDeviceInfo
{
    bool IsLowEndDevice { get; }

    /// <summary>Reduces the graphics quality on weak machines.</summary>
    void ApplyOptimizations();
    DeviceSnapshot CaptureDeviceSnapshot();

    /// <summary>Returns the ad units for weak machines. Null until <see cref="ApplyOptimizations"/> has reduced the quality.</summary>
    string[]? GetAdUnitIDs();
    string? GetAdUnitID(AdType type);
}

/// <summary>Determines whether a machine is weak, and how much to reduce the graphics quality on it.</summary>
internal class DeviceInfo(PlatformDeviceData data, Machine machine, Stage stage) : IDeviceInfo
{
    /// <summary>The render quality for each optimisation level, from full quality to the lowest.</summary>
    private static readonly RenderQuality[] Tiers =
    [
        RenderQuality.Full,
        new() { FrameRate = 30, Scale = .75f },
        new() { FrameRate = 30, Scale = .5f, MaxParticles = 50, ParticleSpeed = .75f },
        new() { FrameRate = 30, Scale = .5f, MaxParticles = 25, ParticleSpeed = .5f, ParticleRate = .5f },
    ];

    /// <summary>How much time of the calculation in <see cref="EstimateCpuUsage"/> counts as one percent of load.</summary>
    private const int MillisecondsPerPercent = 10;

    private readonly (int, int) _originalResolution = (stage.View.PixelWidth, stage.View.PixelHeight);

    public virtual bool IsLowEndDevice => DetermineOptimizationLevel() > 0;

    protected int RestrictionLevel { get; set; }

    private DeviceRestrictionConfig Restrictions => data.Restrictions;

    private bool IsRamBelowMinimum => machine.Memory < Restrictions.MinimumSystemMemorySize;
    private bool IsCpuCoreBelowMinimum => machine.Cores < Restrictions.MinimumProcessorCount;
    private bool IsGpuMemoryBelowMinimum => (machine.GraphicsMemory ?? machine.Memory) < Restrictions.MinimumGraphicsMemorySize;
    private bool IsModelRestricted => ContainsAny(machine.Model, Restrictions.RestrictedModels);
    private bool IsCpuRestricted => ContainsAny(machine.Processor, Restrictions.RestrictedCPUs);

    public virtual void ApplyOptimizations()
    {
        RestrictionLevel = DetermineOptimizationLevel();
        ApplyOptimizationsForLevel(RestrictionLevel);
    }

    public virtual string[]? GetAdUnitIDs() => RestrictionLevel < 1 ? null : [.. Restrictions.RestrictedAdUnits.Values];

    public virtual string? GetAdUnitID(AdType type) =>
        RestrictionLevel > 0 && Restrictions.RestrictedAdUnits.TryGetValue(type, out var id) ? id : data.DeviceConfig.AdUnits.GetValueOrDefault(type);

    public virtual DeviceSnapshot CaptureDeviceSnapshot() => new()
    {
        RamCapacity = machine.Memory,
        CurrentRamUsage = GC.GetTotalMemory(forceFullCollection: false) / Machine.BytesPerMegabyte,
        CpuInfo = machine.Processor,
        CpuCores = machine.Cores,
        CpuFrequency = machine.Frequency,
        CpuUsage = EstimateCpuUsage(),
        DeviceModel = machine.Model,
        DeviceName = machine.Name,
        OperatingSystem = machine.OperatingSystem,
        ScreenResolution = (stage.View.PixelWidth, stage.View.PixelHeight),
        OriginalScreenResolution = _originalResolution,
        Dpi = stage.Screen.Dpi,
        RefreshRate = stage.Screen.RefreshRate,
        AntiAliasing = 1,
        VSyncCount = stage.Quality.FrameRate == null ? 1 : 0,
        RestrictionLevel = RestrictionLevel,
        IsRamBelowMinimum = IsRamBelowMinimum,
        IsCpuCoreBelowMinimum = IsCpuCoreBelowMinimum,
        IsGpuMemoryBelowMinimum = IsGpuMemoryBelowMinimum,
        IsModelRestricted = IsModelRestricted,
        IsCpuRestricted = IsCpuRestricted,
        MinimumRamRequired = Restrictions.MinimumSystemMemorySize,
        MinimumCpuCoresRequired = Restrictions.MinimumProcessorCount,
        MinimumGpuMemoryRequired = Restrictions.MinimumGraphicsMemorySize,
    };

    protected void ApplyOptimizationsForLevel(int level) => stage.Quality = Tiers[Math.Min(level, Tiers.Length - 1)];

    /// <summary>Returns how much to reduce the quality: one level for each weakness.</summary>
    private int DetermineOptimizationLevel()
    {
        bool[] weaknesses = [IsRamBelowMinimum, IsCpuCoreBelowMinimum, IsGpuMemoryBelowMinimum, IsModelRestricted, IsCpuRestricted];
        return Math.Min(weaknesses.Count(static isWeak => isWeak), Tiers.Length - 1);
    }

    private static bool ContainsAny(string name, string[]? parts) => parts?.Any(part => name.Contains(part, StringComparison.OrdinalIgnoreCase)) == true;

    /// <summary>Estimates the current processor load in percent, by timing a small calculation. Slow machines get high values too.</summary>
    private static float EstimateCpuUsage()
    {
        var start = Stopwatch.GetTimestamp();
        var sum = 0.0;
        for (var i = 0; i < 1_000_000; i++) sum += Math.Sqrt(i);
        GC.KeepAlive(sum);
        return Math.Min(100, (float)Stopwatch.GetElapsedTime(start).TotalMilliseconds / MillisecondsPerPercent);
    }
}
