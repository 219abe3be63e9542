using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>
/// Decides once in a run who plays, for all who need to know. What the saves say comes first, then what an earlier run
/// decided, then the cloud, and at last an id made up on this machine. So an id never changes once something was saved
/// under it. It names the player's records; rights in the cloud come from the account alone.
/// </summary>
/// <param name="dataFolder">Where saves lie, or null where nothing is kept.</param>
public sealed partial class PlayerIdentity(Stageprefs prefs, string? dataFolder) : BaseService(autoInitialize: false)
{
    private const string ForeignPlayerIdKey = "ForeignPlayerId",
        PlayerIdKey = "PlayerId",
        OfflinePlayerIdKey = "OfflinePlayerId",
        LastKnownCloudIdKey = "LastKnownCloudPlayerId";

    // The older save first; it is the one that always names its player.
    private static readonly string[] SaveFiles = ["gamestate.json", "localFileSave.json"];

    [Injected] private partial ICloud Cloud { get; }

    private Task<string?>? _saved;
    private Task<string>? _settled;

    /// <summary>The player's id; null until it is settled.</summary>
    public string? PlayerId => _settled is { IsCompletedSuccessfully: true } settled ? settled.Result : null;

    /// <param name="cloudId">The id of the signed-in user, if there is one.</param>
    public Task<string> Settle(string? cloudId) => _settled ??= Decide(cloudId);

    /// <summary>The id that the saves of earlier runs belong to, or null without any.</summary>
    public Task<string?> FindInSaves() => _saved ??= dataFolder == null
        ? Task.FromResult<string?>(null)
        : Task.Run(() => SaveFiles.Select(file => Find(new(Path.Combine(dataFolder, file)))).FirstOrDefault(static id => id != null));

    /// <summary>
    /// For a player whom the cloud knows as another account's: his progress goes on under an id of this account, at once in
    /// the cloud and from the next start on everywhere. Null without an account.
    /// </summary>
    public string? MoveToOwnAccount()
    {
        if (PlayerId is not { } foreign || Cloud.Account.CurrentUser is not { IsValid: true, Id: var own } || own == foreign) return null;
        prefs.Set(ForeignPlayerIdKey, foreign);
        return Choose("own", own, LastKnownCloudIdKey, PlayerIdKey);
    }

    /// <summary>Whether only the cloud can tell who plays: nobody has saved here, or somebody who began without a line.</summary>
    public async Task<bool> NeedsCloud() => await FindInSaves() is not { } saved || IsUnconfirmed(saved);

    /// <summary>
    /// Whether the player's saves may lie in the cloud under this id. Who began without a line may have a save from elsewhere under his
    /// account; then he is that player from the next start on.
    /// </summary>
    /// <returns>Null while the cloud does not tell.</returns>
    public async Task<bool?> Confirm(string id)
    {
        if (!IsUnconfirmed(id)) return true;
        if (await FindInCloud() is not { } players) return null;
        if (players.Count == 0) return true;
        var isKnown = players.Exists(player => player.Id == id);
        if (!isKnown) prefs.Set(ForeignPlayerIdKey, id);
        Choose("account's", isKnown ? id : FindLast(players)!, LastKnownCloudIdKey, PlayerIdKey);
        return isKnown;
    }

    /// <summary>Whether the player was called so before he became another one.</summary>
    public bool HasGivenUp(string id) => id == Recall(ForeignPlayerIdKey) && id != PlayerId;

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task<string> Decide(string? cloudId)
    {
        if (await FindInSaves() is { } saved && saved != Recall(ForeignPlayerIdKey) && (cloudId == null || await Confirm(saved) != false))
            return Choose("saved", saved, PlayerIdKey);
        // Who has lost his saves finds those in the cloud again under the id that he had.
        if (Recall(PlayerIdKey) is { } cached) return Choose("cached", cached);
        if (!string.IsNullOrEmpty(cloudId)) return Choose("cloud", FindLast(await FindInCloud()) ?? cloudId, LastKnownCloudIdKey, PlayerIdKey);
        if (Recall(LastKnownCloudIdKey) is { } known) return Choose("last known cloud", known);
        return Choose(
            "offline", Recall(OfflinePlayerIdKey) ?? $"offline_{await Cloud.Account.GetInstallationId()}_{GameClock.UtcNow.Ticks}", OfflinePlayerIdKey);
    }

    private bool IsUnconfirmed(string id) => id == Recall(OfflinePlayerIdKey) && id != Recall(LastKnownCloudIdKey);

    /// <summary>Whoever has lost everything but his account finds the player who was saved last.</summary>
    private static string? FindLast(List<(string Id, DateTime Time)>? players) =>
        players is { Count: > 0 } ? players.MaxBy(static player => player.Time).Id : null;

    /// <summary>The account's players who have a save, or null when the cloud does not tell.</summary>
    private async Task<List<(string Id, DateTime Time)>?> FindInCloud()
    {
        try
        {
            var found = new List<(string Id, DateTime Time)>();
            foreach (var id in await Cloud.Account.FindPlayers())
            {
                var save = await Cloud.Documents.Read(CloudPath.Of(FirestoreConstants.UserSavesCollectionName, id));
                // Those of the older generation have no time.
                var isSave = save.TryGet<Timestamp>("LastUpdated", out var time) || save.TryGet<string>(FirestoreConstants.PersistenceDocumentName, out _);
                if (Check(id) != null && isSave) found.Add((id, time.ToDateTime()));
            }
            return found;
        }
        catch (CloudException exception)
        {
            Log.Warning($"[PlayerIdentity] The cloud does not tell its players: {exception.Message}");
            return null;
        }
    }

    private string Choose(string kind, string id, params ReadOnlySpan<string> keys)
    {
        Log.Info($"[PlayerIdentity] Using {kind} PlayerId: {id}");
        foreach (var key in keys) prefs.Set(key, id);
        prefs.Save();
        return id;
    }

    private string? Recall(string key) => Check(prefs.GetString(key));

    /// <summary>A save may lack the id that the one before it had.</summary>
    private static string? Find(GuardedFile file) => Read(file.Read().Text) ?? Read(file.Refuse().Text);

    private static string? Read(string? save)
    {
        if (save == null) return null;
        try
        {
            // Only the save's own member counts: deeper ones may name somebody else.
            return Check(JObject.Parse(save).Value<string>("playerId"));
        }
        catch (Exception exception) when (exception is JsonException or InvalidCastException)
        {
            return null;
        }
    }

    /// <summary>Saves and preferences can be edited, and an id becomes the name of documents and files.</summary>
    private static string? Check(string? id) => id != null && SafeId().IsMatch(id) ? id : null;

    [GeneratedRegex(@"^[A-Za-z0-9_-][A-Za-z0-9_.-]{0,127}\z")]
    private static partial Regex SafeId();
}
