using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.LiveOps.Consent;
using Varnolo.Online;
using Varnolo.Players.Loadouts;
using Varnolo.Players.SaveGame;
using Varnolo.Tracking;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.App.Startup;

/// <summary>
/// Runs the startup step by step. If a step fails or takes too long, the error is stored and the startup continues. It only stops if this version is no longer
/// allowed, the connection is missing or the scenes don't load.
/// </summary>
internal sealed partial class LoaderService() : BaseService(autoInitialize: false)
{
    private const string LogPrefix = "[LoaderService]";

    /// <summary>The features that switch the scene with the dialogues, and the scenes of the newer board.</summary>
    private const string DialogueFeature = "newFTUE", BoardFeature = "boardRebuild";

    /// <summary>The progress of a scene that is built and waits for its activation.</summary>
    private const float BuiltProgress = .9f;

    /// <summary>The timeout for each step. The cloud's is short, because connecting starts much earlier and can continue later.</summary>
    private static readonly Dictionary<LoaderStep, TimeSpan> Timeouts = new()
    {
        [LoaderStep.ConsentPrompt] = TimeSpan.FromSeconds(1),
        [LoaderStep.VersionCheck] = TimeSpan.FromSeconds(2),
        [LoaderStep.ResourceLoad] = TimeSpan.FromSeconds(10),
        [LoaderStep.InventoryInit] = TimeSpan.FromSeconds(3),
        [LoaderStep.FirebaseInit] = TimeSpan.FromSeconds(.2),
        [LoaderStep.SceneLoading] = TimeSpan.FromSeconds(15),
    };

    // The scenes to load before the main scene, and those to load after it.
    private readonly List<int> _scenesBeforeMain = [GameScenes.Avatar, Boards.BoardScene.BuildIndex];
    private readonly List<int> _scenesAfterMain = [GameScenes.Dialogue];
    private readonly CancellationTokenSource _cancellation = new();

