using System.Diagnostics;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>How long the application has been running, and how much memory the machine has.</summary>
internal static class LoadingTime
{
    private static readonly long Start = FindStart();

    /// <summary>The seconds since the application started. Not affected by changes to the system's clock.</summary>
    public static double Now => Stopwatch.GetElapsedTime(Start).TotalSeconds;

    /// <summary>The machine's memory in megabytes.</summary>
    public static int RamSize { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public static ParameterMap ToParameters() => new() { [Parameter.RamSize] = RamSize, [Parameter.LoadingTime] = Now };

    private static long FindStart()
    {
        var elapsed = DateTime.UtcNow - Process.GetCurrentProcess().StartTime.ToUniversalTime();
        return Stopwatch.GetTimestamp() - (long)(Math.Max(0, elapsed.TotalSeconds) * Stopwatch.Frequency);
    }
}
