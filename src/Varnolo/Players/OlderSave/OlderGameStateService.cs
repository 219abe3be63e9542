using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Tracking;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// Loads the older game state at startup and includes it in every save: in the local save file, in "gamestate.json"
/// and in the cloud document. Until <see cref="HandOver"/> is called, the state is saved as it was loaded.
/// </summary>
public sealed partial class OlderGameStateService() : ValueInitializationService<OlderGameState?>, ICloudFields, IOwnFile, IPossessions
{
    [Injected] private partial SaveFileService SaveFileService { get; }
    [Injected] private partial SaveManager SaveManager { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial SaveStamps Stamps { get; }
    [Injected] private partial ExceptionsStore? ExceptionsStore { get; }

    private Func<OlderGameState?>? _getCurrentState;

    /// <summary>The state that was loaded from "gamestate.json".</summary>
    private OlderGameState? _fileState;

    /// <summary>The state in use: at first the one from the file, later a newer one from the common save file, the cloud or the running game.</summary>
    private OlderGameState? _state;
    private bool _isDirty = true;

    public string DataFieldName => "SaveGame";

    public DateTime? FileTime { get; private set; }

    public string? Beginning => SavedRecord.Read<SerializablePlayerSessionData>(_state?.PlayerSessionData)?.DatePlayerJoinedGame;

    public bool IsDirty => _isDirty && _state != null && !StaysLocal;

    public IEnumerable<Possession> Possessions => FindPossessions(_state);

    /// <summary>
    /// Whether to keep the state out of the cloud. Set if the local state was unreadable and
    /// has been replaced by a new one, because the state in the cloud may still be good.
    /// </summary>
    public bool StaysLocal { get; set; }

    /// <summary>Returns the state to load: the one in "gamestate.json", or a newer one from the save file or the cloud.</summary>
    public OlderGameState? GetCurrentGameState() => _state;

    /// <summary>Sets the callback that provides the current state for every save. If it returns null, the last state is saved again.</summary>
    public void HandOver(Func<OlderGameState?> getCurrentState) => _getCurrentState = getCurrentState;

    /// <summary>Replaces the state with one from the cloud or the common save file. Only has an effect before the game has loaded the state.</summary>
    public void UpdateCachedValueAfterCloudRecovery(OlderGameState state)
    {
        Log.Info($"[Legacy GameStateService] Updating cached value after cloud recovery for player: {state.PlayerId}");
        Sanitise(state);
        _state = state;
        MarkAsDirty();
    }

    /// <summary>Rejects the state in the file because it can't be used. Returns the previous version, or null.</summary>
    public OlderGameState? UsePreviousVersion()
    {
        UseFileState(Parse(SaveFileService.Refuse()));
        return _state;
    }

    /// <remarks>Also updates the state that <see cref="ConvertToCloudFirestore"/> uses, so that both saves contain the same.</remarks>
    public string SerializeToString()
    {
        UpdateState();
        return _state?.ToText() ?? "";
    }

    public void DeserializeFromString(string serializedData)
    {
        if (serializedData == "")
        {
            // The save doesn't contain this state, so use the one from its own file.
            _state = _fileState;
            return;
        }
        // Use the newer of the two files. They are written one after the other, so they differ if the game crashed in between.
        var saved = OlderGameState.Parse(serializedData);
        var isOwnFileUpToDate = FileTime != null && FileTime >= SaveManager.GetSaveTimestamp(saved);
        if (isOwnFileUpToDate) _state = _fileState;
        else UpdateCachedValueAfterCloudRecovery(saved);
    }

    public Task WriteFile(string serializedData) => serializedData == "" ? Task.CompletedTask : SaveFileService.SaveAsync(serializedData);

    public void MarkAsDirty() => _isDirty = true;

    public void ClearDirtyData() => _isDirty = false;

    public void SavingFailed() => MarkAsDirty();

    public object? ConvertToCloudFirestore() => _state == null ? null : SaveManager.GetFields(_state);

    public Result<ConversionResult> ConvertFromCloudFirestore(object? data) => Result<ConversionResult>.Success(LoadFromCloud(data));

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
        UseFileState(Parse(text));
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
        UpdateCachedValueAfterCloudRecovery(state);
        var unreadable = state.FindUnreadable();
        return unreadable.Count == 0 ? ConversionResult.Success() : ConversionResult.Incomplete($"{string.Join(", ", unreadable)} cannot be read");
    }

    private void UseFileState(OlderGameState? fileState)
    {
        _fileState = fileState;
        _state = fileState;
        // Remember the time separately, because saving changes the one in the state.
        FileTime = fileState == null ? null : SaveManager.GetSaveTimestamp(fileState);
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
