using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Tracking;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// Loads the older game state at startup and includes it in every save: in the local save file, in "gamestate.json"
/// and in the cloud document. Until <see cref="SaveFrom"/> is called, the state is saved as it was loaded.
/// </summary>
public sealed partial class OlderGameStateService() : ValueInitializationService<OlderGameState?>, ICloudFields, IOlderSaveFile, IPossessions
{
    [Injected] private partial SaveFileService SaveFileService { get; }
    [Injected] private partial SaveManager SaveManager { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial SaveStamps Stamps { get; }
    [Injected] private partial ExceptionsStore? ExceptionsStore { get; }

    private Func<OlderGameState?>? _getCurrentState;

    /// <summary>The content of "gamestate.json" at startup, and when it was saved. Null if it couldn't be read.</summary>
    private (OlderGameState State, DateTime SavedAt)? _ownFile;

    /// <summary>The newest known state: first the one from "gamestate.json", the common save file or the cloud, and later that of the running game.</summary>
    private OlderGameState? _state;
    private bool _isDirty = true;

    public string DataFieldName => "SaveGame";

    public DateTime? FileTime => _ownFile?.SavedAt;

    /// <inheritdoc/>
    public string? Beginning => SavedRecord.Read<SerializablePlayerSessionData>(_state?.PlayerSessionData)?.DatePlayerJoinedGame;

    public bool IsDirty => _isDirty && _state != null && !StaysLocal;

    public IEnumerable<Possession> Possessions => FindPossessions(_state);

    /// <summary>
    /// Whether to keep the state out of the cloud. Set if the local state was unreadable and
    /// has been replaced by a new one, because the state in the cloud may still be good.
    /// </summary>
    public bool StaysLocal { get; set; }

    /// <summary>Returns the newest saved state, which the game loads after the startup load.</summary>
    public OlderGameState? GetCurrentGameState() => _state;

    /// <summary>Saves the state of the running game from now on. If the callback returns null, the last state is saved again.</summary>
    public void SaveFrom(Func<OlderGameState?> getCurrentState) => _getCurrentState = getCurrentState;

    /// <summary>Replaces the state that the game is going to load.</summary>
    public void UpdateCachedValueAfterCloudRecovery(OlderGameState state) => ReplaceState(state);

    /// <summary>Rejects the state in the file because it can't be used. Returns the previous version, or null.</summary>
    public OlderGameState? UsePreviousVersion()
    {
        UseOwnFile(Parse(SaveFileService.Refuse()));
        return _state;
    }

    /// <remarks>Also updates the state that <see cref="ConvertToCloudFirestore"/> uses, so that both saves contain the same.</remarks>
    public string SerializeToString()
    {
        UpdateState();
        return _state?.ToText() ?? "";
    }

    /// <summary>Loads the newer state of the common save file and "gamestate.json". They can differ if the game crashed between writing the two.</summary>
    public void DeserializeFromString(string serializedData)
    {
        // The common file doesn't always contain this state.
        var saved = serializedData == "" ? null : OlderGameState.Parse(serializedData);
        if (saved == null || FileTime >= SaveManager.GetSaveTimestamp(saved)) _state = _ownFile?.State;
        else ReplaceState(saved);
    }

    public Task WriteFile(string serializedData) => serializedData == "" ? Task.CompletedTask : SaveFileService.SaveAsync(serializedData);

    public void MarkAsDirty() => _isDirty = true;

    public void ClearDirtyData() => _isDirty = false;

    public void SavingFailed() => MarkAsDirty();

    public object? ConvertToCloudFirestore() => _state == null ? null : SaveManager.GetFields(_state);

    public Result<ConversionResult> ConvertFromCloudFirestore(object? data) => Result<ConversionResult>.Success(LoadFromCloud(data));

    // The startup load waits until the expected providers have been registered, which happens at the end of this service's initialisation.
    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Saves.ExpectProvider(this);

    protected override async Task<OlderGameState?> OnInitializationStep()
    {
        string? text;
        try
        {
            text = await SaveFileService.Initialize();
        }
        catch (Exception exception)
        {
            Report(exception, "LegacySaveInit", "Failed to initialize legacy save file service during loader phase");
            // Stop here, because saving a new state would overwrite the existing file.
            throw;
        }
        UseOwnFile(Parse(text));
        var isUnreadable = text != null && _state == null;
        if (isUnreadable) UsePreviousVersion();
        await Saves.Initialize();
        Saves.RegisterProvider(this);
        return _state;
    }

    private ConversionResult LoadFromCloud(object? data)
    {
        if (data is not IReadOnlyDictionary<string, object?> document || !SaveManager.IsIn(document)) return ConversionResult.DataNotFound(DataFieldName);
        if (SaveManager.Read(document, _state) is not { } state) return ConversionResult.InvalidData("The document contains no valid player");
        ReplaceState(state);
        var unreadable = state.FindUnreadable();
        return unreadable.Count == 0 ? ConversionResult.Success() : ConversionResult.Incomplete($"{string.Join(", ", unreadable)} cannot be read");
    }

    private void UseOwnFile(OlderGameState? state)
    {
        _ownFile = state == null ? null : (state, SaveManager.GetSaveTimestamp(state));
        _state = state;
    }

    private void ReplaceState(OlderGameState state)
    {
        Log.Info($"[Legacy GameStateService] Updating cached value after cloud recovery for player: {state.PlayerId}");
        Sanitise(state);
        _state = state;
        MarkAsDirty();
    }

    /// <summary>Gets the current state from the game. Keeps the last one if the game has no valid state.</summary>
    private void UpdateState()
    {
        _state = _getCurrentState?.Invoke() ?? _state;
        if (_state != null) _state.LastUpdated = SaveDateTimeUtils.ToText(Stamps.Latest);
    }

    private OlderGameState? Parse(string? text)
    {
        if (text == null) return null;
        try
        {
            var state = OlderGameState.Parse(text);
            Sanitise(state);
            Log.Info("[Legacy GameStateService] Successfully loaded and sanitized game state");
            return state;
        }
        catch (JsonException exception)
        {
            Report(exception, "LegacyJsonParse", $"JSON parse error in legacy save: {exception.Message}");
        }
        catch (Exception exception)
        {
            Report(exception, "LegacySaveLoad", "Failed to deserialize legacy game state during loader phase");
        }
        return null;
    }

    private void Report(Exception exception, string context, string message)
    {
        if (ExceptionsStore != null) ExceptionsStore.StoreException(exception, context, message);
        else Log.Exception(exception, $"[Legacy GameStateService] {message}");
    }

    /// <summary>Returns what the player has in this state. Evaluated lazily, because parsing the large records takes too long for one frame.</summary>
    private static IEnumerable<Possession> FindPossessions(OlderGameState? state)
    {
        var saga = SavedRecord.Read<SagaProgression>(state?.SagaProgression);
        yield return new(PossessionKind.Level, "", saga?.NextLevel ?? 1);
        yield return new(PossessionKind.Stars, "", saga?.LevelStates?.Sum(static level => level?.Stars ?? 0) ?? 0);
        foreach (var id in SavedRecord.Read<Wardrobe>(state?.PlayerProfile)?.InventoryIds ?? []) yield return new(PossessionKind.Look, id, 1);
    }

    /// <summary>The part of the player's profile that lists the avatar's wares.</summary>
    private sealed record Wardrobe([property: JsonProperty("inventoryIds")] string[]? InventoryIds);

    /// <summary>Adds empty records where a save from an earlier version has none.</summary>
    private static void Sanitise(OlderGameState state)
    {
        state.InterstitialAdsData ??= new InterstitialAdsData().Serialize();
        state.InterstitialNoAdsData ??= new Profiles.AdsBlockerSaveData().Serialize();
        state.PlayerSessionData ??= new PlayerSessionData().Serialize();
    }
}
