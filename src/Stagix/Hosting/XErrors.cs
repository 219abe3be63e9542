using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Logs errors from the X server, which would otherwise end the program. Often the program did nothing wrong: for example,
/// another program requested the clipboard and closed its window before the reply arrived.
/// </summary>
internal static unsafe partial class XErrors
{
    public const string Library = "libX11.so.6";

    private static readonly HashSet<(byte, byte)> Logged = [];

    /// <summary>Logs X errors from now on instead of ending the program.</summary>
    public static void HandleErrors() => XSetErrorHandler(&LogError);

    /// <summary>Logs each kind of error only once, because the same error may occur every frame. Must not send requests to the server.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int LogError(nint display, XError* error)
    {
        bool isNew;
        lock (Logged) isNew = Logged.Add((error->Code, error->Request));
        if (isNew) Log.Warning($"[XErrors] The X server rejected request {error->Request}.{error->MinorRequest}: error {error->Code}");
        return 0;
    }

    [LibraryImport(Library)]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, XError*, int> handler);

    [StructLayout(LayoutKind.Sequential)]
    private struct XError
    {
        public int Type;
        public nint Display;
        public nuint Resource, Serial;
        public byte Code, Request, MinorRequest;
    }
}
