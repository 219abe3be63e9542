namespace Stagix;

/// <summary>
/// One running application: its clock, scenes, input and the order of every frame. A host moves it: the window in
/// real time, a test by hand.
/// </summary>
public sealed class Stage : IDisposable
{
    private readonly List<Stageobject> _dying = [];
    private bool _hasFocus = true, _isPaused;

    /// <param name="dataFolder">Where the application keeps its files, or null to keep nothing.</param>
    public Stage(Func<double> realTime, string? dataFolder = null)
    {
        DataFolder = dataFolder;
        Clock = new(realTime);
        Sound = new(Clock);
        Prefs = new(dataFolder == null ? null : Path.Combine(dataFolder, "preferences.json"));
        Routines = new(Clock);
        Scenes = new(this);
        Input = new(this);
        Current = this;
    }

    /// <summary>The stage that runs now. There is one in a process, except between two tests.</summary>
    public static Stage Current
    {
        get => field ?? throw new InvalidOperationException("[Stage] No stage is open");
        private set;
    }

    public string? DataFolder { get; }
    public Clock Clock { get; }
    public SceneSet Scenes { get; }
    public MainThread MainThread { get; } = new();
    public Input Input { get; }
    public Mixer Sound { get; }
    public Stageprefs Prefs { get; }
    public Resources Resources { get; } = new();
    public Viewport View { get; } = new();
    public DrawList Drawing { get; private set; } = new();

    internal CallLists Calls { get; } = new();
    internal Routines Routines { get; }
    internal Layouts Layouts { get; } = new();

    public event Action<bool>? FocusChanged;
    public event Action<bool>? Paused;
    public event Action? Quitting;

    public bool HasFocus
    {
        get => _hasFocus;
        set
        {
            if (_hasFocus == value) return;
            _hasFocus = value;
            Calls.All(stagelet => stagelet.CallFocusChanged(value));
            FocusChanged?.Invoke(value);
            if (!value) Prefs.Save();
        }
    }

    /// <summary>True while the window is minimised; no frames run then.</summary>
    public bool IsPaused
    {
        get => _isPaused;
        set
        {
            if (_isPaused == value) return;
            _isPaused = value;
            Calls.All(stagelet => stagelet.CallPaused(value));
            Paused?.Invoke(value);
        }
    }

    /// <summary>True once somebody asked the application to end; the host closes it after the frame.</summary>
    public bool IsQuitting { get; private set; }

    public void Quit() => IsQuitting = true;

    /// <summary>One frame: input, waiting continuations, fixed steps, updates, late updates, layout.</summary>
    public void Frame(float seconds)
    {
        using var context = MainThread.Enter();
        Clock.Advance(seconds);
        Input.Deliver();
        MainThread.RunWaiting();
        Scenes.Advance();

        Calls.Start();
        while (Clock.TakeFixedStep()) Calls.FixedUpdate();
        Calls.Start();
        Calls.Update();
        Routines.Advance();
        Calls.LateUpdate();

        DestroyDying();
        Scenes.FinishUnloading();
        Layouts.Settle();
    }

    /// <summary>Lists what is to be seen now. Answers false when that is the picture that stands already.</summary>
    public bool Draw()
    {
        Drawing.Begin(View);
        for (var i = 0; i < Scenes.All.Count; i++) Drawing.Visit(Scenes.All[i].RootList);
        Drawing.Visit(Scenes.Persistent.RootList);
        return Drawing.End();
    }

    public void Dispose()
    {
        Calls.All(static stagelet => stagelet.CallQuit());
        Quitting?.Invoke();
        Scenes.EndAll();
        Prefs.Save();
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
