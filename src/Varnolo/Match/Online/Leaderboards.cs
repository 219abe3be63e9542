using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>The players with the most trophies, and the player's own row, which may not be among them.</summary>
/// <param name="Own">Null if the player's position is unknown.</param>
public sealed record LeaderboardPage(IReadOnlyList<LeaderboardEntry> Entries, LeaderboardEntry? Own);

/// <summary>Loads leaderboards from the cloud. Parts that can't be loaded are left out.</summary>
public sealed partial class Leaderboards() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial IGeneralConfigProvider GeneralConfig { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private PlayerProfile Player => CharacterManager.Player;

    /// <param name="countryName">Empty for the worldwide leaderboard.</param>
    /// <returns>Null while the cloud is unavailable.</returns>
    public async Task<LeaderboardPage?> Load(string countryName)
    {
        if (await FindStore() is not { } store) return null;
        return await Try(async () =>
        {
            var entries = await MultiplayerProfileHelpers.GetLeaderboardPlayerEntries(store, GeneralConfig.Data.LeaderboardEntriesToDisplay, countryName);
            if (TrophyHelpers.IsPlayerOnLeaderboard(Player.PlayerId, entries, out var ownEntry)) return new LeaderboardPage(entries, ownEntry);
            return new LeaderboardPage(entries, await Try(() => LoadOwnRow(store, countryName)));
        });
    }

    /// <summary>Returns the player's row with the rows directly above and below it.</summary>
    public async Task<IReadOnlyList<LeaderboardEntry>> LoadNeighbours(int eachSide)
    {
        if (await FindStore() is not { } store) return [];
        return await Try(async () =>
        {
            var (ownRank, above, below) = await MultiplayerProfileHelpers.GetNeighbours(store, Player.PlayerId, Player.Trophies, eachSide);
            var rowsAbove = above.Select((player, i) => player.Card.ToPlayerEntry(player.Id, ownRank - 1 - i));
            var rowsBelow = below.Select((player, i) => player.Card.ToPlayerEntry(player.Id, ownRank + 1 + i));
            return (IReadOnlyList<LeaderboardEntry>)[.. rowsAbove.Reverse(), CreateOwnRow(ownRank), .. rowsBelow];
        }) ?? [];
    }

    protected override Task OnInitialize() => GeneralConfig.Initialize();

    private async Task<LeaderboardEntry?> LoadOwnRow(IDocumentStore store, string countryName) =>
        CreateOwnRow(await MultiplayerProfileHelpers.GetOwnLeaderboardRank(store, Player.PlayerId, Player.Trophies, countryName));

    private LeaderboardEntry CreateOwnRow(int rank) => new(rank, Player.Username, Player.CountryName, Player.Trophies, Player.PlayerId);

    private async Task<IDocumentStore?> FindStore()
    {
        // Firestore may not be initialised yet if the player opens a leaderboard right after starting the game.
        await Firestore.Initialize();
        var store = await Firestore.TryGetFirebaseFirestore();
        if (!store.IsSuccess) Log.Warning("[LeaderboardDisplay] Failed to fetch Firestore database");
        return store.Data;
    }

    private static async Task<T?> Try<T>(Func<Task<T>> load)
    {
        try
        {
            return await load();
        }
        catch (CloudException exception)
        {
            Log.Warning($"[LeaderboardDisplay] Could not load the leaderboard: {exception.Message}");
            return default;
        }
    }
}
