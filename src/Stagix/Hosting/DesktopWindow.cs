/*
 * Passes each request straight to SDL and keeps no copy of the window's state; the pointer must
 * stay valid while this is used, since nothing here destroys the window.
 */
using SDL;
using static SDL.SDL3;

namespace Stagix;

internal sealed unsafe class DesktopWindow(SDL_Window* window) : StageWindow
{
    public override bool FillsScreen
    {
        get => (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        // The system may apply this later, so reading the property right afterwards can still give
        // the old value.
        set => SDL_SetWindowFullscreen(window, value);
    }

    /// <summary>
    /// One of these flags is enough: a window that is entirely covered by others counts as
    /// invisible, though it is neither hidden nor minimized.
    /// </summary>
    public override bool IsVisible => (SDL_GetWindowFlags(window)
        & (SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_OCCLUDED)) == 0;

    public override (int Width, int Height) Desktop
    {
        get
        {
            var mode = SDL_GetDesktopDisplayMode(SDL_GetDisplayForWindow(window));
            // SDL returns null when it can't find the display or its mode; the size is then (0,
            // 0), so check before dividing by it.
            return mode == null ? default : (mode->w, mode->h);
        }
    }

    public override void RequestAttention() => SDL_FlashWindow(window, SDL_FlashOperation.SDL_FLASH_UNTIL_FOCUSED);

    public override void Resize(int width, int height) => SDL_SetWindowSize(window, width, height);
}
