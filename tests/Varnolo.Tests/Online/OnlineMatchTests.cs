/*
 * Plays whole duels between two online players in one process. Connect gives each player an own
 * account file but the same database file, which is how the two find each other. Each test then
 * enters a room or the queue, waits until both see the same match, plays it and compares the
 * results of both sides. Clouds and players are collected in one list, which Dispose works through
 * before it deletes the folder.
 */
using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

public sealed class OnlineMatchTests : IDisposable
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(30);

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly List<IDisposable> _open = [];

    private static CancellationToken Stop => TestContext.Current.CancellationToken;

    public void Dispose()
    {
        // Connect adds each cloud before the player that uses it, so reversing the list disposes
        // players first.
        _open.Reverse();
        _open.ForEach(static thing => thing.Dispose());
        TestFolder.Delete(_folder);
    }

    private async Task<(ICloud Cloud, OnlinePlayer Player)> Connect(string name, int trophies = 100)
    {
        var cloud = new EmbeddedCloud(Path.Combine(_folder, "cloud.db"), Path.Combine(_folder, $"{name}.json"));
        _open.Add(cloud);
        await cloud.Account.SignInAnonymously(Stop);
        // The profile with the starting trophies is stored before the player object exists, so it
        // can be read from the start.
        await cloud.Documents.Set(CloudPath.Of(FirestoreConstants.UserSavesCollectionName, name), new { multiplayerProfile = new { Name = name, Trophies = trophies } });
        var player = new OnlinePlayer(cloud, name, name.Length);
        _open.Add(player);
        return (cloud, player);
    }

    [Fact]
    public async Task Friends_meet_through_a_code_play_to_the_end_and_once_more()
    {
        var (ada, bo) = ((await Connect("Ada")).Player, (await Connect("Bo")).Player);
        var code = await ada.OpenRoom();
        Assert.Equal(CloudError.NotFound, await CloudTests.Refusal(bo.Enter("NOROOM")));
        await bo.Enter(code);
        var match = await ada.WaitForMatch().WaitAsync(Patience, Stop);
        Assert.Equal(match, await bo.WaitForMatch().WaitAsync(Patience, Stop));
        await Task.WhenAll(ada.Play(match), bo.Play(match));
        var results = await Task.WhenAll(ada.Result, bo.Result).WaitAsync(Patience, Stop);
        Assert.Contains(results[0].Winner, (string[])["Ada", "Bo"]);
        Assert.Equal((results[0].Winner, results[0].Winner, results[0].Winner), (results[1].Winner, ada.Board!.Winner, bo.Board!.Winner));
        // The pair holds the change in trophies and the new total. A duel between friends leaves
        // both at their initial 100.
        Assert.Equal(((0, 100), (0, 100)), (results[0].Of("Ada"), results[0].Of("Bo")));

        await bo.Enter(match);
        await ada.Enter(match);
        // Passing the finished match as "after" keeps the wait from returning it again.
        Assert.Equal(await ada.WaitForMatch(after: match).WaitAsync(Patience, Stop), await bo.WaitForMatch(after: match).WaitAsync(Patience, Stop));
    }

    [Fact]
    public async Task Two_who_search_play_for_trophies()
    {
        var (low, high) = ((await Connect("Low", 0)).Player, (await Connect("High", 700)).Player);
        await Task.WhenAll(low.Enter(), high.Enter());
        var match = await high.WaitForMatch().WaitAsync(Patience, Stop);
        Assert.Equal(match, await low.WaitForMatch().WaitAsync(Patience, Stop));
        await Task.WhenAll(low.Play(match), high.Play(match));
        // Low gives up, which settles the winner beforehand. High must gain on its 700, while Low
        // stays at 0.
        low.Report(new() { Kind = DuelActionKind.Left, Player = "Low" });
        var result = await high.Result.WaitAsync(Patience, Stop);
        Assert.Equal("High", result.Winner);
        Assert.True(result.Of("High") is (> 0, > 700) && result.Of("Low") is (0, 0), $"{result}");
    }
}
