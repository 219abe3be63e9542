using System.Runtime.InteropServices;

namespace Stagix;

/// <summary>
/// Detects when the player logs out of Windows or shuts it down. The system only sends a message about it to windows, and SDL doesn't pass that on, so
/// this class creates a window that is never visible. The program can continue saving until this window replies to the message.
/// </summary>
internal static unsafe partial class SessionEnd
{
    private const string Library = "user32.dll";
    // Constants of the system.
    private const uint PopupStyle = 0x80000000, EndSessionMessage = 0x16;
    private const int WindowProcedure = -4;

    /// <summary>A buffer size that is larger than the system's message structure, in bytes.</summary>
    private const int MessageLength = 64;

    private static Action? _quit;

    /// <param name="quit">Starts closing the program. Called on another thread.</param>
    public static void Watch(Action quit)
    {
        _quit = quit;
        new Thread(Listen) { IsBackground = true, Name = "Session end" }.Start();
    }

    private static void Listen()
    {
        var window = CreateWindowExW(extendedStyle: 0, kind: "STATIC", name: null, PopupStyle);
        SetWindowLongPtrW(window, WindowProcedure, (nint)(delegate* unmanaged<nint, uint, nint, nint, nint>)&HandleMessage);
        var message = stackalloc byte[MessageLength];
        while (GetMessageW(message, 0, 0, 0) > 0) DispatchMessageW(message);
    }

    [UnmanagedCallersOnly]
    private static nint HandleMessage(nint window, uint message, nint isEnding, nint reason)
    {
        if (message != EndSessionMessage || isEnding == 0) return DefWindowProcW(window, message, isEnding, reason);
        _quit!();
        // Never return, because the system would then kill the program immediately. The program exits by itself when it has finished.
        Thread.Sleep(Timeout.Infinite);
        return 0;
    }

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf16)]
    private static partial nint CreateWindowExW(
        uint extendedStyle, string kind, string? name, uint style,
        int x = 0, int y = 0, int width = 0, int height = 0, nint parent = 0, nint menu = 0, nint module = 0, nint parameter = 0);

    [LibraryImport(Library)]
    private static partial nint SetWindowLongPtrW(nint window, int index, nint value);

    [LibraryImport(Library)]
    private static partial int GetMessageW(byte* message, nint window, uint first, uint last);

    [LibraryImport(Library)]
    private static partial nint DispatchMessageW(byte* message);

    [LibraryImport(Library)]
    private static partial nint DefWindowProcW(nint window, uint message, nint first, nint second);
}
