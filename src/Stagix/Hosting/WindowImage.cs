using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Paints a sprite that the system shows outside the stage, such as the mouse pointer or the window's icon.</summary>
internal static unsafe class WindowImage
{
    public delegate void Use(SDL_Surface* surface);

    public static void Paint(Sprite image, int size, Use use)
    {
        using var painted = SKSurface.Create(new SKImageInfo(size, size));
        image.PaintOn(painted.Canvas, SKRect.Create(size, size));
        // The system expects colours that aren't premultiplied.
        using var picture = new SKBitmap(new(size, size, SKColorType.Bgra8888, SKAlphaType.Unpremul));
        painted.ReadPixels(picture.Info, picture.GetPixels(), picture.RowBytes, 0, 0);
        var surface = SDL_CreateSurfaceFrom(size, size, SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, picture.GetPixels(), picture.RowBytes);
        use(surface);
        SDL_DestroySurface(surface);
    }
}
