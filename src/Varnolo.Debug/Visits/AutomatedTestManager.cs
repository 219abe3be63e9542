using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Visits;

/// <summary>
/// Records a session, or replays one with a <see cref="StepPlayer"/>. The random generators are reseeded at each step, so that their values
/// don't depend on earlier steps.
/// </summary>
/// <param name="recorded">The session to record from the start of the game, or null.</param>
/// <param name="replayed">The session to replay from the start of the game, or null.</param>
/// <param name="watchingSpeed">The speed of the replay if a tester watches it, otherwise null.</param>
internal sealed class AutomatedTestManager(TestSequence? recorded = null, TestSequence? replayed = null, float? watchingSpeed = null)
    : Graphic, IGuiWindow, INavigationActionListener
{
    // They become null when the recording or the replay is over. A replay can be recorded, too.
    private TestSequence? _recordedSession = recorded, _replayedSession = replayed;

    private readonly List<(IGUIDrawer Drawer, double Since)> _drawers = [];
    private RandomDraws? _draws;

    /// <summary>The stage time when the session began, or null before that.</summary>
    private double? _startTime;

    // Only used while recording.
    private Navigator[] _navigators = [];
    private ElementSelection? _selection;

    // Only used for a replay.
    private StepPlayer? _player;
    private StageTime? _time;
    private ErrorWatch? _errors;

    public static AutomatedTestManager? Instance { get => field.OnStage(); private set; }

    /// <summary>Whether a session is being recorded or replayed, in which case the overlay must not interfere.</summary>
    public static bool IsBusy => Instance is { IsRecordingTest: true } or { IsRunningTest: true };

    public TestSequence? RecordedSession => _recordedSession;

    public TestSequence? ReplayedSession => _replayedSession;

    public bool IsRecordingTest => _recordedSession != null;

    public bool IsRunningTest => _replayedSession != null;

    private bool IsWatched => watchingSpeed != null;

    /// <summary>Conditions that other test code waits for. Each frame checks them.</summary>
    public Poller.Caller PollCaller { get; } = new();

    /// <summary>Three lines that describe why the replay failed: the step, what was expected, and what was found. Null if it hasn't failed.</summary>
    public string? Failure { get; private set; }

    /// <summary>Called once when a replay has ended.</summary>
    public Action? Ended { get; set; }

    bool IGuiWindow.IsOpen => IsRecordingTest || (IsRunningTest && IsWatched);

    bool IGuiWindow.KeepsInput => false;

    private double Elapsed => Since(Stage.Clock.Time);

    /// <summary>Called when the player's data has been loaded but nothing has been shown yet.</summary>
    public void OnGamePrepared()
    {
        ReseedRandom();
        if (_startTime != null) return;
        _startTime = Stage.Clock.Time;
        if (_recordedSession != null) Log.Info($"RGT: Initialized Seed with {_recordedSession.RandomSeed}");
        else if (_replayedSession != null) Log.Info($"RGT: Initialized with seed {_replayedSession.RandomSeed}");
        if (watchingSpeed is { } speed) Stage.Clock.Speed = speed;
        if (_recordedSession != null) BeginRecording(_recordedSession);
    }

    public void AddGUIDrawer(IGUIDrawer drawer) => _drawers.Add((drawer, Stage.Clock.Time));

    /// <summary>Whether a tester is selecting elements that must be present during a replay.</summary>
    public bool IsSelecting => _selection is { IsOver: false };

    public void ToggleSelection()
    {
        if (IsSelecting) _selection!.Dispose();
        else _selection = new(Stage, Record);
    }

    /// <summary>Ends the recording with a final check of the screen.</summary>
    public void StopRecording()
    {
        if (_recordedSession == null) return;
        _selection?.Dispose();
        foreach (var navigator in _navigators) navigator.StopListeningAndRecording();
        Record(new EndConfirm());
        _draws!.Dispose();
        _recordedSession = null;
        _navigators = [];
    }

    /// <summary>Adds a step to the recording: an action of the player or a check.</summary>
    public void Record(TestPortion step)
    {
        if (step.ScreenState == ScreenState.Unknown) step.ScreenState = ScreenState.Now;
        var time = Stage.Clock.Time;
        // Some actions are only recorded when they are over.
        if (step is TestAction { NavigationAction: NavigationAction.ITimeProvider action }) time = action.GetTime();
        step.Time = (float)Math.Max(0, Since(time));
        _recordedSession!.Record(step);
    }

    void INavigationActionListener.OnExecutedNavigation(NavigationAction action, ScreenState? screenState)
    {
        Record(new TestAction(action) { ScreenState = screenState ?? ScreenState.Now });
        ReseedRandom();
    }

    /// <summary>Reseeds the random generators, so that they return the same values after this step in every run.</summary>
    internal void ReseedRandom()
    {
        var session = _recordedSession ?? _replayedSession;
        if (session == null) return;
        var step = _player?.ExecutedCount ?? session.Steps.Count;
        var seed = session.RandomSeed + step;
        _draws?.BeginStep(step);
        Random.InitState(seed);
        ThreadSafeRandom.InitState(seed);
    }

    private double Since(double time) => _startTime == null ? 0 : time - _startTime.Value;

    protected override void Awake()
    {
        Instance = this;
        if (_recordedSession == null && _replayedSession == null) return;
        ObserveInput();
        _draws = _recordedSession != null ? RandomDraws.Record(_recordedSession) : RandomDraws.Confirm(_replayedSession!);
        Own(_draws);
        if (_recordedSession != null) PrepareRecording();
        if (_replayedSession != null) PrepareReplay(_replayedSession);
    }

    private void PrepareRecording()
    {
        Stage.Quitting += StopRecording;
        Own(new Subscription(() => Stage.Quitting -= StopRecording));
    }

    private void BeginRecording(TestSequence session)
    {
        session.RecordWindow(Stage.View.PixelWidth, Stage.View.PixelHeight);
        _navigators = Navigator.MakeAll();
        foreach (var navigator in _navigators) navigator.StartListeningAndRecording(this);
    }

    private void PrepareReplay(TestSequence session)
    {
        _player = new StepPlayer(session, Stage, ReseedRandom);
        _errors = new ErrorWatch();
        _time = GameClock.Source as StageTime;
        Own(Log.AddSink(_errors));
    }

    private void ObserveInput()
    {
        var host = Node.Get<GuiHost>()!;
        Own(host.Add(this));
        host.GameInputFilter = FilterInput;
    }

    protected override void Update()
    {
        _time?.Advance(Stage.Clock.UnscaledDelta);
        PollCaller.Call();
        if (_drawers.Count > 0) RemoveOldDrawers();
        var hasStarted = _startTime != null;
        // A game that fails while it's loading never starts. Go on anyway, so that Play ends the replay.
        var hasFailed = _errors?.First != null;
        if (!hasStarted && !hasFailed) return;
        foreach (var navigator in _navigators) navigator.Update();
        if (IsRunningTest) Play();
    }

    /// <summary>Removes the drawers that have been shown long enough.</summary>
    private void RemoveOldDrawers()
    {
        var now = Stage.Clock.Time;
        _drawers.RemoveAll(entry => now - entry.Since > entry.Drawer.GUITime);
    }

    protected override void Draw(DrawList list)
    {
        foreach (var (drawer, since) in _drawers) drawer.DrawGUI(list, (float)(Stage.Clock.Time - since) / drawer.GUITime);
        if (IsSelecting) _selection!.Draw(list);
    }

    protected override void OnDestroy() => _selection?.Dispose();

    void IGuiWindow.Draw(Vector2 screen)
    {
        ImGui.SetNextWindowPos(default);
        ImGui.SetNextWindowSize(new(screen.X, 0));
        ImGui.Begin("Visit", ImGuiWindowFlags.NoDecoration | ImGuiWindowFlags.NoInputs | ImGuiWindowFlags.NoSavedSettings | ImGuiWindowFlags.NoBackground);
        if (IsRecordingTest) Gui.Bold("● Recording Test Sequence...", Gui.Red);
        else
        {
            // A session without steps has a length of 0, so avoid dividing by it.
            var progress = _replayedSession!.Length <= 0 ? 1 : Math.Clamp((float)Elapsed / _replayedSession.Length, 0, 1);
            ImGui.ProgressBar(progress, new(-1, 0), $"Running Test {CoreU.PascalToTitle(_replayedSession.TestName)}  {(int)(progress * 100)}%");
        }
        ImGui.End();
    }

    void IGuiWindow.OnFailed(Exception failure) => Log.Warning($"[AutomatedTestManager] Could not draw the test panel: {failure}");

    /// <summary>Handles input before the game does. Returns true if the game mustn't receive it.</summary>
    private bool FilterInput(InputReport report)
    {
        if (IsRunningTest && !report.IsReplayed)
        {
            // During a replay, the user's input must not reach the game. It may only release what they held when the replay began.
            var isRelease = report.Kind is InputKind.KeyUp or InputKind.LetGo;
            return !isRelease;
        }
        if (IsRunningTest)
        {
            ReseedAfterInput(report.Kind);
            return false;
        }
        if (IsSelecting) return _selection!.TakeInput(report);
        if (!Navigator.IsSuspended)
            foreach (var navigator in _navigators) navigator.OnReport(report);
        return false;
    }

    /// <summary>Reseeds the random generators at the same moments as during the recording: when an action ends, unless it's a tap on a pit.</summary>
    private void ReseedAfterInput(InputKind kind)
    {
        var endsAction = kind is InputKind.Release or InputKind.Key or InputKind.Text;
        if (endsAction && _player!.LastStep is TestAction { NavigationAction: not PitNavigationAction }) ReseedRandom();
    }

    private void Play()
    {
        var error = _errors?.First;
        if (error != null) _player!.Fail("no error in the log", error);
        else _player!.Update(Elapsed);
        if (_player.IsOver) EndReplay();
    }

    private void EndReplay()
    {
        Failure = _player!.Failure;
        _replayedSession = null;
        Stage.Clock.Speed = 1;
        Ended?.Invoke();
    }

    /// <summary>Stores the first error that is logged, from any thread.</summary>
    private sealed class ErrorWatch : ILogSink
    {
        private string? _first;

        public string? First => Volatile.Read(ref _first);

        public void Write(LogLevel level, string message, Exception? exception)
        {
            if (level < LogLevel.Error) return;
            var text = exception == null ? message : $"{message} {exception.GetType().Name}: {exception.Message}";
            Interlocked.CompareExchange(ref _first, text, comparand: null);
        }
    }
}
