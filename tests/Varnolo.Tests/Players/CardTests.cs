using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Players.Profiles;
using Varnolo.Tests.Core.Files;

namespace Varnolo.Tests.Players;

public class CardTests
{
    [Fact]
    public async Task Leaderboards_count_the_players_who_have_a_name()
    {
        var stop = TestContext.Current.CancellationToken;
        using var disk = new TestDisk();
        using var cloud = new EmbeddedCloud(disk.At("cloud.db"), disk.At("account.json"), new());
        await cloud.Account.SignInAnonymously(stop);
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
        await cloud.Documents.Set(CloudPath.Of("user_saves", "odd"), new { multiplayerProfile = new { Trophies = 99, Wares = 3 } });

        // Generated players keep them company.
        async Task<List<LeaderboardEntry>> FindPeople(string country) =>
            (await MultiplayerProfileHelpers.GetLeaderboardPlayerEntries(cloud.Documents, 1000, country))
                .FindAll(static entry => entry.PlayerId.StartsWith("id"));
        Assert.Equal([("Mira", 50L), ("Noa", 40L)], (await FindPeople("Kenya")).Select(static entry => (entry.Username, entry.Trophies)));
        Assert.Equal([("Li" + new string('i', 10), 20L), ("Bo", 0L)], (await FindPeople("Peru")).Select(static entry => (entry.Username, entry.Trophies)));
        Assert.Equal((await FindPeople("Kenya"))[1].Ranking, await MultiplayerProfileHelpers.GetPlayerLeaderboardRank(cloud.Documents, 40, "Kenya"));
        Assert.Equal(new("boost_swap", 2), Assert.Single((await MultiplayerProfileHelpers.GetUserMultiplayerProfile(cloud.Documents, "id40")).Boosters));
        Assert.Equal(
            "User document nobody not found!",
            (await Assert.ThrowsAsync<InvalidOperationException>(() => MultiplayerProfileHelpers.GetUserName(cloud.Documents, "nobody"))).Message);
        // What is no card is shown to nobody.
        await Assert.ThrowsAsync<InvalidOperationException>(() => MultiplayerProfileHelpers.GetUserName(cloud.Documents, "odd"));
    }
}
