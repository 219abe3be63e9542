using Varnolo.Online;
using Varnolo.Online.Cloud;
using OtherPlayer = (string Id, Varnolo.Online.MultiplayerProfile Card);

namespace Varnolo.Players.Profiles;

/// <summary>A row of a leaderboard.</summary>
public readonly record struct LeaderboardEntry(int Ranking, string Username, string Country, long Trophies, string PlayerId);

/// <summary>Reads the cards of other players, which are their public profiles. Cloud errors are passed on to the caller.</summary>
public static class MultiplayerProfileHelpers
{
    private const string TrophiesField = FirestoreConstants.MultiplayerProfileFieldName + ".Trophies",
        CountryField = FirestoreConstants.MultiplayerProfileFieldName + ".CountryName";

    /// <summary>Selects the players of all countries.</summary>
    private const string Worldwide = "";

    /// <summary>How often to look for a player's neighbours if the leaderboard keeps changing in the meantime.</summary>
    private const int MaxAttempts = 3;

    extension(MultiplayerProfile)
    {
        public static MultiplayerProfile Of(PlayerProfile player)
        {
            var look = player.Looks.FirstOrDefault();
            return new()
            {
                Name = player.Username,
                Trophies = player.Trophies,
                Boosters = [.. player.Loadout.Boosts.Select(boost => boost == null ? new StringInt() : new(boost.ID, player.GetPowerupAmount(boost)))],
                Perk = player.Loadout.Perk?.ID ?? "",
                Ball = player.Loadout.GetFirstBall()?.ID ?? "",
                HasFace = player.HasFace,
                Wares = [.. look?.Inventory.Wares.Select(static ware => ware.ID) ?? []],
                Traits = [.. look?.Traits.Select(static trait => new StringColor(trait.Name, trait.ToHex())) ?? []],
                CountryCode = player.CountryCode,
                CountryName = player.CountryName,
            };
        }
    }

    public static async Task<MultiplayerProfile> GetUserMultiplayerProfile(IDocumentStore store, string playerId)
    {
        var document = await store.Read(PathOfCard(playerId));
        if (!document.Exists) throw new InvalidOperationException($"User document {playerId} not found!");
        return ReadCard(document) ?? throw new InvalidOperationException($"User document {playerId} was malformed");
    }

    public static async Task<string> GetUserName(IDocumentStore store, string playerId) => (await GetUserMultiplayerProfile(store, playerId)).Name ?? "";

    /// <summary>Returns the players with the most trophies, ranked from 1.</summary>
    /// <param name="countryName">Empty for the worldwide leaderboard.</param>
    public static async Task<List<LeaderboardEntry>> GetLeaderboardPlayerEntries(IDocumentStore store, int count, string countryName)
    {
        var entries = new List<LeaderboardEntry>();
        foreach (var document in await store.Find(QueryCards(countryName).OrderByDescending(TrophiesField).Take(count)))
            if (ReadCard(document) is { Name: not (null or "") } card) entries.Add(card.ToPlayerEntry(document.Id, entries.Count + 1));
        return entries;
    }

    /// <summary>Returns the rank for a number of trophies: one more than the number of players with more trophies.</summary>
    public static async Task<int> GetPlayerLeaderboardRank(IDocumentStore store, int trophyCount, string countryName) =>
        await store.Count(QueryCards(countryName).Where(TrophiesField, Comparison.Greater, trophyCount)) + 1;

    /// <summary>
    /// Returns the rank of a player whose card may not show their current trophies yet, for example while a duel provisionally counts as lost.
    /// </summary>
    public static async Task<int> GetOwnLeaderboardRank(IDocumentStore store, string playerId, int trophies, string countryName)
    {
        var rank = await GetPlayerLeaderboardRank(store, trophies, countryName);
        var ownCard = ReadCard(await store.Read(PathOfCard(playerId)));
        var isOnLeaderboard = ownCard != null && (string.IsNullOrEmpty(countryName) || ownCard.CountryName == countryName);
        // Players aren't ahead of themselves.
        return isOnLeaderboard && ownCard!.Trophies > trophies ? rank - 1 : rank;
    }

