using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Gives the system's pointer another look. Its middle points.</summary>
internal sealed unsafe class WindowPointer : IDisposable
{
    private const int Size = 48;

    private SDL_Cursor* _cursor;

    /// <param name="image">Null for the system's own.</param>
    public void Show(Sprite? image)
    {
        Free();
        if (image == null) return;
        using var painted = SKSurface.Create(new SKImageInfo(Size, Size));
        image.PaintOn(painted.Canvas, SKRect.Create(Size, Size));
        // The system mixes colours with their transparency itself.
        using var picture = new SKBitmap(new(Size, Size, SKColorType.Bgra8888, SKAlphaType.Unpremul));
        painted.ReadPixels(picture.Info, picture.GetPixels(), picture.RowBytes, 0, 0);
        var surface = SDL_CreateSurfaceFrom(Size, Size, SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, picture.GetPixels(), picture.RowBytes);
        _cursor = SDL_CreateColorCursor(surface, Size / 2, Size / 2);
        SDL_DestroySurface(surface);
        if (_cursor == null) Log.Warning($"[WindowPointer] The pointer keeps its look: {SDL_GetError()}");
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
