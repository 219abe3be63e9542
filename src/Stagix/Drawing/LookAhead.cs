using System.Runtime.InteropServices;
using SkiaSharp;

namespace Stagix;

/// <summary>Finds out what pictures will be needed soon, and has them painted on other threads.</summary>
internal static class LookAhead
{
    // The main thread keeps a processor to itself; painting must never cost it a frame.
    private static readonly TaskFactory Painters = new(new ConcurrentExclusiveSchedulerPair(
        TaskScheduler.Default, Math.Max(1, Environment.ProcessorCount - 2)).ConcurrentScheduler);

    /// <summary>Stands for a picture that is still being painted.</summary>
    public static readonly SKImage Blank = SKImage.Create(new(1, 1));

    private static readonly unsafe delegate* unmanaged<nint, int> Trim =
        OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out var library) && NativeLibrary.TryGetExport(library, "malloc_trim", out var trim)
            ? (delegate* unmanaged<nint, int>)trim
            : null;

    private static int _ordered;

    /// <summary>While it is on, nothing is painted here: what is missing is ordered and counted.</summary>
    public static bool IsOn { get; private set; }

    public static int Missing { get; set; }

    public static Task<T> Order<T>(Func<T> paint)
    {
        Interlocked.Increment(ref _ordered);
        return Painters.StartNew(() =>
        {
            try
            {
                return paint();
            }
            finally
            {
                if (Interlocked.Decrement(ref _ordered) == 0) ReturnMemory();
            }
        });
    }

    /// <summary>Answers whether everything that a node could show has been painted.</summary>
    public static bool IsReady(Stagenode node, Stage stage)
    {
        IsOn = true;
        Missing = 0;
        try
        {
            stage.AheadList.VisitAll(node, stage.View);
        }
        finally
        {
            IsOn = false;
        }
        return Missing == 0;
    }

    /// <summary>Linux leaves memory with the program that once had it: a lot, where many pictures were painted and forgotten.</summary>
    public static unsafe void ReturnMemory()
    {
        if (Trim != null) Trim(0);
    }
}
