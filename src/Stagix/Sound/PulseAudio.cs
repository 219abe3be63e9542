using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Asks the sound server of many Linux desktops whether it always has something to play on. Usually it puts up an output
/// that nobody hears when the last one goes; without that it has none, and SDL, which compares the name of the output
/// unseen whenever it changes, would end the program.
/// </summary>
internal static unsafe partial class PulseAudio
{
    private const string Library = "libpulse.so.0";

    /// <summary>A server that doesn't run is started by SDL, if at all.</summary>
    private const int DoNotStart = 1;

    /// <summary>States of a connection: up to the first it is still being made.</summary>
    private const int Ready = 4;

    /// <summary>True only if there is a server, and it can be left without an output.</summary>
    public static bool CanFallSilent()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad(Library, out _)) return false;
        var canFallSilent = 0;
        var loop = pa_mainloop_new();
        var context = pa_context_new(pa_mainloop_get_api(loop), "Varnolo");
        if (pa_context_connect(context, null, DoNotStart, 0) >= 0)
        {
            while (pa_context_get_state(context) < Ready && Turn(loop)) { }
            if (pa_context_get_state(context) == Ready)
            {
                canFallSilent = 1;
                var question = pa_context_get_module_info_list(context, &Hear, &canFallSilent);
                while (pa_operation_get_state(question) == 0 && Turn(loop)) { }
                pa_operation_unref(question);
            }
            pa_context_disconnect(context);
        }
        pa_context_unref(context);
        pa_mainloop_free(loop);
        return canFallSilent != 0;
    }

    private static bool Turn(nint loop) => pa_mainloop_iterate(loop, 1, null) >= 0;

    /// <param name="end">0 for each module, then more; less if the server doesn't tell.</param>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Hear(nint context, ModuleInfo* module, int end, int* canFallSilent)
    {
        if (end < 0 || end == 0 && Marshal.PtrToStringUTF8(module->Name) == "module-always-sink") *canFallSilent = 0;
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
        nint context, delegate* unmanaged[Cdecl]<nint, ModuleInfo*, int, int*, void> hear, int* canFallSilent);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint context);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint context);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);

    /// <summary>The beginning of what the server tells of a module.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private readonly struct ModuleInfo
    {
        private readonly uint _index;
        public readonly nint Name;
    }
}
