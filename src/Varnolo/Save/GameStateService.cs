using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;

namespace Varnolo.Save;

/// <summary>
/// Loads all providers at startup and saves them together. A save captures the whole state at once. It counts as
/// safe once it is on this machine's disk, and is then uploaded to the cloud in the background.
/// </summary>
public sealed partial class GameStateService() : BaseService(autoInitialize: false), IGameStateService
{
    private const string FirebaseAuth = "FirebaseAuth";

    /// <summary>
    /// How long to wait before retrying a failed save, in seconds. By then, the
    /// disk may have space again, or another program may have released the file.
    /// </summary>
    private const float RetrySeconds = 5;

    private static readonly TimeSpan
        SaveTimeout = TimeSpan.FromSeconds(5),

        // How long the game waits for the last upload before it exits.
        ExitTimeout = TimeSpan.FromSeconds(2),

        // Used instead of CloudTimeout if the cloud is a server. It may be far away, and
        // with a shorter timeout, players would never get their save on another machine.
        ServerTimeout = TimeSpan.FromSeconds(2);

    /// <summary>
    /// How long the startup waits in total for connecting, signing in and reading the cloud. Tests use a longer time for busy machines.
    /// </summary>
    internal static TimeSpan CloudTimeout { get; set; } = TimeSpan.FromSeconds(0.5);

    /// <summary>While the game is running, saves and uploads can wait for a later frame. Otherwise, there may not be one, so they start immediately.</summary>
    private enum GamePhase { Running, Minimised, Quitting }

    private static TimeSpan StartTimeout => OnlineOptions.Current.OwnServer == null ? CloudTimeout : ServerTimeout;

    private readonly Dictionary<string, ISaveDataProvider> _providersByName = [];
    private readonly List<IService> _expectedProviders = [];
    private readonly TaskCompletionSource _providersRegistered = new();
    private readonly CloudUploads _uploads = new();

