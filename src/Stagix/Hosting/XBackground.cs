using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>
/// Shows new parts of a growing window in a dark colour until they have been painted. Otherwise, they are white on X servers whose window manager doesn't wait
/// for the next frame.
/// </summary>
internal static unsafe partial class XBackground
{
    private const nuint Dark = 0x241B4A;

    /// <summary>Keeps what the window shows in its upper left corner, instead of clearing it with the background.</summary>
    private const int NorthWestGravity = 1;

    /// <summary>Which attributes to change.</summary>
    private const nuint BackgroundAndGravity = 1 << 1 | 1 << 4;

    public static void Darken(SDL_Window* window)
    {
        var properties = SDL_GetWindowProperties(window);
        var display = SDL_GetPointerProperty(properties, SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        // There is none on systems without an X server.
        if (display == 0) return;
        var id = (nuint)SDL_GetNumberProperty(properties, SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0);
        var attributes = new Attributes { BackgroundPixel = Dark, BitGravity = NorthWestGravity };
        XChangeWindowAttributes(display, id, BackgroundAndGravity, &attributes);
    }

    [LibraryImport(XErrors.Library)]
    private static partial int XChangeWindowAttributes(nint display, nuint window, nuint changes, Attributes* attributes);

    /// <summary>The first of the window's attributes. The library only reads those that change.</summary>
    [StructLayout(LayoutKind.Sequential)]
    private struct Attributes
    {
        public nuint BackgroundPixmap, BackgroundPixel, BorderPixmap, BorderPixel;
        public int BitGravity;
    }
}
