using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
using Varnolo.Online;
using Varnolo.Players.Looks;
using Varnolo.Players.OlderSave;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Settings;
using Varnolo.Tracking;

namespace Varnolo.Players.SaveGame;

/// <summary>A record of the older game state that a higher-level module owns.</summary>
public interface IGameStateRecord
{
    string Serialize();
    void Deserialize(string text);
}

/// <summary>
/// Holds the content of the older game state while the game runs: lives, saga progress, sessions, streaks, and the player's
/// profile. Loads it after the startup load has chosen between the local save and the cloud's. Other code accesses the player's
/// state through <see cref="PlayerState"/>.
/// </summary>
public sealed partial class SaveGameManager() : BaseService(autoInitialize: false)
{
    /// <summary>The ID of the main saga, under which its progress is saved.</summary>
    public const string CHALLENGER_PROGRESS_ID = "Challenge";

    /// <summary>
    /// The minimum length of a profile that may be saved, in characters. A shorter one was never initialised. The limit for loading is lower, because refusing
    /// to load a profile does more harm.
    /// </summary>
    private const int MinSavedProfileLength = 100;

    private readonly Dictionary<string, IGameStateRecord> _otherRecords = [];

    [Injected] private partial SaveConverterService SaveConverterService { get; }
    [Injected] private partial OlderGameStateService OlderGameStateService { get; }
    [Injected] private partial GameStateServiceInitializer StartUpLoad { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial IResourceLoadTask<AssetRepository> Assets { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }
    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IAvatarConfigProvider Avatars { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }
    [Injected] private partial IWalletDataProvider Wallet { get; }
    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial SaveManager SaveManager { get; }
    [Injected] private partial GameSettings GameSettings { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }
    [Injected] private partial ExceptionsStore ExceptionsStore { get; }

    private AssetRepository _assetRepository = new();
    private OlderGameState _loadedState = new();
    private string _localPlayerId = "";
    private string? _lastValidationError;

    /// <summary>
    /// Whether the player's records have been loaded. They can't be saved before that. For other services, this property is already true when
    /// initialisation begins.
    /// </summary>
    public new bool Initialized { get; private set; }

    /// <summary>The saved record of the player's lives, or null before the save is loaded.</summary>
    public SagaLives? SagaLives => Lives.SagaLives;
    public SagaProgression MainSagaProgression { get; set; } = new(CHALLENGER_PROGRESS_ID);

    /// <summary>How many adverts the player has seen.</summary>
    public InterstitialAdsData InterstitialAdsData { get; private set; } = new();

    /// <summary>Whether and since when adverts are disabled.</summary>
    public AdsBlockerSaveData InterstitialNoAdsData { get; private set; } = new();
    public PlayerStats PlayerStats { get; private set; } = new();
    public PlayerSessionData PlayerSessionData { get; private set; } = new();

    public string PlayerName => Player.Username;

    private PlayerProfile Player => CharacterManager.Player;

    public SagaProgression? GetSagaProgression(string id) => id == CHALLENGER_PROGRESS_ID ? MainSagaProgression : null;

    public string GetMainSagaProgressionsData() => MainSagaProgression.Serialize();

    /// <summary>Returns the time when the cloud last accepted a save or this run of the game started, whichever is later.</summary>
    public DateTime GetLastTimeSaved() => SaveManager.LastSaveTime;

    /// <summary>
    /// Adds a record that another module owns, under the name of its field. It is
    /// loaded with the others, or immediately if they have already been loaded.
    /// </summary>
    public void AddRecord(string fieldName, IGameStateRecord record)
    {
        _otherRecords.Add(fieldName, record);
        if (Initialized) Load(fieldName, record);
    }

    /// <summary>Keeps an unreadable record in the file under a separate name, so that it can be examined.</summary>
    public void KeepAside(string fieldName, string text) => _loadedState.Others[$"{fieldName}_unreadable"] = text;

    /// <summary>Schedules a save of all the player's data for the end of the next frame.</summary>
    public void ScheduleSave()
    {
        // Changes made while loading are saved when it has finished.
        if (!Initialized) return;
        OlderGameStateService.MarkAsDirty();
        Saves.ScheduleSave();
    }

    /// <summary>Saves immediately.</summary>
    public void SaveGame()
    {
        if (!Initialized)
        {
            Log.Error("[SaveGameManager] Attempted to save before initialization complete");
            return;
        }
        OlderGameStateService.MarkAsDirty();
        Saves.SaveImmediate().LogFailure("[SaveGameManager] CRITICAL: Save failed");
    }

    /// <summary>Ends the session in <see cref="PlayerSessionData"/> when the player leaves the game, and starts a new one when they return.</summary>
    public void OnApplicationPaused(bool isPaused)
    {
        if (isPaused)
        {
            PlayerSessionData.EndCurrentSession(TrackingManager);
            // The player may have played past midnight.
            StartNewDayIfNeeded();
        }
        else PlayerSessionData.StartCurrentSession();
        ScheduleSave();
    }

    /// <summary>On a new day, reports that the player has returned and resets the daily notification counts.</summary>
    public void StartNewDayIfNeeded() => PlayerSessionData.StartNewDayIfNeeded(TrackingManager, GameSettings.NotificationFrequencyData);

    /// <summary>Resets all records to those of a new player.</summary>
    public void CreateInitialSaveData()
    {
        Lives.SagaLives = new();
        MainSagaProgression = new(CHALLENGER_PROGRESS_ID);
        InterstitialAdsData = new();
        InterstitialNoAdsData = new();
        PlayerSessionData = new();
        PlayerStats = new();
        SetCleanPlayerProfile();
    }

    /// <summary>Adds the profile's boosts, perks and shards to the wallet.</summary>
    public void ConvertBoostData() => WalletMigrator.AddPowerups(Player, Wallet);

    public void SetCleanPlayerProfile()
    {
        Player.Reset();
        Player.Overwrite(Stage.Current.Resources.Text("Data/CleanSave") ?? throw new FileNotFoundException("The resource Data/CleanSave is missing"));
        Player.SetDefaultCosmeticsAndEquipAvatar(Avatars, Cosmetics);
        Player.AfterLoad(_assetRepository);
        Log.Info("Clean save initialized");
        TrackingManager.ReportNonPayer();
    }

    protected override async Task OnInitialize()
    {
        await Task.WhenAll(SaveConverterService.Initialize(), Assets.Initialize());
        _assetRepository = Assets.Resource ?? new();
        await Task.WhenAll(
            CharacterManager.Initialize(), Features.Initialize(), Avatars.Initialize(), Cosmetics.Initialize(), SagaLivesConfig.Initialize());
        // Wait until the startup load has chosen the save that all records are loaded from.
        await StartUpLoad.Initialize();
        _localPlayerId = await PlayerIds.Initialize();
        await LoadingPhaseTracker.TrackLoadingPhaseTask(
            () =>
            {
                LoadGame();
                return Task.CompletedTask;
            },
            "save_game_initialised");
    }

    private void LoadGame()
    {
        Lives.SagaLives = new();
        if (OlderGameStateService.GetCurrentGameState() is { } state) LoadState(state);
        else CreateInitialSaveData();
        SubscribeToHooks();
        UpdateRecords();

        // The records are complete now, so the following changes can be saved.
        Initialized = true;
        TakeLifeForAbandonedLevel();
        OlderGameStateService.SaveFrom(GetSaveInformation, Player);
        ScheduleSave();
    }

    private void ConvertWalletData() => WalletMigrator.AddCurrencies(Player, Wallet);

    /// <summary>Converts what earlier versions have saved, adds what is new, and starts a session.</summary>
    private void UpdateRecords()
    {
        Player.CountSession(GameClock.Now);
        ConvertWalletData();
        MigratorManager.MigratePersistence(Player, Wallet);
        Player.GiveDefaultCosmetics(Avatars, Cosmetics);
        PlayerSessionData.StartCurrentSession();
    }

    /// <summary>Loads the saved records and the profile. If the profile can't be read, uses its previous version or, if there is none, a new one.</summary>
    private void LoadState(OlderGameState state)
    {
        DeserializeGameState(state);
        if (TryLoadProfile(state)) return;
        if (TryLoadProfile(OlderGameStateService.UsePreviousVersion())) return;
        // Don't overwrite the profile in the cloud, because that one may still be readable.
        OlderGameStateService.StaysLocal = true;
        SetCleanPlayerProfile();
    }

    private void SubscribeToHooks()
    {
        Hooks.OnApplicationPaused += OnApplicationPaused;
        Hooks.OnApplicationQuitEvent += OnApplicationQuit;
        Own(
            new Subscription(() => Hooks.OnApplicationPaused -= OnApplicationPaused),
            new Subscription(() => Hooks.OnApplicationQuitEvent -= OnApplicationQuit));
    }

    /// <summary>Updates the lives, which costs one if the player last left the game during a level or a duel.</summary>
    private void TakeLifeForAbandonedLevel()
    {
        // If the player has left a duel and then a level, two lives are reserved. Only one is taken, and that is for the level.
        var isForDuel = SagaLives!.ReservedLives == 1;
        Lives.RegenerateOnLoad();
        // The player gets the life back if they have won the duel.
        if (isForDuel && Player.HeldDuel is { } duel) Player.HeldDuel = duel with { HasCostLife = true };
    }

    private void OnApplicationQuit() => OnApplicationPaused(isPaused: true);

    /// <summary>Loads the records separately, so that an invalid one doesn't affect the others.</summary>
    private void DeserializeGameState(OlderGameState state)
    {
        _loadedState = state;
        SagaLives!.Deserialize(state.SagaLives);
        InterstitialAdsData.Deserialize(state.InterstitialAdsData);
        PlayerSessionData.Deserialize(state.PlayerSessionData);
        PlayerStats.Deserialize(state.PlayerStats);
        MainSagaProgression.Deserialize(state.SagaProgression);
        InterstitialNoAdsData = SavedRecord.Read<AdsBlockerSaveData>(state.InterstitialNoAdsData) ?? new();
        if (!string.IsNullOrEmpty(state.Wallet)) TryRead("wallet", () => Wallet.LoadOlderWallet(state.Wallet));
        foreach (var (name, record) in _otherRecords.ToArray()) Load(name, record);
    }

    private bool TryLoadProfile(OlderGameState? state)
    {
        if (string.IsNullOrEmpty(state?.PlayerProfile)) return false;
        return TryRead("playerProfile", () =>
        {
            Player.Overwrite(state.PlayerProfile);
            Player.AfterLoad(_assetRepository);
        });
    }

    private void Load(string fieldName, IGameStateRecord record)
    {
        var text = _loadedState.GetRecord(fieldName);
        if (string.IsNullOrEmpty(text)) return;
        var isLoaded = TryRead(fieldName, () => record.Deserialize(text));
        // Don't save a record that can't be read. Its stored text is then preserved for a version that can read it.
        if (!isLoaded) _otherRecords.Remove(fieldName);
    }

    /// <summary>Reads a record. If that fails, reports the exception and returns false.</summary>
    private bool TryRead(string fieldName, Action read)
    {
        try
        {
            read();
            return true;
        }
        catch (Exception exception)
        {
            ExceptionsStore.StoreException(
                exception, "SaveGameManagerDeserialize", $"Failed to deserialize legacy game state in SaveGameManager during loader phase: {fieldName}");
            return false;
        }
    }

    /// <summary>Returns the current state for saving, or null if it is invalid.</summary>
    private OlderGameState? GetSaveInformation()
    {
        Player.BeforeSave(_assetRepository);
        var state = new OlderGameState
        {
            PlayerId = _localPlayerId,
            SagaLives = SagaLives!.Serialize(),
            SagaProgression = MainSagaProgression.Serialize(),
            PlayerProfile = Player.ToJson(),
            ForceUpdate = _loadedState.ForceUpdate,
            Version = OlderGameState.CurrentVersion,
            InterstitialAdsData = InterstitialAdsData.Serialize(),
            InterstitialNoAdsData = InterstitialNoAdsData.Serialize(),
            PlayerSessionData = PlayerSessionData.Serialize(),
            PlayerStats = PlayerStats.Serialize(),
            Wallet = (Wallet.GetWallet() as Wallets.Data.Wallet)?.Serialize(),
            FirstTimeDisplayTrackingData = _loadedState.FirstTimeDisplayTrackingData ?? "{}",
            StarTournamentData = _loadedState.StarTournamentData,
            Others = _loadedState.Others,
        };
        // Records that this version doesn't know or couldn't read keep their loaded text. All others are updated here.
        foreach (var (name, record) in _otherRecords) state.SetRecord(name, record.Serialize());

        var validationError = FindValidationError(state);
        if (validationError != null && validationError != _lastValidationError)
            Log.Error($"[SaveGameManager] VALIDATION FAILED: {validationError}; keeping the previous save");
        _lastValidationError = validationError;
        return validationError == null ? state : null;
    }

    /// <summary>Returns why the state must not be saved, or null if it is valid. An uninitialised state would overwrite a good one.</summary>
    private static string? FindValidationError(OlderGameState state) => state switch
    {
        { PlayerId: "" } => "playerId is null or empty - likely uninitialized",
        { PlayerProfile.Length: < MinSavedProfileLength } => "playerProfile appears to be default/uninitialized data",
        _ => null,
    };
}
