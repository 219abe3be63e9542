using System.Text.RegularExpressions;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Whether the player can keep their id.</summary>
public enum IdStatus
{
    /// <summary>The player's saves can be stored in the cloud under this id.</summary>
    Confirmed,

    /// <summary>The player's account has saves under another id, which the player gets at the next start.</summary>
    Replaced,

    /// <summary>The cloud doesn't respond.</summary>
    Unknown,
}

/// <summary>
/// Determines once per run who the player is. The saves take precedence, followed by the result of an earlier run, the cloud, and finally
/// an id that is generated on this machine. So the id normally stays the same once something has been saved under it. It only identifies
/// the player's records. Access rights in the cloud depend on the account alone.
/// </summary>
/// <param name="dataFolder">The folder with the saves. Null if nothing is stored.</param>
public sealed partial class PlayerIdentity(Stageprefs prefs, string? dataFolder) : BaseService(autoInitialize: false)
{
    /// <summary>The preference with the player's id, in case the saves are lost.</summary>
    private const string PlayerIdKey = "PlayerId";

    /// <summary>The preference with the id that was generated for a player who started offline.</summary>
    private const string OfflinePlayerIdKey = "OfflinePlayerId";

    /// <summary>The preference with the last id that came from the cloud or that the cloud has confirmed.</summary>
    private const string LastKnownCloudIdKey = "LastKnownCloudPlayerId";

    /// <summary>The preference with the id that the player had to give up. Saves from before that still contain it.</summary>
    private const string GivenUpIdKey = "ForeignPlayerId";

    [Injected] private partial ICloud Cloud { get; }

    private Task<string?>? _savedIdTask;
    private Task<string>? _playerIdTask;

    /// <summary>The player's id. Null until it's determined.</summary>
    public string? PlayerId => _playerIdTask is { IsCompletedSuccessfully: true } task ? task.Result : null;

    /// <summary>Determines the player's id. Later calls return the same one.</summary>
    /// <param name="cloudId">The id of the signed-in user, if there is one.</param>
    public Task<string> DetermineId(string? cloudId) => _playerIdTask ??= Decide(cloudId);

    /// <summary>Returns the id under which earlier runs saved, or null if there are no saves.</summary>
    public Task<string?> FindInSaves() => _savedIdTask ??= dataFolder == null
        ? Task.FromResult<string?>(null)
        : Task.Run(() => LocalSaves.ReadPlayerId(dataFolder));

    /// <summary>
    /// Gives the player the id of their own account, because their current id belongs to another one. They keep their progress.
    /// The cloud uses the new id immediately, everything else from the next start.
    /// </summary>
    /// <returns>The new id. Null if no user is signed in or the player already has this id.</returns>
    public string? MoveToOwnAccount()
    {
        var account = Cloud.Account.CurrentUser;
        if (PlayerId == null || account is not { IsValid: true } || account.Id == PlayerId) return null;
        prefs.Set(GivenUpIdKey, PlayerId);
        return UseCloudId(source: "own", account.Id);
    }

    /// <summary>Whether the cloud is needed to determine who the player is, because there are no saves or the player started offline.</summary>
    public async Task<bool> NeedsCloud() => await FindInSaves() is not { } savedId || IsUnconfirmed(savedId);

    /// <summary>
    /// Asks the cloud whether the player can keep this id. They can't if they started offline and their account already has saves under other ids. In that
    /// case, they continue with the latest of those at the next start.
    /// </summary>
    public async Task<IdStatus> ConfirmOrReplace(string id)
    {
        if (!IsUnconfirmed(id)) return IdStatus.Confirmed;
        if (await FindInCloud() is not { } players) return IdStatus.Unknown;
        if (players.Count == 0) return IdStatus.Confirmed;
        if (players.Contains(id))
        {
            UseCloudId(source: "account's", id);
            return IdStatus.Confirmed;
        }
        prefs.Set(GivenUpIdKey, id);
        UseCloudId(source: "account's", players[0]);
        return IdStatus.Replaced;
    }

