using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Timing;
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

    [Injected] internal partial OlderGameStateService OlderGameStateService { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] internal partial IWalletDataProvider Wallet { get; }
    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial GameSettings GameSettings { get; }
    [Injected] private partial IStagixHooksProvider Hooks { get; }

    private AssetRepository _assetRepository = new();
    private OlderGameState _loadedState = new();
    private string _localPlayerId = "";
    private string? _lastValidationError;

    /// <summary>
    /// Whether the player's records have been loaded. They can't be saved before that. This hides the property of the base class, which is already true when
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

    internal PlayerProfile Player => CharacterManager.Player;

    public SagaProgression? GetSagaProgression(string id) => id == CHALLENGER_PROGRESS_ID ? MainSagaProgression : null;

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
            // Players who stay past midnight have also come back on the new day.
            StartNewDayIfNeeded();
        }
        else PlayerSessionData.StartCurrentSession();
        ScheduleSave();
    }

    /// <summary>On a new day, reports that the player has returned and resets the daily notification counts.</summary>
    public void StartNewDayIfNeeded() => PlayerSessionData.StartNewDayIfNeeded(TrackingManager, GameSettings.NotificationFrequencyData);

    private void SubscribeToHooks()
    {
        Hooks.OnApplicationPaused += OnApplicationPaused;
        Hooks.OnApplicationQuitEvent += OnApplicationQuit;
        Own(
            new Subscription(() => Hooks.OnApplicationPaused -= OnApplicationPaused),
            new Subscription(() => Hooks.OnApplicationQuitEvent -= OnApplicationQuit));
    }

    private void OnApplicationQuit() => OnApplicationPaused(isPaused: true);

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
