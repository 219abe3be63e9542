using Stagix;
using Varnolo.App;
using Varnolo.Core.Services;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Events;
using Varnolo.Debug.Logs;
using Varnolo.Debug.Match;
using Varnolo.Debug.Overlay;
using Varnolo.Debug.Qa;
using Varnolo.Debug.Saves;
using Varnolo.Debug.Tools;
using Varnolo.Debug.Visits;
using Varnolo.Languages;

namespace Varnolo.Debug;

/// <summary>The tools that only testers have: the overlay with its screens, and cheats.</summary>
public sealed class TesterTools : ITesterTools
{
    private CheatCall[] _cheats = [];
    private string _cheatLine = "", _recordingFolder = "";
    private string? _replayData, _failure;

    /// <summary>The recorded session to replay instead of the player's own game, or null.</summary>
    public TestSequence? SessionToReplay { get; private set; }

    /// <summary>Whether to show the replay in a window.</summary>
    public bool IsWatched { get; private set; }

    /// <summary>The session that is being recorded, or null.</summary>
    public TestSequence? SessionToRecord { get; private set; }

    /// <summary>Handles a command-line option. Returns an error message, or null if the option is valid.</summary>
    public string? TakeOption(string name, string value)
    {
        switch (name)
        {
            case "--cheat":
                _cheatLine = value;
                return CheatBook.TryRead(value, out _cheats, out var problem) ? null : problem;
            case "--record":
                _recordingFolder = Path.GetFullPath(value);
                return null;
            case "--replay":
                return TrySelectReplay(Path.GetFullPath(value));
            case "--watch":
                IsWatched = true;
                return null;
            default:
                return $"Unknown option {name}";
        }
    }

    /// <summary>Returns an error message, or null if the session is valid.</summary>
    private string? TrySelectReplay(string folder)
    {
        try
        {
            SelectReplay(TestSequence.Load(folder));
            return null;
        }
        catch (Exception failure) when (failure is InvalidDataException or IOException or UnauthorizedAccessException)
        {
            return failure.Message;
        }
    }

    /// <summary>Selects the session to replay, and the cheats that it started with.</summary>
    public void SelectReplay(TestSequence session)
    {
        SessionToReplay = session;
        CheatBook.TryRead(session.Cheats, out _cheats, out _);
    }

    /// <summary>
    /// Copies the data that the replayed session started with to a temporary folder, and sets the game's clock to the time when it started. Returns the
    /// folder, or null if there is no session to replay.
    /// </summary>
    public string? PrepareReplay()
    {
        if (SessionToReplay == null) return null;
        _replayData = Directory.CreateTempSubdirectory("visit").FullName;
        SessionToReplay.CopyData(_replayData);
        GameClock.Source = new StageTime(SessionToReplay.StartTime);
        return _replayData;
    }

    /// <summary>Cleans up after a replay. Returns the exit code, which is 1 if the replay differed from the recording.</summary>
    public int End()
    {
        // The game may use the folder until the process exits.
        if (_replayData != null) AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(_replayData, recursive: true);
        if (_failure == null) return 0;
        Console.WriteLine(_failure);
        return 1;
    }

    /// <summary>Starts recording a session if that was requested. Must be called before anything changes the player's data.</summary>
    public void BeginRecording(string? dataFolder)
    {
        if (_recordingFolder == "") return;
        SessionToRecord = TestSequence.Create(_recordingFolder, dataFolder, _cheatLine);
        Log.Info($"[TesterTools] The session will be saved in {_recordingFolder}");
    }

    public void RegisterMain(IServiceRegistry services)
    {
        services.RegisterService(new InitialisationExceptionsLogger());
        services.RegisterService(new RemoteConfigChecker());
    }

    public Stagenode BuildOverlay() => new("Tester")
    {
        new DebugScreenInitializer { DebugScreenManagerStagemold = new Stagemold(BuildScreensForSession) },
    };

    /// <summary>Builds the screens with a test manager that records or replays the session, if there is one.</summary>
    private Stagenode BuildScreensForSession()
    {
        float? speed = IsWatched ? TestSequenceCollection.Speed : null;
        return BuildScreens(new AutomatedTestManager(SessionToRecord, SessionToReplay, speed));
    }

    internal static Stagenode BuildScreens() => BuildScreens(new AutomatedTestManager());

    private static Stagenode BuildScreens(AutomatedTestManager testManager)
    {
        var manager = new DebugScreenManager();
        var overlay = new Stagenode("Overlay")
        {
            new Logger(), new GuiHost(), new ManualTestManager(), testManager, manager, new DebugScreenManagerActivator { Manager = manager },
            new DebugScreenLogger(), new DebugScreenCheat(), new DebugPopupViewController(), new DebugScreenNoAds(), new DebugScreenNativeShare(),
            new DebugScreenPvpRoomCode(),
            new DebugScreenMatch(), new DebugScreenMatchController(), new DebugScreenStarScoring(), new DebugMatchParametersController(), new MoveSimulatorUI(),
            new DebugScreenSave(), new DebugScreenSaveSystem(),
            new DebugScreenScheduledLiveEvents(), new DebugScreenLiveEventVariants(), new DebugScreenStarTournament(), new DebugScreenStreakFusion(),
            new DebugScreenSystemReport(), new DebugScreenPower(), new DebugScreenCmd(), new DebugScreenDisplay(), new AudioDebugScreen(),
            new DebugScreenNetworkInfo(), new DebugScreenPing(), new DebugScreenSystemTimer(), new DebugScreenPlayerLogViewer(), new DebugScreenResources(),
            new DebugScreenRecording(), new DebugScreenTestFields(),
        };
        overlay.Order = int.MaxValue;
        return overlay;
    }

    public async Task PrepareGame()
    {
        // The cheats only run at the first start, because their effects remain when the game restarts.
        var cheats = _cheats;
        _cheats = [];
        AutomatedTestManager.Instance?.ReseedRandom();
        await CheatBook.Run(cheats);
        if (AutomatedTestManager.Instance is not { } testManager) return;
        if (IsWatched) testManager.Ended = () => EndWatching(testManager);
        testManager.OnGamePrepared();
    }

    private void EndWatching(AutomatedTestManager testManager)
    {
        _failure = testManager.Failure;
        // Log the failure as an error, which opens the overlay.
        if (_failure != null) Log.Error(_failure);
        else Stage.Current.Quit();
    }
}
