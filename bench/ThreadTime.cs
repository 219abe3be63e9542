using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Bench;

/// <summary>
/// The CPU time of this thread, so that other work on the machine doesn't count. On systems other than Linux, the elapsed time.
/// </summary>
static partial class ThreadTime
{
    // CLOCK_THREAD_CPUTIME_ID
    private const int ThreadCpuClock = 3;

    public static double Milliseconds
    {
        get
        {
            if (!OperatingSystem.IsLinux()) return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
            GetTime(ThreadCpuClock, out var time);
            return time.Seconds * 1e3 + time.Nanoseconds / 1e6;
        }
    }

    [StructLayout(LayoutKind.Sequential)]
    private readonly record struct Time(long Seconds, long Nanoseconds);

    [DllImport("libc", EntryPoint = "clock_gettime")]
    private static extern int GetTime(int clock, out Time time);
}
