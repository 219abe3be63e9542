using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Detects that the player logs out or shuts down Windows. Only windows are notified of that, and SDL doesn't pass it on.
/// This window is never visible. Until it replies to the message, the program can continue saving.
/// </summary>
internal static unsafe partial class SessionEnd
{
    private const string Library = "user32.dll";
    private const uint Popup = 0x80000000, EndSession = 0x16;
    private const int Procedure = -4;

    /// <summary>Larger than any message, in bytes.</summary>
    private const int MessageLength = 64;

    private static Action? _leave;

    /// <param name="leave">Starts to close the program. It must be callable from any thread.</param>
    public static void Watch(Action leave)
    {
        _leave = leave;
        new Thread(Listen) { IsBackground = true, Name = "Session end" }.Start();
    }

    private static void Listen()
    {
        var window = CreateWindowExW(0, "STATIC", null, Popup, 0, 0, 0, 0, 0, 0, 0, 0);
        SetWindowLongPtrW(window, Procedure, (nint)(delegate* unmanaged<nint, uint, nint, nint, nint>)&Answer);
        var message = stackalloc byte[MessageLength];
        while (GetMessageW(message, 0, 0, 0) > 0) DispatchMessageW(message);
    }

    [UnmanagedCallersOnly]
    private static nint Answer(nint window, uint message, nint isSure, nint reason)
    {
        if (message != EndSession || isSure == 0) return DefWindowProcW(window, message, isSure, reason);
        _leave!();
        // Once this returns, the system kills the program, whatever it is doing. So it never returns: the program exits by itself.
        Thread.Sleep(Timeout.Infinite);
        return 0;
    }

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf16)]
    private static partial nint CreateWindowExW(
        uint extendedStyle, string kind, string? name, uint style, int x, int y, int width, int height, nint parent, nint menu, nint module, nint parameter);

    [LibraryImport(Library)]
    private static partial nint SetWindowLongPtrW(nint window, int index, nint value);

    [LibraryImport(Library)]
    private static partial int GetMessageW(byte* message, nint window, uint first, uint last);

    [LibraryImport(Library)]
    private static partial nint DispatchMessageW(byte* message);

    [LibraryImport(Library)]
    private static partial nint DefWindowProcW(nint window, uint message, nint first, nint second);
}
