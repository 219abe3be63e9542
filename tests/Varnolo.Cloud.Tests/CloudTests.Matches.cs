/*
 * Plays whole duels between simulated players to test room codes, rematches, bans, trophies and
 * leaving. AddPlayer connects an account, stores its profile and wraps the connection in an
 * OnlinePlayer. A test then lets both players enter, waits until both name the same match, and may
 * change that match in the database before Play starts. Play only sets a duel going; its outcome
 * arrives later through Result. Some tests pick clouds by index from _clouds, so the order in
 * which players are added matters.
 */
using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

partial class CloudTests
{
    /// <summary>
    /// Limits each wait for a match or a result, and doubles as High's pause between moves in the
    /// trophy test.
    /// </summary>
    private protected static readonly TimeSpan Timeout = TimeSpan.FromSeconds(60);

    private readonly List<OnlinePlayer> _players = [];

    /// <summary>
    /// The name serves as account, save ID and player ID alike. Its length seeds the player, so Ada
    /// gets 3 and Bo 2 in each run, while names of equal length would share a seed.
    /// </summary>
    private protected async Task<OnlinePlayer> AddPlayer(string name, int trophies)
    {
        var cloud = await Connect(name);
        // The trophies must be stored before the player enters, since a match's result counts from
        // them: 100 here leads to a total of 100 after a friendly match.
        await cloud.Documents.Set(Saves.Child(name), new { multiplayerProfile = new { Name = name, Trophies = trophies } });
        var player = new OnlinePlayer(cloud.Documents, cloud.Functions, name, seed: name.Length) { RetryPause = TimeSpan.FromMilliseconds(20) };
        _players.Add(player);
        return player;
    }

    /// <summary>Replaces the starting player, whom the cloud has chosen at random. Call this before anybody has read the match's terms.</summary>
    private protected Task SetStartingPlayer(string match, string player) => Database.Run(session =>
    {
        var fields = new Dictionary<string, object?> { [FirestoreConstants.StartingPlayerIdFieldName] = player };
        new DocumentTable(session).Write(DocumentWrite.Merge(DuelDocument.GetPath(match), fields));
        return true;
    });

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
        await SetStartingPlayer(match, "Ada");
        await Task.WhenAll(ada.Play(match), bo.Play(match));
        // The match survives a temporary loss of the connection.
        _conditions.IsOffline = true;
        await Task.Delay(500, Stop);
        _conditions.IsOffline = false;

        var adasResult = await ada.Result.WaitAsync(Timeout, Stop);
        var bosResult = await bo.Result.WaitAsync(Timeout, Stop);
        var winner = adasResult.Winner;
        Assert.Contains(winner, (string[])["Ada", "Bo"]);
        Assert.Equal(winner, bosResult.Winner);
        Assert.Equal(winner, ada.Board!.Winner);
        Assert.Equal(winner, bo.Board!.Winner);
        // Matches between friends don't change the players' trophies.
        Assert.Equal((0, 100), adasResult.Of("Ada"));
        Assert.Equal((0, 100), adasResult.Of("Bo"));

        // Players can ask for a rematch only in their own name.
        var adasDocuments = _clouds[0].Documents;
        var bosDocuments = _clouds[1].Documents;
        var bosRequest = DuelDocument.CreateAnswerWrite(ada.Terms!, "Bo", wantsRematch: true);
        // The very same write fails through Ada's connection and succeeds through Bo's, so it's
        // the sender that is refused and not the content.
        Assert.Equal(CloudError.PermissionDenied, await Refusal(adasDocuments.Write([bosRequest], Stop)));
        Assert.Null(await Refusal(bosDocuments.Write([bosRequest], Stop)));
        Assert.True(DuelDocument.ReadAnswer(await adasDocuments.Read(bosRequest.Path, Stop), ada.Terms!, "Bo"));
        // Entering with the old match's ID instead of a room code asks for a rematch. The argument
        // "after" then skips the finished match, which WaitForMatch could otherwise return again.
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
        // Leaving is excused only once in ten minutes. Use up Bo's excuse, so that the next ban isn't lifted.
        await Database.Run(static session =>
        {
            MatchmakingBans.BeginShort(session, "Bo");
            MatchmakingBans.ExcuseUnlessRepeated(session, "Bo");
            return true;
        });
        // Neither player has called Play, so Bo is leaving a match that hasn't begun.
        Assert.Equal(true, await CallAsBo(FirebaseFunctionConstants.VoidMatch));

        var adasBan = await Database.Run(static session => GetSecondsLeft(session, "Ada"));
        var bosBan = await Database.Run(static session => GetSecondsLeft(session, "Bo"));
        Assert.True(adasBan < 0, $"Ada is banned for {adasBan} s");
        Assert.True(bosBan is > 0 and <= 60, $"Bo is banned for {bosBan} s");
        Assert.InRange((double)(await CallAsBo(FirebaseFunctionConstants.ReadUptime))!, 0, Timeout.TotalSeconds);

        // Both functions get the same request and answer with a map of one entry. Single throws if
        // there are none or several.
        async Task<object?> CallAsBo(string function)
        {
            var bosCloud = _clouds[1];
            var request = CloudValue.ToMap(new { playerId = "Bo", matchId = match, isLeaving = true });
            var response = await bosCloud.Functions.Call(FirebaseFunctionParameterConstants.Region, function, request, Stop);
            return ((IReadOnlyDictionary<string, object?>)response!).Single().Value;
        }

        // Measures against the session's clock: an end 45 seconds ahead gives 45, one already past
        // gives a negative number.
        static double GetSecondsLeft(CloudSession session, string player) =>
            (MatchmakingPauses.FindEnd(session, player) - session.Now.ToDateTime()).TotalSeconds;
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
            // Moving both starts of waiting five seconds back saves the test from waiting itself.
            // The players have entered by now, and merging keeps the other fields of their
            // entries.
            foreach (var name in (string[])["Low", "High"])
                new DocumentTable(session).Write(DocumentWrite.Merge(
                    CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, name),
                    new Dictionary<string, object?> { ["waitsSince"] = Timestamp.From(session.Now.ToDateTime().AddSeconds(-5)) }));
            return true;
        });
        var match = await high.WaitForMatch().WaitAsync(Timeout, Stop);
        Assert.Equal(match, await low.WaitForMatch().WaitAsync(Timeout, Stop));

        // Low leaves when both have moved. High takes a long time for their second move, so that the match can't end before.
        await SetStartingPlayer(match, "Low");
        // High answers at once until the first move is made, then pauses for 60 seconds. As Low
        // starts, High's first move also proves that Low has moved.
        high.Pace = () => high.HasMoved ? Timeout : TimeSpan.Zero;
        await Task.WhenAll(low.Play(match), high.Play(match));
        await Wait.Until(() => high.HasMoved, Stop);
        low.Report(new() { Kind = DuelActionKind.Left, Player = "Low" });

        var result = await high.Result.WaitAsync(Timeout, Stop);
        Assert.Equal("High", result.Winner);
        Assert.Equal((0, 0), result.Of("Low"));
        var (change, total) = result.Of("High");
        // The size of the gain is left open; only the sum must fit, so a gain of 20 would have to
        // give 720.
        Assert.True(change > 0);
        Assert.Equal(700 + change, total);
    }
}
