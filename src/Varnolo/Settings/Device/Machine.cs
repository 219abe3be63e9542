using System.Globalization;
using System.Runtime.InteropServices;

namespace Varnolo.Settings.Device;

/// <summary>The hardware and the operating system of a machine. Unknown values are empty or 0.</summary>
/// <param name="Memory">In megabytes.</param>
/// <param name="GraphicsMemory">In megabytes, or null if the graphics card shares the machine's memory.</param>
/// <param name="Frequency">In megahertz.</param>
public sealed record Machine(int Memory, int? GraphicsMemory, int Cores, int Frequency, string Processor, string Model, string Name, string OperatingSystem)
{
    public const int BytesPerMegabyte = 1 << 20;

    private static readonly Lazy<Machine> LazyCurrent = new(Detect);

    /// <summary>The machine on which the game is running.</summary>
    public static Machine Current => LazyCurrent.Value;

    private static Machine Detect()
    {
        var cpuInfo = ReadLines("/proc/cpuinfo")
            .Select(static line => line.Split(':', 2))
            .Where(static pair => pair.Length == 2)
            .DistinctBy(static pair => pair[0].Trim())
            .ToDictionary(static pair => pair[0].Trim(), static pair => pair[1].Trim());
        var hasFrequency = double.TryParse(cpuInfo.GetValueOrDefault("cpu MHz"), CultureInfo.InvariantCulture, out var frequency);
        return new(
            Memory: (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes / BytesPerMegabyte),
            GraphicsMemory: null,
            Cores: Environment.ProcessorCount,
            Frequency: hasFrequency ? (int)frequency : 0,
            Processor: cpuInfo.GetValueOrDefault("model name")
                ?? Environment.GetEnvironmentVariable("PROCESSOR_IDENTIFIER")
                ?? $"{RuntimeInformation.ProcessArchitecture}",
            Model: ReadLines("/sys/class/dmi/id/product_name").FirstOrDefault() ?? $"{RuntimeInformation.OSArchitecture} desktop",
            Name: Environment.MachineName,
            OperatingSystem: RuntimeInformation.OSDescription);
    }

    /// <summary>Returns no lines if the file can't be read, because only some systems have it.</summary>
    private static string[] ReadLines(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllLines(path) : [];
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            return [];
        }
    }
}
