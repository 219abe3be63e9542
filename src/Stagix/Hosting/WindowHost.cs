using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Stagix;

/// <summary>
/// Runs a stage in a window, in real time. A frame is only drawn if something has changed. While the window is minimised, no frames run unless the stage must
/// keep running.
/// </summary>
public sealed unsafe class WindowHost : IDisposable
{
    private const int IconSize = 128;
    private const double MinimisedFrameTime = .1;

    /// <summary>The time without changes after which the frame rate drops. Player input is still handled immediately.</summary>
    private const double SecondsUntilIdle = .5;

    /// <summary>The time between frames while nothing changes, in seconds.</summary>
    private const double IdleFrameTime = .05;

    private const float StandardDpi = 96;

    // For screens that don't report a plausible refresh rate.
    private const float MinRefreshRate = 30, StandardRefreshRate = 60;

    private static readonly TimeSpan TakeOverTimeout = TimeSpan.FromSeconds(2);

    private readonly Stopwatch _clock = Stopwatch.StartNew();
    private readonly SDL_Window* _window;
    private readonly SDL_Rect _place;
    private readonly Screen _screen;
    private readonly Renderer _renderer = new();
    private readonly WindowPointer _pointer = new();
    private readonly FramePause _pause;
    private readonly WindowEvents _events;
    private readonly SoundOutput _output;
    private readonly PosixSignalRegistration[] _signals;
    private readonly GCHandle _self;
    private readonly ManualResetEventSlim _hasTakenOver = new();

    /// <summary>The time between frames while something moves, in seconds.</summary>
    private double _frameTime;

    // When the last frame began, and when the picture last changed or the player did something.
    private double _lastFrame, _lastChange;
    private RenderQuality _quality = RenderQuality.Full;
    private (int X, int Y) _lastCaretPosition;

    // The area that has been painted but not shown in the window yet.
    private SKRectI _changed;
    private bool _hasShown, _isInFrame;
    private volatile ExceptionDispatchInfo? _failure;

