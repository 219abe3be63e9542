using System.Diagnostics;

namespace Stagix;

/// <summary>
/// A running application with its clock, scenes and input. Defines the order of steps within a frame. The frames are run by a host: the window in real time, or
/// a test step by step.
/// </summary>
public sealed class Stage : IDisposable
{
    /// <summary>
    /// How many seconds of each frame are available for loading. The window adds the time that is left until the next frame.
    /// </summary>
    private const double LoadingSecondsPerFrame = .006;

    private static readonly string[] SafeSchemes = [Uri.UriSchemeHttps, Uri.UriSchemeHttp, Uri.UriSchemeMailto];

    private static readonly TimeSpan ExitTimeout = TimeSpan.FromSeconds(5);

    private readonly List<Stageobject> _destroyQueue = [];

    /// <summary>The work that must not be lost when the application closes.</summary>
    private readonly List<Task> _unfinished = [];
    private bool _hasFocus = true, _isPaused;

    /// <param name="dataFolder">The folder for the application's files, or null to keep nothing.</param>
    public Stage(Func<double> realTime, string? dataFolder = null)
    {
        DataFolder = dataFolder;
        Clock = new(realTime);
        Prefs = Stageprefs.In(dataFolder);
        Routines = new(Clock);
        Scenes = new(this);
        Input = new(this);
        Current = this;
    }

    /// <summary>
    /// The running stage. A process has exactly one, except between two tests, and in tests that simulate several machines.
    /// </summary>
    public static Stage Current
    {
        get => field ?? throw new InvalidOperationException("[Stage] No stage is open");
        internal set;
    }

    public string? DataFolder { get; }
    public Clock Clock { get; }
    public SceneSet Scenes { get; }
    public MainThread MainThread { get; } = new();
    public Input Input { get; }
    public Mixer Sound { get; } = new();
    public Stageprefs Prefs { get; }
    public Resources Resources { get; } = new();
    public Viewport View { get; } = new();

    /// <summary>How much the quality is reduced on a slow machine.</summary>
    public RenderQuality Quality { get; set; } = RenderQuality.Full;

    /// <summary>
    /// Whether the application is loading. Code that awaits something can then also continue between two frames of a window, because loading consists of many
    /// short waits.
    /// </summary>
    public bool IsLoading { get; set; }

    public ScreenInfo Screen { get; internal set; }

    public DrawList Drawing { get; private set; } = new();

    /// <summary>A list that <see cref="LookAhead"/> uses to find the images that will soon be needed.</summary>
    internal DrawList AheadList { get; } = new();

    /// <summary>
    /// Whether a <see cref="Curtain"/> waits for images that are painted on other threads. Off if frames are run step by step, as in most tests.
    /// </summary>
    public bool PaintsAhead { get; set; }

    public StageWindow Window { get; internal set; } = new();

    internal Func<Uri, Task<bool>> LinkOpener { private get; set; } = static _ => Task.FromResult(false);
    internal Action<Sprite?> PointerPainter { private get; set; } = static _ => { };
    internal Action WindowRaiser { private get; set; } = static () => { };

    internal CallbackLists Calls { get; } = new();
    internal Routines Routines { get; }
    internal Layouts Layouts { get; } = new();

    public event Action<bool>? FocusChanged;
    public event Action<bool>? Paused;
    public event Action? Quitting;

    /// <summary>
    /// Raised when the player wants to close the window. A handler can ask the player for confirmation and return true. The handler must then quit if the
    /// player confirms.
    /// </summary>
    public event Func<bool>? Closing;

    /// <summary>Raised if no program on this machine can open a link, so that the player can still be shown its address.</summary>
    public event Action<Uri>? LinkRefused;

    public bool HasFocus
    {
        get => _hasFocus;
        set
        {
            if (_hasFocus == value) return;
            _hasFocus = value;
            using var context = MainThread.Enter();
            Calls.FocusChanged(value);
            FocusChanged.Raise(value, nameof(Stage));
            if (value) return;
            Input.ReleaseAll();
            // The system forgets unfinished input without reporting it.
            Input.Compose("");
            Prefs.Save();
        }
    }

    /// <summary>True while the window is minimised. No frames run then, unless <see cref="RunsWhileMinimised"/> returns true.</summary>
    public bool IsPaused
    {
        get => _isPaused;
        set
        {
            if (_isPaused == value) return;
            _isPaused = value;
            using var context = MainThread.Enter();
            Calls.Paused(value);
            Paused.Raise(value, nameof(Stage));
        }
    }

    /// <summary>Whether frames continue while the window is minimised. They draw nothing.</summary>
    public Func<bool> RunsWhileMinimised { internal get; set; } = static () => false;

    /// <summary>True once the application has been asked to quit. The host closes it after the frame.</summary>
    public bool IsQuitting { get; private set; }

    public void Quit() => IsQuitting = true;

    /// <summary>Quits, unless a <see cref="Closing"/> handler asks the player first.</summary>
    public void Close()
    {
        using var context = MainThread.Enter();
        foreach (var asksPlayer in Delegate.EnumerateInvocationList(Closing))
            if (asksPlayer()) return;
        Quit();
    }

