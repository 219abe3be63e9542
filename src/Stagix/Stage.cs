using System.Diagnostics;

namespace Stagix;

/// <summary>
/// One running application: its clock, scenes, input and the order of every frame. A host moves it: the window in
/// real time, a test by hand.
/// </summary>
public sealed class Stage : IDisposable
{
    /// <summary>So many seconds of each frame belong to loading. The window gives it the rest of the time until the next one.</summary>
    private const double ShareOfHurry = .006;

    private static readonly TimeSpan LongestFarewell = TimeSpan.FromSeconds(5);

    private readonly List<Stageobject> _dying = [];
    private readonly List<Task> _unfinished = [];
    private bool _hasFocus = true, _isPaused;

    /// <param name="dataFolder">Where the application keeps its files, or null to keep nothing.</param>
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

    /// <summary>The stage that runs now. There is one in a process, except between two tests, and where a trial has several machines.</summary>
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
    /// <summary>What is given up for a weak machine.</summary>
    public RenderQuality Quality { get; set; } = RenderQuality.Full;

    /// <summary>Lets awaiting code go on between the frames of a window, too: for loading, which is a long chain of short waits.</summary>
    public bool Hurries { get; set; }

    public ScreenFacts Screen { get; internal set; }

    public DrawList Drawing { get; private set; } = new();

    /// <summary>What will be seen soon, for <see cref="LookAhead"/>.</summary>
    internal DrawList AheadList { get; } = new();

    /// <summary>Whether a <see cref="Curtain"/> waits for what other threads paint. A host that is moved by hand does not.</summary>
    public bool PaintsAhead { get; set; }

    public StageWindow Window { get; internal set; } = new();

    internal Func<Uri, Task<bool>> LinkOpener { private get; set; } = static _ => Task.FromResult(false);
    internal Action<Sprite?> PointerPainter { private get; set; } = static _ => { };
    internal Action WindowRaiser { private get; set; } = static () => { };

    internal CallLists Calls { get; } = new();
    internal Routines Routines { get; }
    internal Layouts Layouts { get; } = new();

    public event Action<bool>? FocusChanged;
    public event Action<bool>? Paused;
    public event Action? Quitting;

