using System.Diagnostics;
using P = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Tracking;

/// <summary>How long the application has been running, and on how much memory.</summary>
internal static class LoadingTime
{
    private static readonly long Start = FindStart();

    /// <summary>Seconds since the application started. A change of the system's clock does not touch them.</summary>
    public static double Now => Stopwatch.GetElapsedTime(Start).TotalSeconds;

    /// <summary>The machine's memory in megabytes.</summary>
    public static int RamSize { get; } = (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);

    public static ParameterMap ToParameters() => new() { [P.RamSize] = RamSize, [P.LoadingTime] = Now };

    private static long FindStart()
    {
        var gone = DateTime.UtcNow - Process.GetCurrentProcess().StartTime.ToUniversalTime();
        return Stopwatch.GetTimestamp() - (long)(Math.Max(0, gone.TotalSeconds) * Stopwatch.Frequency);
    }
}