    /// <summary>
    /// Opens a web page in the player's browser or starts an email. Returns false if that isn't possible. Other kinds of links are never opened, because they
    /// could start programs.
    /// </summary>
    public async Task<bool> OpenLink(Uri link)
    {
        var isSafe = link.IsAbsoluteUri && SafeSchemes.Contains(link.Scheme);
        return isSafe && await Open(link);
    }

    /// <summary>Opens one of the program's own text files in the system's text viewer, and returns whether that was possible.</summary>
    public Task<bool> OpenText(string path) => Open(new(path));

    private async Task<bool> Open(Uri link)
    {
        if (await LinkOpener(link)) return true;
        LinkRefused.Raise(link, nameof(Stage));
        return false;
    }

    /// <summary>Changes the look of the mouse pointer, or restores the system's own if null.</summary>
    public void ShowPointer(Sprite? image) => PointerPainter(image);

    /// <summary>Brings the window to the front. Only call this if the player has asked for it.</summary>
    public void BringToFront() => WindowRaiser();

    /// <summary>Keeps the application from closing in the middle of work that must not be lost, such as a save.</summary>
    public void FinishBeforeExit(Task work)
    {
        _unfinished.RemoveAll(static task => task.IsCompleted);
        _unfinished.Add(work);
    }

    /// <summary>Completes when all work passed to <see cref="FinishBeforeExit"/> has finished or takes too long.</summary>
    public Task WhenFinished() => Task.WhenAny(Task.WhenAll(_unfinished.ToArray()), Task.Delay(ExitTimeout));

    /// <summary>Runs one frame: input, scenes, waiting continuations, fixed steps, updates, late updates, layout.</summary>
    public void Frame(float seconds)
    {
        using var context = MainThread.Enter();
        var begun = Stopwatch.GetTimestamp();
        Clock.Advance(seconds);
        Sound.Advance(Clock.UnscaledDelta);
        View.Advance(Clock.UnscaledDelta);
        Input.Deliver();
        // While loading, limit the time for building scenes and running continuations. The rest of this work continues after the frame.
        var maxSeconds = IsLoading && PaintsAhead ? LoadingSecondsPerFrame : double.PositiveInfinity;
        // Advance the scenes first, so that code that awaits a scene can prepare it before it starts.
        Scenes.Advance(maxSeconds);
        MainThread.RunWaiting(maxSeconds - Stopwatch.GetElapsedTime(begun).TotalSeconds);

        while (Clock.TakeFixedStep()) Calls.FixedUpdate();
        Calls.Update();
        Routines.Advance();
        Calls.LateUpdate();
        // Start the components that were created during these updates, before they are drawn.
        Calls.Start();

        DestroyQueued();
        Scenes.FinishUnloading();
        Layouts.Settle();
    }

    /// <summary>Updates <see cref="Drawing"/> with everything that is visible. Returns false if the picture hasn't changed.</summary>
    public bool Draw()
    {
        PaintedImages.BeginFrame(View);
        Drawing.Begin(View);
        for (var i = 0; i < Scenes.All.Count; i++) Drawing.AddNodes(Scenes.All[i].RootList);
        Drawing.AddNodes(Scenes.Persistent.RootList);
        return Drawing.End();
    }

    /// <summary>Starts painting everything that the stage could show, on other threads. The next frame waits for the parts that it needs.</summary>
    internal void PaintAhead()
    {
        Layouts.Settle();
        foreach (var root in Scenes.All.SelectMany(static scene => scene.RootList)) LookAhead.Prepare(root, this);
    }

    /// <summary>Lets code that awaits something continue between frames.</summary>
    internal void RunWaiting(double maxSeconds = double.PositiveInfinity)
    {
        using var context = MainThread.Enter();
        MainThread.RunWaiting(maxSeconds);
    }

    public void Dispose()
    {
        using var context = MainThread.Enter();
        Calls.Quit();
        Quitting.Raise(nameof(Stage));
        FinishWork();
        Scenes.EndAll();
        Prefs.Save();
    }

    /// <summary>Waits until nothing is left that must not be lost.</summary>
    private void FinishWork()
    {
        var since = Stopwatch.GetTimestamp();
        while (_unfinished.Exists(static task => !task.IsCompleted))
        {
            if (Stopwatch.GetElapsedTime(since) > ExitTimeout)
            {
                Log.Error("[Stage] Gave up waiting for unfinished work at exit");
                return;
            }
            MainThread.RunWaiting();
            Thread.Sleep(1);
        }
    }

    /// <summary>Destroys a node or a component at the end of the frame.</summary>
    internal void DestroyLater(Stageobject thing) => _destroyQueue.Add(thing);

    private void DestroyQueued()
    {
        // Callbacks may add more to the queue.
        for (var i = 0; i < _destroyQueue.Count; i++)
        {
            if (_destroyQueue[i] is Stagenode node) node.DestroyNow();
            else ((Stagelet)_destroyQueue[i]).DestroyNow();
        }
        _destroyQueue.Clear();
    }
}
