using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Players;
using Varnolo.Players.Profiles;

namespace Varnolo.Match.Online;

/// <summary>The players with the most trophies, and the player's own row, which need not be among them.</summary>
/// <param name="Own">Null when nobody knows his place.</param>
public sealed record LeaderboardPage(IReadOnlyList<LeaderboardEntry> Entries, LeaderboardEntry? Own);

/// <summary>Asks the cloud who leads. What cannot be found out is left out, and the rest is shown.</summary>
public sealed partial class Leaderboards() : BaseService(autoInitialize: false)
{
    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial IGeneralConfigProvider GeneralConfig { get; }
    [Injected] private partial CharacterManager CharacterManager { get; }

    private PlayerProfile Player => CharacterManager.Player;

    /// <param name="countryName">Empty for the whole world.</param>
    /// <returns>Null while the cloud is away.</returns>
    public async Task<LeaderboardPage?> Load(string countryName) => await FindStore() is not { } store ? null : await Try(async () =>
    {
        var entries = await MultiplayerProfileHelpers.GetLeaderboardPlayerEntries(store, GeneralConfig.Data.LeaderboardEntriesToDisplay, countryName);
        return new LeaderboardPage(
            entries,
            TrophyHelpers.IsPlayerOnLeaderboard(Player.PlayerId, entries, out var own) ? own
                : await Try(async () => Row(await MultiplayerProfileHelpers.GetPlayerLeaderboardRank(
                    store, Player.Trophies, countryName))) is { PlayerId: not null } found ? found
                : null);
    });

    /// <summary>The player with those just above and below him.</summary>
    public async Task<IReadOnlyList<LeaderboardEntry>> LoadNeighbours(int eachSide)
    {
        if (await FindStore() is not { } store) return [];
        return await Try(async () =>
        {
            var (own, above, below) = await MultiplayerProfileHelpers.GetNeighbours(store, Player.PlayerId, Player.Trophies, eachSide);
            return (IReadOnlyList<LeaderboardEntry>)
            [
                .. above.Select((card, i) => card.Card.ToPlayerEntry(card.Id, own - 1 - i)).Reverse(), Row(own),
                .. below.Select((card, i) => card.Card.ToPlayerEntry(card.Id, own + 1 + i)),
            ];
        }) ?? [];
    }

    protected override Task OnInitialize() => GeneralConfig.Initialize();

    private LeaderboardEntry Row(int rank) => new(rank, Player.Username, Player.CountryName, Player.Trophies, Player.PlayerId);

    private async Task<IDocumentStore?> FindStore()
    {
        // Whoever looks right after the start may be faster.
        await Firestore.Initialize();
        var store = await Firestore.TryGetFirebaseFirestore();
        if (!store.IsSuccess) Log.Warning("[LeaderboardDisplay] Failed to fetch Firestore database");
        return store.Data;
    }

    private static async Task<T?> Try<T>(Func<Task<T>> ask)
    {
        try
        {
            return await ask();
        }
        catch (CloudException exception)
        {
            Log.Warning($"[LeaderboardDisplay] The cloud does not say: {exception.Message}");
            return default;
        }
    }
}
