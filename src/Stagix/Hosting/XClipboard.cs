using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>
/// On an X server, SDL asks whoever copies something what kind of thing it is. If the program copies something itself before the
/// answer comes, SDL takes its own text for gone and frees it, though others still ask for it: that ends the program.
/// </summary>
internal static unsafe partial class XClipboard
{
    private const int Answer = 31;

    public static void DropLateAnswers() => SDL_SetX11EventHook(&IsWanted, 0);

    /// <summary>Whoever has the clipboard waits for no answer about it.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool IsWanted(nint self, nint report)
    {
        var answer = (XAnswer*)report;
        return answer->Type != Answer || XGetSelectionOwner(answer->Display, answer->Selection) != answer->Asker;
    }

    [LibraryImport(XErrors.Library)]
    private static partial nuint XGetSelectionOwner(nint display, nuint selection);

    [StructLayout(LayoutKind.Sequential)]
    private struct XAnswer
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public nuint Asker, Selection;
    }
}
