using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Paints the pictures on the graphics card, through OpenGL.</summary>
internal sealed unsafe class GpuScreen : Screen
{
    // Constants of OpenGL.
    private const int RendererName = 0x1F01;
    private const uint Rgba8 = 0x8058;

    // These drivers only emulate a graphics card on the processor, which is slower than plain raster painting.
    private static readonly string[] SoftwareDrivers = ["llvmpipe", "softpipe", "swrast", "swiftshader", "software", "gdi generic", "basic render"];

    private readonly SDL_Window* _window;
    private readonly SDL_GLContextState* _gl;
    private readonly GRGlInterface _interface;
    private readonly GRContext _context;
    private GRBackendRenderTarget? _target;
    private SKSurface? _surface;

    private GpuScreen(SDL_Window* window, SDL_GLContextState* gl, GRGlInterface glInterface, GRContext context, string name)
    {
        _window = window;
        _gl = gl;
        _interface = glInterface;
        _context = context;
        Name = $"graphics card ({name})";
        WaitsForScreen = SDL_GL_SetSwapInterval(1);
    }

    public override string Name { get; }

    /// <summary>
    /// False if there is definitely no graphics card. Checking this first saves time: without a card, OpenGL would load a whole driver that emulates one, which
    /// takes longer than everything else before the first frame.
    /// </summary>
    public static bool MayBeAvailable => !OperatingSystem.IsLinux() || Directory.Exists("/dev/dri") || File.Exists("/dev/nvidiactl") || File.Exists("/dev/dxg");

    /// <summary>Returns the screen, or null if there is no real graphics card.</summary>
    public static GpuScreen? TryCreate(SDL_Window* window)
    {
        var gl = SDL_GL_CreateContext(window);
        if (gl == null) return null;
        var name = DriverName();
        var isReal = !SoftwareDrivers.Any(driver => name.Contains(driver, StringComparison.OrdinalIgnoreCase));
        if (isReal && TryCreate(window, gl, name) is { } screen) return screen;
        SDL_GL_DestroyContext(gl);
        return null;
    }

    private static GpuScreen? TryCreate(SDL_Window* window, SDL_GLContextState* gl, string name)
    {
        // Don't look up EGL functions: under X11, the loader returns some that crash.
        var glInterface = GRGlInterface.Create(static function => function.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(function));
        if (glInterface == null) return null;
        if (GRContext.CreateGl(glInterface) is { } context) return new GpuScreen(window, gl, glInterface, context, name);
        glInterface.Dispose();
        return null;
    }

    public override SKSurface Begin(int width, int height)
    {
        if (_surface != null && (width, height) == (_target!.Width, _target.Height)) return _surface;
        Free();
        // Don't use stencil bits. They would have to be requested for the window, and some drivers then fail to create one. Painting works just as well without
        // them.
        _target = new GRBackendRenderTarget(width, height, sampleCount: 0, stencilBits: 0, new GRGlFramebufferInfo(fboId: 0, Rgba8));
        _surface = SKSurface.Create(_context, _target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        return _surface;
    }

    public override void Present(SKRectI changed)
    {
        _context.Flush();
        SDL_GL_SwapWindow(_window);
    }

    public override void Dispose()
    {
        Free();
        _context.Dispose();
        _interface.Dispose();
        SDL_GL_DestroyContext(_gl);
    }

    private void Free()
    {
        _surface?.Dispose();
        _target?.Dispose();
    }

    private static string DriverName()
    {
        var getString = (delegate* unmanaged<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        var name = getString == null ? null : Marshal.PtrToStringUTF8((IntPtr)getString(RendererName));
        return name ?? "unknown";
    }
}
