using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Asks the sound server of many Linux desktops whether anything can be heard through it. SDL copies the names of its
/// output and input unseen, and a server that has none ends the program.
/// </summary>
internal static unsafe partial class PulseAudio
{
    private const string Library = "libpulse.so.0";

    /// <summary>A server that doesn't run is started by SDL, if at all.</summary>
    private const int DoNotStart = 1;

    /// <summary>States of a connection: up to the first it is still being made.</summary>
    private const int Ready = 4;

    /// <summary>True only if there is a server, and it has nothing to play on.</summary>
    public static bool IsMute()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad(Library, out _)) return false;
        var isMute = 0;
        var loop = pa_mainloop_new();
        var context = pa_context_new(pa_mainloop_get_api(loop), "Varnolo");
        if (pa_context_connect(context, null, DoNotStart, 0) >= 0)
        {
            while (pa_context_get_state(context) < Ready && Turn(loop)) { }
            if (pa_context_get_state(context) == Ready)
            {
                var question = pa_context_get_server_info(context, &Hear, &isMute);
                while (pa_operation_get_state(question) == 0 && Turn(loop)) { }
                pa_operation_unref(question);
            }
            pa_context_disconnect(context);
        }
        pa_context_unref(context);
        pa_mainloop_free(loop);
        return isMute != 0;
    }

    private static bool Turn(nint loop) => pa_mainloop_iterate(loop, 1, null) >= 0;

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Hear(nint context, ServerInfo* server, int* isMute) =>
        *isMute = server != null && (server->DefaultSink == 0 || server->DefaultSource == 0) ? 1 : 0;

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
    private static partial nint pa_context_get_server_info(nint context, delegate* unmanaged[Cdecl]<nint, ServerInfo*, int*, void> hear, int* isMute);

    [LibraryImport(Library)]
    private static partial void pa_context_disconnect(nint context);

    [LibraryImport(Library)]
    private static partial void pa_context_unref(nint context);

    [LibraryImport(Library)]
    private static partial int pa_operation_get_state(nint operation);

    [LibraryImport(Library)]
    private static partial void pa_operation_unref(nint operation);

    /// <summary>The beginning of what the server tells of itself. Names that it lacks are null.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private readonly struct ServerInfo
    {
        private readonly nint _user, _host, _version, _name;
        private readonly int _format, _rate, _channels;
        public readonly nint DefaultSink, DefaultSource;
    }
}
