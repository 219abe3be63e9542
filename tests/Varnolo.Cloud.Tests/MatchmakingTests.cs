/*
 * Checks pairing, voided matches, rooms, rematches and bans against a clock that the tests move by
 * hand, so limits can be tested without waiting. Many tests act through two clients, _cloud and
 * _stranger: Search enters the queue and returns a match ID or null, and TryVoid tries to end a
 * match that hasn't begun. Others create a CloudDatabase with the same clock and act on it
 * directly as a given player. Work on waiting players and old entries, such as
 * MatchQueue.PairWaiting and Housekeeping.Sweep, is started explicitly, after the clock has been
 * moved.
 */
using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

/// <summary>Tests how the cloud pairs players, and who can't search for a while after leaving a match.</summary>
public sealed class MatchmakingTests : TimedMatchTests
{
    /// <summary>The player may be offline when they cancel, so the cloud may learn of it late.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Cancelling_before_both_players_arrive_has_no_penalty(bool isLate)
    {
        // The order matters: Ada only starts to wait, and Eve's search then finds her. This makes
        // Ada player 1 and gives Eve the ID of the match.
        await Search(_cloud, "Ada");
        var match = (await Search(_stranger, "Eve"))!;
        if (isLate)
        {
            // Ada has arrived and waited five seconds for Eve, which is enough to void the match
            // without leaving it. Eve's cancellation then reaches a match that is already void,
            // and must still succeed.
            _clock.Now += TimeSpan.FromSeconds(5);
            await _cloud.Documents.Update(DuelDocument.GetPath(match), new { player1Present = true });
            Assert.True(await TryVoid(_cloud, "Ada", match, isLeaving: false));
        }
        Assert.True(await TryVoid(_stranger, "Eve", match, isLeaving: true));
        await Search(_cloud, "Ada");
        // If cancelling had led to a ban, this search would return null, as it does in the next
        // test.
        Assert.NotNull(await Search(_stranger, "Eve"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Not_joining_a_match_voids_it_and_bans_the_player_briefly(bool leaves)
    {
        await Search(_cloud, "Ada");
        if (leaves)
        {
            // The first time, leaving is excused.
            await TryVoid(_stranger, "Eve", (await Search(_stranger, "Eve"))!, isLeaving: true);
            await Search(_cloud, "Ada");
        }
        var match = (await Search(_stranger, "Eve"))!;
        await _cloud.Documents.Update(DuelDocument.GetPath(match), new { player1Present = true });
        // No time has passed since Ada arrived, so she can't claim yet that Eve is missing.
        Assert.False(await TryVoid(_cloud, "Ada", match, isLeaving: false));
        if (!leaves) _clock.Now += TimeSpan.FromSeconds(5);
        // Eve never marked herself as present, so she can't blame a missing opponent, even after
        // five seconds. It takes Ada's claim or Eve's own leaving to void the match.
        Assert.False(await TryVoid(_stranger, "Eve", match, isLeaving: false));
        if (leaves) Assert.True(await TryVoid(_stranger, "Eve", match, isLeaving: true));
        else Assert.True(await TryVoid(_cloud, "Ada", match, isLeaving: false));
        Assert.True((await ReadResult(match))!.IsVoid);
        // A void match takes no more actions, so even the very first move is refused.
        var sow = DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Sow, Player = "Ada" });
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_cloud.Documents.Write([sow], Stop)));

