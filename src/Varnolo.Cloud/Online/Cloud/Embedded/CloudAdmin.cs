using Newtonsoft.Json;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>For the cloud's operators: sets the values and files that all games download, and helps single players.</summary>
public sealed class CloudAdmin : IDisposable
{
    private const string RewardsField = "Rewards";

    private readonly ICloudDatabase _database;

    // The file may be a server's, so it must not be replaced if a part of it is damaged.
    public CloudAdmin(string path) : this(new CloudDatabase(path, isShared: true)) { }

    internal CloudAdmin(ICloudDatabase database) => _database = database;

    /// <param name="text">The new value, or null to remove the key.</param>
    public Task SetRemoteValue(string key, string? text) => _database.Run(session => text == null
        ? session.Execute("DELETE FROM remote_values WHERE key = $0", key)
        : session.Execute("INSERT INTO remote_values (key, text) VALUES ($0, $1) ON CONFLICT (key) DO UPDATE SET text = excluded.text", key, text));

    public Task PutFile(string objectPath, byte[] content) => _database.Run(session => session.Execute(
        "INSERT INTO files (path, content) VALUES ($0, $1) ON CONFLICT (path) DO UPDATE SET content = excluded.content", objectPath, content));

    /// <summary>Adds a present for a player, who gets it the next time they start the game.</summary>
    public Task Give(string playerId, Gift gift)
    {
        var rewardsPath = GetRewardsPath(playerId);
        var newGift = gift with { Key = $"{Guid.NewGuid():N}" };
        return _database.Run(
            session =>
            {
                var documents = new DocumentTable(session);
                WriteGifts(documents, playerId, [.. ReadGifts(documents, playerId), newGift]);
                return true;
            },
            // The player may be collecting earlier gifts, and another operator may be adding one.
            CloudLocks.Of([rewardsPath]));
    }

    /// <summary>Returns a player's save as text, or null if they have none.</summary>
    public Task<string?> ReadSave(string playerId) =>
        _database.Query(session => new DocumentTable(session).ReadTexts(GetSavePath(playerId), isCollection: false)[0].Text);

    /// <summary>
    /// Exchanges the saves and trophies of two players, for example of someone who has lost their machine and continues under a new id. Their games load them
    /// at the next start. Until then, exchanging them again undoes it. Afterwards, a game keeps the better save that it has on its own machine.
    /// </summary>
    /// <returns>False if one of the players has no save.</returns>
    public Task<bool> ExchangeSaves(string playerId, string otherId) => _database.Run(
        session =>
        {
            var documents = new DocumentTable(session);
            var cards = new CardTable(session);
            if (ReadFor(otherId, playerId) is not { } save) return false;
            if (ReadFor(playerId, otherId) is not { } otherSave) return false;
            var missingTrophies = cards.GetTrophies(otherId) - cards.GetTrophies(playerId);
            Replace(playerId, otherSave, missingTrophies);
            Replace(otherId, save, -missingTrophies);
            // A lost machine can't collect the gifts that are waiting for it, so both players get all of them. Exchanging again before that adds none.
            object?[] gifts = [.. ReadGifts(documents, playerId).Concat(ReadGifts(documents, otherId)).DistinctBy(StoredValue.WriteMessage)];
            if (gifts.Length > 0)
            {
                WriteGifts(documents, playerId, gifts);
                WriteGifts(documents, otherId, gifts);
            }
            return true;

            // The save contains its player's id in several places. With someone else's id, the cloud would refuse duels and rooms.
            IReadOnlyDictionary<string, object?>? ReadFor(string newId, string id) =>
                documents.ReadTexts(GetSavePath(id), isCollection: false)[0].Text is { } text
                    ? (IReadOnlyDictionary<string, object?>?)StoredValue.Read(text.Replace(id, newId, StringComparison.Ordinal))
                    : null;

            void Replace(string id, IReadOnlyDictionary<string, object?> newSave, int trophyChange)
            {
                var write = DocumentWrite.Set(GetSavePath(id), newSave);
                documents.Write(write);
                // Change the trophies first, because those in the save also count if there is no card yet.
                cards.AddTrophies(id, trophyChange);
                cards.UpdateFromSave(id, write);
            }
        },
        CloudLocks.Of([GetSavePath(playerId), GetSavePath(otherId), GetRewardsPath(playerId), GetRewardsPath(otherId)]));

    public void Dispose() => (_database as IDisposable)?.Dispose();

    private static IReadOnlyList<object?> ReadGifts(DocumentTable documents, string playerId) =>
        documents.Read(GetRewardsPath(playerId)).TryGet<IReadOnlyList<object?>>(RewardsField, out var gifts) ? gifts : [];

    private static void WriteGifts(DocumentTable documents, string playerId, object?[] gifts) =>
        documents.Write(DocumentWrite.Set(GetRewardsPath(playerId), new Dictionary<string, object?> { [RewardsField] = gifts }));

    private static CloudPath GetSavePath(string playerId) => CloudPath.Of(FirestoreConstants.UserSavesCollectionName, playerId);

    private static CloudPath GetRewardsPath(string playerId) => CloudPath.Of(FirestoreConstants.PlayerRewardsCollectionName, playerId);
}

/// <param name="Type">"Currency" (also for boosts), "InfiniteLives", "Lives" or "CosmeticItem".</param>
/// <param name="Id">The currency, boost or cosmetic item.</param>
/// <param name="Amount">The number of units, boosts or lives, or the minutes of infinite lives.</param>
public sealed record Gift(
    [property: JsonProperty("type")] string Type,
    [property: JsonProperty("id")] string Id,
    [property: JsonProperty("amount")] long Amount)
{
    /// <summary>Distinguishes the gift from others with the same content. <see cref="CloudAdmin.Give"/> sets it.</summary>
    [JsonProperty("key")] public string? Key { get; init; }
}
