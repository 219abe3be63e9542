using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using F = Varnolo.Online.FirestoreConstants;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// Knows the older generation's game state in the cloud: its fields in the player's document, and what makes a state
/// worth loading. They travel with every save; there is no write of their own.
/// </summary>
internal sealed partial class SaveManager() : BaseService(autoInitialize: false)
{
    private const int LeastProfileLength = 50;

    private readonly DateTime _created = GameClock.UtcNow;
    private PlayerProfile? _player;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial ICloudSaveModule CloudSaveModule { get; }
    [Injected] private partial SaveConverterService SaveConverterService { get; }

    /// <summary>When the cloud last took a save; the time of this start before that.</summary>
    public DateTime LastSaveTime => CloudSaveModule.LastSync.Cloud > _created ? CloudSaveModule.LastSync.Cloud : _created;

    private bool HasOlderWallet => !Features.GetFeatureState("walletSaveRework");
    private bool HasOlderDisplays => !Features.GetFeatureState("liveEventSaveRework");

    /// <summary>From now on the card that others see shows this player.</summary>
    public void Show(PlayerProfile player) => _player = player;

    /// <summary>The state as fields of the document, with the card that other players see.</summary>
    public IReadOnlyDictionary<string, object?> GetFields(OlderGameState state)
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
        if (HasOlderDisplays) fields[F.LiveEventsFirstDisplayFieldName] = state.FirstTimeDisplayTrackingData;
        // Left there, it would be out of date when it is switched on again.
        fields[F.WalletFieldName] = HasOlderWallet ? state.Wallet : null;
        // Before the profile is loaded the card in the cloud stays as it is.
        if (_player != null) fields[F.MultiplayerProfileFieldName] = MultiplayerProfile.Of(_player);
        return fields;
    }

    /// <summary>Whether a document holds such a state at all.</summary>
    public static bool IsIn(IReadOnlyDictionary<string, object?> document) => document.ContainsKey(F.ForceUpdateDocumentName);

    /// <summary>The state in a document, or null when it can't be used.</summary>
    /// <param name="local">Gives what the cloud never holds.</param>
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
            FirstTimeDisplayTrackingData = HasOlderDisplays ? Text(F.LiveEventsFirstDisplayFieldName) : local?.FirstTimeDisplayTrackingData,
            Wallet = ReadWallet(),
            Currencies = local?.Currencies,
            PlayerStats = local?.PlayerStats,
            Others = local?.Others ?? [],
        };
        if (!ValidateSave(state, "CLOUD")) return null;
        // An earlier version of the game may have been the last to save there.
        if (state.Version < OlderGameState.CurrentVersion)
            state.PlayerProfile = OlderGameState.Parse(SaveConverterService.Convert(state.ToText())).PlayerProfile;
        return state;

        string? Text(string field) => document.GetValueOrDefault(field) as string;
        int Number(string field) => document.GetValueOrDefault(field) is long number and >= int.MinValue and <= int.MaxValue ? (int)number : 0;

        string? ReadWallet()
        {
            var wallet = Text(F.WalletFieldName);
            if (HasOlderWallet) return wallet;
            if (document.GetValueOrDefault(Save.Data.Constants.WalletData) != null) return null;
            // Whoever has only played with the older one has his gems nowhere else.
            return string.IsNullOrEmpty(wallet) ? local?.Wallet : wallet;
        }
    }

    /// <summary>Whether the state holds a player.</summary>
    public static bool ValidateSave(OlderGameState? state, string source)
    {
        var reason = state switch
        {
            null => "GameState is null",
            { PlayerId: null or "" } => "playerId is empty",
            { PlayerProfile: null or "" } => "playerProfile is empty",
            { PlayerProfile.Length: < LeastProfileLength } => $"playerProfile is suspiciously short ({state.PlayerProfile.Length} chars)",
            _ when !state.PlayerProfile.Contains("\"currencies\"", StringComparison.Ordinal) => "playerProfile missing currencies field",
            _ => null,
        };
        if (reason != null) Log.Error($"[SaveManager] {source} save validation FAILED: {reason}");
        return reason == null;
    }

    /// <summary>When the state was saved. One without a time of its own is as old as its last session.</summary>
    public static DateTime GetSaveTimestamp(OlderGameState state)
    {
        if (SaveDateTimeUtils.ParseStringAsDateTime(state.LastUpdated) is var time && time > DateTime.MinValue) return time;
        var sessions = SavedRecord.Read<SerializablePlayerSessionData>(state.PlayerSessionData);
        time = SaveDateTimeUtils.ParseStringAsDateTime(sessions?.CurrentSessionStarted);
        return time > DateTime.MinValue ? time : SaveDateTimeUtils.ParseStringAsDateTime(sessions?.DatePlayerJoinedGame);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
