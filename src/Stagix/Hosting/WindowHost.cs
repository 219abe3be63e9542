using System.Diagnostics;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Stagix;

/// <summary>
/// Runs a stage in a window, in real time. A frame in which nothing changed draws nothing; a minimised window runs
/// no frames at all.
/// </summary>
public sealed unsafe class WindowHost : IDisposable
{
    private const int LowestHeight = 480;
    private const double PauseBetweenLooks = .1;

    private readonly Stopwatch _clock = Stopwatch.StartNew();
    private readonly SDL_Window* _window;
    private readonly Screen _screen;
    private readonly Renderer _renderer = new();
    private readonly WindowEvents _events;
    private readonly SoundDevice? _sound;
    private readonly double _frameTime;
    private bool _hasShown;

    public WindowHost(string title, string? dataFolder = null)
    {
        if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new InvalidOperationException($"[WindowHost] No window can be opened: {SDL_GetError()}");
        var (width, height) = StartSize();
        const SDL_WindowFlags flags = SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        _window = SDL_CreateWindow(title, width, height, flags | SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (_window == null) _window = SDL_CreateWindow(title, width, height, flags);
        if (_window == null) throw new InvalidOperationException($"[WindowHost] No window can be opened: {SDL_GetError()}");
        SDL_SetWindowMinimumSize(_window, LowestHeight * 9 / 16, LowestHeight);

        _screen = GpuScreen.TryCreate(_window) ?? (Screen)new RasterScreen(_window);
        Log.Info($"[WindowHost] Pictures are painted by the {_screen.Name}");

        Stage = new(() => _clock.Elapsed.TotalSeconds, dataFolder);
        Stage.Paused += paused => Stage.Sound.IsPaused = paused;
        _sound = SoundDevice.TryOpen(Stage.Sound);
        _events = new(Stage, _window);
        // A little less than the screen's own rhythm, where it has one, so that waiting never misses its beat.
        _frameTime = (_screen.WaitsForScreen ? .9 : 1) / RefreshRate();
        int pixelWidth, pixelHeight;
        SDL_GetWindowSizeInPixels(_window, &pixelWidth, &pixelHeight);
        Stage.View.Resize(pixelWidth, pixelHeight);
        Stage.Input.Clipboard = new WindowClipboard();
        Stage.Input.FocusChanged += typing => { if (typing) SDL_StartTextInput(_window); else SDL_StopTextInput(_window); };
    }

    public Stage Stage { get; }

    /// <summary>Runs until the stage quits or the time is over.</summary>
    public void Run(double? seconds = null)
    {
        var last = _clock.Elapsed.TotalSeconds;
        var end = last + (seconds ?? double.PositiveInfinity);
        while (!Stage.IsQuitting && last < end)
        {
            SDL_Event report;
            var isExposed = false;
            while (SDL_PollEvent(&report))
            {
                isExposed |= report.Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED;
                _events.Handle(report);
            }

            var now = _clock.Elapsed.TotalSeconds;
            if (Stage.IsPaused)
            {
                SDL_DelayNS((ulong)(PauseBetweenLooks * 1e9));
                last = now;
                continue;
            }

            Stage.Frame((float)(now - last));
            last = now;
            var isMoving = Stage.Draw() || isExposed;
            if (isMoving) Show();
            WaitUntil(now + _frameTime, isMoving);
        }
    }

    /// <summary>Writes the picture that stands in the window.</summary>
    public void SavePicture(string path)
    {
        using var image = Paint().Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }

    public void Dispose()
    {
        Stage.Dispose();
        _sound?.Dispose();
        _renderer.Dispose();
        _screen.Dispose();
        SDL_DestroyWindow(_window);
        SDL_Quit();
    }

    /// <summary>Says something before there is a stage, or when there will be none.</summary>
    public static void ShowMessage(string title, string message) =>
        SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, message, null);

    public static bool OpenLink(Uri link) => SDL_OpenURL(link.AbsoluteUri);

    private void Show()
    {
        Paint();
        _screen.Present();
        if (_hasShown) return;
        _hasShown = true;
        Log.Info($"[WindowHost] The first picture stood {(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalMilliseconds:F0} ms after the start");
    }

    private SKSurface Paint()
    {
        var surface = _screen.Begin(Stage.View.PixelWidth, Stage.View.PixelHeight);
        _renderer.Render(surface, Stage.Drawing);
        return surface;
    }

    // While nothing moves, whatever the player does ends the wait at once.
    private void WaitUntil(double time, bool isMoving)
    {
        var left = time - _clock.Elapsed.TotalSeconds;
        if (left <= 0) return;
        if (isMoving) SDL_DelayNS((ulong)(left * 1e9));
        else SDL_WaitEventTimeout(null, (int)Math.Ceiling(left * 1000));
    }

    private static (int, int) StartSize()
    {
        SDL_Rect usable;
        var height = SDL_GetDisplayUsableBounds(SDL_GetPrimaryDisplay(), &usable) ? usable.h * 9 / 10 : 960;
        height = Math.Max(LowestHeight, height);
        return (height * 9 / 16, height);
    }

    private double RefreshRate()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        return mode == null || mode->refresh_rate < 30 ? 60 : mode->refresh_rate;
    }
}
