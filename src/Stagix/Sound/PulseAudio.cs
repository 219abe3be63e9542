using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Finds the PulseAudio server that most Linux desktops have. The game then uses <see cref="PulseOutput"/>, because SDL can't cope with a server in trouble: if
/// it hangs, the window does too. After a restart of the server, the game stays silent. And if the last output disappears, SDL may crash.
/// </summary>
internal static partial class PulseAudio
{
    private const string Library = "libpulse.so.0";

    /// <summary>Prevents the library from starting a server if none is running. SDL starts one itself if necessary.</summary>
    private const int DoNotStart = 1;

    /// <summary>The state of a usable connection. Lower values mean that it is still being established, higher ones that it has failed.</summary>
    private const int Ready = 4;

    private const int MicrosecondsPerWait = 50_000;

    /// <summary>How long to wait for the server's answer.</summary>
    private static readonly TimeSpan Timeout = TimeSpan.FromMilliseconds(500);

    /// <summary>Returns whether there is a server that accepts this program. One that is still starting or hangs counts too.</summary>
    public static bool IsRunning()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad(Library, out _)) return false;
        var loop = pa_mainloop_new();
        var context = pa_context_new(pa_mainloop_get_api(loop), "Varnolo");
        var since = Stopwatch.GetTimestamp();
        var isRunning = pa_context_connect(context, null, DoNotStart, 0) >= 0;
        while (isRunning && pa_context_get_state(context) < Ready && Stopwatch.GetElapsedTime(since) < Timeout) isRunning = RunOnce(loop);
        isRunning &= pa_context_get_state(context) <= Ready;
        pa_context_disconnect(context);
        pa_context_unref(context);
        pa_mainloop_free(loop);
        return isRunning;
    }

    /// <summary>Waits briefly for the server's next message and handles it. Returns false if the connection has failed.</summary>
    private static bool RunOnce(nint loop) =>
        pa_mainloop_prepare(loop, MicrosecondsPerWait) >= 0 && pa_mainloop_poll(loop) >= 0 && pa_mainloop_dispatch(loop) >= 0;

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_new();

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_get_api(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_prepare(nint loop, int microseconds);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_poll(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_dispatch(nint loop);

    [LibraryImport(Library)]
    private static partial void pa_mainloop_free(nint loop);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_new(nint api, string name);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int pa_context_connect(nint context, string? server, int flags, nint spawning);

    [LibraryImport(Library)]
    private static partial int pa_context_get_state(nint context);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint context);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint context);
}