    /// <param name="id">The name by which the system finds the program's icon and menu entry.</param>
    /// <param name="begin">Sets up the stage. Runs on another thread while the system prepares the window.</param>
    public WindowHost(string title, string id, string? dataFolder, Action<Stage> begin)
    {
        PlayerCulture.FollowSystem(DesktopSystem.FindLanguages());
        Stage = new(() => _clock.Elapsed.TotalSeconds, dataFolder) { PaintsAhead = true };
        _pause = new(Stage, _clock);
        WarmUpAndConnect(title, id, begin);
        // Start painting the art at its final size while the system opens the window.
        _place = WindowPlacement.Find(Stage.Prefs);
        Stage.View.Resize(_place.w, _place.h);
        Stage.PaintAhead();
        var hasGpu = GpuScreen.MayBeAvailable;
        _window = WindowPlacement.Open(title, _place, Stage.Prefs, hasGpu);
        _screen = CreateScreen(_window, hasGpu);
        _output = new(Stage.Sound);
        _events = new(Stage, _window);
        ApplyQuality();
        ConnectStageToWindow();
        _signals = QuitWhenTerminated();
        _self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&WatchResize, GCHandle.ToIntPtr(_self));
    }

    public Stage Stage { get; }

    /// <summary>The window's icon in the task bar. It is set after the first frame is shown.</summary>
    public Sprite? Icon { get; init; }

    private static Screen CreateScreen(SDL_Window* window, bool hasGpu)
    {
        Screen? gpuScreen = hasGpu ? GpuScreen.TryCreate(window) : null;
        var screen = gpuScreen ?? new RasterScreen(window);
        Log.Info($"[WindowHost] Rendering with the {screen.Name}");
        return screen;
    }

    /// <summary>Lets the program quit normally if it's terminated from outside, for example by the system at logout.</summary>
    private PosixSignalRegistration[] QuitWhenTerminated()
    {
        PosixSignal[] signals = [PosixSignal.SIGINT, PosixSignal.SIGTERM, PosixSignal.SIGHUP];
        var registrations = Array.ConvertAll(signals, signal => PosixSignalRegistration.Create(signal, QuitOnSignal));
        if (OperatingSystem.IsWindows()) SessionEnd.Watch(Stage.Quit);
        return registrations;
    }

    /// <summary>Lets the stage use the window and the system.</summary>
    private void ConnectStageToWindow()
    {
        Stage.Quitting += () => WindowPlacement.Save(_window, Stage.Prefs);
        Stage.Paused += PauseSound;
        Stage.Input.Clipboard = new WindowClipboard();
        Stage.Window = new DesktopWindow(_window);
        Stage.LinkOpener = SystemLinks.Open;
        Stage.PointerPainter = _pointer.Show;
        Stage.WindowRaiser = Raise;
        Stage.Input.FocusChanged += SwitchTextInput;
    }

    private void SwitchTextInput(bool isTyping)
    {
        if (isTyping) SDL_StartTextInput(_window);
        else SDL_StopTextInput(_window);
    }

    /// <summary>Runs until the stage quits or the given number of seconds has passed.</summary>
    public void Run(double? seconds = null)
    {
        // Show the first frame before the stage's clock starts, so that the beginning of animations isn't missed.
        Stage.Layouts.Settle();
        Stage.Draw();
        Show();
        WindowPlacement.Correct(_window, _place);
        _lastFrame = _clock.Elapsed.TotalSeconds;
        var end = _lastFrame + (seconds ?? double.PositiveInfinity);
        while (!Stage.IsQuitting && _lastFrame < end)
        {
            if (_failure != null)
            {
                _hasTakenOver.Set();
                _failure.Throw();
            }
            var isExposed = HandleEvents();
            UpdateScreenSaver();
            if (Stage.IsPaused) RunMinimised();
            else RunFrameAndWait(isExposed);
        }
    }

    /// <summary>
    /// Rethrows an exception from another thread in <see cref="Run"/>, as if it had happened there. Returns false if the
    /// run has already ended or hangs.
    /// </summary>
    public bool TakeOver(Exception failure)
    {
        _failure = ExceptionDispatchInfo.Capture(failure);
        return _hasTakenOver.Wait(TakeOverTimeout);
    }

    /// <summary>Saves the picture that the window currently shows.</summary>
    public void SavePicture(string path)
    {
        using var image = Paint().Snapshot();
        using var data = image.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(path);
        data.SaveTo(file);
    }

    public void Dispose()
    {
        SDL_RemoveEventWatch(&WatchResize, GCHandle.ToIntPtr(_self));
        _self.Free();
        Stage.Dispose();
        foreach (var signal in _signals) signal.Dispose();
        _output.Close();
        _renderer.Dispose();
        _pointer.Dispose();
        _screen.Dispose();
        SDL_DestroyWindow(_window);
        SDL_Quit();
    }

    /// <summary>Shows an error message. Works without a stage, for example if the game can't start.</summary>
    public static void ShowMessage(string title, string message)
    {
        if (!SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_ERROR, title, message, null))
            Log.Warning($"[WindowHost] Could not show a message: {SDL_GetError()}");
    }

    /// <summary>Connects to the system while the stage is set up and warmed up on another thread. Both have finished when this returns.</summary>
    private void WarmUpAndConnect(string title, string id, Action<Stage> begin)
    {
        var warmUp = Task.Run(() => WarmUp(begin));
        var hasScreen = DesktopSystem.Connect(title, id);
        // Wait even if there is no screen, because the warm-up uses the stage.
        warmUp.GetAwaiter().GetResult();
        if (!hasScreen) throw new InvalidOperationException($"[WindowHost] Could not open a window: {SDL_GetError()}");
    }

    /// <summary>Initialises everything that a frame needs besides its art, by drawing a tiny picture that is never shown.</summary>
    private void WarmUp(Action<Stage> begin)
    {
        Stage.View.Resize(54, 96);
        begin(Stage);
        Stage.Frame(0);
        Stage.Draw();
        using var surface = SKSurface.Create(new SKImageInfo(Stage.View.PixelWidth, Stage.View.PixelHeight));
        _renderer.Render(surface, Stage.Drawing);
    }

    /// <summary>
    /// Brings the window to the front from the main thread, normally in the next frame. Can be called from any thread. Returns false
    /// if the window is about to close.
    /// </summary>
    public Task<bool> BringToFront()
    {
        var completion = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        Stage.MainThread.Post(() =>
        {
            if (!Stage.IsQuitting) Raise();
            completion.SetResult(!Stage.IsQuitting);
        });
        return completion.Task;
    }

    private void Raise()
    {
        if ((SDL_GetWindowFlags(_window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(_window);
        SDL_RaiseWindow(_window);
    }

    /// <summary>Handles all events since the last frame. Returns whether the window must be redrawn, because another one no longer covers it.</summary>
    private bool HandleEvents()
    {
        SDL_Event sdlEvent;
        var isExposed = false;
        while (SDL_PollEvent(&sdlEvent))
        {
            _lastChange = _lastFrame;
            isExposed |= sdlEvent.Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED;
            if (sdlEvent.Type == SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED) FitScreen();
            // Retry the sound output when the player returns to the window. They may have closed the program that was using the device.
            var mayHaveNewDevice = sdlEvent.Type is SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED or SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED;
            if (mayHaveNewDevice && !Stage.IsPaused) _output.Open();
            _events.Handle(sdlEvent);
        }
        return isExposed;
    }

    private void RunFrameAndWait(bool isExposed)
    {
        var isMoving = RunFrame(isExposed);
        if (isMoving) _lastChange = _lastFrame;
        var isIdle = _lastFrame - _lastChange > SecondsUntilIdle;
        _pause.WaitUntil(_lastFrame + (isIdle ? IdleFrameTime : _frameTime), isMoving);
    }

    private void RunMinimised()
    {
        var now = _clock.Elapsed.TotalSeconds;
        if (Stage.RunsWhileMinimised()) Stage.Frame((float)(now - _lastFrame));
        else Stage.RunWaiting();
        _lastFrame = now;
        _pause.WaitUntil(_lastFrame + MinimisedFrameTime, isMoving: false);
        // All sounds have faded out by now.
        _output.Close();
    }

    /// <summary>Runs a frame and returns whether there was something new to show.</summary>
    private bool RunFrame(bool isExposed)
    {
        var now = _clock.Elapsed.TotalSeconds;
        _isInFrame = true;
        if (_quality != Stage.Quality) ApplyQuality();
        Stage.Frame((float)(now - _lastFrame));
        _lastFrame = now;
        UpdateTextInputArea();
        var isMoving = Stage.Draw() || isExposed;
        if (isMoving) Show();
        _isInFrame = false;
        return isMoving;
    }

    /// <summary>Tells the system where the caret is. While the player composes a Japanese word, it shows suggestions there, and on X11 also the word.</summary>
    private void UpdateTextInputArea()
    {
        if (Stage.Input.Focus is not TextField { Caret: var caret }) return;
        var density = SDL_GetWindowPixelDensity(_window) * Stage.View.ResolutionScale;
        var position = Stage.View.ToPixel(caret.WorldPosition) / density;
        var height = caret.Size.Y * Stage.View.Scale / density;
        var area = new SDL_Rect { x = (int)position.X, y = (int)(position.Y - height / 2), w = 1, h = (int)height };
        if ((area.x, area.y) == _lastCaretPosition) return;
        _lastCaretPosition = (area.x, area.y);
        SDL_SetTextInputArea(_window, &area, 0);
    }

    private void Show()
    {
        Paint();
        _screen.Present(_changed);
        _changed = default;
        if (_hasShown) return;
        _hasShown = true;
        var sinceLaunch = DateTime.UtcNow - Process.GetCurrentProcess().StartTime.ToUniversalTime();
        Log.Info($"[WindowHost] First frame shown {sinceLaunch.TotalMilliseconds:F0} ms after launch");
        // Open the sound output only now, so that it doesn't delay the first frame.
        _output.Open();
        if (Icon != null) WindowImage.Paint(Icon, IconSize, surface => SDL_SetWindowIcon(_window, surface));
    }

    /// <summary>Paints what has changed, and returns the surface with the whole picture.</summary>
    private SKSurface Paint()
    {
        var surface = _screen.Begin(Stage.View.PixelWidth, Stage.View.PixelHeight);
        var changed = _renderer.Render(surface, Stage.Drawing);
        _changed = _changed.IsEmpty ? changed : SKRectI.Union(_changed, changed);
        return surface;
    }

    private void PauseSound(bool isPaused)
    {
        Stage.Sound.IsPaused = isPaused;
        if (!isPaused) _output.Open();
    }

    /// <summary>Keeps the machine awake only while a player on another machine is waiting. SDL would do so for as long as there is a window.</summary>
    private void UpdateScreenSaver()
    {
        var mustStayAwake = Stage.RunsWhileMinimised();
        var isKeptAwake = !SDL_ScreenSaverEnabled();
        if (mustStayAwake == isKeptAwake) return;
        if (mustStayAwake) SDL_DisableScreenSaver();
        else SDL_EnableScreenSaver();
    }

    /// <summary>Applies the stage's quality, which depends on how fast the machine is.</summary>
    private void ApplyQuality()
    {
        _quality = Stage.Quality;
        Stage.View.ResolutionScale = _screen.Stretches ? _quality.Scale : 1;
        var (width, height) = PixelSize();
        Stage.View.Resize(width, height);
        FitScreen();
    }

    /// <summary>Adapts to the screen that the window is on.</summary>
    private void FitScreen()
    {
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
        var reportedRate = mode == null ? 0 : mode->refresh_rate;
        Stage.Screen = new ScreenInfo(SDL_GetWindowDisplayScale(_window) * StandardDpi, (int)MathF.Round(reportedRate));
        var rate = reportedRate < MinRefreshRate ? StandardRefreshRate : reportedRate;
        var frameRate = Math.Min(rate, _quality.FrameRate ?? rate);
        // If the screen sets the pace, use slightly less than its refresh interval, so that waiting never misses a refresh.
        _frameTime = (_screen.WaitsForScreen ? .9 : 1) / frameRate;
    }

    private (int Width, int Height) PixelSize()
    {
        int width, height;
        SDL_GetWindowSizeInPixels(_window, &width, &height);
        return (width, height);
    }

    private void QuitOnSignal(PosixSignalContext signal)
    {
        signal.Cancel = true;
        Stage.Quit();
    }

    /// <summary>Runs frames while the player resizes the window. During that time, some systems keep the program inside their own event loop.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool WatchResize(IntPtr self, SDL_Event* sdlEvent)
    {
        const int duringResize = 1;
        var isResizing = sdlEvent->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && sdlEvent->window.data1 == duringResize;
        if (isResizing && GCHandle.FromIntPtr(self).Target is WindowHost { _isInFrame: false } host)
        {
            var (width, height) = host.PixelSize();
            host.Stage.View.Follow(width, height);
            host.RunFrame(isExposed: true);
        }
        return true;
    }
}