    /// <summary>Nothing on this machine opens a link. The player can still be told where it leads.</summary>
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
            FocusChanged.Tell(value, nameof(Stage));
            if (value) return;
            Input.LetGo();
            Prefs.Save();
        }
    }

    /// <summary>True while the window is minimised. No frames run then, unless it <see cref="RunsUnseen"/>.</summary>
    public bool IsPaused
    {
        get => _isPaused;
        set
        {
            if (_isPaused == value) return;
            _isPaused = value;
            using var context = MainThread.Enter();
            Calls.Paused(value);
            Paused.Tell(value, nameof(Stage));
        }
    }

    /// <summary>Whether frames run on in a minimised window. They draw nothing.</summary>
    public Func<bool> RunsUnseen { internal get; set; } = static () => false;

    /// <summary>True once somebody asked the application to end; the host closes it after the frame.</summary>
    public bool IsQuitting { get; private set; }

    public void Quit() => IsQuitting = true;

    /// <summary>The player wants to close the window. Whoever answers true asks him first, and quits if he means it.</summary>
    public event Func<bool>? Closing;

    /// <summary>Quits, unless somebody has a question first.</summary>
    public void Close()
    {
        using var context = MainThread.Enter();
        foreach (var ask in Closing?.GetInvocationList() ?? [])
            if (((Func<bool>)ask)()) return;
        Quit();
    }

    /// <summary>
    /// Opens a web page in the player's browser, or begins a mail, and answers whether that was possible. Other kinds of
    /// links could start programs, so they open nothing.
    /// </summary>
    public async Task<bool> OpenLink(Uri link)
    {
        if (!link.IsAbsoluteUri || link.Scheme != Uri.UriSchemeHttps && link.Scheme != Uri.UriSchemeHttp && link.Scheme != Uri.UriSchemeMailto) return false;
        return await Open(link);
    }

    /// <summary>Shows one of the program's own texts as the system shows texts, and answers whether that was possible.</summary>
    public Task<bool> OpenText(string path) => Open(new(path));

    private async Task<bool> Open(Uri link)
    {
        if (await LinkOpener(link)) return true;
        LinkRefused.Tell(link, nameof(Stage));
        return false;
    }

    /// <summary>Gives the mouse pointer another look; null brings the system's own back.</summary>
    public void ShowPointer(Sprite? image) => PointerPainter(image);

    /// <summary>Brings the window before all others. Call it only when the player has asked for it.</summary>
    public void ComeForward() => WindowRaiser();

    /// <summary>Keeps the application from closing in the middle of work that must not be lost, such as a save.</summary>
    public void FinishBeforeEnd(Task work)
    {
        _unfinished.RemoveAll(static task => task.IsCompleted);
        _unfinished.Add(work);
    }

    /// <summary>Done when all such work has ended, or takes too long.</summary>
    public Task WhenFinished() => Task.WhenAny(Task.WhenAll(_unfinished.ToArray()), Task.Delay(LongestFarewell));

    /// <summary>One frame: input, scenes, waiting continuations, fixed steps, updates, late updates, layout.</summary>
    public void Frame(float seconds)
    {
        using var context = MainThread.Enter();
        var begun = Stopwatch.GetTimestamp();
        Clock.Advance(seconds);
        Sound.Advance(Clock.UnscaledDelta);
        View.Advance(Clock.UnscaledDelta);
        Input.Deliver();
        // While everything hurries, what is left goes on between this frame and the next one.
        var enough = Hurries && PaintsAhead ? ShareOfHurry : double.PositiveInfinity;
        // In this order, who waits for a scene can prepare it before it starts.
        Scenes.Advance(enough);
        MainThread.RunWaiting(enough - Stopwatch.GetElapsedTime(begun).TotalSeconds);

        while (Clock.TakeFixedStep()) Calls.FixedUpdate();
        Calls.Update();
        Routines.Advance();
        Calls.LateUpdate();
        Calls.Start();

        DestroyDying();
        Scenes.FinishUnloading();
        Layouts.Settle();
    }

    /// <summary>Lists what is to be seen now. Answers false when that is the picture that stands already.</summary>
    public bool Draw()
    {
        PaintedImages.BeginFrame(View);
        Drawing.Begin(View);
        for (var i = 0; i < Scenes.All.Count; i++) Drawing.Visit(Scenes.All[i].RootList);
        Drawing.Visit(Scenes.Persistent.RootList);
        return Drawing.End();
    }

    /// <summary>Has all that the stage could show painted on other threads at once. The next picture waits for what it needs of that.</summary>
    internal void PaintAhead()
    {
        Layouts.Settle();
        foreach (var root in Scenes.All.SelectMany(static scene => scene.RootList)) LookAhead.IsReady(root, this);
    }

    /// <summary>Lets awaiting code go on while no frames run.</summary>
    internal void RunWaiting(double enough = double.PositiveInfinity)
    {
        using var context = MainThread.Enter();
        MainThread.RunWaiting(enough);
    }

    public void Dispose()
    {
        using var context = MainThread.Enter();
        Calls.Quit();
        Quitting.Tell(nameof(Stage));
        FinishWork();
        Scenes.EndAll();
        Prefs.Save();
    }

    private void FinishWork()
    {
        var since = Stopwatch.GetTimestamp();
        while (_unfinished.Exists(static task => !task.IsCompleted))
        {
            if (Stopwatch.GetElapsedTime(since) > LongestFarewell)
            {
                Log.Error("[Stage] Work that should have been finished before the end takes too long");
                return;
            }
            MainThread.RunWaiting();
            Thread.Sleep(1);
        }
    }

    internal void DestroyLater(Stageobject thing) => _dying.Add(thing);

    private void DestroyDying()
    {
        for (var i = 0; i < _dying.Count; i++)
        {
            if (_dying[i] is Stagenode node) node.DestroyNow();
            else ((Stagelet)_dying[i]).DestroyNow();
        }
        _dying.Clear();
    }
}
