using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

public sealed class MatchCoordinatorTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly TestClock _clock = new();
    private readonly CloudDatabase _database;
    private readonly EmbeddedCloud _cloud, _stranger;

    public MatchCoordinatorTests()
    {
        var file = Path.Combine(_folder, "cloud.db");
        _database = new(file, _clock);
        _cloud = new(file, null, clock: _clock);
        _stranger = new(file, null, clock: _clock);
    }

    private static CancellationToken Stop => TestContext.Current.CancellationToken;

    public void Dispose()
    {
        _cloud.Dispose();
        _stranger.Dispose();
        _database.Dispose();
        TestFolder.Delete(_folder);
    }

    /// <summary>Starts a match in which one account plays both sides, like two windows on the same machine. Ada has the first turn.</summary>
    private async Task<string> Begin(int rules = DuelTerms.CurrentRules, string opponent = "Bo")
    {
        await Search(_cloud, "Ada", rules: rules);
        var match = (await Search(_cloud, opponent, rules: rules))!;
        // The cloud chooses the starting player at random.
        await Change(match, FirestoreConstants.StartingPlayerIdFieldName, "Ada");
        foreach (var player in (string[])["player1", "player2"])
            await _cloud.Documents.Update(DuelDocument.GetPath(match), new Dictionary<string, object?> { [$"{player}Present"] = true });
        return match;
    }

    /// <returns>The match that the player finds immediately, or null.</returns>
    private static async Task<string?> Search(EmbeddedCloud cloud, string player, string code = "", int rules = DuelTerms.CurrentRules)
    {
        if (cloud.Account.CurrentUser == null) await cloud.Account.SignInAnonymously(Stop);
        await cloud.Documents.Delete(CloudPath.Of("player_matches", player));
        await cloud.Documents.Set(CloudPath.Of("match_queue", player), new { level = 1, room_code = code, rules });
        return await FindMatch(cloud, player);
    }

    private static async Task<string?> FindMatch(EmbeddedCloud cloud, string player) =>
        (await cloud.Documents.Read(CloudPath.Of("player_matches", player), Stop)).TryGet<string>("Match.id", out var id) ? id : null;

    private Task<IReadOnlyDictionary<string, object?>> Call(string function, object request) => Call(_cloud, function, request);

    private static async Task<IReadOnlyDictionary<string, object?>> Call(EmbeddedCloud cloud, string function, object request) =>
        (IReadOnlyDictionary<string, object?>)(await cloud.Functions.Call(
            FirebaseFunctionParameterConstants.Region, function, CloudValue.ToMap(request), Stop))!;

    private static async Task<bool> Void(EmbeddedCloud cloud, string player, string match, bool isLeaving) =>
        (bool)(await Call(cloud, "voidMatch", new { playerId = player, matchId = match, isLeaving }))["isVoid"]!;

    private Task<bool> Change(string match, string field, object value) => _database.Run(session =>
    {
        new DocumentTable(session).Write(DocumentWrite.Merge(DuelDocument.GetPath(match), new Dictionary<string, object?> { [field] = value }));
        return true;
    });

    private Task<DuelResult?> Leave(string match, string player) => SubmitLeaving(match, sender: player, leaver: player);

    /// <summary>Reports that a player has stopped responding. The cloud only believes it if their time is up.</summary>
    private Task<DuelResult?> ReportSilence(string match, string silentPlayer, string reporter) =>
        SubmitLeaving(match, sender: reporter, leaver: silentPlayer);

    /// <returns>The result of the match, or null if it continues.</returns>
    private async Task<DuelResult?> SubmitLeaving(string match, string sender, string leaver)
    {
        var leaving = DuelDocument.CreateActionWrite(match, sender, 0, new() { Kind = DuelActionKind.Left, Player = leaver });
        await CloudTests.Refusal(_cloud.Documents.Write([leaving], Stop));
        return await ReadResult(match);
    }

    private async Task<DuelResult?> ReadResult(string match) => DuelDocument.ReadResult(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));

    /// <summary>Lets time pass while the cloud is running.</summary>
    private async Task PassTime(int seconds)
    {
        for (; seconds > 0; seconds -= 5)
        {
            _clock.Now += TimeSpan.FromSeconds(5);
            await _database.Run(Heartbeat.Beat);
        }
    }

    /// <summary>The player may be offline when they cancel, so the cloud may learn of it late.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Cancelling_before_both_players_arrive_has_no_penalty(bool isLate)
    {
        await Search(_cloud, "Ada");
        var match = (await Search(_stranger, "Eve"))!;
        if (isLate)
        {
            _clock.Now += TimeSpan.FromSeconds(5);
            await _cloud.Documents.Update(DuelDocument.GetPath(match), new { player1Present = true });
            Assert.True(await Void(_cloud, "Ada", match, isLeaving: false));
        }
        Assert.True(await Void(_stranger, "Eve", match, isLeaving: true));
        await Search(_cloud, "Ada");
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
            await Void(_stranger, "Eve", (await Search(_stranger, "Eve"))!, isLeaving: true);
            await Search(_cloud, "Ada");
        }
        var match = (await Search(_stranger, "Eve"))!;
        await _cloud.Documents.Update(DuelDocument.GetPath(match), new { player1Present = true });
        Assert.False(await Void(_cloud, "Ada", match, isLeaving: false));
        if (!leaves) _clock.Now += TimeSpan.FromSeconds(5);
        Assert.False(await Void(_stranger, "Eve", match, isLeaving: false));
        Assert.True(await (leaves ? Void(_stranger, "Eve", match, isLeaving: true) : Void(_cloud, "Ada", match, isLeaving: false)));
        Assert.True((await ReadResult(match))!.IsVoid);
        var sow = DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Sow, Player = "Ada" });
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_cloud.Documents.Write([sow], Stop)));

        // The ban applies to the account, so another name doesn't help.
        foreach (var name in (string[])["Eve", "Eva"]) Assert.Null(await Search(_stranger, name));
        Assert.Null(await Search(_cloud, "Ada"));
        await PassTime(5);
        await _database.Run(MatchQueue.PairWaiting);
        Assert.Null(await FindMatch(_cloud, "Ada"));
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
            var match = await Begin("Eve");
            await PassTime(10);
            Assert.Equal(match, await Pair("Bo", "Eve"));
            await Write("Bo", DocumentWrite.Delete(CloudPath.Of("match_queue", "Bo")));
            await PassTime(40);
            await Write("Ada", DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Left, Player = "Eve" }));
            await WaitOutBan();
        }
        // Leaving before the opponent's first turn is punished, too.
        await Write("Eve", DuelDocument.CreateActionWrite(await Begin("Ada"), "Eve", 0, new() { Kind = DuelActionKind.Left, Player = "Eve" }));
        await WaitOutBan();
        // Claiming not to have seen the match doesn't avoid a ban either.
        var last = await Begin("Ada");
        Assert.True(await server.Run(session => MatchCoordinator.TryVoid(session, last, "Eve", isLeaving: true, isUnseen: true)));
        await WaitOutBan();
        Assert.Equal([1, 2, 4, 8, 16], banMinutes);

        async Task WaitOutBan()
        {
            banMinutes.Add(await server.Run(session => (MatchmakingBans.FindEnd(session, "Eve") - session.Now.ToDateTime()).TotalMinutes));
            await PassTime((int)(banMinutes[^1] * 60));
        }

        async Task<string> Begin(string starter)
        {
            var match = (await Pair("Ada", "Eve"))!;
            foreach (var (player, side) in ((string, string)[])[("Ada", "player1"), ("Eve", "player2")])
                await Write(player, DocumentWrite.Update(DuelDocument.GetPath(match), new Dictionary<string, object?> { [$"{side}Present"] = true }));
            await server.Run(session =>
            {
                var fields = new Dictionary<string, object?> { ["startingPlayer"] = starter };
                new DocumentTable(session).Write(DocumentWrite.Merge(DuelDocument.GetPath(match), fields));
                return true;
            });
            return match;
        }

        Task<bool> Write(string player, DocumentWrite write) => server.Run(session => new Access(session, player).TryWrite([], [write]));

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
        int[] board = [4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0];
        var terms = new DuelTerms { MatchId = "match", Player1 = "Ada", Player2 = "Eve", StartingPlayer = starter, Board = board, AfterDraw = board };
        await server.Run(session =>
        {
            MatchCoordinator.Open(session, terms, isFriendMatch: false, room: null, trophies1: 0, trophies2: 0);
            foreach (var player in terms.Players) new DocumentTable(session).Write(DuelDocument.CreatePresenceWrite(terms, player));
            return true;
        });
        for (var i = 0; i < 3; i++)
        {
            await server.Run(Heartbeat.Beat);
            _clock.Now += TimeSpan.FromSeconds(5);
        }
        // The last stone ends in the store, so it's still Ada's turn when Eve leaves.
        var sow = new DuelAction { Kind = DuelActionKind.Sow, Player = "Ada", Slot = 2 };
        if (hasOpponentMoved) Assert.Equal(Verdict.Accepted, await Act(match => match.Submit("Ada", 0, sow)));
        Assert.Equal(Verdict.Accepted, await Act(static match => match.Leave("Eve")));
        Assert.Equal(isBanned, await server.Run(static session => MatchmakingBans.FindEnd(session, "Eve") > session.Now.ToDateTime()));

        Task<Verdict> Act(Func<CloudMatch, Verdict> act) =>
            server.Run(session => act(CloudMatch.Of(session, new DocumentTable(session).Read(DuelDocument.GetPath(terms.MatchId)))));
    }

    [Fact]
    public async Task Bans_recorded_while_the_clock_was_ahead_are_ignored()
    {
        Assert.Equal(1, await BeginBan());
        _clock.Now -= TimeSpan.FromDays(1);
        Assert.True(await GetMinutesLeft() < 0);
        Assert.Equal(1, await BeginBan());

        async Task<double> BeginBan()
        {
            await _database.Run(static session =>
            {
                MatchmakingBans.Begin(session, "Eve", MatchmakingBans.BaseDuration);
                return true;
            });
            return await GetMinutesLeft();
        }

        Task<double> GetMinutesLeft() => _database.Run(static session => (MatchmakingBans.FindEnd(session, "Eve") - session.Now.ToDateTime()).TotalMinutes);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public async Task A_room_reopens_if_the_friend_leaves_but_closes_if_the_owner_does(bool friendLeavesFirst, bool friendReturns)
    {
        await _cloud.Account.SignInAnonymously(Stop);
        var code = (string)(await Call("createPwFMatchQueueEntry", new { playerID = "Ada", playerLevel = 3 }))["roomID"]!;
        Assert.True(await Void(_stranger, "Bo", (await Search(_stranger, "Bo", code))!, isLeaving: true));
        Assert.Null(await FindMatch(_cloud, "Ada"));
        var match = await Search(_stranger, "Bo", code);
        Assert.Equal(match, await FindMatch(_cloud, "Ada"));
        if (friendLeavesFirst) await Void(_stranger, "Bo", match!, isLeaving: true);
        var next = friendReturns ? await Search(_stranger, "Bo", code) : null;
        Assert.True(await Void(_cloud, "Ada", match!, isLeaving: true));
        if (next != null) await Void(_stranger, "Bo", next, isLeaving: true);
        Assert.Equal(CloudError.NotFound, await CloudTests.Refusal(Search(_stranger, "Bo", code)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_match_that_one_player_never_joined_is_void(bool hasEveJoined)
    {
        await Search(_cloud, "Ada");
        var match = (await Search(_stranger, "Eve"))!;
        await Change(match, FirestoreConstants.StartingPlayerIdFieldName, "Ada");
        await (hasEveJoined ? _stranger : _cloud).Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst: !hasEveJoined)], Stop);
        await PassTime(50);
        var claim = DuelDocument.CreateActionWrite(match, "Eve", 0, new() { Kind = DuelActionKind.Left, Player = "Ada" });
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_stranger.Documents.Write([claim], Stop)));
        if (hasEveJoined) await _stranger.Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst: false, isPresent: false)], Stop);
        Assert.Null(await ReadResult(match));
        await PassTime(20);
        await Housekeeping.Sweep(_database);
        Assert.True((await ReadResult(match))!.IsVoid);
    }

    [Fact]
    public async Task Declining_a_rematch_is_final()
    {
        var matchPath = DuelDocument.GetPath(await Begin());
        var versions = new List<long>();
        foreach (var isWanted in (bool[])[true, true, false, true, false])
        {
            await _cloud.Documents.Update(matchPath, new { player1Rematch = isWanted });
            versions.Add((await _cloud.Documents.Read(matchPath, Stop)).Version);
        }
        Assert.Equal(2, versions.Distinct().Count());
    }

    [Fact]
    public async Task Only_the_previous_opponent_can_accept_a_rematch()
    {
        var match = await Begin();
        await Leave(match, "Bo");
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
        await _database.Run(MatchQueue.PairWaiting);
        Assert.Equal("Middle", await FindOpponent("High"));
        Assert.Null(await FindOpponent("Low"));
        Assert.Equal("Low", await Enter("Beginner", 60, new { room_code = "" }));

        (await _cloud.Documents.Read(CloudPath.Of("player_matches", "Low"), Stop)).TryGet<string>("Match.id", out var id);
        var match = await _cloud.Documents.Read(DuelDocument.GetPath(id), Stop);
        Assert.Equal([0L, 60L], [match.Fields!["trophies1"], match.Fields["trophies2"]]);
    }

    [Fact]
    public async Task Repeated_wins_against_the_same_account_soon_stop_earning_trophies()
    {
        var changes = new List<int>();
        // The opponent takes a new name for each match, but the account stays the same.
        for (var i = 0; i < 5; i++) changes.Add((await Leave(await Begin(opponent: $"Bo{i}"), $"Bo{i}"))!.Of("Ada").Change);
        var lastMatchId = await Begin();
        var match = await _cloud.Documents.Read(DuelDocument.GetPath(lastMatchId), Stop);
        Assert.False(DuelDocument.ReadPays(match, DuelDocument.ReadTerms(match), "Ada"));
        await Leave(lastMatchId, "Bo");
        _clock.Now += TimeSpan.FromDays(1);
        changes.Add((await Leave(await Begin(), "Bo"))!.Of("Ada").Change);
        Assert.Equal([true, true, true, false, false, true], changes.Select(static change => change > 0));
    }

    [Fact]
    public async Task A_player_silent_on_their_turn_loses_unless_the_cloud_was_down()
    {
        var match = await Begin();
        await PassTime(40);
        Assert.Null(await ReportSilence(match, "Ada", reporter: "Bo"));
        // The cloud was down, so nobody could play for a minute.
        _clock.Now += TimeSpan.FromSeconds(60);
        await _database.Run(Heartbeat.Beat);
        await PassTime(30);
        Assert.Null(await ReportSilence(match, "Ada", reporter: "Bo"));
        await PassTime(10);
        Assert.Equal("Bo", (await ReportSilence(match, "Ada", reporter: "Bo"))?.Winner);
    }

    /// <summary>A table in which a number is missing or impossible is ignored.</summary>
    [Theory]
    [InlineData("""{"pvpDefaultWinTargetScore":40,"timePerRoundSeconds":12.5}""", DuelTerms.CurrentRules, 40, 12.5f)]
    [InlineData("""{"pvpDefaultWinTargetScore":40,"timePerRoundSeconds":12.5}""", DuelTerms.OlderBoardRules, BoardVerdict.WinningLead, 12.5f)]
    [InlineData("""{"gemsPerWin":3}""", DuelTerms.CurrentRules, DuelTerms.DefaultTargetScore, DuelTerms.DefaultTurnSeconds)]
    [InlineData("""{"pvpDefaultWinTargetScore":40,"timePerRoundSeconds":0}""", DuelTerms.CurrentRules, DuelTerms.DefaultTargetScore, DuelTerms.DefaultTurnSeconds)]
    public async Task Target_score_and_turn_time_come_from_the_remote_values(string table, int rules, int target, float seconds)
    {
        await _database.Run(session => session.Execute("INSERT INTO remote_values (key, text) VALUES ('general', $0)", table));
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(await Begin(rules)), Stop));
        Assert.Equal(target, terms.TargetScore);
        Assert.Equal(seconds, terms.TurnSeconds);
    }

    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task A_silent_player_loses_even_if_the_clouds_clock_is_set_back(int rules)
    {
        var match = await Begin(rules);
        await PassTime(10);
        _clock.Now -= TimeSpan.FromHours(2);
        await PassTime(10);
        Assert.Null(await ReportSilence(match, "Ada", reporter: "Bo"));
        await PassTime(40);
        Assert.Equal("Bo", (await ReportSilence(match, "Ada", reporter: "Bo"))?.Winner);
    }

    [Theory]
    [InlineData(0, "boost_of_my_own")]
    [InlineData(9, null)]
    public async Task Cheating_on_the_older_board_loses_the_match(int slot, string? powerup)
    {
        var match = await Begin(DuelTerms.OlderBoardRules);
        Assert.False(await TrySubmitOnOlderBoard(match, new("Ada", slot, powerup)));
        await AssertHasLost(match, "Ada");
    }

    [Fact]
    public async Task Falling_silent_on_the_older_board_loses_the_match()
    {
        var match = await Begin(DuelTerms.OlderBoardRules);
        // The last stone ends in a pit, so it's Bo's turn after this move. Submitting it again does no harm.
        await Change(match, DuelDocument.Board, new[] { 4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0 });
        for (var i = 0; i < 2; i++) Assert.True(await TrySubmitOnOlderBoard(match, new("Ada", 0)));
        Assert.Null(await ReportSilence(match, "Bo", reporter: "Ada"));
        await PassTime(60);
        Assert.Equal("Ada", (await ReportSilence(match, "Bo", reporter: "Ada"))?.Winner);
        await AssertHasLost(match, "Bo");
    }

    /// <summary>Submits the first move of a match.</summary>
    /// <returns>Whether the cloud has recorded it.</returns>
    private async Task<bool> TrySubmitOnOlderBoard(string match, BoardMove move)
    {
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));
        var hash = new OlderDuelBoard(terms).State.GetHash();
        await _cloud.Documents.Set(DuelDocument.GetPath(match).Child("Ada").Child(hash), new { moveData = move.ToJson() });
        return (await _cloud.Documents.Read(DuelDocument.GetRecordPath(match).Child(hash), Stop)).Exists;
    }

    private async Task AssertHasLost(string match, string player)
    {
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));
        Assert.Equal(terms.GetOpponent(player), (await ReadResult(match))!.Winner);
        // The loser can't rejoin the match. Otherwise, the opponent's game would continue.
        await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, player)], Stop);
        Assert.False(DuelDocument.IsPresent(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop), terms, player));
    }

    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task A_match_with_a_damaged_record_is_void(int rules)
    {
        var match = await Begin(rules);
        await _database.Run(session =>
        {
            var damagedAction = new Dictionary<string, object?> { ["moveData"] = "?" };
            new DocumentTable(session).Write(DocumentWrite.Set(DuelDocument.GetRecordPath(match).Child("000"), damagedAction));
            return true;
        });
        await PassTime(60);
        Assert.True((await ReportSilence(match, "Bo", reporter: "Ada"))?.IsVoid);

        _clock.Now += TimeSpan.FromDays(1.1);
        await Housekeeping.Sweep(_database);
        Assert.Equal(0, await _cloud.Documents.Count(new(DuelDocument.GetRecordPath(match)), Stop));
    }

    /// <summary>Games may be older or newer than their cloud, which may be updated during a match.</summary>
    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task A_match_with_rules_unknown_to_the_cloud_is_void(int rules)
    {
        var match = await Begin(rules);
        await Change(match, DuelDocument.Rules, rules * 2);
        Assert.True((await Leave(match, "Ada"))?.IsVoid);
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(Search(_cloud, "Ada", rules: rules * 2)));
    }

    [Fact]
    public async Task An_abandoned_match_gets_a_winner_and_its_moves_are_deleted_later()
    {
        var match = await Begin();
        await SubmitFirstMove(match, slot: 0);
        await PassTime(780);
        await Housekeeping.Sweep(_database);
        Assert.NotNull((await ReadResult(match))!.Winner);
        // Another process found the match at the same time, but handles it only now.
        await _database.Run(session => MatchCleanup.Sweep(session, match));
        Assert.Equal(2, await _cloud.Documents.Count(new(DuelDocument.GetRecordPath(match)), Stop));
        _clock.Now += TimeSpan.FromDays(1.1);
        await Housekeeping.Sweep(_database);
        Assert.Equal(0, await _cloud.Documents.Count(new(DuelDocument.GetRecordPath(match)), Stop));
        Assert.NotNull((await ReadResult(match))!.Winner);

        // A machine that was asleep in the meantime tries to continue the match.
        var sow = DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Sow, Player = "Ada" });
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_cloud.Documents.Write([sow], Stop)));
        Assert.False(await Void(_cloud, "Ada", match, isLeaving: true));
        Assert.Null(await CloudTests.Refusal(_cloud.Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst: true, isPresent: false)], Stop)));

        // The result is kept until both players have read it.
        var isKept = new List<bool>();
        foreach (var player in (string[])["Ada", "Bo"])
        {
            await _cloud.Documents.Delete(CloudPath.Of("player_matches", player));
            _clock.Now += TimeSpan.FromDays(30);
            await Housekeeping.Sweep(_database);
            isKept.Add((await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop)).Exists);
        }
        Assert.Equal([true, false], isKept);
    }

    [Fact]
    public async Task The_first_move_requires_both_players_and_voids_the_match_if_it_wins()
    {
        await Search(_cloud, "Ada");
        var match = (await Search(_cloud, "Bo"))!;
        // One more stone wins the match.
        await Change(match, DuelDocument.Board, new[] { 1, 0, 0, 0, 0, 1, 24, 1, 0, 0, 0, 0, 1, 24 });
        (await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop)).TryGet<string>(FirestoreConstants.StartingPlayerIdFieldName, out var starter);
        var winning = DuelDocument.CreateActionWrite(match, starter!, 0, new() { Kind = DuelActionKind.Sow, Player = starter!, Slot = 5 });
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_cloud.Documents.Write([winning], Stop)));
        foreach (var isFirst in (bool[])[true, false]) await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst)], Stop);
        // Submitting the move again does no harm. The game does so if it didn't get the response.
        for (var i = 0; i < 2; i++) Assert.Null(await CloudTests.Refusal(_cloud.Documents.Write([winning], Stop)));
        Assert.True((await ReadResult(match))!.IsVoid);
    }

    [Theory]
    [InlineData(DuelTerms.CurrentRules, false)]
    [InlineData(DuelTerms.CurrentRules, true)]
    [InlineData(DuelTerms.OlderBoardRules, false)]
    [InlineData(DuelTerms.OlderBoardRules, true)]
    public async Task Leaving_a_silent_opponent_wins_unless_the_player_was_away_too(int rules, bool wasAway)
    {
        var match = await Begin(rules);
        await PassTime(50);
        var connectedSince = wasAway ? _clock.Now.UtcDateTime : default;
        if (wasAway) Assert.Equal(Verdict.Refused, await ReportLeaving(match, "Ada", connectedSince));
        Assert.Equal(Verdict.Accepted, await ReportLeaving(match, "Bo", connectedSince));
        Assert.Equal(wasAway ? null : "Bo", (await ReadResult(match))!.Winner);
        // Bo isn't offered a rematch against a silent opponent.
        var endedMatch = await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop);
        Assert.Equal(!wasAway, DuelDocument.HasFallenSilent(endedMatch, DuelDocument.ReadTerms(endedMatch), "Ada"));
    }

    /// <summary>The outage gave Ada a new turn. Bo only connects after her move, so he doesn't know that.</summary>
    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task Players_are_not_silent_before_their_own_time_is_up(int rules)
    {
        var match = await Begin(rules);
        await Change(match, DuelDocument.Board, new[] { 4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0 });
        _clock.Now += TimeSpan.FromSeconds(25);
        await PassTime(5);
        // The last stone ends in the store, so Ada's turn continues.
        await SubmitFirstMove(match, slot: 2);
        var connectedSince = _clock.Now.UtcDateTime.AddSeconds(1);
        await PassTime(25);
        Assert.Equal(Verdict.Refused, await ReportLeaving(match, "Ada", connectedSince));
        await PassTime(15);
        Assert.Equal(Verdict.Accepted, await ReportLeaving(match, "Ada", connectedSince));
    }

    /// <summary>Reports in Bo's name that a player has left.</summary>
    private Task<Verdict> ReportLeaving(string match, string player, DateTime connectedSince) => _database.Run(session =>
    {
        session.CallerConnectedSince = connectedSince;
        var document = new DocumentTable(session).Read(DuelDocument.GetPath(match));
        return CloudMatch.Of(session, document).Submit("Bo", 0, new() { Kind = DuelActionKind.Left, Player = player });
    });

    /// <summary>Makes Ada's first move, on either board.</summary>
    private async Task SubmitFirstMove(string match, int slot)
    {
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));
        var move = terms.IsForOlderBoard
            ? DuelDocument.CreateActionWrite(match, "Ada", new OlderDuelBoard(terms).State.GetHash(), new BoardMove("Ada", slot).ToJson())
            : DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Sow, Player = "Ada", Slot = slot });
        await _cloud.Documents.Write([move], Stop);
    }

    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task Players_can_void_a_match_as_unseen_only_before_their_first_move(int rules)
    {
        var match = await Begin(rules);
        Assert.False(await Void(_cloud, "Ada", match, isLeaving: true));
        await SubmitFirstMove(match, slot: 0);
        Assert.False(await LeaveUnseen("Ada"));
        Assert.True(await LeaveUnseen("Bo"));
        Assert.True((await ReadResult(match))!.IsVoid);

        async Task<bool> LeaveUnseen(string player) =>
            (bool)(await Call("voidMatch", new { playerId = player, matchId = match, isLeaving = true, isUnseen = true }))["isVoid"]!;
    }

    /// <summary>Both players may have left while the cloud was unavailable.</summary>
    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task Leaving_right_after_an_outage_does_not_lose_the_match(int rules)
    {
        var match = await Begin(rules);
        await PassTime(20);
        _clock.Now += TimeSpan.FromMinutes(1);
        Assert.True((await Leave(match, "Ada"))?.IsVoid);
    }

    [Fact]
    public async Task A_match_in_which_nobody_moved_is_void()
    {
        var match = await Begin();
        await PassTime(180);
        await Housekeeping.Sweep(_database);
        Assert.True((await ReadResult(match))!.IsVoid);
    }

    [Fact]
    public async Task Old_matches_are_cleaned_up_however_many_there_are()
    {
        await _database.Run(static session =>
            session.Execute("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1100) INSERT INTO matches SELECT 'm' || i, 0 FROM n"));
        await Housekeeping.Sweep(_database);
        Assert.Equal([0L], await _database.Run(static session => session.Query("SELECT count(*) FROM matches", static row => row.GetInt64(0))));
    }

    [Fact]
    public async Task A_room_is_deleted_once_its_owner_is_gone()
    {
        await _cloud.Account.SignInAnonymously(Stop);
        await Call("createPwFMatchQueueEntry", new { playerID = "Ada", playerLevel = 1 });
        var isWaiting = new List<bool>();
        for (var i = 0; i < 2; i++)
        {
            await PassTime(100);
            await Housekeeping.Sweep(_database);
            isWaiting.Add((await _cloud.Documents.Read(CloudPath.Of("match_queue", "Ada"), Stop)).Exists);
        }
        Assert.Equal([true, false], isWaiting);
    }

    [Fact]
    public async Task Each_win_over_a_bot_counts_once_and_implausibly_frequent_wins_are_ignored()
    {
        await _cloud.Account.SignInAnonymously(Stop);
        await _cloud.Documents.Set(CloudPath.Of("user_saves", "Ada"), new { multiplayerProfile = new { Name = "Ada" } });
        var trophies = 0L;
        // A player who was offline for a while may report several wins at once.
        var countedWins = "";
        foreach (var match in "aabcdef") countedWins += await Win(match);
        _clock.Now += TimeSpan.FromSeconds(90);
        foreach (var match in "gh") countedWins += await Win(match);
        // The cloud's clock was two hours ahead until now.
        _clock.Now -= TimeSpan.FromHours(2);
        countedWins += await Win('i');
        Assert.Equal("a-bcde-g-i", countedWins);

        async Task<char> Win(char match)
        {
            var before = trophies;
            trophies = (long)(await Call("settleBotDuel", new { playerId = "Ada", matchId = $"{match}", isWon = true, opponentTrophies = 0 }))["trophies"]!;
            return trophies > before ? match : '-';
        }
    }
}
