using System.Numerics;
using ImGuiNET;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Essentials;
using Varnolo.Debug.Overlay;

namespace Varnolo.Debug.Visits;

/// <summary>
/// Records or replays a session from the start of the game. The random generators are reseeded at each step, so that their values
/// don't depend on earlier steps.
/// </summary>
/// <param name="recorded">The session to record, or null.</param>
/// <param name="replayed">The session to replay, or null.</param>
/// <param name="watchingSpeed">The speed of the game if a tester watches the replay, otherwise null.</param>
internal sealed class AutomatedTestManager(TestSequence? recorded = null, TestSequence? replayed = null, float? watchingSpeed = null) : Graphic, IGuiWindow
{
    private readonly List<(IGUIDrawer Drawer, double Since)> _drawers = [];
    private SessionReplay? _replay;
    private RandomDraws? _draws;

    /// <summary>The stage time when the session began, or null before that.</summary>
    private double? _startTime;

    public static AutomatedTestManager? Instance { get => field.OnStage(); private set; }

    /// <summary>Whether a session is being recorded or replayed, in which case the overlay must not interfere.</summary>
    public static bool IsBusy => Instance is { IsRecordingTest: true } or { IsRunningTest: true };

    /// <summary>Null if nothing is being recorded.</summary>
    public SessionRecorder? Recorder { get; private set; }

    public bool IsRecordingTest => Recorder != null;

    public bool IsRunningTest => _replay is { IsOver: false };

    /// <summary>The session that is being recorded, or null.</summary>
    public TestSequence? RecordedSession => Recorder?.Session;

    /// <summary>The session that is being replayed, or null.</summary>
    public TestSequence? ReplayedSession => IsRunningTest ? _replay!.Session : null;

    /// <inheritdoc cref="StepPlayer.Failure"/>
    public string? Failure => _replay?.Failure;

    /// <summary>Called once when a replay has ended.</summary>
    public Action? Ended { get; set; }

    /// <summary>Conditions that other test code waits for. Each frame checks them.</summary>
    public Poller.Caller PollCaller { get; } = new();

    bool IGuiWindow.IsOpen
    {
        get
        {
            var isWatched = watchingSpeed != null;
            return IsRecordingTest || (IsRunningTest && isWatched);
        }
    }

    bool IGuiWindow.KeepsInput => false;

    private double Elapsed => _startTime == null ? 0 : Stage.Clock.Time - _startTime.Value;

    /// <summary>Called when the player's data has been loaded but nothing has been shown yet.</summary>
    public void OnGamePrepared()
    {
        var isFirstStart = _startTime == null;
        _startTime ??= Stage.Clock.Time;
        ReseedRandom();
        if (!isFirstStart) return;
        if (RecordedSession != null) Log.Info($"RGT: Initialized Seed with {RecordedSession.RandomSeed}");
        else if (ReplayedSession != null) Log.Info($"RGT: Initialized with seed {ReplayedSession.RandomSeed}");
        if (watchingSpeed is { } speed) Stage.Clock.Speed = speed;
        Recorder?.Begin();
    }

    public void AddGUIDrawer(IGUIDrawer drawer) => _drawers.Add((drawer, Stage.Clock.Time));

    public void StopRecording()
    {
        if (Recorder == null) return;
        Recorder.End();
        _draws!.Dispose();
        Recorder = null;
    }

    /// <summary>Reseeds the random generators, so that they return the same values after this step in every run.</summary>
    internal void ReseedRandom()
    {
        var session = RecordedSession ?? ReplayedSession;
        if (session == null) return;
        // Checks don't count, so that testers can add and remove them later.
        var actionCount = session.Steps.Take(_replay?.ExecutedCount ?? session.Steps.Count).Count(static step => step is NavigationAction);
        // The cheats that start a session run before its first step.
        var step = _startTime == null ? -1 : actionCount;
        var seed = session.RandomSeed + step;
        _draws?.BeginStep(step);
        Random.InitState(seed);
        ThreadSafeRandom.InitState(seed);
    }

    protected override void Awake()
    {
        Instance = this;
        if (recorded == null && replayed == null) return;
        ObserveInput();
        _draws = recorded != null ? new RecordedDraws(recorded) : new ComparedDraws(replayed!);
        Own(_draws);
        if (recorded != null) PrepareRecording(recorded);
        if (replayed != null) PrepareReplay(replayed);
    }

    private void ObserveInput()
    {
        var host = Node.Get<GuiHost>()!;
        Own(host.Add(this));
        host.GameInputFilter = FilterInput;
    }

    private void PrepareRecording(TestSequence session)
    {
        Recorder = new SessionRecorder(session, Stage, ReseedRandom);
        Stage.Quitting += StopRecording;
        Own(new Subscription(() => Stage.Quitting -= StopRecording));
    }

    private void PrepareReplay(TestSequence session)
    {
        _replay = new SessionReplay(session, Stage, ReseedRandom);
        Own(Log.AddSink(_replay));
    }

    /// <summary>Handles input before the game does. Returns true if the game mustn't receive it.</summary>
    private bool FilterInput(InputReport report) => IsRunningTest ? _replay!.TakeInput(report) : Recorder?.TakeInput(report) == true;

    protected override void Update()
    {
        _replay?.AdvanceTime(Stage.Clock.UnscaledDelta);
        PollCaller.Call();
        if (_drawers.Count > 0) RemoveOldDrawers();
        Recorder?.Update();
        if (IsRunningTest) UpdateReplay(_replay!);
    }

    /// <summary>Removes the drawers that have been shown long enough.</summary>
    private void RemoveOldDrawers()
    {
        var now = Stage.Clock.Time;
        _drawers.RemoveAll(entry => now - entry.Since > entry.Drawer.GUITime);
    }

    private void UpdateReplay(SessionReplay replay)
    {
        // A game that fails while it's loading never starts. The replay must end nevertheless.
        var hasStarted = _startTime != null;
        if (!hasStarted && !replay.HasError) return;
        replay.Update(Elapsed);
        if (!replay.IsOver) return;
        Stage.Clock.Speed = 1;
        Ended?.Invoke();
    }

    protected override void Draw(DrawList list)
    {
        foreach (var (drawer, since) in _drawers) drawer.DrawGUI(list, (float)(Stage.Clock.Time - since) / drawer.GUITime);
        Recorder?.Draw(list);
    }

    protected override void OnDestroy() => Recorder?.Dispose();

    void IGuiWindow.Draw(Vector2 screen)
    {
        ImGui.SetNextWindowPos(default);
        ImGui.SetNextWindowSize(new(screen.X, 0));
        ImGui.Begin("Visit", ImGuiWindowFlags.NoDecoration | ImGuiWindowFlags.NoInputs | ImGuiWindowFlags.NoSavedSettings | ImGuiWindowFlags.NoBackground);
        if (IsRecordingTest) Gui.Bold("● Recording Test Sequence...", Gui.Red);
        else DrawProgress(ReplayedSession!);
        ImGui.End();
    }

    private void DrawProgress(TestSequence session)
    {
        // A session without steps has a length of 0, so avoid dividing by it.
        var progress = session.Length <= 0 ? 1 : Math.Clamp((float)Elapsed / session.Length, 0, 1);
        ImGui.ProgressBar(progress, new(-1, 0), $"Running Test {CoreU.PascalToTitle(session.TestName)}  {(int)(progress * 100)}%");
    }

    void IGuiWindow.OnFailed(Exception failure) => Log.Warning($"[AutomatedTestManager] Could not draw the test panel: {failure}");
}
