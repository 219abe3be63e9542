using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// What an X server refuses ends a program that has not asked to hear of it. Often the program has done nothing wrong: another one
/// asked for the clipboard, say, and closed its window before the answer came.
/// </summary>
internal static unsafe partial class XErrors
{
    public const string Library = "libX11.so.6";

    private static readonly HashSet<(byte, byte)> Told = [];

    /// <summary>From here on the program outlives them.</summary>
    public static void Outlive() => XSetErrorHandler(&Hear);

    /// <summary>It must not ask the server for anything. The same error may come with every frame, so each kind is told once.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Hear(nint display, XError* error)
    {
        bool isNew;
        lock (Told) isNew = Told.Add((error->Code, error->Request));
        if (isNew) Log.Warning($"[XErrors] The X server has refused request {error->Request}.{error->MinorRequest}: error {error->Code}");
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
