using System.Globalization;
using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Remembers where the window was when the player last closed it, and opens it there again if the screen still exists.</summary>
internal static unsafe class WindowPlacement
{
    /// <summary>Limits what is read from the preferences, so that no calculation overflows.</summary>
    private const int MaxCoordinate = 1 << 20;

    private const string PlaceKey = "Window place", FullscreenKey = "Window fills the screen";
    private const int MinWidth = 270, MinHeight = 480;

    private const SDL_WindowFlags SpecialStates =
        SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED | SDL_WindowFlags.SDL_WINDOW_MINIMIZED;

    /// <summary>Used if the system doesn't tell the size of its screen.</summary>
    private static readonly SDL_Rect FallbackArea = new() { w = 1920, h = 1066 };

    /// <summary>Returns the window's saved rectangle. If there is none yet, returns one of a suitable size in the middle of the screen.</summary>
    public static SDL_Rect Find(Stageprefs prefs)
    {
        if (Parse(prefs.GetString(PlaceKey)) is not { } saved) return Center(GetUsableArea(SDL_GetPrimaryDisplay()));
        var usable = GetUsableArea(SDL_GetDisplayForRect(&saved));
        return MoveInto(usable, saved);
    }

    /// <summary>Returns the part of a screen that the system's own bars don't cover.</summary>
    private static SDL_Rect GetUsableArea(SDL_DisplayID display)
    {
        SDL_Rect usable;
        return SDL_GetDisplayUsableBounds(display, &usable) ? usable : FallbackArea;
    }

    /// <summary>Returns the rectangle of a new player's window. It's wide unless the screen is upright.</summary>
    private static SDL_Rect Center(SDL_Rect usable)
    {
        var height = Math.Max(MinHeight, usable.h * 9 / 10);
        var width = Math.Max(MinWidth, Math.Min(height * 16 / 10, usable.w * 9 / 10));
        return new SDL_Rect { x = usable.x + (usable.w - width) / 2, y = usable.y + (usable.h - height) / 2, w = width, h = height };
    }

    /// <summary>Moves and shrinks a rectangle, so that all of it is on the screen if possible.</summary>
    private static SDL_Rect MoveInto(SDL_Rect usable, SDL_Rect place)
    {
        place.w = Math.Clamp(place.w, MinWidth, Math.Max(MinWidth, usable.w));
        place.h = Math.Clamp(place.h, MinHeight, Math.Max(MinHeight, usable.h));
        place.x = Math.Clamp(place.x, usable.x, Math.Max(usable.x, usable.x + usable.w - place.w));
        place.y = Math.Clamp(place.y, usable.y, Math.Max(usable.y, usable.y + usable.h - place.h));
        return place;
    }

    /// <param name="hasGpu">Whether to prepare the window for a graphics card. If that fails, it opens without one.</param>
    public static SDL_Window* Open(string title, SDL_Rect place, Stageprefs prefs, bool hasGpu)
    {
        // Keep the window hidden until it is in the right place.
        var flags = SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        if (prefs.GetInt(FullscreenKey) == 1) flags |= SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        var window = hasGpu ? SDL_CreateWindow(title, place.w, place.h, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL) : null;
        if (window == null) window = SDL_CreateWindow(title, place.w, place.h, flags);
        if (window == null) throw new InvalidOperationException($"[WindowHost] Could not open a window: {SDL_GetError()}");
        SDL_SetWindowMinimumSize(window, MinWidth, MinHeight);
        Put(window, place);
        XBackground.Darken(window);
        SDL_ShowWindow(window);
        return window;
    }

    /// <summary>Positions a window. Ensures that its title bar is on the screen, because the player couldn't move or close it otherwise.</summary>
    private static void Put(SDL_Window* window, SDL_Rect place)
    {
        int top, left, bottom, right;
        var usable = new SDL_Rect();
        var isKnown = SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) && SDL_GetDisplayUsableBounds(SDL_GetDisplayForRect(&place), &usable);
        if (isKnown && place.y < usable.y + top)
        {
            place.y = usable.y + top;
            var heightWithoutBorders = Math.Min(place.h, usable.h - top - bottom);
            SDL_SetWindowSize(window, place.w, Math.Max(MinHeight, heightWithoutBorders));
        }
        SDL_SetWindowPosition(window, place.x, place.y);
    }

    /// <summary>
    /// Positions a window again after it has opened, because most X11 window managers only tell the height of its title bar then. Otherwise, the title bar
    /// could be off the screen, or the window would open lower each time.
    /// </summary>
    public static void Correct(SDL_Window* window, SDL_Rect place)
    {
        if (SDL_GetCurrentVideoDriver() != "x11") return;
        SDL_PumpEvents();
        if ((SDL_GetWindowFlags(window) & SpecialStates) == 0) Put(window, place);
    }

    public static void Save(SDL_Window* window, Stageprefs prefs)
    {
        var flags = SDL_GetWindowFlags(window);
        prefs.Set(FullscreenKey, (flags & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0 ? 1 : 0);
        // Keep the last saved rectangle if the window is maximised, minimised or full-screen.
        if ((flags & SpecialStates) != 0) return;
        int x, y, width, height;
        if (SDL_GetWindowPosition(window, &x, &y) && SDL_GetWindowSize(window, &width, &height)) prefs.Set(PlaceKey, $"{x} {y} {width} {height}");
    }

    public static void ToggleFullscreen(SDL_Window* window) =>
        SDL_SetWindowFullscreen(window, (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) == 0);

    /// <summary>Reads a rectangle written by <see cref="Save"/>. Returns null if there is none or it's invalid.</summary>
    private static SDL_Rect? Parse(string text)
    {
        var numbers = new List<int>();
        foreach (var part in text.Split(' '))
        {
            if (!int.TryParse(part, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number)) continue;
            if (Math.Abs((long)number) < MaxCoordinate) numbers.Add(number);
        }
        return numbers is [var x, var y, var width, var height] ? new() { x = x, y = y, w = width, h = height } : null;
    }
}