    /// <summary>Whether the player had this id before their current one.</summary>
    public bool IsFormerId(string id) => id == ReadPreference(GivenUpIdKey) && id != PlayerId;

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task<string> Decide(string? cloudId)
    {
        // 1. The id in the saves, unless the player had to give it up.
        if (await FindInSaves() is { } savedId && savedId != ReadPreference(GivenUpIdKey))
        {
            var isReplaced = cloudId != null && await ConfirmOrReplace(savedId) == IdStatus.Replaced;
            if (!isReplaced) return Use(source: "saved", savedId, storeAs: PlayerIdKey);
        }
        // 2. The id in the preferences, which may have just replaced the one in the saves. It leads to the player's saves in the cloud.
        if (ReadPreference(PlayerIdKey) is { } cachedId) return Use(source: "cached", cachedId);
        // 3. The id under which the account has saved last, or the account's own id.
        if (!string.IsNullOrEmpty(cloudId))
        {
            var players = await FindInCloud();
            return UseCloudId(source: "cloud", players?.FirstOrDefault() ?? cloudId);
        }
        // 4. Without a cloud, the last id that came from it, or an id from this machine.
        if (ReadPreference(LastKnownCloudIdKey) is { } lastKnownId) return Use(source: "last known cloud", lastKnownId);
        var offlineId = ReadPreference(OfflinePlayerIdKey) ?? $"offline_{await Cloud.Account.GetInstallationId()}_{GameClock.UtcNow.Ticks}";
        return Use(source: "offline", offlineId, storeAs: OfflinePlayerIdKey);
    }

    /// <summary>Whether the player got this id offline, and the cloud hasn't confirmed it since.</summary>
    private bool IsUnconfirmed(string id) => id == ReadPreference(OfflinePlayerIdKey) && id != ReadPreference(LastKnownCloudIdKey);

    /// <summary>Returns the account's player ids that have a save, starting with the latest save. Null if the cloud doesn't respond.</summary>
    private async Task<IReadOnlyList<string>?> FindInCloud()
    {
        try
        {
            var saves = new List<(string Id, DateTime Time)>();
            foreach (var id in await Cloud.Account.FindPlayers())
            {
                var save = await Cloud.Documents.Read(CloudPath.Of(FirestoreConstants.UserSavesCollectionName, id));
                // Saves in the old format have no time, so check for their profile too.
                var isSave = save.TryGet<Timestamp>("LastUpdated", out var time) || save.TryGet<string>(FirestoreConstants.PersistenceDocumentName, out _);
                if (Validate(id) != null && isSave) saves.Add((id, time.ToDateTime()));
            }
            return [.. saves.OrderByDescending(static save => save.Time).Select(static save => save.Id)];
        }
        catch (CloudException exception)
        {
            Log.Warning($"[PlayerIdentity] Could not load the account's players: {exception.Message}");
            return null;
        }
    }

    /// <summary>
    /// Uses an ID that came from the cloud. The next runs use it too, unless there are saves with another ID that the player hasn't given up.
    /// </summary>
    private string UseCloudId(string source, string id)
    {
        prefs.Set(LastKnownCloudIdKey, id);
        return Use(source, id, storeAs: PlayerIdKey);
    }

    /// <summary>Logs which id is used, stores it if necessary, and returns it.</summary>
    /// <param name="source">Where the id comes from, for the log.</param>
    /// <param name="storeAs">The preference in which to store the id. Null if it comes from there.</param>
    private string Use(string source, string id, string? storeAs = null)
    {
        Log.Info($"[PlayerIdentity] Using {source} PlayerId: {id}");
        if (storeAs != null) prefs.Set(storeAs, id);
        prefs.Save();
        return id;
    }

    private string? ReadPreference(string key) => Validate(prefs.GetString(key));

    /// <summary>Returns the id, or null if it isn't safe. Saves and preferences can be edited, and ids are used in file and document names.</summary>
    internal static string? Validate(string? id) => id != null && SafeId().IsMatch(id) ? id : null;

    [GeneratedRegex(@"^[A-Za-z0-9_-][A-Za-z0-9_.-]{0,127}\z")]
    private static partial Regex SafeId();
}
