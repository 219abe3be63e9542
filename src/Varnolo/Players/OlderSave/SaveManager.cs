using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using F = Varnolo.Online.FirestoreConstants;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// Converts the older game state to and from fields of the player's cloud document, and checks
/// whether a state is usable. It doesn't write anything itself: the fields are part of every save.
/// </summary>
internal sealed partial class SaveManager() : BaseService(autoInitialize: false)
{
    /// <summary>The minimum length of a profile, in characters. A shorter one can't contain a player.</summary>
    private const int MinProfileLength = 50;

    private readonly DateTime _startTime = GameClock.UtcNow;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ICloudSaveModule CloudSaveModule { get; }
    [Injected] private partial SaveConverterService SaveConverterService { get; }

    /// <summary>When the cloud last accepted a save or this run of the game started, whichever is later.</summary>
    public DateTime LastSaveTime
    {
        get
        {
            var lastUpload = CloudSaveModule.LastSync.CloudTime;
            return lastUpload > _startTime ? lastUpload : _startTime;
        }
    }

    private bool UsesOlderWallet => !Features.GetFeatureState("walletSaveRework");
    private bool UsesOlderLiveEventRecord => !Features.GetFeatureState("liveEventSaveRework");

    /// <summary>Returns the state as fields of the document.</summary>
    /// <param name="player">The profile for the card that other players see. If it is null, the card in the cloud stays unchanged.</param>
    public IReadOnlyDictionary<string, object?> GetFields(OlderGameState state, PlayerProfile? player)
    {
        var fields = new Dictionary<string, object?>
        {
            [F.PersistenceDocumentName] = state.PlayerProfile,
            [F.ForceUpdateDocumentName] = state.ForceUpdate,
            [F.SagaProgressionDocumentName] = state.SagaProgression,
            [F.EventSagaProgressions] = state.EventSagaProgressions,
            [F.SagaLivesDocumentName] = state.SagaLives,
            [F.PlayerIDDocumentName] = state.PlayerId,
            [F.VersionDocumentName] = state.Version,
            [F.InterstitialAdsFieldName] = state.InterstitialAdsData,
            [F.InterstitialNoAdsFieldName] = state.InterstitialNoAdsData,
            [F.PlayerSessionDataFieldName] = state.PlayerSessionData,
            [F.StarTournamentFieldName] = state.StarTournamentData,
        };
        if (UsesOlderLiveEventRecord) fields[F.LiveEventsFirstDisplayFieldName] = state.FirstTimeDisplayTrackingData;
        // Clear the field if the older wallet isn't in use. Otherwise, outdated amounts would come back if that wallet were enabled again.
        fields[F.WalletFieldName] = UsesOlderWallet ? state.Wallet : null;
        if (player != null) fields[F.MultiplayerProfileFieldName] = MultiplayerProfile.Of(player);
        return fields;
    }

    /// <summary>Whether a document contains the older game state. Every save of the state has this field.</summary>
    public static bool IsIn(IReadOnlyDictionary<string, object?> document) => document.ContainsKey(F.ForceUpdateDocumentName);

    /// <summary>Returns the state in a document, or null if it can't be used.</summary>
    /// <param name="local">Provides the records that are never stored in the cloud.</param>
    public OlderGameState? Read(IReadOnlyDictionary<string, object?> document, OlderGameState? local)
    {
        var state = new OlderGameState
        {
            PlayerId = Text(F.PlayerIDDocumentName),
            PlayerProfile = Text(F.PersistenceDocumentName),
            SagaLives = Text(F.SagaLivesDocumentName),
            SagaProgression = Text(F.SagaProgressionDocumentName),
            EventSagaProgressions = document.GetValueOrDefault(F.EventSagaProgressions) is IReadOnlyList<object?> events ? [.. events.OfType<string>()] : [],
            ForceUpdate = Number(F.ForceUpdateDocumentName),
            Version = Number(F.VersionDocumentName),
            InterstitialAdsData = Text(F.InterstitialAdsFieldName),
            InterstitialNoAdsData = Text(F.InterstitialNoAdsFieldName),
            PlayerSessionData = Text(F.PlayerSessionDataFieldName),
            StarTournamentData = Text(F.StarTournamentFieldName),
            FirstTimeDisplayTrackingData = UsesOlderLiveEventRecord ? Text(F.LiveEventsFirstDisplayFieldName) : local?.FirstTimeDisplayTrackingData,
            Wallet = ReadWallet(),
            Currencies = local?.Currencies,
            PlayerStats = local?.PlayerStats,
            Others = local?.Others ?? [],
        };
        if (!ValidateSave(state, "CLOUD")) return null;
        // Convert the profile if an earlier version of the game made the last save.
        if (state.Version < OlderGameState.CurrentVersion)
            state.PlayerProfile = OlderGameState.Parse(SaveConverterService.Convert(state.ToText())).PlayerProfile;
        return state;

        string? Text(string field) => document.GetValueOrDefault(field) as string;
        int Number(string field) => document.GetValueOrDefault(field) is long number and >= int.MinValue and <= int.MaxValue ? (int)number : 0;

        string? ReadWallet()
        {
            var olderWallet = Text(F.WalletFieldName);
            if (UsesOlderWallet) return olderWallet;
            // The older wallet is only needed if there is no newer one yet.
            var hasNewerWallet = document.GetValueOrDefault(Save.Data.Constants.WalletData) != null;
            if (hasNewerWallet) return null;
            // Take it from the cloud or, if it has none, from this machine.
            return string.IsNullOrEmpty(olderWallet) ? local?.Wallet : olderWallet;
        }
    }

    /// <summary>Whether the state contains a valid player.</summary>
    public static bool ValidateSave(OlderGameState? state, string source)
    {
        var reason = state switch
        {
            null => "GameState is null",
            { PlayerId: null or "" } => "playerId is empty",
            { PlayerProfile: null or "" } => "playerProfile is empty",
            { PlayerProfile.Length: < MinProfileLength } => $"playerProfile is suspiciously short ({state.PlayerProfile.Length} chars)",
            _ when !state.PlayerProfile.Contains("\"currencies\"", StringComparison.Ordinal) => "playerProfile missing currencies field",
            _ => null,
        };
        if (reason != null) Log.Error($"[SaveManager] {source} save validation FAILED: {reason}");
        return reason == null;
    }

    /// <summary>Returns the time when the state was saved or, if it isn't recorded, the time of its last session.</summary>
    public static DateTime GetSaveTimestamp(OlderGameState state)
    {
        var savedAt = SaveDateTimeUtils.ParseStringAsDateTime(state.LastUpdated);
        if (savedAt > DateTime.MinValue) return savedAt;
        var sessions = SavedRecord.Read<SerializablePlayerSessionData>(state.PlayerSessionData);
        var sessionStart = SaveDateTimeUtils.ParseStringAsDateTime(sessions?.CurrentSessionStarted);
        if (sessionStart > DateTime.MinValue) return sessionStart;
        return SaveDateTimeUtils.ParseStringAsDateTime(sessions?.DatePlayerJoinedGame);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