    /// <summary>Returns a player's worldwide rank, and the players directly above and below them, nearest first.</summary>
    public static async Task<(int Rank, List<OtherPlayer> Above, List<OtherPlayer> Below)> GetNeighbours(
        IDocumentStore store, string playerId, int trophies, int count)
    {
        var rank = await GetOwnLeaderboardRank(store, playerId, trophies, Worldwide);
        List<OtherPlayer> above = [], below = [];
        for (var attempt = 1; attempt <= MaxAttempts; attempt++)
        {
            (above, below) = await FindOthersByTrophies(store, playerId, trophies, count);
            var previousRank = rank;
            rank = await GetOwnLeaderboardRank(store, playerId, trophies, Worldwide);
            // If the rank has changed in the meantime, one of the lists may lack a player, so try again.
            if (rank == previousRank) break;
        }
        // If the rank keeps changing, the last list may contain more players than are above this rank.
        var countAbove = Math.Min(count, rank - 1);
        return (rank, [.. above.Take(countAbove)], [.. below.Take(count)]);
    }

    public static LeaderboardEntry ToPlayerEntry(this MultiplayerProfile card, string playerId, int rank) =>
        new(rank, card.Name ?? "", Countries.Recognize(card.CountryName, card.CountryCode), card.Trophies, playerId);

    /// <summary>
    /// Returns the players with more trophies, and those with as many or fewer, nearest first. Either list may have one player more than requested.
    /// </summary>
    private static async Task<(List<OtherPlayer> Above, List<OtherPlayer> Below)> FindOthersByTrophies(
        IDocumentStore store, string playerId, int trophies, int count)
    {
        // Request one more, because either list may contain the player: the cloud's trophy count for them may be out of date.
        var above = store.Find(QueryCards(Worldwide).Where(TrophiesField, Comparison.Greater, trophies).OrderBy(TrophiesField).Take(count + 1));
        var below = store.Find(QueryCards(Worldwide).Where(TrophiesField, Comparison.Less, trophies + 1).OrderByDescending(TrophiesField).Take(count + 1));
        // Await both requests together. If the connection fails, both of them throw.
        await Task.WhenAll(above, below);
        return (ReadOthers(await above, playerId), ReadOthers(await below, playerId));
    }

    /// <summary>Reads the cards, except for the player's own and those without a name.</summary>
    private static List<OtherPlayer> ReadOthers(IEnumerable<CloudDocument> documents, string playerId)
    {
        var others = new List<OtherPlayer>();
        foreach (var document in documents)
            if (ReadCard(document) is { Name: not (null or "") } card && document.Id != playerId) others.Add((document.Id, card));
        return others;
    }

    private static CloudPath PathOfCard(string playerId) => CloudPath.Of(FirestoreConstants.PlayerCardsCollectionName, playerId);

    private static DocumentQuery QueryCards(string countryName)
    {
        var query = new DocumentQuery(CloudPath.Of(FirestoreConstants.PlayerCardsCollectionName));
        return string.IsNullOrEmpty(countryName) ? query : query.Where(CountryField, Comparison.Equal, countryName);
    }

    private static MultiplayerProfile? ReadCard(CloudDocument document) =>
        document.TryGet(FirestoreConstants.MultiplayerProfileFieldName, out IReadOnlyDictionary<string, object?> fields) ? PlayerCards.Read(fields) : null;
}

public static class TrophyHelpers
{
    /// <summary>Finds the player's own row. Returns false if the list doesn't contain it.</summary>
    public static bool IsPlayerOnLeaderboard(string playerId, IReadOnlyList<LeaderboardEntry> entries, out LeaderboardEntry entry)
    {
        entry = entries.FirstOrDefault(entry => entry.PlayerId == playerId);
        return entry.PlayerId == playerId;
    }
}
