namespace Varnolo.Tracking;

/// <summary>The revenue from showing an advert.</summary>
/// <param name="Revenue">In US dollars.</param>
public sealed record AdRevenue(double Revenue, string? NetworkName, string? AdUnitId, string? AdFormat, string? Placement, string? NetworkPlacement)
{
    public const string AdPlatform = "AppLovin";
    public const string Currency = "USD";
    public const string DeviceType = "desktop";

    public static string Platform { get; } = FindPlatform();

    /// <summary>The revenue from a thousand such adverts.</summary>
    public double Ecpm => Revenue * 1000;

    private static string FindPlatform()
    {
        if (OperatingSystem.IsWindows()) return "Windows";
        return OperatingSystem.IsMacOS() ? "OSX" : "Linux";
    }
}
