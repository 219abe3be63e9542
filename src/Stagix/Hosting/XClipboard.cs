using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>
/// Prevents a crash on X servers. When another program copies something, SDL asks it for the available formats. If
/// this program copies text before the reply arrives, SDL assumes that its own text is outdated and frees it, although
/// other programs still request it.
/// </summary>
internal static unsafe partial class XClipboard
{
    private const int SelectionReply = 31;

    public static void DropLateReplies() => SDL_SetX11EventHook(&ShouldHandle, 0);

    /// <summary>Drops replies that arrive while this program owns the clipboard.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool ShouldHandle(nint self, nint xEvent)
    {
        var reply = (XSelectionEvent*)xEvent;
        return reply->Type != SelectionReply || XGetSelectionOwner(reply->Display, reply->Selection) != reply->Requestor;
    }

    [LibraryImport(XErrors.Library)]
    private static partial nuint XGetSelectionOwner(nint display, nuint selection);

    [StructLayout(LayoutKind.Sequential)]
    private struct XSelectionEvent
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public nuint Requestor, Selection;
    }
}
