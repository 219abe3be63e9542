using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Changes the look of the mouse pointer. Its hot spot is the centre of the image.</summary>
internal sealed unsafe class WindowPointer : IDisposable
{
    private const int Size = 48;

    private SDL_Cursor* _cursor;

    /// <param name="image">The new look, or null for the system's own pointer.</param>
    public void Show(Sprite? image)
    {
        Free();
        if (image == null) return;
        WindowImage.Paint(image, Size, surface => _cursor = SDL_CreateColorCursor(surface, Size / 2, Size / 2));
        if (_cursor == null) Log.Warning($"[WindowPointer] Could not change the pointer: {SDL_GetError()}");
        else SDL_SetCursor(_cursor);
    }

    public void Dispose() => Free();

    private void Free()
    {
        if (_cursor == null) return;
        SDL_SetCursor(SDL_GetDefaultCursor());
        SDL_DestroyCursor(_cursor);
        _cursor = null;
    }
}