        // The ban applies to the account, so another name doesn't help.
        foreach (var name in (string[])["Eve", "Eva"]) Assert.Null(await Search(_stranger, name));
        Assert.Null(await Search(_cloud, "Ada"));
        await PassTime(5);
        // Runs the pass over waiting players by hand, to show that it respects the ban just like a
        // new search does.
        await _database.Run(MatchQueue.PairWaiting);
        Assert.Null(await FindMatch(_cloud, "Ada"));
        // Together with the 5 seconds above this makes 60, the length of a first ban, so Eve can
        // be paired again.
        await PassTime(55);
        await Search(_cloud, "Ada");
        Assert.NotNull(await Search(_stranger, "Eve"));
    }

    [Fact]
    public async Task Players_who_never_move_are_banned_for_longer_each_time()
    {
        using var server = new CloudDatabase(Path.Combine(_folder, "cloud.db"), _clock, isShared: true);
        foreach (var account in (string[])["Ada", "Bo", "Eve"])
            await server.Run(session => session.Execute("INSERT INTO accounts (id, secret) VALUES ($0, $1)", account, new byte[1]));
        var banMinutes = new List<double>();
        for (var i = 0; i < 3; i++)
        {
            // Eve has the first turn but never uses it. Ada reports her as gone after 10 + 40 = 50
            // seconds.
            var match = await BeginAgainstEve(startingPlayer: "Eve");
            await PassTime(10);
            // Searching again doesn't get Eve out of the running match: she still has the same
            // one, although Bo is waiting.
            Assert.Equal(match, await Pair("Bo", "Eve"));
            // Bo has to leave the queue, or he could be paired in the next round instead of Ada.
            await Write("Bo", DocumentWrite.Delete(CloudPath.Of("match_queue", "Bo")));
            await PassTime(40);
            await Write("Ada", DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Left, Player = "Eve" }));
            await WaitOutBan();
        }
        // Leaving before the opponent's first turn is punished, too.
        var secondLast = await BeginAgainstEve(startingPlayer: "Ada");
        await Write("Eve", DuelDocument.CreateActionWrite(secondLast, "Eve", 0, new() { Kind = DuelActionKind.Left, Player = "Eve" }));
        await WaitOutBan();
        // Claiming not to have seen the match doesn't avoid a ban either.
        var last = await BeginAgainstEve(startingPlayer: "Ada");
        Assert.True(await server.Run(session => MatchCoordinator.TryVoid(session, last, "Eve", VoidReason.LeavingUnseen)));
        await WaitOutBan();
        // Each ban is twice as long as the last, whichever way Eve avoided playing. Waiting out a
        // ban doesn't reset the count.
        Assert.Equal([1, 2, 4, 8, 16], banMinutes);

        async Task WaitOutBan()
        {
            // The length is read right after the ban began, before the clock moves. A ban of 4
            // minutes, for example, adds 4 to the list and then lets 240 seconds pass, so Eve can
            // search again in the next round.
            banMinutes.Add(await server.Run(session => (MatchmakingPauses.FindEnd(session, "Eve") - session.Now.ToDateTime()).TotalMinutes));
            await PassTime((int)(banMinutes[^1] * 60));
        }

        async Task<string> BeginAgainstEve(string startingPlayer)
        {
            var match = (await Pair("Ada", "Eve"))!;
            await Write("Ada", DuelDocument.CreatePresenceWrite(match, isFirst: true));
            await Write("Eve", DuelDocument.CreatePresenceWrite(match, isFirst: false));
            // Overwrites the starting player once both have arrived, so that the test decides who
            // has to move first.
            await Change(match, FirestoreConstants.StartingPlayerIdFieldName, startingPlayer);
            return match;
        }

        // Goes through Access as the given player instead of writing to the DocumentTable
        // directly, so the write is handled as that player's own.
        Task<bool> Write(string player, DocumentWrite write) => server.Run(session => new Access(session, player).TryWrite([], [write]));

        // Lets both players search, and returns the match that the second one has then.
        async Task<string?> Pair(string first, string second)
        {
            foreach (var player in (string[])[first, second])
                await Write(player, DocumentWrite.Set(CloudPath.Of("match_queue", player), new Dictionary<string, object?> { ["room_code"] = "" }));
            return await server.Run(session =>
                new DocumentTable(session).Read(CloudPath.Of("player_matches", second)).TryGet<string>("Match.id", out var id) ? id : null);
        }
    }

    [Theory]
    [InlineData("Eve", false, true)]
    [InlineData("Ada", false, false)]
    [InlineData("Ada", true, true)]
    public async Task Leaving_without_a_move_is_only_excused_if_the_opponent_never_began(string starter, bool hasOpponentMoved, bool isBanned)
    {
        using var server = new CloudDatabase(null, _clock, isShared: true);
        // Slots 6 and 13 are the stores. Ada's move from slot 2 drops its four stones into 3, 4, 5
        // and 6.
        int[] board = [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        var terms = new DuelTerms { MatchId = "match", Player1 = "Ada", Player2 = "Eve", StartingPlayer = starter, Board = board, AfterDraw = board };
        await server.Run(session =>
        {
            // Opens the match from fixed terms instead of pairing the players, so the board and
            // the starting player are known. Both are then marked as present, because this is
            // about leaving a match after arriving.
            MatchCoordinator.Open(session, terms, isFriendMatch: false, room: null, trophies1: 0, trophies2: 0);
            foreach (var player in terms.Players) new DocumentTable(session).Write(DuelDocument.CreatePresenceWrite(terms, player));
            return true;
        });
        for (var i = 0; i < 3; i++)
        {
            // Lets 15 seconds pass in three steps with a heartbeat before each, so there is no gap
            // of more than 5 seconds between beats.
            await server.Run(Heartbeat.Beat);
            _clock.Now += TimeSpan.FromSeconds(5);
        }
        // The last stone ends in the store, so it's still Ada's turn when Eve leaves.
        var sow = new DuelAction { Kind = DuelActionKind.Sow, Player = "Ada", Slot = 2 };
        if (hasOpponentMoved) Assert.Equal(Verdict.Accepted, await Act(match => match.Submit("Ada", 0, sow)));
        Assert.Equal(Verdict.Accepted, await Act(static match => match.Leave("Eve")));
        // Leaving is accepted in all three cases, and only the ban differs. A player without a
        // current ban has an end that isn't later than now.
        Assert.Equal(isBanned, await server.Run(static session => MatchmakingPauses.FindEnd(session, "Eve") > session.Now.ToDateTime()));

        // Loads the match anew for each action, so Leave sees the move that Submit has stored.
        Task<Verdict> Act(Func<CloudMatch, Verdict> act) =>
            server.Run(session => act(CloudMatch.Of(session, new DocumentTable(session).Read(DuelDocument.GetPath(terms.MatchId)))));
    }

    [Fact]
    public async Task Bans_recorded_while_the_clock_was_ahead_are_ignored()
    {
        Assert.Equal(1, await BeginBan());
        _clock.Now -= TimeSpan.FromDays(1);
        // Seen from a day earlier, the old ban would last another 1440 + 1 = 1441 minutes. A
        // negative value shows that it's ignored.
        Assert.True(await GetMinutesLeft() < 0);
        // The ignored record doesn't get in the way of a new ban, which lasts one minute from the
        // earlier time.
        Assert.Equal(1, await BeginBan());

        async Task<double> BeginBan()
        {
            await _database.Run(static session =>
            {
                MatchmakingBans.BeginShort(session, "Eve");
                return true;
            });
            return await GetMinutesLeft();
        }

        Task<double> GetMinutesLeft() => _database.Run(static session => (MatchmakingPauses.FindEnd(session, "Eve") - session.Now.ToDateTime()).TotalMinutes);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public async Task A_room_reopens_if_the_friend_leaves_but_closes_if_the_owner_does(bool friendLeavesFirst, bool friendReturns)
    {
        await _cloud.Account.SignInAnonymously(Stop);
        var code = (string)(await Call("createPwFMatchQueueEntry", new { playerID = "Ada", playerLevel = 3 }))["roomID"]!;
        // Bo enters Ada's room and leaves again, so Ada waits for another friend.
        var abandoned = (await Search(_stranger, "Bo", code))!;
        Assert.True(await TryVoid(_stranger, "Bo", abandoned, isLeaving: true));
        Assert.Null(await FindMatch(_cloud, "Ada"));

        // Bo returns, but this time Ada leaves, and nobody can enter the room any more.
        var match = await Search(_stranger, "Bo", code);
        Assert.Equal(match, await FindMatch(_cloud, "Ada"));
        // In these cases the match is already void when Ada leaves it. Her leaving must close the
        // room nevertheless, even if Bo has got a newer match from it by then.
        if (friendLeavesFirst) await TryVoid(_stranger, "Bo", match!, isLeaving: true);
        var next = friendReturns ? await Search(_stranger, "Bo", code) : null;
        Assert.True(await TryVoid(_cloud, "Ada", match!, isLeaving: true));
        // Bo leaves after Ada here, so this must not reopen the room as his leaving did at the
        // start.
        if (next != null) await TryVoid(_stranger, "Bo", next, isLeaving: true);
        Assert.Equal(CloudError.NotFound, await CloudTests.Refusal(Search(_stranger, "Bo", code)));
    }

    [Fact]
    public async Task Declining_a_rematch_is_final()
    {
        var matchPath = DuelDocument.GetPath(await Begin());
        Assert.True(await Answer(wantsRematch: true));
        Assert.False(await Answer(wantsRematch: true));
        // An acceptance can still be withdrawn, but after that neither answer changes anything.
        Assert.True(await Answer(wantsRematch: false));
        Assert.False(await Answer(wantsRematch: true));
        Assert.False(await Answer(wantsRematch: false));

        // Returns whether the answer has changed the match.
        async Task<bool> Answer(bool wantsRematch)
        {
            // An ignored answer doesn't raise an error, so the version has to tell whether the
            // document has changed.
            var versionBefore = (await _cloud.Documents.Read(matchPath, Stop)).Version;
            await _cloud.Documents.Update(matchPath, new { player1Rematch = wantsRematch });
            return (await _cloud.Documents.Read(matchPath, Stop)).Version != versionBefore;
        }
    }

    [Fact]
    public async Task Only_the_previous_opponent_can_accept_a_rematch()
    {
        var match = await Begin();
        await Leave(match, "Bo");
        // The ID of the last match serves as the room code. Eve tries before Bo does, so she is
        // refused while Ada is still waiting there.
        Assert.Null(await Search(_cloud, "Ada", match));
        Assert.Equal(CloudError.NotFound, await CloudTests.Refusal(Search(_stranger, "Eve", match)));
        Assert.NotNull(await Search(_cloud, "Bo", match));
    }

    [Fact]
    public async Task Matchmaking_picks_the_closest_opponent_by_stored_trophies_not_claimed_ones()
    {
        await _cloud.Account.SignInAnonymously(Stop);
        async Task<string?> Enter(string player, int trophies, object entry)
        {
            // The save has to come first, because entering the queue can pair the player at once,
            // and the stored trophies must be known by then.
            await _cloud.Documents.Set(CloudPath.Of("user_saves", player), new { multiplayerProfile = new { Name = player, Trophies = trophies } });
            await _cloud.Documents.Set(CloudPath.Of("match_queue", player), entry);
            return await FindOpponent(player);
        }
        async Task<string?> FindOpponent(string player) =>
            (await _cloud.Documents.Read(CloudPath.Of("player_matches", player), Stop)).TryGet<string>("Match.opponentId", out var opponent) ? opponent : null;

        // Nobody has a similar rank, so all of them wait, whatever trophies they claim.
        Assert.Null(await Enter("High", 780, new { room_code = "" }));
        Assert.Null(await Enter("Low", 0, new { room_code = "", trophies = 99999 }));
        Assert.Null(await Enter("Middle", 500, new { room_code = "", trophies = 0 }));
        _clock.Now += TimeSpan.FromSeconds(3);
        // After three seconds, larger gaps are accepted. High and Middle are 280 trophies apart,
        // Middle and Low 500, so High gets Middle and Low stays alone.
        await _database.Run(MatchQueue.PairWaiting);
        Assert.Equal("Middle", await FindOpponent("High"));
        Assert.Null(await FindOpponent("Low"));
        // A gap of 60 is small enough to be paired at once, without another pass over the queue.
        Assert.Equal("Low", await Enter("Beginner", 60, new { room_code = "" }));

        (await _cloud.Documents.Read(CloudPath.Of("player_matches", "Low"), Stop)).TryGet<string>("Match.id", out var id);
        var match = await _cloud.Documents.Read(DuelDocument.GetPath(id), Stop);
        // Low waited first and is therefore player 1. The match holds its stored 0 trophies, not
        // the 99999 that it claimed.
        Assert.Equal([0L, 60L], [match.Fields!["trophies1"], match.Fields["trophies2"]]);
    }

    [Fact]
    public async Task A_room_is_deleted_once_its_owner_is_gone()
    {
        await _cloud.Account.SignInAnonymously(Stop);
        await Call("createPwFMatchQueueEntry", new { playerID = "Ada", playerLevel = 1 });
        var isWaiting = new List<bool>();
        for (var i = 0; i < 2; i++)
        {
            // The entry outlives the first 100 seconds but not 200, so the two sweeps check both
            // sides of the time limit.
            await PassTime(100);
            await Housekeeping.Sweep(_database);
            isWaiting.Add((await _cloud.Documents.Read(CloudPath.Of("match_queue", "Ada"), Stop)).Exists);
        }
        Assert.Equal([true, false], isWaiting);
    }
}
