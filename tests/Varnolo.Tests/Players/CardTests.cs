/*
 * Tests how player cards stored in the cloud become leaderboards, ranks and neighbours. Each test
 * signs in anonymously to an EmbeddedCloud, stores the cards it needs under user_saves and checks
 * what MultiplayerProfileHelpers makes of them. Generated players share the leaderboard, so the
 * tests compare two ways of getting a rank instead of naming exact ranks. BusyStore wraps the
 * cloud's documents to let a player join between two queries.
 */
using Stagix.Tests;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.Players;

public class CardTests
{
    [Fact]
    public async Task Leaderboards_contain_only_players_with_a_name()
    {
        var stop = TestContext.Current.CancellationToken;
        using var disk = new TestDisk();
        using var cloud = new EmbeddedCloud(disk.At("cloud.db"), disk.At("account.json"), new());
        await cloud.Account.SignInAnonymously(stop);
        // The document ID is made from the trophies, so Noa is id40. The empty name, the overlong
        // name with a line break and the negative trophies are the edge cases checked below.
        foreach (var (name, trophies, country) in new[]
        {
            ("Noa", 40, "Kenya"),
            ("Mira", 50, "Kenya"),
            ("", 30, "Kenya"),
            ("Li\n" + new string('i', 99), 20, "Peru"),
            ("Bo", -5, "Peru"),
        })
            await cloud.Documents.Set(
                CloudPath.Of("user_saves", $"id{trophies}"),
                new { multiplayerProfile = new MultiplayerProfile
                {
                    Name = name,
                    Trophies = trophies,
                    CountryName = country,
                    Boosters = [new("boost_swap", 2)],
                } });
        // A malformed card without a name: asking for its user name has to throw, as checked at
        // the end.
        await cloud.Documents.Set(CloudPath.Of("user_saves", "odd"), new { multiplayerProfile = new { Trophies = 99, Wares = 3 } });

        // The leaderboard also contains generated players.
        async Task<List<LeaderboardEntry>> FindRealPlayers(string country) =>
            (await MultiplayerProfileHelpers.GetLeaderboardPlayerEntries(cloud.Documents, 1000, country))
                .FindAll(static entry => entry.PlayerId.StartsWith("id"));
        // Sorted by trophies, highest first. The player with 30 trophies would come last but has
        // no name.
        Assert.Equal([("Mira", 50L), ("Noa", 40L)], (await FindRealPlayers("Kenya")).Select(static entry => (entry.Username, entry.Trophies)));
        // The line break is dropped and the name is cut to 12 characters, Li and ten more.
        // Trophies below zero count as 0.
        Assert.Equal([("Li" + new string('i', 10), 20L), ("Bo", 0L)], (await FindRealPlayers("Peru")).Select(static entry => (entry.Username, entry.Trophies)));
        // Entry 1 is Noa. The place in the list has to equal the rank computed from 40 trophies
        // alone, generated players included.
        Assert.Equal((await FindRealPlayers("Kenya"))[1].Ranking, await MultiplayerProfileHelpers.GetPlayerLeaderboardRank(cloud.Documents, 40, "Kenya"));
        Assert.Equal(new("boost_swap", 2), Assert.Single((await MultiplayerProfileHelpers.GetUserMultiplayerProfile(cloud.Documents, "id40")).Boosters));
        Assert.Equal(
            "User document nobody not found!",
            (await Assert.ThrowsAsync<InvalidOperationException>(() => MultiplayerProfileHelpers.GetUserName(cloud.Documents, "nobody"))).Message);
        // An invalid card isn't shown to anybody.
        await Assert.ThrowsAsync<InvalidOperationException>(() => MultiplayerProfileHelpers.GetUserName(cloud.Documents, "odd"));
    }

    [Fact]
    public async Task Leaderboard_neighbours_are_correct_even_while_many_players_join()
    {
        using var cloud = new EmbeddedCloud(null, null);
        await cloud.Account.SignInAnonymously(TestContext.Current.CancellationToken);
        var (rank, above, _) = await MultiplayerProfileHelpers.GetNeighbours(new BusyStore(cloud.Documents), "me", 10, 2);
        Assert.Equal(await MultiplayerProfileHelpers.GetPlayerLeaderboardRank(cloud.Documents, 10, ""), rank);
        // At least three players have to rank above, so that a full list of two neighbours can be
        // expected.
        Assert.True(rank > 3);
        Assert.Equal(2, above.Count);
    }

    /// <summary>The cloud only lowers the player's trophies once it knows that they have lost a duel.</summary>
    [Fact]
    public async Task Players_with_more_trophies_in_the_cloud_are_not_ranked_below_themselves()
    {
        using var cloud = new EmbeddedCloud(null, null);
        await cloud.Account.SignInAnonymously(TestContext.Current.CancellationToken);
        var card = new MultiplayerProfile { Name = "Ada", Trophies = 50, CountryName = "Peru" };
        await cloud.Documents.Set(CloudPath.Of("user_saves", "me"), new { multiplayerProfile = card });
        // The stored card has 50 trophies while the rank is asked for 40. It therefore counts as
        // one player ahead in the world and in Peru but not in Kenya, and the own rank has to
        // leave it out.
        foreach (var (country, playersAhead) in new[] { ("", 1), ("Peru", 1), ("Kenya", 0) })
        {
            var rankOfOthers = await MultiplayerProfileHelpers.GetPlayerLeaderboardRank(cloud.Documents, 40, country);
            Assert.Equal(rankOfOthers - playersAhead, await MultiplayerProfileHelpers.GetOwnLeaderboardRank(cloud.Documents, "me", 40, country));
        }
    }

    /// <summary>Adds a player after the first count, which also adds all the generated players.</summary>
    private sealed class BusyStore(IDocumentStore documents) : DocumentStore
    {
        private bool _hasNewPlayer;

        public override async Task<int> Count(DocumentQuery query, CancellationToken cancellation = default)
        {
            var count = await documents.Count(query, cancellation);
            // The count is already taken, so the caller gets a number from before Bo was stored.
            // The flag limits this to the first call.
            if (!_hasNewPlayer)
                await documents.Set(CloudPath.Of("user_saves", "Bo"), new { multiplayerProfile = new MultiplayerProfile { Name = "Bo", CountryName = "Peru" } });
            _hasNewPlayer = true;
            return count;
        }

        public override Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) => documents.Find(query, cancellation);

        public override Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) => documents.Read(path, cancellation);

        public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null) =>
            documents.Listen(path, onChange, onFailure);

        public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null) =>
            documents.ListenAll(collection, onChange, onFailure);

        /// <summary>
        /// Bo is written straight to the wrapped store, so this isn't needed for the set-up; a
        /// write by the tested code would throw.
        /// </summary>
        protected internal override Task<bool> TryWrite(
            IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation) =>
            throw new NotSupportedException();
    }
}
