using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Paints the pictures on the processor, and passes them to the window as one texture. It works on every machine.</summary>
internal sealed unsafe class RasterScreen : Screen
{
    private const int BytesPerPixel = 4;

    private readonly SDL_Renderer* _renderer;
    private SDL_Texture* _texture;
    private SKSurface? _surface;
    private IntPtr _pixels;
    private int _width, _height;

    public RasterScreen(SDL_Window* window)
    {
        // Use the processor to show the pictures too. Emulating a graphics card would take longer.
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        _renderer = SDL_CreateRenderer(window, "software");
        if (_renderer != null)
        {
            // The system takes a while to show the first frame, whatever it contains. Show an empty one now, while other threads are still painting.
            SDL_RenderPresent(_renderer);
            return;
        }
        _renderer = SDL_CreateRenderer(window, (Utf8String)null);
        if (_renderer == null) throw new InvalidOperationException($"[RasterScreen] Could not create a renderer: {SDL_GetError()}");
        WaitsForScreen = SDL_SetRenderVSync(_renderer, 1);
    }

    public override string Name => $"processor ({SDL_GetRendererName(_renderer)})";

    public override bool Stretches => true;

    public override SKSurface Begin(int width, int height)
    {
        if (_surface != null && (width, height) == (_width, _height)) return _surface;
        Free();
        _width = width;
        _height = height;
        _texture = SDL_CreateTexture(_renderer, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888, SDL_TextureAccess.SDL_TEXTUREACCESS_STREAMING, width, height);
        _pixels = Marshal.AllocHGlobal(width * height * BytesPerPixel);
        var info = new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Premul);
        _surface = SKSurface.Create(info, _pixels, width * BytesPerPixel);
        return _surface;
    }

    public override void Present(SKRectI changed)
    {
        if (!changed.IsEmpty)
        {
            var area = new SDL_Rect { x = changed.Left, y = changed.Top, w = changed.Width, h = changed.Height };
            var firstPixel = changed.Top * _width + changed.Left;
            SDL_UpdateTexture(_texture, &area, _pixels + firstPixel * BytesPerPixel, _width * BytesPerPixel);
        }
        SDL_RenderTexture(_renderer, _texture, null, null);
        SDL_RenderPresent(_renderer);
    }

    public override void Dispose()
    {
        Free();
        SDL_DestroyRenderer(_renderer);
    }

    private void Free()
    {
        _surface?.Dispose();
        _surface = null;
        if (_texture != null) SDL_DestroyTexture(_texture);
        Marshal.FreeHGlobal(_pixels);
        _texture = null;
        _pixels = 0;
    }
}
