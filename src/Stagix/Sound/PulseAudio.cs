using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Checks whether the PulseAudio server, used by many Linux desktops, can end up without an output. Usually the server adds a silent output when the last one
/// disappears. If it doesn't, SDL crashes, because it uses the output's name without checking that there is one.
/// </summary>
internal static unsafe partial class PulseAudio
{
    private const string Library = "libpulse.so.0";

    /// <summary>Prevents the library from starting a server if none is running. SDL starts one itself if necessary.</summary>
    private const int DoNotStart = 1;

    /// <summary>The state of a usable connection. Lower values mean that it is still being established.</summary>
    private const int Ready = 4;

    /// <summary>The state of an operation that hasn't finished.</summary>
    private const int Running = 0;

    /// <summary>The module that adds a silent output when the last one disappears.</summary>
    private const string SilentOutputModule = "module-always-sink";

    /// <summary>Returns whether there is a server that can end up without an output.</summary>
    public static bool CanFallSilent()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad(Library, out _)) return false;
        // An integer instead of a boolean, because the library passes its address to the callback.
        var canFallSilent = 0;
        var loop = pa_mainloop_new();
        var context = pa_context_new(pa_mainloop_get_api(loop), "Varnolo");
        if (pa_context_connect(context, null, DoNotStart, 0) >= 0)
        {
            while (pa_context_get_state(context) < Ready && RunOnce(loop)) { }
            if (pa_context_get_state(context) == Ready)
            {
                // The server can fall silent unless one of its modules prevents that.
                canFallSilent = 1;
                var operation = pa_context_get_module_info_list(context, &CheckModule, &canFallSilent);
                while (pa_operation_get_state(operation) == Running && RunOnce(loop)) { }
                pa_operation_unref(operation);
            }
            pa_context_disconnect(context);
        }
        pa_context_unref(context);
        pa_mainloop_free(loop);
        return canFallSilent != 0;
    }

    /// <summary>Waits for the server's next message and handles it. Returns false if the connection has failed.</summary>
    private static bool RunOnce(nint loop) => pa_mainloop_iterate(loop, 1, null) >= 0;

    /// <param name="end">0 for each module, positive after the last one, negative if the server doesn't answer.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void CheckModule(nint context, ModuleInfo* module, int end, int* canFallSilent)
    {
        var hasFailed = end < 0;
        var addsSilentOutput = end == 0 && Marshal.PtrToStringUTF8(module->Name) == SilentOutputModule;
        if (hasFailed || addsSilentOutput) *canFallSilent = 0;
    }

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_new();

    [LibraryImport(Library)]
    private static partial nint pa_mainloop_get_api(nint loop);

    [LibraryImport(Library)]
    private static partial int pa_mainloop_iterate(nint loop, int waits, int* result);

    [LibraryImport(Library)]
    private static partial void pa_mainloop_free(nint loop);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint pa_context_new(nint api, string name);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int pa_context_connect(nint context, string? server, int flags, nint spawning);

    [LibraryImport(Library)]
    private static partial int pa_context_get_state(nint context);

    [LibraryImport(Library)]
    private static partial nint pa_context_get_module_info_list(
        nint context, delegate* unmanaged[Cdecl]<nint, ModuleInfo*, int, int*, void> callback, int* canFallSilent);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint context);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint context);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);

    /// <summary>The first fields of the server's information about a module.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private readonly struct ModuleInfo
    {
        private readonly uint _index;
        public readonly nint Name;
    }
}