    /// <summary>The problem that a tester wants to see in this startup, or null.</summary>
    private readonly LoaderTrouble? _simulatedTrouble = GameOptions.TakeTrouble();
    private SceneLoad? _loadingMainScene;
    private int _stepsDone;
    private bool _hasEnded;
    private string? _playerId;
    private PopupBook _forceUpdateScreen = null!;

    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial IResourceLoadTask<SpriteRepository> Sprites { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial VersionCheckerService VersionCheckerService { get; }
    [Injected] private partial ConfigsInitializer ConfigsInitializer { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial SaveGameManager SaveGameManager { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }
    [Injected] private partial ExceptionsStore ExceptionsStore { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial IFirebaseInitializer FirebaseInitializer { get; }
    [Injected] private partial AuthenticationSignInService AuthenticationSignInService { get; }
    [Injected] private partial StagixServicesInitializer StagixServicesInitializer { get; }
    [Injected] private partial IConnectionService ConnectionService { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IATTPromptService PromptService { get; }

    /// <summary>The progress of the startup from 0 to 1: the completed steps and, in the last step, how much of the main scene has loaded.</summary>
    public float LoadingProgress => (_stepsDone + (_loadingMainScene?.Progress ?? 0)) / StepCount;

    private static int StepCount => Timeouts.Count;

    public void SetUiReferences(PopupBook forceUpdateScreen) => _forceUpdateScreen = forceUpdateScreen;

    public bool IsSceneEnabled(int buildIndex) => buildIndex switch
    {
        GameScenes.Dialogue => Features.GetFeatureState(DialogueFeature),
        Boards.BoardScene.BuildIndex or GameScenes.Hud => Features.GetFeatureState(BoardFeature),
        _ => true,
    };

    public void AddPreMainScene(int buildIndex) => AddOnce(_scenesBeforeMain, buildIndex);
    public void RemovePreMainScene(int buildIndex) => _scenesBeforeMain.Remove(buildIndex);
    public void AddPostMainScene(int buildIndex) => AddOnce(_scenesAfterMain, buildIndex);
    public void RemovePostMainScene(int buildIndex) => _scenesAfterMain.Remove(buildIndex);

    /// <summary>Cancels the startup if it's still running when its scene is unloaded.</summary>
    public override void Dispose()
    {
        _cancellation.Cancel();
        base.Dispose();
    }

    protected override async Task OnInitialize()
    {
        await Attempt(LoaderStep.ConsentPrompt, PromptService.Initialize);
        var resources = Attempt(LoaderStep.ResourceLoad, RunAllTasks);
        if (!await IsVersionAllowed())
        {
            _forceUpdateScreen.Popup();
            return;
        }
        await resources;
        await Attempt(LoaderStep.InventoryInit, InventoryManager.Initialize);
        await Attempt(LoaderStep.FirebaseInit, ConnectToCloud);
        if (!ConnectionService.IsConnected)
        {
            Log.Error($"{LogPrefix} Failed to load - No connection");
            FlushStoredExceptionsToCrashlytics();
            return;
        }
        try
        {
            await Run(LoaderStep.SceneLoading, LoadAllScenes);
        }
        catch (Exception exception) when (!_cancellation.IsCancellationRequested)
        {
            Log.Error($"{LogPrefix} Scene loading sequence failed: {exception}");
            StoreException(exception, LoaderStep.SceneLoading);
            throw;
        }
    }

    private static void AddOnce(List<int> scenes, int buildIndex)
    {
        if (!scenes.Contains(buildIndex)) scenes.Add(buildIndex);
    }

    /// <summary>Returns whether players may use this version. They also may if that can't be found out.</summary>
    private async Task<bool> IsVersionAllowed()
    {
        var isAllowed = true;
        await Attempt(LoaderStep.VersionCheck, async () => { isAllowed = await VersionCheckerService.Initialize(); });
        return isAllowed;
    }

    /// <summary>Runs a step. If it fails or takes too long, stores the error, so that the startup can continue.</summary>
    private async Task Attempt(LoaderStep step, Func<Task> work)
    {
        try
        {
            await Run(step, work);
        }
        catch (NoConnectionException)
        {
            ConnectionService.LoadNoConnection();
        }
        catch (TimeoutException) when (step == LoaderStep.FirebaseInit)
        {
            Log.Warning($"{LogPrefix} The cloud is slow; continuing without it");
        }
        catch (Exception exception) when (!_cancellation.IsCancellationRequested)
        {
            StoreException(exception, step);
        }
    }

    /// <summary>Runs a step, and throws if it fails or takes too long.</summary>
    private async Task Run(LoaderStep step, Func<Task> work)
    {
        _cancellation.Token.ThrowIfCancellationRequested();
        try
        {
            var simulatedTimeout = _simulatedTrouble?.Step == step ? _simulatedTrouble.StepTimeout : null;
            await RunStep().WaitAsync(simulatedTimeout ?? Timeouts[step], GameClock.Instance, _cancellation.Token);
        }
        finally
        {
            // The progress of the last step is that of the main scene.
            _stepsDone = Math.Min(_stepsDone + 1, StepCount - 1);
        }

        async Task RunStep()
        {
            if (_simulatedTrouble != null) await _simulatedTrouble.Simulate(step, _cancellation.Token);
            await work();
        }
    }

    /// <summary>Loads everything that the game can't start without. Remote values, network time, adverts and the store may arrive later.</summary>
    private async Task RunAllTasks()
    {
        await Task.WhenAll(
            TrackingManager.Initialize(), Sprites.Initialize(), Assets.Initialize(),
            SaveGameManager.Initialize(), ConfigsInitializer.Initialize());
        _playerId = await PlayerIds.Initialize();
    }

    private async Task ConnectToCloud()
    {
        await FirebaseInitializer.Initialize();
        await AuthenticationSignInService.Initialize();
        await StagixServicesInitializer.Initialize();
        await ConnectionService.Initialize();
        CrashReporter.SetCustomKey("Scene", "Loader");
        if (_playerId != null)
        {
            CrashReporter.SetCustomKey("UserID", _playerId);
            CrashReporter.SetUserId(_playerId);
            CrashReporter.SetCustomKey("PlayerID", _playerId);
        }
        ExceptionsStore.SetCrashlyticsAvailable(CrashReporter);
        Log.Info($"{LogPrefix} Crashlytics initialized and available");
        // The startup may have ended before the crash reporter was available. If so, report the stored errors now.
        if (_hasEnded) FlushStoredExceptionsToCrashlytics();
    }

    /// <summary>Stores an error for the error screen and the crash reporter.</summary>
    private void StoreException(Exception exception, LoaderStep step) =>
        ExceptionsStore.StoreException(exception, $"{step}", $"Scene: LoaderService, Phase: {step}");

    private async Task LoadAllScenes()
    {
        if (GameOptions.Current.Tools is { } tools) await tools.PrepareGame();
        await LoadScenes(_scenesBeforeMain, "[LoaderService:PreMain]");
        await LoadMainScene();
        await LoadScenes(_scenesAfterMain, "[LoaderService:PostMain]");
        // The loading screen stays until the first screen can replace it.
        await MainScene.StartScreens();
        var startupCurtain = Stage.Current.Scenes.FindFirst<StartupCurtain>()!;
        await startupCurtain.Prepare();
        _cancellation.Token.ThrowIfCancellationRequested();
        FlushStoredExceptionsToCrashlytics();
        Log.Info($"{LogPrefix} Unloading initial scene");
        startupCurtain.Open();
        _ = Stage.Current.Scenes.Unload(Stage.Current.Scenes.Find(LoadingScene.BuildIndex)!);
    }

    /// <summary>Builds all scenes before any of them wakes, and then wakes them one at a time.</summary>
    private async Task LoadScenes(IReadOnlyList<int> buildIndices, string prefix)
    {
        List<SceneLoad> pendingOperations = [];
        foreach (var index in buildIndices)
        {
            if (!IsSceneEnabled(index))
            {
                Log.Info($"{prefix} Skipping disabled scene {index}");
                continue;
            }
            Log.Info($"{prefix} Preparing to load scene {index}");
            var load = Stage.Current.Scenes.Load(index);
            load.AllowActivation = false;
            pendingOperations.Add(load);
        }
        while (pendingOperations.Exists(static load => load.Progress < BuiltProgress && !load.IsDone)) await Task.Yield();
        foreach (var load in pendingOperations)
        {
            load.AllowActivation = true;
            await load.Done;
            Log.Info($"{prefix} Successfully loaded scene {load.Scene.BuildIndex}");
        }
    }

    private async Task LoadMainScene()
    {
        Log.Info($"{LogPrefix} Loading main scene");
        _loadingMainScene = Stage.Current.Scenes.Load(MainScene.BuildIndex);
        // The scene is built in one frame and wakes in another.
        _loadingMainScene.AllowActivation = false;
        while (_loadingMainScene is { Progress: < BuiltProgress, IsDone: false }) await Task.Yield();
        _loadingMainScene.AllowActivation = true;
        Stage.Current.Scenes.Active = await _loadingMainScene.Done;
        Log.Info($"{LogPrefix} Main scene set as active");
    }

    /// <summary>Reports the stored errors. Called at the end of the startup, and again if the crash reporter only becomes available after that.</summary>
    private void FlushStoredExceptionsToCrashlytics()
    {
        _hasEnded = true;
        var count = ExceptionsStore.GetStoredExceptionCount();
        if (count < 1)
        {
            Log.Info($"{LogPrefix} No stored exceptions to flush - loader completed cleanly");
            return;
        }
        Log.Info($"{LogPrefix} Main scene loaded - flushing {count} stored exceptions to Crashlytics");
        Log.Info($"{LogPrefix} Exception summary: {ExceptionsStore.GetExceptionSummary()}");
        CrashReporter.SetCustomKey("Scene", "MainSceneLoaded");
        CrashReporter.SetCustomKey("FlushOperation", "LoaderComplete");
        ExceptionsStore.FlushExceptionsToCrashlytics();
    }
}
