/*
 * Plays matches between Ada and Bo (or Eve) against the cloud's database with a clock that the
 * tests set. A typical test begins a match, submits moves or presence as document writes, lets
 * time pass, and has a player's report or `Housekeeping.Sweep` settle it before reading the
 * result. Time moves in two ways: `PassTime` stands for time in which the cloud is running, while
 * a jump of `_clock.Now` can stand for an outage or a wrong clock. Many tests run under both the
 * current and the older board's rules, which name and store moves differently.
 */
using Varnolo.Match.Duels;
using Varnolo.Match.Older;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;

namespace Varnolo.Tests.Online;

/// <summary>Tests how the cloud referees a match, and what happens if a player leaves or stops responding.</summary>
public sealed class MatchCoordinatorTests : TimedMatchTests
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_match_that_one_player_never_joined_is_void(bool hasEveJoined)
    {
        // The two players use separate clients here, so each write comes from the player it
        // concerns.
        await Search(_cloud, "Ada");
        var match = (await Search(_stranger, "Eve"))!;
        // Fixing who starts makes it Ada's turn in both cases, whoever the search had picked.
        await Change(match, FirestoreConstants.StartingPlayerIdFieldName, "Ada");
        // Exactly one player is marked present: Eve, the second player, or else Ada, the first.
        await (hasEveJoined ? _stranger : _cloud).Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst: !hasEveJoined)], Stop);
        await PassTime(50);
        var claim = DuelDocument.CreateActionWrite(match, "Eve", 0, new() { Kind = DuelActionKind.Left, Player = "Ada" });
        // Eve can't win by claiming that Ada left, whether it was Ada or Eve herself who never
        // joined.
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_stranger.Documents.Write([claim], Stop)));
        // Eve leaving again doesn't settle the match either. It stays without a result until the
        // sweep below, 70 after the one player joined.
        if (hasEveJoined) await _stranger.Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst: false, isPresent: false)], Stop);
        Assert.Null(await ReadResult(match));
        await PassTime(20);
        await Housekeeping.Sweep(_database);
        Assert.True((await ReadResult(match))!.IsVoid);
    }

    [Fact]
    public async Task Repeated_wins_against_the_same_account_soon_stop_earning_trophies()
    {
        // Collects Ada's trophy change for five wins in a row, then for one a day later. The sixth
        // match is only checked with PaysForWin and not added, so the last entry belongs to the
        // seventh.
        var changes = new List<int>();
        // The opponent takes a new name for each match, but the account stays the same.
        for (var i = 0; i < 5; i++) changes.Add((await Leave(await Begin(opponent: $"Bo{i}"), $"Bo{i}"))!.Of("Ada").Change);
        var lastMatchId = await Begin();
        // Read before the match ends: the document can already tell that a win won't pay.
        var match = await _cloud.Documents.Read(DuelDocument.GetPath(lastMatchId), Stop);
        Assert.False(DuelDocument.PaysForWin(match, DuelDocument.ReadTerms(match), "Ada"));
        await Leave(lastMatchId, "Bo");
        // After a day, wins against the same account earn trophies again.
        _clock.Now += TimeSpan.FromDays(1);
        changes.Add((await Leave(await Begin(), "Bo"))!.Of("Ada").Change);
        Assert.Equal([true, true, true, false, false, true], changes.Select(static change => change > 0));
    }

    [Fact]
    public async Task A_player_silent_on_their_turn_loses_unless_the_cloud_was_down()
    {
        var match = await Begin();
        // Ada has the first turn. Her silence isn't long enough yet, so Bo's report has no effect.
        await PassTime(40);
        Assert.Null(await ReportSilence(match, "Ada", reporter: "Bo"));
        // The cloud was down, so nobody could play for a minute.
        _clock.Now += TimeSpan.FromSeconds(60);
        // The heartbeat runs right after the gap, before more time passes, so that the cloud can
        // notice the outage.
        await _database.Run(Heartbeat.Beat);
        // Counted without a break, Ada's silence would now be 40 + 60 + 30 = 130. The report still
        // fails, because her time starts anew after the outage; 10 more are enough.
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
        // The table is stored before the match begins, because the terms are read back from the
        // match's own document. In the second case, the older board keeps its fixed winning lead
        // but takes the turn time. In the last, a time of 0 also discards the valid target of 40.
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
        // Ada's turn now seems to have begun almost two hours in the future. Comparing plain clock
        // times would protect her for that long, yet 10 + 10 + 40 of passed time must be enough
        // for her to lose.
        _clock.Now -= TimeSpan.FromHours(2);
        await PassTime(10);
        Assert.Null(await ReportSilence(match, "Ada", reporter: "Bo"));
        await PassTime(40);
        Assert.Equal("Bo", (await ReportSilence(match, "Ada", reporter: "Bo"))?.Winner);
    }

    /// <summary>
    /// One case uses a powerup with a made-up name, the other a slot outside the six pits, 0 to 5,
    /// of a player's side.
    /// </summary>
    [Theory]
    [InlineData(0, "boost_of_my_own")]
    [InlineData(9, null)]
    public async Task Cheating_on_the_older_board_loses_the_match(int slot, string? powerup)
    {
        var match = await Begin(DuelTerms.OlderBoardRules);
        // The move must not reach the record, and the attempt itself ends the match in Bo's favor.
        Assert.False(await TrySubmitOnOlderBoard(match, new("Ada", slot, powerup)));
        await AssertHasLost(match, "Ada");
    }

    [Fact]
    public async Task Falling_silent_on_the_older_board_loses_the_match()
    {
        var match = await Begin(DuelTerms.OlderBoardRules);
        // The last stone ends in a pit, so it's Bo's turn after this move. Submitting it again does no harm.
        await Change(match, DuelDocument.Board, new[] { 4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0 });
        // Both calls derive the same hash from the match's terms, so the second writes to the same
        // document again. It must neither count as another move nor as cheating.
        for (var i = 0; i < 2; i++) Assert.True(await TrySubmitOnOlderBoard(match, new("Ada", 0)));
        // Bo's turn has only just begun, so Ada can't report him yet.
        Assert.Null(await ReportSilence(match, "Bo", reporter: "Ada"));
        await PassTime(60);
        Assert.Equal("Ada", (await ReportSilence(match, "Bo", reporter: "Ada"))?.Winner);
        await AssertHasLost(match, "Bo");
    }

    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task A_match_with_a_damaged_record_is_void(int rules)
    {
        var match = await Begin(rules);
        await _database.Run(session =>
        {
            // Moves are stored as JSON, which "?" is not. Writing through DocumentTable puts it
            // directly into the record, without submitting it as a player's move.
            var damagedAction = new Dictionary<string, object?> { ["moveData"] = "?" };
            new DocumentTable(session).Write(DocumentWrite.Set(DuelDocument.GetRecordPath(match).Child("000"), damagedAction));
            return true;
        });
        // After this much silence, Ada could expect to win. Since the record can't be replayed,
        // the match has no winner instead.
        await PassTime(60);
        Assert.True((await ReportSilence(match, "Bo", reporter: "Ada"))?.IsVoid);

        // The damaged record must not stop the cleanup, which deletes a match's moves about a day
        // after it ended.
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
        // Doubling the number gives rules that the cloud doesn't know, as if it had been replaced
        // during the match. Ada leaving would normally give Bo the win.
        await Change(match, DuelDocument.Rules, rules * 2);
        Assert.True((await Leave(match, "Ada"))?.IsVoid);
        // A search with such rules is refused right away, so no new match can start with them.
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(Search(_cloud, "Ada", rules: rules * 2)));
    }

    [Fact]
    public async Task An_abandoned_match_gets_a_winner_and_its_moves_are_deleted_later()
    {
        var match = await Begin();
        await SubmitFirstMove(match, slot: 0);
        // Nobody reports anything here. The sweep alone has to find the match and choose a winner,
        // since a move was made.
        await PassTime(780);
        await Housekeeping.Sweep(_database);
        Assert.NotNull((await ReadResult(match))!.Winner);
        // Another process found the match at the same time, but handles it only now.
        await _database.Run(session => MatchCleanup.Sweep(session, match));
        // Just one move was submitted, so the record has grown by one entry since. If the second
        // sweep had settled the match again and added another, there would be three.
        Assert.Equal(2, await _cloud.Documents.Count(new(DuelDocument.GetRecordPath(match)), Stop));
        // A day later, the moves are gone while the result remains readable.
        _clock.Now += TimeSpan.FromDays(1.1);
        await Housekeeping.Sweep(_database);
        Assert.Equal(0, await _cloud.Documents.Count(new(DuelDocument.GetRecordPath(match)), Stop));
        Assert.NotNull((await ReadResult(match))!.Winner);

        // A machine that was asleep in the meantime tries to continue the match.
        var sow = DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Sow, Player = "Ada" });
        // With the record deleted, action 0 is free again. The move must be refused because the
        // match is over, not because its place is taken.
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_cloud.Documents.Write([sow], Stop)));
        // An ended match can't be voided afterwards, but the write below, which marks Ada as
        // absent, is still accepted.
        Assert.False(await TryVoid(_cloud, "Ada", match, isLeaving: true));
        Assert.Null(await CloudTests.Refusal(_cloud.Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst: true, isPresent: false)], Stop)));

        // The result is kept until both players have read it.
        var isKept = new List<bool>();
        // Deleting a player's entry in player_matches tells the cloud that they have read the
        // result. After Ada's, the match survives 30 days and a sweep; after Bo's, it is removed.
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
        // One client searches for both players, so it can act for whichever of them starts.
        await Search(_cloud, "Ada");
        var match = (await Search(_cloud, "Bo"))!;
        // One more stone wins the match.
        await Change(match, DuelDocument.Board, new[] { 1, 0, 0, 0, 0, 1, 24, 1, 0, 0, 0, 0, 1, 24 });
        (await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop)).TryGet<string>(FirestoreConstants.StartingPlayerIdFieldName, out var starter);
        // Slot 5 holds one stone, which lands in the store and raises it from 24 to 25. The board
        // is the same on both sides, so this move wins for either starter.
        var winning = DuelDocument.CreateActionWrite(match, starter!, 0, new() { Kind = DuelActionKind.Sow, Player = starter!, Slot = 5 });
        // Neither player has joined yet, so the same write that succeeds below is refused here.
        Assert.Equal(CloudError.FailedPrecondition, await CloudTests.Refusal(_cloud.Documents.Write([winning], Stop)));
        foreach (var isFirst in (bool[])[true, false]) await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(match, isFirst)], Stop);
        // Submitting the move again does no harm. The game does so if it didn't get the response.
        for (var i = 0; i < 2; i++) Assert.Null(await CloudTests.Refusal(_cloud.Documents.Write([winning], Stop)));
        // The winning move is accepted, but the opponent never had a turn, so nobody is given the
        // win.
        Assert.True((await ReadResult(match))!.IsVoid);
    }

    [Theory]
    [InlineData(DuelTerms.CurrentRules, false)]
    [InlineData(DuelTerms.CurrentRules, true)]
    [InlineData(DuelTerms.OlderBoardRules, false)]
    [InlineData(DuelTerms.OlderBoardRules, true)]
    public async Task Leaving_a_silent_opponent_wins_unless_the_player_was_away_too(int rules, bool wasAway)
    {
        // Ada has the first turn and stays silent. Bo first reports her, if he was away, and then
        // leaves himself.
        var match = await Begin(rules);
        await PassTime(50);
        // The default is the earliest possible DateTime, so Bo counts as connected all along.
        // Otherwise, he connects just now and can't have witnessed Ada's silence.
        var connectedSince = wasAway ? _clock.Now.UtcDateTime : default;
        if (wasAway) Assert.Equal(Verdict.Refused, await ReportLeaving(match, "Ada", connectedSince));
        // Bo reports his own leaving, which is accepted in both cases. If he was there all the
        // time, Ada's silence weighs more and he wins; if not, there is no winner.
        Assert.Equal(Verdict.Accepted, await ReportLeaving(match, "Bo", connectedSince));
        Assert.Equal(wasAway ? null : "Bo", (await ReadResult(match))!.Winner);
        // Bo isn't offered a rematch against a silent opponent.
        var endedMatch = await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop);
        // The ended match still records the silence, but only if Bo was there to see it.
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
        // The jump is an outage during Ada's first turn. She moves after 25 + 5 = 30.
        _clock.Now += TimeSpan.FromSeconds(25);
        await PassTime(5);
        // The last stone ends in the store, so Ada's turn continues.
        await SubmitFirstMove(match, slot: 2);
        // One second later than the move, so Bo's connection is certain to begin after it.
        var connectedSince = _clock.Now.UtcDateTime.AddSeconds(1);
        // Since the start, 25 + 5 + 25 = 55 have passed, but only 25 since Ada's move. Bo's report
        // is refused until 15 more have passed.
        await PassTime(25);
        Assert.Equal(Verdict.Refused, await ReportLeaving(match, "Ada", connectedSince));
        await PassTime(15);
        Assert.Equal(Verdict.Accepted, await ReportLeaving(match, "Ada", connectedSince));
    }

    [Theory]
    [InlineData(DuelTerms.CurrentRules)]
    [InlineData(DuelTerms.OlderBoardRules)]
    public async Task Players_can_void_a_match_as_unseen_only_before_their_first_move(int rules)
    {
        var match = await Begin(rules);
        // Leaving alone doesn't void a match, even before the first move. The player also has to
        // say that they never saw it.
        Assert.False(await TryVoid(_cloud, "Ada", match, isLeaving: true));
        await SubmitFirstMove(match, slot: 0);
        // Ada has moved, so she must have seen the match. Bo hasn't moved yet, so his claim is
        // believed.
        Assert.False(await LeaveUnseen("Ada"));
        Assert.True(await LeaveUnseen("Bo"));
        Assert.True((await ReadResult(match))!.IsVoid);

        // Calls the cloud's function directly, because the claim is sent as isUnseen along with
        // isLeaving.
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
        // No heartbeat runs after the jump, so Ada's leaving is the first thing to happen after
        // the outage. It would otherwise give Bo the win.
        _clock.Now += TimeSpan.FromMinutes(1);
        Assert.True((await Leave(match, "Ada"))?.IsVoid);
    }

    [Fact]
    public async Task A_match_in_which_nobody_moved_is_void()
    {
        var match = await Begin();
        // Unlike an abandoned match with a move in it, this one gets no winner.
        await PassTime(180);
        await Housekeeping.Sweep(_database);
        Assert.True((await ReadResult(match))!.IsVoid);
    }

    [Fact]
    public async Task Old_matches_are_cleaned_up_however_many_there_are()
    {
        // The recursive query counts from 1 to 1100 and adds the matches m1 to m1100, which have
        // no documents. A single sweep has to remove them all, so handling one limited batch would
        // not be enough.
        await _database.Run(static session =>
            session.Execute("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 1100) INSERT INTO matches SELECT 'm' || i, 0 FROM n"));
        await Housekeeping.Sweep(_database);
        Assert.Equal([0L], await _database.Run(static session => session.Query("SELECT count(*) FROM matches", static row => row.GetInt64(0))));
    }

    [Fact]
    public async Task Each_win_over_a_bot_counts_once_and_implausibly_frequent_wins_are_ignored()
    {
        // The wins are credited to Ada's account, so she signs in and gets a saved profile first.
        await _cloud.Account.SignInAnonymously(Stop);
        await _cloud.Documents.Set(CloudPath.Of("user_saves", "Ada"), new { multiplayerProfile = new { Name = "Ada" } });
        var trophies = 0L;
        // A player who was offline for a while may report several wins at once.
        var countedWins = "";
        // The second "a" repeats a match and doesn't count. The others do until five have counted,
        // so "f" is ignored: "a-bcde-".
        foreach (var match in "aabcdef") countedWins += await Win(match);
        // The 90 seconds make room for one more win: "g" counts and "h" doesn't.
        _clock.Now += TimeSpan.FromSeconds(90);
        foreach (var match in "gh") countedWins += await Win(match);
        // The cloud's clock was two hours ahead until now.
        _clock.Now -= TimeSpan.FromHours(2);
        // The earlier wins now lie two hours in the future. They must not block new ones until the
        // clock has caught up.
        countedWins += await Win('i');
        Assert.Equal("a-bcde-g-i", countedWins);

        async Task<char> Win(char match)
        {
            // The response holds the player's total, so a win has counted if the total has grown
            // since the last call. Calls must therefore run one after another.
            var before = trophies;
            trophies = (long)(await Call("settleBotDuel", new { playerId = "Ada", matchId = $"{match}", isWon = true, opponentTrophies = 0 }))["trophies"]!;
            return trophies > before ? match : '-';
        }
    }

    /// <summary>Submits the first move of a match.</summary>
    /// <returns>Whether the cloud has recorded it.</returns>
    private async Task<bool> TrySubmitOnOlderBoard(string match, BoardMove move)
    {
        // On the older board, a move is stored under the hash of the state it was made in. A fresh
        // board built from the terms gives the hash of the starting state, so this works for the
        // first move only.
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));
        var hash = new OlderDuelBoard(terms).State.GetHash();
        await _cloud.Documents.Set(DuelDocument.GetPath(match).Child("Ada").Child(hash), new { moveData = move.ToJson() });
        // The move was written below the player's own path. The cloud copies it to the record
        // under the same hash if it accepts it, so its presence there is the answer.
        return (await _cloud.Documents.Read(DuelDocument.GetRecordPath(match).Child(hash), Stop)).Exists;
    }

    private async Task AssertHasLost(string match, string player)
    {
        // The terms name both players, so the winner to expect can be derived from the loser.
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));
        Assert.Equal(terms.GetOpponent(player), (await ReadResult(match))!.Winner);
        // The loser can't rejoin the match. Otherwise, the opponent's game would continue.
        await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, player)], Stop);
        // The write above doesn't fail, but it must have no effect: the loser still counts as
        // absent.
        Assert.False(DuelDocument.IsPresent(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop), terms, player));
    }

    /// <summary>Reports in Bo's name that a player has left.</summary>
    private Task<Verdict> ReportLeaving(string match, string player, DateTime connectedSince) => _database.Run(session =>
    {
        // Must be set before Submit, which judges the report by how long the caller has been
        // connected. Working in a database session instead of through a client lets the test
        // choose that time and get the verdict itself.
        session.CallerConnectedSince = connectedSince;
        var document = new DocumentTable(session).Read(DuelDocument.GetPath(match));
        return CloudMatch.Of(session, document).Submit("Bo", 0, new() { Kind = DuelActionKind.Left, Player = player });
    });

    /// <summary>Makes Ada's first move, on either board.</summary>
    private async Task SubmitFirstMove(string match, int slot)
    {
        // The two boards identify an action differently: the older one by the hash of the starting
        // state, the current one by its number, 0 for the first. Ada must have the turn, and the
        // write throws if the cloud refuses the move.
        var terms = DuelDocument.ReadTerms(await _cloud.Documents.Read(DuelDocument.GetPath(match), Stop));
        var move = terms.IsForOlderBoard
            ? DuelDocument.CreateActionWrite(match, "Ada", new OlderDuelBoard(terms).State.GetHash(), new BoardMove("Ada", slot).ToJson())
            : DuelDocument.CreateActionWrite(match, "Ada", 0, new() { Kind = DuelActionKind.Sow, Player = "Ada", Slot = slot });
        await _cloud.Documents.Write([move], Stop);
    }
}
