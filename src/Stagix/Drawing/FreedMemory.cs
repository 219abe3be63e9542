using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>Memory that the process has freed, but that the system hasn't got back yet.</summary>
internal static unsafe class FreedMemory
{
    /// <summary>The system's function that returns freed memory, or null if there is none.</summary>
    private static readonly delegate* unmanaged<nint, int> Trim = FindTrim();

    /// <summary>On Linux, the process would otherwise keep the memory, which adds up when many images are painted and evicted.</summary>
    public static void ReturnToSystem()
    {
        if (Trim != null) Trim(0);
    }

    private static delegate* unmanaged<nint, int> FindTrim()
    {
        if (!OperatingSystem.IsLinux()) return null;
        if (!NativeLibrary.TryLoad("libc.so.6", out var library)) return null;
        if (!NativeLibrary.TryGetExport(library, "malloc_trim", out var trim)) return null;
        return (delegate* unmanaged<nint, int>)trim;
    }
}
