using Newtonsoft.Json;
using Varnolo.Core.Services;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Tracking;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// Provides the older game state, which is part of every save: of the local save file, "gamestate.json" and the cloud document. At startup,
/// <see cref="State"/> is the one to continue with, and <see cref="SaveGameManager"/> loads it into the game. From then on, every save gets the current state
/// from the game.
/// </summary>
public sealed partial class OlderGameStateService() : ValueInitializationService<OlderGameState?>, ICloudFields, IOlderSaveFile, IPossessions
{
    [Injected] private partial SaveFileService SaveFileService { get; }
    [Injected] internal partial SaveManager SaveManager { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial SaveTracker SaveTracker { get; }
    [Injected] private partial ExceptionsStore? ExceptionsStore { get; }

    /// <summary>What "gamestate.json" contained at startup, or null if there was no readable file.</summary>
    private FileContent? _file;

    /// <summary>Where the state comes from once the game has loaded it. Null before that.</summary>
    private RunningGame? _game;

    private bool _isDirty = true;

    /// <summary>The state to load at startup, and later the state that was saved last. Null for a new player.</summary>
    public OlderGameState? State { get; private set; }

    public string DataFieldName => "SaveGame";

    public DateTime? FileTime => _file?.Time;

    /// <inheritdoc/>
    public string? FirstPlayed => SavedRecord.Read<SerializablePlayerSessionData>(State?.PlayerSessionData)?.DatePlayerJoinedGame;

    public bool IsDirty => _isDirty && State != null && !StaysLocal;

    public IEnumerable<Possession> Possessions => FindPossessions(State);

    /// <summary>
    /// Whether to keep the state out of the cloud. Set if the local state was unreadable and
    /// has been replaced by a new one, because the state in the cloud may still be good.
    /// </summary>
    public bool StaysLocal { get; set; }

    /// <summary>From now on, saves the state of the running game.</summary>
    /// <param name="getState">Returns the current state, or null if it is invalid. The last state is then saved again.</param>
    /// <param name="player">The profile that other players see as a card.</param>
    public void SaveFrom(Func<OlderGameState?> getState, PlayerProfile player) => _game = new RunningGame(getState, player);

    /// <summary>Replaces the state that the game is going to load.</summary>
    internal void ReplaceState(OlderGameState state)
    {
        Log.Info($"[Legacy GameStateService] Updating cached value after cloud recovery for player: {state.PlayerId}");
        Sanitise(state);
        State = state;
        MarkAsDirty();
    }

    /// <summary>Rejects the state in "gamestate.json" because it can't be used. Uses and returns the previous version, or null if there is none.</summary>
    public OlderGameState? UsePreviousVersion()
    {
        UseFile(SaveFileService.RejectNewest());
        return State;
    }

    /// <summary>
    /// Gets the current state from the game and returns it as text, for the local save. Until the next call, <see cref="ConvertToCloudFirestore"/> returns the
    /// same state for the cloud.
    /// </summary>
    public string SerializeToString()
    {
        State = _game?.GetState() ?? State;
        if (State == null) return "";
        State.LastUpdated = SaveDateTimeUtils.ToText(SaveTracker.LatestTime);
        return State.ToText();
    }

    /// <summary>
    /// Loads the newer of two states: this one from the local save file, or the one in "gamestate.json". That file is newer if the player has continued in an
    /// earlier version of the game. It is older if the game crashed before writing it, because it is written last.
    /// </summary>
    public void DeserializeFromString(string serializedData)
    {
        var savedState = serializedData == "" ? null : OlderGameState.Parse(serializedData);
        if (savedState == null || _file?.Time >= SaveManager.GetSaveTimestamp(savedState)) State = _file?.State;
        else ReplaceState(savedState);
    }

    public Task WriteFile(string serializedData) => serializedData == "" ? Task.CompletedTask : SaveFileService.SaveAsync(serializedData);

    public void MarkAsDirty() => _isDirty = true;

    public void ClearDirtyData() => _isDirty = false;

    public void SavingFailed() => MarkAsDirty();

    public object? ConvertToCloudFirestore() => State == null ? null : SaveManager.GetFields(State, _game?.Player);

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
        UseFile(text);
        var isUnreadable = text != null && State == null;
        if (isUnreadable) UsePreviousVersion();
        await Saves.Initialize();
        Saves.RegisterProvider(this);
        return State;
    }

    private ConversionResult LoadFromCloud(object? data)
    {
        if (data is not IReadOnlyDictionary<string, object?> document || !SaveManager.IsIn(document)) return ConversionResult.DataNotFound(DataFieldName);
        if (SaveManager.Read(document, State) is not { } state) return ConversionResult.InvalidData("The document contains no valid player");
        ReplaceState(state);
        var unreadable = state.FindUnreadable();
        return unreadable.Count == 0 ? ConversionResult.Success() : ConversionResult.Incomplete($"{string.Join(", ", unreadable)} cannot be read");
    }

    /// <param name="text">The content of "gamestate.json", or null if there is none.</param>
    private void UseFile(string? text)
    {
        State = TryParse(text);
        _file = State == null ? null : new(State, SaveManager.GetSaveTimestamp(State));
    }

    private OlderGameState? TryParse(string? text)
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

    private sealed record RunningGame(Func<OlderGameState?> GetState, PlayerProfile Player);

    /// <param name="Time">When the file was saved. The time in the state changes with every save.</param>
    private sealed record FileContent(OlderGameState State, DateTime Time);

    /// <summary>The part of the player's profile that lists the avatar's wares.</summary>
    private sealed record Wardrobe([property: JsonProperty("inventoryIds")] string[]? InventoryIds);

    /// <summary>Adds empty records where a save from an earlier version has none.</summary>
    private static void Sanitise(OlderGameState state)
    {
        state.InterstitialAdsData ??= new InterstitialAdsData().Serialize();
        state.InterstitialNoAdsData ??= new AdsBlockerSaveData().Serialize();
        state.PlayerSessionData ??= new PlayerSessionData().Serialize();
    }
}