    [Injected] private partial ISaveGameService SaveGame { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial IGatewayService GatewayService { get; }
    [Injected] private partial IFirebaseAuthInitializer? FirebaseAuthInitializer { get; }
    [Injected] private partial TimeService TimeService { get; }

    private GamePhase _phase;

    /// <summary>Whether nothing is saved anymore, because the game is about to restart or exit.</summary>
    private bool _isSavingStopped;

    /// <summary>Whether the last save on this machine failed. It is then retried.</summary>
    private bool _isUnsaved;

    /// <summary>The time until the next retry, in seconds.</summary>
    private float _retryIn;

    public event Action? OnSavingFailed;

    public LoadOutcome Outcome { get; private set; }

    public SaveChoice? Choice => SaveGame.Choice;

    public bool IsSafe => !KeepsNothing && !_isUnsaved;

    /// <summary>Whether nothing is saved permanently, so that all progress is lost when the program ends.</summary>
    public bool KeepsNothing { get; init; }

    public IReadOnlyList<IService> ExpectedProviders => _expectedProviders;

    /// <summary>All providers by field name, in the order in which they registered.</summary>
    public IReadOnlyDictionary<string, ISaveDataProvider> ProvidersByName => _providersByName;

    private SaveQueue Queue => field ??= new(SaveNow);

    private ISaveDataProvider[] Providers => [.. _providersByName.Values];

    public void ExpectProvider(IService provider)
    {
        // A provider that is registered under two interfaces is reported twice.
        if (!_expectedProviders.Contains(provider)) _expectedProviders.Add(provider);
    }

    public void RegisterProvider(ISaveDataProvider saveDataProvider)
    {
        var name = saveDataProvider.DataFieldName;
        Log.Info($"[Cloudfirestore] register data provider - {name}");
        _providersByName.Add(name, saveDataProvider);
        if (Outcome != LoadOutcome.Pending) SaveGame.LoadLate(saveDataProvider, Providers);
    }

    public void CompleteProviderRegistration()
    {
        Log.Info("[Cloudfirestore] complete data provider registration");
        _providersRegistered.SetResult();
    }

    public async Task<Result<ISaveResult>> TryLoadGameState()
    {
        await _providersRegistered.Task;
        Log.Info("[GameStateService] Starting load operation - saves will be deferred");
        Result<ISaveResult> result;
        try
        {
            result = await LoadLatest();
        }
        finally
        {
            // After an unexpected error, the game continues without the saves, but keeps their files.
            if (Outcome == LoadOutcome.Pending) Outcome = LoadOutcome.Damaged;
            Queue.EndLoading();
            Log.Info("[GameStateService] Load operation completed - saves now immediate again");
        }
        if (Outcome == LoadOutcome.NewPlayer)
        {
            Log.Info("[GameStateService] Saving new game state");
            return await Queue.RequestNow();
        }
        // The state was loaded from one place. Store it in the others, too: on this machine or in the cloud.
        ScheduleSave();
        return result;
    }

    public async Task<Result<ISaveResult>> SaveGameState()
    {
        // An upload that is already running doesn't contain the latest changes, and only one can run at a time.
        await _uploads.Last;
        _uploads.EndPause();
        var local = await Queue.RequestNow();
        var cloud = await _uploads.Last;
        if (cloud == null) return local;
        local.Data!.AddResult(cloud.Data!);
        // It's enough if one of the two saves has succeeded.
        return cloud.IsSuccess ? Result<ISaveResult>.Success(local.Data) : local;
    }

    /// <summary>Saves immediately, and waits until the state is stored on this machine, but no longer than <see cref="SaveTimeout"/>.</summary>
    public async Task<Result<ISaveResult>> SaveImmediate()
    {
        var save = Queue.RequestNow();
        if (Queue.State == SaveQueueState.Loading)
        {
            // The save starts after the load, which may take longer than the timeout.
            Log.Info("[GameStateService] SaveImmediate called during load - deferring to prevent corruption");
            return await save;
        }
        try
        {
            return await save.WaitAsync(SaveTimeout, GameClock.Instance);
        }
        catch (TimeoutException)
        {
            Log.Warning("[GameStateService] SaveImmediate: Timed out waiting for the save; it continues in the background");
            return Result<ISaveResult>.Failure(new SaveResult(FileSaveType.All), SaveResultType.FileSaveFailure);
        }
    }

    /// <summary>Saves together with all other changes of this frame, and waits until the state is stored on this machine.</summary>
    public Task<Result<ISaveResult>> SaveDeferred() => _phase == GamePhase.Running ? Queue.Request() : Queue.RequestNow();

    /// <summary>Like <see cref="SaveDeferred"/>, but doesn't wait.</summary>
    public void ScheduleSave() => _ = SaveDeferred();

    public async Task ChooseSave(bool isCloud)
    {
        if (isCloud)
        {
            // Save the local state a last time, because a copy of it is kept. The game then restarts with the cloud's state.
            await Queue.RequestNow();
            _isSavingStopped = true;
            await SaveGame.ChooseSave(isCloud: true);
        }
        else
        {
            await SaveGame.ChooseSave(isCloud: false);
            // Replace all records in the cloud, not only those that change from now on.
            foreach (var provider in Providers) provider.MarkAsDirty();
            ScheduleSave();
        }
    }

    protected override async Task OnInitialize()
    {
        Hooks.OnLateUpdate += ExecuteScheduledSave;
        Hooks.OnApplicationFocusChanged += OnFocusChanged;
        Hooks.OnApplicationPaused += OnPaused;
        Hooks.OnApplicationQuitEvent += OnQuit;
        TimeService.OnConnectivityToggle += OnConnectivityChanged;
        Own(
            // Also save if this service is disposed without a quit event.
            new Subscription(OnQuit),
            new Subscription(() => Hooks.OnLateUpdate -= ExecuteScheduledSave),
            new Subscription(() => Hooks.OnApplicationFocusChanged -= OnFocusChanged),
            new Subscription(() => Hooks.OnApplicationPaused -= OnPaused),
            new Subscription(() => Hooks.OnApplicationQuitEvent -= OnQuit),
            new Subscription(() => TimeService.OnConnectivityToggle -= OnConnectivityChanged));
        await SaveGame.Initialize();
    }

    private async Task<Result<ISaveResult>> LoadLatest()
    {
        var startTimestamp = GameClock.Instance.GetTimestamp();
        var includeCloud = await IsCloudReachable();
        var remainingTime = StartTimeout - GameClock.Instance.GetElapsedTime(startTimestamp);
        if (remainingTime < TimeSpan.Zero) remainingTime = TimeSpan.Zero;
        var initialProviders = Providers;
        var result = await SaveGame.TryLoadLatestGameState(initialProviders, includeCloud, remainingTime);
        // A state that only lacks some records has been loaded too.
        if (!result.IsSuccess && result.Error != SaveResultType.FieldNotFound)
        {
            Outcome = result.Error == SaveResultType.FileNotFound ? LoadOutcome.NewPlayer : LoadOutcome.Damaged;
            return result;
        }
        Outcome = SaveGame.LoadedFrom == SaveSource.Backup ? LoadOutcome.RestoredFromBackup : LoadOutcome.Loaded;
        var registeredDuringLoad = Providers.Except(initialProviders);
        foreach (var provider in registeredDuringLoad) SaveGame.LoadLate(provider, Providers);
        // Upload all records with the next save, because the cloud may lack some that were only saved on this machine.
        foreach (var provider in Providers) provider.MarkAsDirty();
        return Result<ISaveResult>.Success(result.Data!);
    }

    private async Task<bool> IsCloudReachable()
    {
        try
        {
            var isReachable = await CheckServices().WaitAsync(StartTimeout, GameClock.Instance);
            Log.Info(isReachable
                ? "[GameStateService] Online and FirebaseAuth available - including cloud in load"
                : "[GameStateService] FirebaseAuth not available - loading from local only");
            return isReachable;
        }
        catch (Exception exception)
        {
            Log.Warning($"[GameStateService] Failed to check online status: {exception.Message}, assuming offline");
            return false;
        }

        async Task<bool> CheckServices()
        {
            if (FirebaseAuthInitializer != null) await FirebaseAuthInitializer.Initialize();
            return await GatewayService.IsOnlineAsync() && await GatewayService.ServiceIsAvailable(FirebaseAuth);
        }
    }

    private async Task<Result<ISaveResult>> SaveNow()
    {
        var result = new SaveResult(FileSaveType.All);
        var failure = Result<ISaveResult>.Failure(result, SaveResultType.FileSaveFailure);
        // Once saving has stopped, ignore further changes. They may be incomplete, because the screens are being removed.
        if (_isSavingStopped) return failure;
        if (await TrySaveLocally(result))
        {
            _isUnsaved = false;
            return Result<ISaveResult>.Success(result);
        }
        var isFirstFailure = !_isUnsaved;
        _isUnsaved = true;
        _retryIn = RetrySeconds;
        if (isFirstFailure) OnSavingFailed?.Invoke();
        return failure;
    }

    /// <summary>Saves on this machine, starts the upload, and returns whether the local save succeeded.</summary>
    /// <param name="result">Receives the details of the local save.</param>
    private async Task<bool> TrySaveLocally(SaveResult result)
    {
        try
        {
            // Uploads are usually some seconds apart. But if the player is leaving, there may be no later one.
            var isLeaving = _phase != GamePhase.Running;
            var mayUpload = _uploads.AdmitSave(ignoresPause: isLeaving);
            var snapshot = SaveGame.Capture(Providers, includeCloud: mayUpload && GatewayService.IsOnline());
            var local = await snapshot.WriteLocal();
            result.AddResult(local.Data!);
            if (snapshot.WriteCloud != null) _uploads.Start(snapshot.WriteCloud);
            return local.IsSuccess;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[GameStateService] Saving failed");
            return false;
        }
    }

    /// <summary>Called every frame. Starts the saves, uploads and retries that are due.</summary>
    private void ExecuteScheduledSave(float seconds)
    {
        // An upload is always a part of a save, so a postponed one needs another save.
        var canStartPostponedUpload = _uploads.AdvancePause(seconds);
        if (canStartPostponedUpload) ScheduleSave();
        _retryIn -= seconds;
        if (_isUnsaved && _retryIn <= 0) SaveUnsavedChanges();
        Queue.EndFrame();
    }

    private void OnFocusChanged(bool hasFocus) => SaveUnsavedChanges();

    private void OnPaused(bool isPaused)
    {
        if (_phase != GamePhase.Quitting) _phase = isPaused ? GamePhase.Minimised : GamePhase.Running;
        SaveUnsavedChanges();
    }

    /// <summary>Starts a save immediately if one has been requested or the last one has failed.</summary>
    private void SaveUnsavedChanges()
    {
        if (_isUnsaved) _ = Queue.Request();
        _retryIn = RetrySeconds;
        Queue.StartRequested();
    }

    private void OnQuit()
    {
        if (_phase == GamePhase.Quitting) return;
        _phase = GamePhase.Quitting;
        SaveUnsavedChanges();
        Stage.Current.FinishBeforeExit(SaveLastChanges());

        async Task SaveLastChanges()
        {
            // Let other handlers of the quit event run first. They may still change the state, for example by refunding the player.
            await Task.Yield();
            await Queue.FinishAll();
            await Task.WhenAny(UploadLastChanges(), Task.Delay(ExitTimeout));
            _isSavingStopped = true;
        }

        // The player may continue on another machine.
        async Task UploadLastChanges()
        {
            await _uploads.Last;
            if (!_uploads.HasBacklog) return;
            // Save again, because that also starts an upload.
            await Queue.RequestNow();
            await _uploads.Last;
        }
    }

    private void OnConnectivityChanged(bool isOnline)
    {
        if (isOnline) ScheduleSave();
    }
}
