/*
 * Holds one reading of a machine's hardware, its graphics state and the limits it was judged
 * against, and turns it into text for support. The values are set when the snapshot is created and
 * can't be changed afterwards. Nothing is measured or compared here, so the creator must supply
 * figures and flags that agree with each other. ToString builds the report from them and calls
 * GetScreenSizeCategory for the one line that is derived rather than stored.
 */
using System.Globalization;
using System.Text;

namespace Varnolo.Settings.Device;

/// <summary>A machine's hardware and its current state. Memory is in megabytes, frequency in megahertz.</summary>
public readonly record struct DeviceSnapshot
{
    public long RamCapacity { get; init; }
    public long CurrentRamUsage { get; init; }
    /// <summary>
    /// The text properties are null in a default snapshot, although their types say otherwise,
    /// because a struct can be created without setting them. The report then shows nothing after
    /// the label.
    /// </summary>
    public string CpuInfo { get; init; }
    public int CpuCores { get; init; }
    public int CpuFrequency { get; init; }
    public float CpuUsage { get; init; }
    public string DeviceModel { get; init; }
    public string DeviceName { get; init; }
    public string OperatingSystem { get; init; }
    public (int Width, int Height) ScreenResolution { get; init; }

    /// <summary>The screen resolution when the game started.</summary>
    public (int Width, int Height) OriginalScreenResolution { get; init; }
    public float Dpi { get; init; }
    public int RefreshRate { get; init; }
    public int AntiAliasing { get; init; }
    public int TextureMipmapLimit { get; init; }
    public int VSyncCount { get; init; }
    public string? AdditionalInfo { get; init; }

    /// <summary>How much the game reduces its quality on this machine, from 0 to 3.</summary>
    public int RestrictionLevel { get; init; }
    /// <summary>
    /// Stored separately from MinimumRamRequired and not derived from it. Changing one in a with
    /// expression leaves the other as it was, and the report prints both on the same line.
    /// </summary>
    public bool IsRamBelowMinimum { get; init; }
    public bool IsCpuCoreBelowMinimum { get; init; }
    public bool IsGpuMemoryBelowMinimum { get; init; }
    public bool IsModelRestricted { get; init; }
    public bool IsCpuRestricted { get; init; }
    public long MinimumRamRequired { get; init; }
    public int MinimumCpuCoresRequired { get; init; }
    public long MinimumGpuMemoryRequired { get; init; }

    /// <summary>
    /// The arms are tried from top to bottom and the upper bounds are exclusive, so the order
    /// matters: 160 fails "&lt; 160" and gives "mdpi", while 159.5 gives "ldpi". The first arm
    /// catches 0, which is also the value in a default snapshot, before it could count as a very
    /// low density.
    /// </summary>
    public string GetScreenSizeCategory() => Dpi switch
    {
        <= 0 => "Unknown",
        < 160 => "ldpi",
        < 240 => "mdpi",
        < 320 => "hdpi",
        < 480 => "xhdpi",
        < 640 => "xxhdpi",
        _ => "xxxhdpi",
    };

    /// <summary>Returns a report for the support team, with one fact per line.</summary>
    public override string ToString()
    {
        // The two fractional values are formatted with the invariant culture, so that 12.5 reads
        // "12.50" on each machine and not "12,50" where a comma is the decimal separator.
        var report = new StringBuilder()
            .AppendLine($"RAM Capacity: {RamCapacity} MB")
            .AppendLine($"Current RAM Usage: {CurrentRamUsage} MB")
            .AppendLine($"CPU: {CpuInfo}")
            .AppendLine($"CPU Cores: {CpuCores}")
            .AppendLine($"CPU Frequency: {CpuFrequency} MHz")
            .AppendLine(CultureInfo.InvariantCulture, $"Approximate CPU Usage: {CpuUsage:F2}%")
            .AppendLine($"Device Model: {DeviceModel}")
            .AppendLine($"Device Name: {DeviceName}")
            .AppendLine($"Operating System: {OperatingSystem}")
            .AppendLine($"Screen Resolution: {ScreenResolution.Width}x{ScreenResolution.Height}")
            .AppendLine($"Original Screen Resolution: {OriginalScreenResolution.Width}x{OriginalScreenResolution.Height}")
            .AppendLine(CultureInfo.InvariantCulture, $"Screen DPI: {Dpi:F2}")
            .AppendLine($"Refresh Rate: {RefreshRate}")
            .AppendLine($"Anti-Aliasing: {AntiAliasing}")
            .AppendLine($"Texture Mipmap Limit: {TextureMipmapLimit}")
            .AppendLine($"VSync Count: {VSyncCount}")
            .AppendLine($"Screen Size Category: {GetScreenSizeCategory()}")
            .AppendLine("Restriction Details:")
            .AppendLine($"Restriction Level: {RestrictionLevel}")
            .AppendLine($"RAM Restricted: {IsRamBelowMinimum} (Minimum Required: {MinimumRamRequired} MB)")
            .AppendLine($"CPU Cores Restricted: {IsCpuCoreBelowMinimum} (Minimum Required: {MinimumCpuCoresRequired})")
            .AppendLine($"GPU Memory Restricted: {IsGpuMemoryBelowMinimum} (Minimum Required: {MinimumGpuMemoryRequired} MB)")
            .AppendLine($"Model Restricted: {IsModelRestricted}")
            .AppendLine($"CPU Restricted: {IsCpuRestricted}");
        // Null and empty text both leave out the heading too, so the report never ends with a
        // heading that has nothing below it.
        if (!string.IsNullOrEmpty(AdditionalInfo)) report.AppendLine("Additional Info:").AppendLine(AdditionalInfo);
        return report.ToString();
    }
}
