using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

partial class CloudTests
{
    private protected static readonly TimeSpan Timeout = TimeSpan.FromSeconds(60);

    private readonly List<OnlinePlayer> _players = [];

    private protected async Task<OnlinePlayer> AddPlayer(string name, int trophies)
    {
        var cloud = await Connect(name);
        await cloud.Documents.Set(Saves.Child(name), new { multiplayerProfile = new { Name = name, Trophies = trophies } });
        _players.Add(new(cloud.Documents, cloud.Functions, name, name.Length) { RetryPause = TimeSpan.FromMilliseconds(20) });
        return _players[^1];
    }

    [Fact]
    public async Task Friends_meet_with_a_room_code_and_can_play_a_rematch()
    {
        var ada = await AddPlayer("Ada", 100);
        var bo = await AddPlayer("Bo", 100);
        var code = await ada.OpenRoom();
        Assert.Equal(CloudError.NotFound, await Refusal(bo.Enter("NOROOM")));
        await bo.Enter(code);
        var match = await ada.WaitForMatch().WaitAsync(Timeout, Stop);
        Assert.Equal(match, await bo.WaitForMatch().WaitAsync(Timeout, Stop));
        await Task.WhenAll(ada.Play(match), bo.Play(match));
        // The match survives a temporary loss of the connection.
        _conditions.IsOffline = true;
        await Task.Delay(500, Stop);
        _conditions.IsOffline = false;
        var results = await Task.WhenAll(ada.Result, bo.Result).WaitAsync(Timeout, Stop);
        Assert.Contains(results[0].Winner, (string[])["Ada", "Bo"]);
        Assert.Equal((results[0].Winner, results[0].Winner, results[0].Winner), (results[1].Winner, ada.Board!.Winner, bo.Board!.Winner));
        Assert.Equal(((0, 100), (0, 100)), (results[0].Of("Ada"), results[0].Of("Bo")));

        // Players can ask for a rematch only in their own name.
        var request = DuelDocument.CreateAnswerWrite(ada.Terms!, "Bo", wantsRematch: true);
        Assert.Equal(
            [CloudError.PermissionDenied, null],
            [await Refusal(_clouds[0].Documents.Write([request], Stop)), await Refusal(_clouds[1].Documents.Write([request], Stop))]);
        Assert.True(DuelDocument.ReadAnswer(await _clouds[0].Documents.Read(request.Path, Stop), ada.Terms!, "Bo"));
        await bo.Enter(match);
        await ada.Enter(match);
        Assert.Equal(await ada.WaitForMatch(after: match).WaitAsync(Timeout, Stop), await bo.WaitForMatch(after: match).WaitAsync(Timeout, Stop));
    }

    [Fact]
    public async Task Leaving_before_a_match_begins_bans_the_player_briefly()
    {
        var ada = await AddPlayer("Ada", 100);
        var bo = await AddPlayer("Bo", 100);
        await Task.WhenAll(ada.Enter(), bo.Enter());
        var match = await bo.WaitForMatch().WaitAsync(Timeout, Stop);
        async Task<object?> Call(string function)
        {
            var request = CloudValue.ToMap(new { playerId = "Bo", matchId = match, isLeaving = true });
            var response = await _clouds[1].Functions.Call(FirebaseFunctionParameterConstants.Region, function, request, Stop);
            return ((IReadOnlyDictionary<string, object?>)response!).Single().Value;
        }
        // Leaving is excused only once in ten minutes. Use up Bo's excuse, so that the next ban isn't lifted.
        await Database.Run(static session =>
        {
            MatchmakingBans.Begin(session, "Bo", MatchmakingBans.BaseDuration);
            MatchmakingBans.Excuse(session, "Bo");
            return true;
        });
        Assert.Equal(true, await Call(FirebaseFunctionConstants.VoidMatch));
        var (adasBan, bosBan) = await Database.Run(static session => (GetSecondsLeft(session, "Ada"), GetSecondsLeft(session, "Bo")));
        Assert.True(adasBan < 0 && bosBan is > 0 and <= 60, $"Bans end in {adasBan} s (Ada) and {bosBan} s (Bo)");
        Assert.InRange((double)(await Call(FirebaseFunctionConstants.ReadUptime))!, 0, Timeout.TotalSeconds);

        static double GetSecondsLeft(CloudSession session, string player) => (MatchmakingBans.FindEnd(session, player) - session.Now.ToDateTime()).TotalSeconds;
    }

    [Fact]
    public async Task Matches_found_by_matchmaking_are_played_for_trophies()
    {
        var low = await AddPlayer("Low", 0);
        var high = await AddPlayer("High", 700);
        await Task.WhenAll(low.Enter(), high.Enter());
        // Their ranks are far apart, so they're matched only after waiting for a better opponent.
        await Database.Run(static session =>
        {
            foreach (var name in (string[])["Low", "High"])
                new DocumentTable(session).Write(DocumentWrite.Merge(
                    CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, name),
                    new Dictionary<string, object?> { ["waitsSince"] = Timestamp.From(session.Now.ToDateTime().AddSeconds(-5)) }));
            return true;
        });
        var match = await high.WaitForMatch().WaitAsync(Timeout, Stop);
        Assert.Equal(match, await low.WaitForMatch().WaitAsync(Timeout, Stop));
        await Task.WhenAll(low.Play(match), high.Play(match));
        low.Report(new() { Kind = DuelActionKind.Left, Player = "Low" });
        var result = await high.Result.WaitAsync(Timeout, Stop);
        Assert.Equal("High", result.Winner);
        Assert.True(result.Of("High") is (> 0, > 700) && result.Of("Low") is (0, 0), $"{result}");
    }
}
