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
    private string _cheatLine = "", _recordInto = "";
    private string? _borrowed, _failure;

    /// <summary>The visit to replay instead of the player's own game, or null.</summary>
    public TestSequence? Played { get; private set; }

    /// <summary>Whether the replay is watched in a window.</summary>
    public bool IsWatched { get; private set; }

    /// <summary>The visit that is being recorded, or null.</summary>
    public TestSequence? Recorded { get; private set; }

    /// <summary>Handles a command-line option. Returns an error message, or null if it is valid.</summary>
    public string? TakeOption(string name, string value)
    {
        switch (name)
        {
            case "--cheat":
                return CheatBook.TryRead(_cheatLine = value, out _cheats, out var problem) ? null : problem;
            case "--record":
                _recordInto = Path.GetFullPath(value);
                return null;
            case "--replay":
                try
                {
                    Play(TestSequence.Load(Path.GetFullPath(value)));
                    return null;
                }
                catch (Exception failure) when (failure is InvalidDataException or IOException or UnauthorizedAccessException)
                {
                    return failure.Message;
                }
            case "--watch":
                IsWatched = true;
                return null;
            default:
                return $"There is no option {name}";
        }
    }

    /// <summary>Selects the visit to replay, and the cheats that it started with.</summary>
    public void Play(TestSequence visit)
    {
        Played = visit;
        CheatBook.TryRead(visit.Cheats, out _cheats, out _);
    }

    /// <summary>
    /// Copies the data that the replayed visit started with to a temporary folder. Returns null if there is no visit to replay.
    /// </summary>
    public string? BorrowData()
    {
        if (Played == null) return null;
        _borrowed = Directory.CreateTempSubdirectory("visit").FullName;
        Played.CopyData(_borrowed);
        GameClock.Source = new StageTime(Played.StartTime);
        return _borrowed;
    }

    /// <summary>Cleans up after a replay. Returns the exit code, which is 1 if the replay differed from the recording.</summary>
    public int End()
    {
        if (_borrowed != null) AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(_borrowed, recursive: true);
        if (_failure == null) return 0;
        Console.WriteLine(_failure);
        return 1;
    }

    /// <summary>Starts recording a visit if that was requested. Must be called before anything changes the player's data.</summary>
    public void BeginRecording(string? data, Locale? language)
    {
        if (_recordInto == "") return;
        Recorded = TestSequence.Create(_recordInto, data, _cheatLine, (language ?? Locale.English).Code);
        Log.Info($"[TesterTools] The session will be saved in {_recordInto}");
    }

    public void RegisterMain(IServiceRegistry services)
    {
        services.RegisterService(new InitialisationExceptionsLogger());
        services.RegisterService(new RemoteConfigChecker());
    }

    public Stagenode BuildOverlay() => new("Tester")
    {
        new DebugScreenInitializer
        {
            DebugScreenManagerStagemold = new(() => BuildScreens(new(Recorded, Played, IsWatched ? TestSequenceCollection.Speed : null))),
        },
    };

    public async Task PrepareGame()
    {
        // The cheats only run at the first start, because their effects remain when the game restarts.
        var cheats = _cheats;
        _cheats = [];
        await CheatBook.Run(cheats);
        if (AutomatedTestManager.Instance is not { } visits) return;
        if (IsWatched) visits.Ended = () => EndWatching(visits);
        visits.OnGamePrepared();
    }

    private void EndWatching(AutomatedTestManager visits)
    {
        _failure = visits.Failure;
        // Logging an error opens the overlay.
        if (_failure != null) Log.Error(_failure);
        else Stage.Current.Quit();
    }

    internal static Stagenode BuildScreens() => BuildScreens(new());

    private static Stagenode BuildScreens(AutomatedTestManager visits)
    {
        var manager = new DebugScreenManager();
        var overlay = new Stagenode("Overlay")
        {
            new Logger(), new GuiHost(), new ManualTestManager(), visits, manager, new DebugScreenManagerActivator { Manager = manager },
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
}
