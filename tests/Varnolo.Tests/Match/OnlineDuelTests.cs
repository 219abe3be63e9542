using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Online.Ranks;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using OnlinePlayer = Varnolo.Tests.Online.OnlinePlayer;

namespace Varnolo.Tests.Match;

/// <summary>The whole game plays against somebody else in the same cloud.</summary>
public sealed class OnlineDuelTests : IDisposable
{
    /// <summary>Anybody may take the id that bots have.</summary>
    private const string OtherId = "Bot";

    /// <summary>The pit beside the store wins.</summary>
    private static readonly int[] BeforeTheLastMove = [1, 0, 0, 0, 0, 1, 24, 1, 0, 0, 0, 0, 1, 24];

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly OnlineOptions _options = OnlineOptions.Current;
    private readonly EmbeddedCloud _cloud;
    private readonly CloudDatabase _keeper;
    private readonly OnlinePlayer _other;
    private GameRun _run;
    private bool _isFound;
    private string? _lastMatch;

    public OnlineDuelTests()
    {
        var file = Path.Combine(_folder, "cloud.db");
        OnlineOptions.Current = new(CloudFile: file);
        _run = Start();
        _run.Host.Run(_run.Get<IGameStateService>().SaveImmediate);
        _keeper = new(file);
        _cloud = new(file, Path.Combine(_folder, "other.json"));
        _cloud.Account.SignInAnonymously(default).Wait();
        var card = new { multiplayerProfile = new { Name = "Bo", Trophies = 40 } };
        _cloud.Documents.Set(CloudPath.Of(FirestoreConstants.UserSavesCollectionName, OtherId), card).Wait();
        _other = new(_cloud.Documents, _cloud.Functions, OtherId, 3);
    }

    private bool IsInQueue => Read(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, _run.Player.PlayerId)).Exists;

    private static IServiceRegistry Board => ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;

    private static IVarnoloCoreService Core => Board.GetService<IVarnoloCoreService>()!;

    private IPvPService Duels => _run.Get<IPvPService>();

    private int Gems => _run.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID);

    private int Coins => _run.Get<IWalletDataProvider>().GetAmount(WalletConst.CoinID);

    [Fact]
    public void A_duel_ends_alike_on_both_sides_and_pays_what_the_cloud_has_booked()
    {
        var lives = _run.Get<Lives>().Count;
        Find(Search, _other.Enter());
        Assert.Equal("Bo", Duels.GetDuel().OpponentProfile!.Username);
        Launch();
        PlayToTheEnd(outageAfterMoves: 2);

        var settlement = _run.Get<DuelSettlement>();
        RunUntil(() => settlement.LastOutcome != null);
        var outcome = settlement.LastOutcome!;
        var result = Result;
        Assert.Equal((result.Winner == _run.Player.PlayerId, result.Of(_run.Player.PlayerId)), (outcome.IsWon, (outcome.Change, outcome.Total)));
        Assert.Equal((outcome.Total, outcome.IsWon ? lives : lives - 1), (_run.Player.Trophies, _run.Get<Lives>().Count));
        Assert.Equal(Seat.Turn(_other.Board!.Stones), Stones);
    }

    /// <summary>He may have gone to a friend's server since, which knows nothing of his trophies before he saves there.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_quits_the_game_in_a_duel_against_a_bot_has_lost_it(bool isElsewhere)
    {
        _run.Host.Run(() => _keeper.Run(session => new CardTable(session).Book(_run.Player.PlayerId, 30)));
        _run.Player.SetTrophies(30);
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isFound);
        Launch();
        var held = _run.Player.HeldDuelId;
        _run.Leave();

        if (isElsewhere) OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "elsewhere.db"));
        _run = Start();
        RunUntil(() => _run.Player.LastDuelId == held);
        Assert.Equal(20, _run.Player.Trophies);
    }

    /// <summary>A server lets bots lead up to the highest league, but not on in it.</summary>
    [Theory]
    [InlineData(1300, true)]
    [InlineData(1400, false)]
    public void Who_meets_a_bot_is_promised_the_trophies_that_a_server_books(int trophies, bool paysTrophies)
    {
        OnlineOptions.Current = OnlineOptions.Current with { Server = ServerAddress.Parse("http://127.0.0.1:1") };
        _run.Player.SetTrophies(trophies);
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isFound);
        Assert.Equal(paysTrophies, Duels.GetDuel().PaysTrophies);
    }

    [Fact]
    public void Several_duels_against_bots_wait_until_the_cloud_can_book_them()
    {
        _run.Host.Run(() => _keeper.Run(session => new CardTable(session).Book(_run.Player.PlayerId, 0)));
        foreach (var match in (string[])["first", "second"]) _run.Player.UnbookedDuels.Add(new(match, IsWon: true, OpponentTrophies: 0));
        _run.Host.Run(_run.Get<DuelSettlement>().FollowBook);
        Assert.Equal((60, 0), (_run.Player.Trophies, _run.Player.UnbookedDuels.Count));
    }

    /// <summary>
    /// Another cloud begins its book with what the player brings along, and there the duel stands already. The same one may have another
    /// address by then.
    /// </summary>
    [Theory]
    [InlineData(false, null)]
    [InlineData(true, null)]
    [InlineData(false, "elsewhere.db")]
    [InlineData(false, "./cloud.db")]
    public void What_was_won_against_a_bot_while_the_cloud_was_away_is_booked_once(bool quitsTheGame, string? nextCloud)
    {
        var settlement = _run.Get<DuelSettlement>();
        ShowCard();
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isFound);
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(Duels.GetDuel().OpponentProfile!.PlayerId, "He has enough"));
        if (quitsTheGame)
        {
            RunUntil(() => _run.Player.UnbookedDuels.Count > 0);
            _run.Leave();
            _run = Start();
            RunUntil(() => _run.Player.HeldDuelId == "");
            Assert.True(_run.Player.Trophies > 0);
            return;
        }
        RunUntil(() => settlement.LastOutcome != null);
        Assert.True(settlement.LastOutcome!.IsWon && _run.Player.Trophies > 0);

        var total = settlement.LastOutcome.Total;
        if (nextCloud != null)
        {
            _run.Leave();
            var file = Path.Combine(_folder, nextCloud);
            OnlineOptions.Current = new(CloudFile: file);
            _run = Start();
            using var elsewhere = new CloudDatabase(file);
            RunUntil(() => elsewhere.Run(session => new CardTable(session).FindTrophies(_run.Player.PlayerId)).Result != null);
        }
        _run.Get<CloudConditions>().IsOffline = false;
        _run.Host.Run(_run.Get<DuelSettlement>().FollowBook);
        Assert.Equal(total, _run.Player.Trophies);
        Assert.Equal(nextCloud == "elsewhere.db", _run.Player.UnbookedDuels.Count > 0);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(true, false, true)]
    public void A_victory_of_which_the_cloud_has_not_heard_waits_for_its_word(bool quitsTheGame, bool comesTooLate, bool startsOffline = false)
    {
        var (lives, coins) = (_run.Get<Lives>().Count, Coins);
        WinWithoutTheCloud();
        if (!quitsTheGame)
        {
            var patience = System.Diagnostics.Stopwatch.StartNew();
            RunUntil(() => patience.Elapsed.TotalSeconds > 5);
            Assert.Equal((null, coins), (_run.Get<DuelSettlement>().LastOutcome, Coins));
        }
        else _run.Leave();

        if (comesTooLate) EndMatch(winner: OtherId);
        if (quitsTheGame) _run = Start(startsOffline);
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => _run.Player.HeldDuelId == "");
        _run.Host.Run(_run.Get<DuelSettlement>().FollowBook);
        var result = DuelDocument.ReadResult(Read(DuelDocument.Of(_lastMatch!)))!;
        Assert.Equal(comesTooLate ? OtherId : _run.Player.PlayerId, result.Winner);
        var total = result.Of(_run.Player.PlayerId).Total;
        Assert.Equal(
            comesTooLate ? (total, lives - 1, coins) : (total, lives, coins + LeaguesConfig.GetCoinRewardForLeague(total)),
            (_run.Player.Trophies, _run.Get<Lives>().Count, Coins));
    }

    [Fact]
    public void Who_closes_the_game_while_the_stones_of_his_victory_still_roll_has_won_though_the_cloud_is_away()
    {
        MoveLastWithoutTheCloud(SowTheLast);
        _run.Dispose();
        _run = Start();
        RunUntil(() => _run.Player.HeldDuelId == "");
        Assert.Equal(_run.Player.PlayerId, DuelDocument.ReadResult(Read(DuelDocument.Of(_lastMatch!)))!.Winner);
    }

    /// <summary>Only a victory goes with him to another address.</summary>
    [Fact]
    public void Who_quits_after_a_move_that_has_not_won_while_the_cloud_is_away_has_lost_a_life_wherever_he_plays_next()
    {
        var lives = _run.Get<Lives>().Count;
        MoveLastWithoutTheCloud(() => Assert.True(TrySow(0)));
        _run.Dispose();
        OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "./cloud.db"));
        _run = Start();
        RunUntil(() => _run.Player.HeldDuelId == "");
        Assert.Equal((OtherId, lives - 1), (DuelDocument.ReadResult(Read(DuelDocument.Of(_lastMatch!)))?.Winner, _run.Get<Lives>().Count));
    }

    [Fact]
    public void Who_closes_the_game_while_the_stones_of_his_victory_over_a_bot_still_roll_has_won()
    {
        var lives = _run.Get<Lives>().Count;
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isFound);
        var duel = Duels.GetDuel();
        duel.Parameters = duel.Parameters with { Terms = duel.Parameters.Terms! with { Board = BeforeTheLastMove, StartingPlayer = _run.Player.PlayerId } };
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Host.Do(SowTheLast);
        _run.Dispose();
        _run = Start();
        RunUntil(() => _run.Player.HeldDuelId == "");
        Assert.Equal((true, lives), (_run.Player.Trophies > 0, _run.Get<Lives>().Count));
    }

    /// <summary>It may be back while he plays elsewhere, or only when he is; and he may not have waited until the stones had come to rest.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    [InlineData(false, true)]
    public void Who_has_won_while_his_cloud_was_away_and_plays_at_another_one_has_won(bool isBackWithHim, bool quitsAtOnce = false)
    {
        var (lives, coins) = (_run.Get<Lives>().Count, Coins);
        if (quitsAtOnce)
        {
            MoveLastWithoutTheCloud(SowTheLast);
            _run.Dispose();
        }
        else
        {
            WinWithoutTheCloud();
            _run.Leave();
        }
        var first = OnlineOptions.Current;
        OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "elsewhere.db"));
        _run = Start(isOffline: isBackWithHim);
        Assert.Equal((false, lives), (_run.Get<DuelSettlement>().MayHaveWon, _run.Get<Lives>().Count));
        if (isBackWithHim)
        {
            _run.Leave();
            OnlineOptions.Current = first;
            _run = Start();
        }
        RunUntil(() => _run.Player.UnsentMoves == null && Coins > coins);
        var result = DuelDocument.ReadResult(Read(DuelDocument.Of(_lastMatch!)))!;
        Assert.Equal(_run.Player.PlayerId, result.Winner);
        Assert.Equal(
            (isBackWithHim ? result.Of(_run.Player.PlayerId).Total : 0, coins + LeaguesConfig.GetCoinRewardForLeague(result.Of(_run.Player.PlayerId).Total), lives),
            (_run.Player.Trophies, Coins, _run.Get<Lives>().Count));
    }

    [Fact]
    public void Who_has_won_while_his_cloud_was_away_and_finds_it_under_another_address_is_paid_once()
    {
        var coins = Coins;
        WinWithoutTheCloud();
        _run.Leave();
        OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "./cloud.db"));
        _run = Start();
        RunUntil(() => _run.Player.UnsentMoves == null && Coins > coins);
        var patience = System.Diagnostics.Stopwatch.StartNew();
        RunUntil(() => patience.Elapsed.TotalSeconds > 1);
        Assert.Equal(coins + LeaguesConfig.GetCoinRewardForLeague(_run.Player.Trophies), Coins);
    }

    [Fact]
    public void A_duel_that_ends_before_the_player_has_a_turn_costs_him_nothing()
    {
        var lives = _run.Get<Lives>().Count;
        MeetBeforeTheLastMove(isOwn: false);
        var winning = DuelDocument.Submit(_lastMatch!, OtherId, 0, new() { Kind = DuelActionKind.Sow, Player = OtherId, Slot = 5 });
        _run.Host.Run(() => _cloud.Documents.Write([winning], TestContext.Current.CancellationToken));
        RunUntil(() => _run.Get<DuelSettlement>().LastOutcome != null);
        Assert.True(_run.Get<DuelSettlement>().LastOutcome!.IsVoid);
        Assert.Equal((lives, 0), (_run.Get<Lives>().Count, _run.Player.Trophies));
    }

    [Fact]
    public void Steps_reached_while_the_game_was_gone_pay_once_with_the_next_result()
    {
        _run.Player.SetTrophies(255);
        _run.Player.SetTrophies(205);
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isFound);
        Launch();
        RunUntil(() => IsOwnTurn);
        var gems = Gems;
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "He has enough"));
        RunUntil(() => _run.Get<DuelSettlement>().LastOutcome != null);
        Assert.Equal((gems + 25, true), (Gems, _run.Player.Trophies < 250));
        _run.Host.Do(() => _run.Get<DuelRankManager>().RedeemRank(255, 285));
        Assert.Equal(gems + 25, Gems);
        // The chest of a league that he has lost again is his, too.
        var prizes = _run.Get<DuelRankPrizeManager>();
        var openings = new List<bool>();
        _run.Host.Do(() => openings.AddRange([prizes.OpenChests(), prizes.OpenChests()]));
        Assert.Equal([true, false], openings);
    }

    [Fact]
    public void What_the_referee_refuses_is_taken_back_without_an_end()
    {
        var friends = _run.Get<IPwFService>();
        Find(friends.PayWithFree, EnterRoom(friends));
        Launch();
        RunUntil(() => IsOwnTurn);

        // A move that was made on another board than the referee's: to him it comes from an empty hand.
        var before = Stones;
        var isCorrected = false;
        var line = _run.Get<INetworkAdaptor>();
        line.OnCorrected += () => isCorrected = true;
        var boost = BoostMoves.Create(BoostType.Swap, _run.Player.PlayerId, 1, Core.LastGameMatchData!.MatchParameters)!;
        _run.Host.Do(() => line.SubmitRemoteMove(new(MoveType.Boost, boost)));
        RunUntil(() => isCorrected && !Core.AreListenersBusy());
        Assert.Equal(before, Stones);
        Assert.True(_run.Get<IBoardGameService>().IsMatchRunning);
        PlayToTheEnd();
        Assert.Equal(Seat.Turn(_other.Board!.Stones), Stones);
    }

    [Fact]
    public void A_boost_that_came_too_late_is_given_back()
    {
        var amount = TakeBoost();
        var friends = _run.Get<IPwFService>();
        Find(friends.PayWithFree, EnterRoom(friends));
        Launch();
        PlayBoost(isLineAway: true);
        var match = Duels.GetDuel().Parameters.Terms!.MatchId;
        BeforeTheGameKnows(() => _keeper.Run(session =>
        {
            var documents = new DocumentTable(session);
            var number = documents.Find(new(DuelDocument.Record(match))).Count;
            var late = new DuelAction { Kind = DuelActionKind.TimedOut, Player = _run.Player.PlayerId };
            MatchDesk.Record(documents, documents.Read(DuelDocument.Of(match)), DuelDocument.Write(number), Newtonsoft.Json.JsonConvert.SerializeObject(late));
            return true;
        }));
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => Boosts == amount);
    }

    [Fact]
    public void A_match_that_was_given_up_while_the_line_was_away_is_not_played()
    {
        Pair(Search, isLineAway: true);
        LeaveMatch();
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => IsInQueue);
        Assert.False(_isFound);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_cancels_while_the_opponent_arrives_plays_only_if_he_was_faster(bool hasCome)
    {
        var terms = Pair(Search);
        RunUntil(() => DuelDocument.IsAnnounced(Read(DuelDocument.Of(terms.MatchId)), terms, _run.Player.PlayerId));
        if (hasCome) BeforeTheGameKnows(() => _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId)]));
        _run.Host.Do(_run.Get<MatchmakingManager>().CancelFind);
        RunUntil(() => hasCome ? _isFound : DuelDocument.ReadResult(Read(DuelDocument.Of(terms.MatchId)))?.IsVoid == true);
        Assert.Equal(hasCome, _isFound);
    }

    /// <summary>He has begun a level meanwhile, and the line was away until then.</summary>
    [Fact]
    public void Who_cancels_and_hears_too_late_that_both_have_come_loses_nothing()
    {
        var terms = Pair(Search);
        RunUntil(() => DuelDocument.IsAnnounced(Read(DuelDocument.Of(terms.MatchId)), terms, _run.Player.PlayerId));
        _run.Get<CloudConditions>().IsOffline = true;
        BeforeTheGameKnows(() => _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId)]));
        _run.Host.Do(_run.Get<MatchmakingManager>().CancelFind);
        Duels.SubscribeToMatchFound(Duels.LeaveFoundMatch);
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => DuelDocument.ReadResult(Read(DuelDocument.Of(terms.MatchId))) != null);
        Assert.True(DuelDocument.ReadResult(Read(DuelDocument.Of(terms.MatchId)))!.IsVoid);
    }

    [Fact]
    public void Who_closes_the_game_as_somebody_comes_has_never_seen_the_match_and_loses_nothing()
    {
        var terms = Pair(Search);
        RunUntil(() => DuelDocument.IsAnnounced(Read(DuelDocument.Of(terms.MatchId)), terms, _run.Player.PlayerId));
        BeforeTheGameKnows(() => _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId)]));
        _run.Dispose();
        Assert.True(DuelDocument.ReadResult(Read(DuelDocument.Of(terms.MatchId)))?.IsVoid);
    }

    [Fact]
    public void Who_is_left_in_the_moment_of_meeting_has_won_and_is_told()
    {
        var terms = Pair(Search);
        RunUntil(() => DuelDocument.IsAnnounced(Read(DuelDocument.Of(terms.MatchId)), terms, _run.Player.PlayerId));
        BeforeTheGameKnows(async () =>
        {
            await _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId)]);
            await _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId, isPresent: false)]);
        });
        RunUntil(() => _isFound);
        Launch();
        RunUntil(() => _run.Get<DuelSettlement>().LastOutcome != null);
        Assert.True(_run.Get<DuelSettlement>().LastOutcome!.IsWon);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_cancels_while_the_line_is_away_waits_for_nobody_once_it_is_back(bool isPaired)
    {
        var search = _run.Get<MatchmakingManager>();
        var hasEnded = false;
        search.SubscribeToMatchCancel(() => hasEnded = true);
        var terms = isPaired ? Pair(Search, isLineAway: true) : null;
        if (!isPaired)
        {
            _run.Host.Do(Search);
            RunUntil(() => IsInQueue);
            _run.Get<CloudConditions>().IsOffline = true;
        }
        _run.Host.Do(search.CancelFind);
        RunUntil(() => hasEnded);
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => terms == null ? !IsInQueue : DuelDocument.ReadResult(Read(DuelDocument.Of(terms.MatchId)))?.IsVoid == true);
        Assert.False(_isFound);
    }

    [Fact]
    public void Nobody_is_sent_to_a_player_who_has_closed_the_game_in_his_search()
    {
        var entry = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, _run.Player.PlayerId);
        _run.Host.Do(Search);
        RunUntil(() => IsInQueue);
        _run.Leave();
        Assert.False(Read(entry).Exists);
        _run = Start();
    }

    [Fact]
    public void Whoever_comes_as_the_line_breaks_is_known_once_it_is_back()
    {
        var terms = Pair(Search);
        var conditions = _run.Get<CloudConditions>();
        IDisposable? listening = null;
        // The game hears of it in the same moment, and asks for his card next.
        _run.Host.Do(() => listening = _run.Get<ICloud>().Documents.Listen(DuelDocument.Of(terms.MatchId), match =>
        {
            if (DuelDocument.FindAbsent(match).Length == 0) conditions.IsOffline = true;
        }));
        BeforeTheGameKnows(() => _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId)]));
        RunUntil(() => conditions.IsOffline);
        listening!.Dispose();
        var patience = System.Diagnostics.Stopwatch.StartNew();
        RunUntil(() => patience.Elapsed.TotalSeconds > .5);
        conditions.IsOffline = false;
        RunUntil(() => _isFound);
        Assert.Equal("Bo", Duels.GetDuel().OpponentProfile!.Username);
    }

    [Theory]
    [InlineData("board", """[50000,4,4,4,4,4,0,4,4,4,4,4,4,0]""")]
    [InlineData("turnSeconds", """{"@number":"NaN"}""")]
    [InlineData("rules", "-1")]
    public void Where_a_server_makes_a_match_that_nobody_could_play_a_bot_takes_the_place(string field, string value)
    {
        var match = DuelDocument.Of(Pair(Search).MatchId);
        _run.Host.Run(() => _keeper.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Merge(match, new Dictionary<string, object?>
            {
                [field] = StoredValue.Read(value),
                ["player1Present"] = true,
                ["player2Present"] = true,
            }));
            return true;
        }));
        RunUntil(() => _isFound);
        Assert.False(Duels.GetDuel().IsRemoteGame);
    }

    /// <summary>Nobody has come late to it yet, as far as that server is concerned.</summary>
    [Fact]
    public void Where_a_server_never_decides_about_a_match_a_bot_takes_the_place_after_a_while()
    {
        var match = DuelDocument.Of(Pair(Search).MatchId);
        _run.Host.Run(() => _keeper.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Merge(match, new Dictionary<string, object?> { ["startsAt"] = new DateTime(9000, 1, 1) }));
            return true;
        }));
        RunUntil(() => _isFound);
        Assert.False(Duels.GetDuel().IsRemoteGame);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_closes_the_game_leaves_nobody_alone_at_the_board(bool isThere)
    {
        var friends = _run.Get<IPwFService>();
        Find(friends.PayWithFree, EnterRoom(friends));
        if (isThere) Launch();
        _run.Leave();
        Assert.Equal(OtherId, Result.Winner);
        var terms = _other.Terms!;
        Assert.False(DuelDocument.ReadAnswer(Read(DuelDocument.Of(terms.MatchId)), terms, terms.OtherOf(OtherId)));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void The_next_start_ends_a_duel_in_which_the_game_crashed_but_none_at_another_machine(bool isThere, bool isElsewhere)
    {
        Find(Search, _other.Enter());
        if (isThere) Launch();
        Crash();
        // Saves come there over the cloud, preferences don't.
        if (isElsewhere) File.Delete(Path.Combine(GameFolder, "preferences.json"));
        _run = Start();
        _run.Host.Run(() => _run.Get<DuelSettlement>().LeftMatches);
        Assert.Equal(isElsewhere ? null : OtherId, DuelDocument.ReadResult(Read(DuelDocument.Of(_other.Terms!.MatchId)))?.Winner);
        Assert.Equal(isThere && !isElsewhere, _run.Get<Lives>().HasPaidForLeaving);
    }

    [Fact]
    public void A_duel_with_somebody_whom_this_cloud_does_not_know_costs_nothing_at_the_next_start()
    {
        _run.Player.SetTrophies(30);
        Find(Search, _other.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Leave();
        _run.Host.Run(() => _keeper.Run(session => session.Execute("DELETE FROM documents WHERE path = $0", $"{DuelDocument.Of(_other.Terms!.MatchId)}")));
        _run = Start();
        RunUntil(() => _run.Player.HeldDuelId == "");
        Assert.Equal(30, _run.Player.Trophies);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_void_match_costs_nothing(bool quitsTheGame)
    {
        _run.Player.SetTrophies(30);
        var lives = _run.Get<Lives>().Count;
        var boosts = TakeBoost();
        Find(Search, _other.Enter());
        Launch();
        PlayBoost();
        _lastMatch = _other.Terms!.MatchId;
        EndMatch(winner: null);
        if (quitsTheGame)
        {
            _run.Leave();
            _run = Start();
        }
        else _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "Nobody moves"));
        RunUntil(() => _run.Player.HeldDuelId == "");
        Assert.Equal((30, lives, boosts), (_run.Player.Trophies, _run.Get<Lives>().Count, Boosts));
    }

    [Fact]
    public void Who_gives_up_while_the_cloud_is_silent_gets_his_life_back_when_it_says_that_he_has_won()
    {
        var lives = _run.Get<Lives>().Count;
        Find(Search, _other.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        var settlement = _run.Get<DuelSettlement>();
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "Nobody answers"));
        RunUntil(() => settlement.LastOutcome != null);
        Assert.Equal(lives - 1, _run.Get<Lives>().Count);

        _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.Announce(_other.Terms!, OtherId, isPresent: false)]));
        _run.Get<CloudConditions>().IsOffline = false;
        _run.Host.Run(settlement.FollowBook);
        Assert.Equal((Result.Of(_run.Player.PlayerId).Total, lives), (_run.Player.Trophies, _run.Get<Lives>().Count));
    }

    [Fact]
    public void A_duel_given_up_in_an_outage_is_settled_without_the_next_one()
    {
        var settlement = _run.Get<DuelSettlement>();
        Find(Search, _other.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        _lastMatch = _other.Terms!.MatchId;
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "Nobody answers"));
        RunUntil(() => settlement.LastOutcome != null);
        _run.Get<CloudConditions>().IsOffline = false;

        var next = Pair(Search);
        _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.Announce(next, OtherId)]));
        _run.Host.Run(settlement.FollowBook);
        RunUntil(() => _run.Player.HeldDuelId == "");
        Assert.Null(DuelDocument.ReadResult(Read(DuelDocument.Of(next.MatchId))));
    }

    /// <summary>The backup is from the time when he played it, and he has played another one since.</summary>
    [Fact]
    public void A_duel_that_a_cloud_has_again_after_a_backup_is_not_paid_twice()
    {
        MeetBeforeTheLastMove();
        var pointer = Read(Matchmaker.PointerOf(_run.Player.PlayerId));
        _run.Host.Do(SowTheLast);
        var settlement = _run.Get<DuelSettlement>();
        RunUntil(() => settlement.LastOutcome != null && !Read(pointer.Path).Exists);
        Assert.True(settlement.LastOutcome!.Coins > 0);
        _run.Player.LastDuelId = "a later one";
        var coins = Coins;
        _run.Leave();
        BeforeTheGameKnows(() => _keeper.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(pointer.Path, pointer.Fields!));
            return true;
        }));
        _run = Start();
        _run.Host.Run(() => _run.Get<DuelSettlement>().LeftMatches);
        Assert.Equal(coins, Coins);
    }

    [Fact]
    public void A_duel_of_which_the_cloud_knows_nothing_more_ends_and_costs_nothing()
    {
        var lives = _run.Get<Lives>().Count;
        Find(Search, _other.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Host.Run(() => _keeper.Run(session => session.Execute("DELETE FROM documents WHERE path = $0", $"{DuelDocument.Of(_other.Terms!.MatchId)}")));
        var settlement = _run.Get<DuelSettlement>();
        RunUntil(() => settlement.LastOutcome != null);
        Assert.Equal((0, lives), (settlement.LastOutcome!.Change, _run.Get<Lives>().Count));
    }

    [Fact]
    public void A_room_waits_for_the_friend_to_come_again_and_forgets_the_last_match()
    {
        var friends = _run.Get<IPwFService>();
        Pair(friends.PayWithFree);
        LeaveMatch();
        var terms = Pair(static () => { });
        _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId)]));
        RunUntil(() => _isFound);

        // That match is never cleared away.
        _isFound = false;
        Pair(friends.CreateMatch);
        Assert.False(_isFound);
    }

    [Fact]
    public void Who_gives_a_room_up_before_it_has_a_code_is_told_that_of_the_next_one()
    {
        var friends = _run.Get<IPwFService>();
        _run.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(.5);
        _run.Host.Do(friends.PayWithFree);
        _run.Host.Run(.1f);
        _run.Host.Do(() =>
        {
            friends.CancelFindMatchConfirmed();
            friends.PayWithFree();
        });
        RunUntil(() => !string.IsNullOrEmpty(friends.RoomID) && _run.Get<MatchmakingManager>().EarlierSearches.IsCompleted);
        Assert.True(Read(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, _run.Player.PlayerId)).TryGet<string>(MatchQueue.RoomCode, out var code));
        Assert.Equal(friends.RoomID, code);
    }

    [Theory]
    [InlineData("the friend comes", 1)]
    [InlineData("the time is over", 0)]
    [InlineData("the player closes it", 0)]
    [InlineData("the player quits the game", 0)]
    [InlineData("the game crashes", 0)]
    public void A_room_costs_only_where_the_friend_has_come(string ending, int used)
    {
        var friends = _run.Get<IPwFService>();
        var search = _run.Get<MatchmakingManager>();
        if (used > 0) Find(friends.PayWithFree, EnterRoom(friends));
        else
        {
            // There is one search at a time, and this one has less patience than the room's own.
            if (ending == "the time is over") _run.Host.Do(() => search.CreatePwFMatch(2));
            _run.Host.Do(friends.PayWithFree);
            RunUntil(() => !string.IsNullOrEmpty(friends.RoomID));
            Assert.Equal(1, _run.Get<IPwfSaveDataProvider>().GetUsedFreeRoomCount());
        }
        if (ending == "the player closes it") _run.Host.Do(friends.CancelFindMatchConfirmed);
        if (ending == "the player quits the game")
        {
            _run.Leave();
            _run = Start();
        }
        else if (ending == "the game crashes")
        {
            Crash();
            _run = Start();
        }
        else RunUntil(() => !search.IsFindingMatch);
        Assert.Equal(used, _run.Get<IPwfSaveDataProvider>().GetUsedFreeRoomCount());
    }

    [Fact]
    public void A_crash_while_a_room_is_paid_on_a_slow_line_costs_no_gems()
    {
        var rooms = _run.Get<IPwfSaveDataProvider>();
        while (rooms.GetUsedFreeRoomCount() < _run.Get<IPwFConfigProvider>().NumberOfFreeRoomGenerations) rooms.UseFreeRoomGeneration();
        _run.Get<IWalletDataProvider>().SetAmount(WalletConst.GemID, 10);
        _run.Host.Run(_run.Get<IGameStateService>().SaveImmediate);
        _run.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(3);
        var save = Path.Combine(GameFolder, "localFileSave.json");
        var saved = File.GetLastWriteTimeUtc(save);
        _run.Host.Do(_run.Get<IPwFService>().PayWithGems);
        // The cloud has yet to answer.
        RunUntil(() => File.GetLastWriteTimeUtc(save) > saved);
        CrashNow();
        _run = Start();
        Assert.Equal(10, Gems);
    }

    [Theory]
    [InlineData(.1f)]
    [InlineData(120)]
    public void Who_wanted_no_rematch_has_no_say_in_the_next_search(float secondsToWait)
    {
        var friends = _run.Get<IPwFService>();
        Find(friends.PayWithFree, EnterRoom(friends));
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "Nobody moves"));
        RunUntil(() => !_run.Get<IBoardGameService>().IsMatchRunning);

        var rematches = _run.Get<Rematches>();
        var search = _run.Get<MatchmakingManager>();
        // That the line is away just then is no error.
        using (var log = new ErrorLog())
        {
            _run.Get<CloudConditions>().IsOffline = true;
            _run.Host.Do(() =>
            {
                rematches.Open();
                rematches.Answer(isWanted: false);
            });
            _run.Host.Run(() => log.WaitFor("[Rematches]", TestContext.Current.CancellationToken));
            _run.Get<CloudConditions>().IsOffline = false;
            Assert.Empty(log.Errors);
        }
        RunUntil(() => DuelDocument.ReadAnswer(Read(DuelDocument.Of(_other.Terms!.MatchId)), _other.Terms, _run.Player.PlayerId) == false);
        _run.Get<CloudConditions>().IsOffline = secondsToWait > 1;
        _run.Host.Do(() =>
        {
            rematches.Open();
            rematches.Answer(isWanted: true);
            search.FindRematch(_other.Terms!.MatchId, secondsToWait);
        });
        if (secondsToWait > 1)
        {
            _run.Host.Run(1);
            _run.Get<CloudConditions>().IsOffline = false;
            RunUntil(() => IsInQueue);
            Answer(isWanted: false);
        }
        RunUntil(() => !search.IsFindingMatch);
        _run.Host.Do(Search);
        RunUntil(() => IsInQueue);
        Answer(isWanted: true);
        Answer(isWanted: false);
        Assert.True(search.IsFindingMatch);

        void Answer(bool isWanted)
        {
            _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.Answer(_other.Terms!, OtherId, isWanted)]));
            var patience = System.Diagnostics.Stopwatch.StartNew();
            RunUntil(() => patience.ElapsedMilliseconds > 200);
        }
    }

    [Fact]
    public void Who_has_given_a_room_up_hears_no_more_of_it_in_his_next_search()
    {
        var told = new List<string>();
        var search = _run.Get<MatchmakingManager>();
        search.OnRoomFull += () => told.Add("There is no such room");
        search.SubscribeToMatchCancel(() => told.Add("Nobody has come"));
        // It can be found, but its owner is gone.
        var room = new Dictionary<string, object?>
        {
            ["room_code"] = "ROOM42", ["rules"] = DuelTerms.CurrentRules, ["waitsSince"] = DateTime.UtcNow.AddHours(-1),
        };
        BeforeTheGameKnows(() => _keeper.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, OtherId), room));
            return true;
        }));

        _run.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(.5);
        _run.Host.Do(() => search.JoinPwFMatch("ROOM42", 3000));
        // By then he has found it, and his wish to enter is on its way.
        var patience = System.Diagnostics.Stopwatch.StartNew();
        RunUntil(() => patience.ElapsedMilliseconds > 750);
        _run.Host.Do(() =>
        {
            search.CancelFind();
            search.FindMatch("", 3000);
        });
        RunUntil(() => IsInQueue || !search.IsFindingMatch);
        Assert.Empty(told);
        Assert.True(search.IsFindingMatch);
    }

    [Fact]
    public void Trophies_won_in_another_cloud_do_not_count_here()
    {
        ShowCard();
        _run.Player.SetTrophies(1500);
        _run.Host.Run(_run.Get<DuelSettlement>().FollowBook);
        Assert.Equal(0, _run.Player.Trophies);
    }

    [Fact]
    public void A_board_that_has_stumbled_over_a_move_goes_on()
    {
        Find(Search, _other.Enter());
        Launch();
        var hasStumbled = false;
        Board.GetService<IMatchStateService>()!.OnMove += move =>
        {
            if (hasStumbled || move.MoveType != MoveType.Sow || move.MovePlayed.MoveData?.PlayerId != OtherId) return;
            hasStumbled = true;
            throw new InvalidOperationException("Nobody expects this");
        };
        PlayToTheEnd();
        Assert.True(hasStumbled);
        Assert.Equal(Seat.Turn(_other.Board!.Stones), Stones);
    }

    [Fact]
    public void After_an_outage_of_the_cloud_the_turn_has_its_whole_time_again_and_a_move_made_meanwhile_counts_as_new()
    {
        Find(Search, _other.Enter());
        Launch();
        RunUntil(() => IsOwnTurn && Core.GetTurnTimerRemainingTime() <= 0);
        Outlast(static () => { });
        RunUntil(() => Core.GetTurnTimerRemainingTime() > DuelTerms.UsualTurnSeconds - 5);

        // The others have yet to see it, and the referee gives time for that. A slow machine may use up some of it.
        Outlast(Sow);
        RunUntil(() => Core.GetTurnTimerRemainingTime() > DuelTerms.UsualTurnSeconds - 2);

        void Outlast(Action work)
        {
            _run.Get<CloudConditions>().IsOffline = true;
            _run.Host.Do(work);
            _run.Host.Run(5);
            _run.Host.Run(() => _keeper.Run(static session => session.Execute("UPDATE heartbeat SET since = last")));
            _run.Get<CloudConditions>().IsOffline = false;
        }
    }

    [Fact]
    public void A_turn_that_went_on_while_the_machine_slept_has_what_the_referee_leaves_it()
    {
        MeetBeforeTheLastMove();
        BeforeTheGameKnows(() => _keeper.Run(session =>
        {
            var documents = new DocumentTable(session);
            var begun = session.Now.ToDateTime().AddSeconds(-12);
            documents.Write(DocumentWrite.Merge(DuelDocument.Of(_lastMatch!), new Dictionary<string, object?> { [DuelDocument.StartsAt] = begun }));
            documents.Write(DocumentWrite.Merge(
                DuelDocument.Record(_lastMatch!).Child(DuelDocument.Write(0)),
                new Dictionary<string, object?> { [FirestoreConstants.TimestampFieldName] = begun }));
            session.Execute("UPDATE heartbeat SET since = since - $0", TimeSpan.FromMinutes(1).Ticks);
            return true;
        }));
        GameClock.Shift += TimeSpan.FromSeconds(3);
        var left = 0f;
        RunUntil(() => left - (left = Core.GetTurnTimerRemainingTime()) > 5);
    }

    public void Dispose()
    {
        GameClock.Shift = default;
        _other.Dispose();
        _run.Dispose();
        _cloud.Dispose();
        _keeper.Dispose();
        OnlineOptions.Current = _options;
        TestFolder.Delete(_folder);
    }

    private string GameFolder => Path.Combine(_folder, "game");

    /// <summary>All is saved just then, but nothing more, and nobody hears of it.</summary>
    private void Crash()
    {
        _run.Host.Run(_run.Get<IGameStateService>().SaveImmediate);
        CrashNow();
    }

    private void CrashNow() => TestFolder.Crash(GameFolder, () =>
    {
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Dispose();
    });

    private GameRun Start(bool isOffline = false)
    {
        var run = new GameRun(Directory.CreateDirectory(GameFolder).FullName, isOffline);
        run.Host.Run(() => run.Host.Stage.Scenes.Load(BoardScene.BuildIndex).Done);
        run.Host.Run(() => Task.WhenAll(run.Get<GameEvent>().Initialize(), run.Get<IBoardGameService>().Initialize()));
        run.Host.Run(() => Board.GetService<IMatchController>()!.Initialize());
        run.Host.Run(() => Task.WhenAll(run.Get<DuelSettlement>().Initialize(), run.Get<IPwFService>().Initialize()));
        run.Get<IPvPService>().SubscribeToMatchFound(() => _isFound = true);
        return run;
    }

    /// <summary>Without a name the cloud shows it to nobody.</summary>
    private void ShowCard()
    {
        _run.Player.SetUsername("Ada");
        var save = CloudPath.Of(FirestoreConstants.UserSavesCollectionName, _run.Player.PlayerId);
        var card = new Dictionary<string, object?> { [FirestoreConstants.MultiplayerProfileFieldName] = new { Name = "Ada" } };
        _run.Host.Run(() => _run.Get<ICloud>().Documents.Write([DocumentWrite.Merge(save, card)]));
    }

    private void Launch() => _run.Host.Do(() => Assert.True(Duels.LaunchPvPMatch()));

    private void Search() => _run.Get<MatchmakingManager>().FindMatch("", 30);

    /// <summary>Bo is paired with the player, and has not come to the match yet.</summary>
    private DuelTerms Pair(Action search, bool isLineAway = false)
    {
        _run.Host.Do(search);
        var friends = _run.Get<IPwFService>();
        RunUntil(() => IsInQueue && friends.RoomID != null);
        _run.Get<CloudConditions>().IsOffline = isLineAway;
        _run.Host.Run(async () =>
        {
            await _other.Enter(friends.RoomID!);
            _lastMatch = await _other.WaitForMatch(after: _lastMatch);
        });
        return DuelDocument.ReadTerms(Read(DuelDocument.Of(_lastMatch!)));
    }

    /// <summary>The player meets Bo at a board that his next move wins.</summary>
    /// <param name="isOwn">Else the other one wins, with his first move.</param>
    private void MeetBeforeTheLastMove(bool isOwn = true)
    {
        var terms = Pair(Search);
        var board = new Dictionary<string, object?>
        {
            [DuelDocument.Board] = BeforeTheLastMove,
            [FirestoreConstants.StartingPlayerIdFieldName] = OtherId,
        };
        var first = Newtonsoft.Json.JsonConvert.SerializeObject(new DuelAction { Kind = DuelActionKind.Sow, Player = OtherId });
        BeforeTheGameKnows(async () =>
        {
            await _keeper.Run(session =>
            {
                var documents = new DocumentTable(session);
                documents.Write(DocumentWrite.Merge(DuelDocument.Of(terms.MatchId), board));
                if (isOwn) MatchDesk.Record(documents, documents.Read(DuelDocument.Of(terms.MatchId)), DuelDocument.Write(0), first);
                return true;
            });
            await _cloud.Documents.Write([DuelDocument.Announce(terms, OtherId)]);
        });
        RunUntil(() => _isFound);
        Launch();
        if (isOwn) RunUntil(() => IsOwnTurn);
    }

    private void WinWithoutTheCloud()
    {
        MoveLastWithoutTheCloud(SowTheLast);
        RunUntil(() => !_run.Get<IBoardGameService>().IsMatchRunning);
    }

    private void MoveLastWithoutTheCloud(Action move)
    {
        MeetBeforeTheLastMove();
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(move);
    }

    private void SowTheLast() => Assert.True(TrySow(5));

    /// <param name="winner">Null for a match that does not count.</param>
    private void EndMatch(string? winner)
    {
        var match = Read(DuelDocument.Of(_lastMatch!));
        BeforeTheGameKnows(() => _keeper.Run(session =>
        {
            MatchDesk.End(session, match, DuelDocument.ReadTerms(match), winner);
            return true;
        }));
    }

    /// <returns>How many the player has of it.</returns>
    private int TakeBoost()
    {
        _run.Player.AddMultiWare(BoostWare.OfAmount(1));
        _run.Player.Loadout.SetBoosts([(Powerup)BoostWare.Stagelet!]);
        return Boosts;
    }

    private void PlayBoost(bool isLineAway = false)
    {
        RunUntil(() =>
        {
            if (!IsOwnTurn) return false;
            if (Stones[6] >= BoostRule.Find(BoostType.Swap)!.Price) return true;
            // The pit nearest to the store pays first: else the match may end before that has anything.
            Assert.True(TrySow(Array.FindLastIndex(Stones[..6], static stones => stones > 0)));
            return false;
        });
        var amount = Boosts;
        _run.Get<CloudConditions>().IsOffline = isLineAway;
        var boost = BoostMoves.Create(BoostType.Swap, _run.Player.PlayerId, Array.FindIndex(Stones, static stones => stones > 0), Core.LastGameMatchData!.MatchParameters)!;
        _run.Host.Do(() => Assert.True(Board.GetService<IInputController>()!.TrySubmitMove(new(MoveType.Boost, boost), forceMove: true)));
        RunUntil(() => Boosts == amount - 1);
    }

    private void LeaveMatch() => _run.Host.Run(() => Matchmaker.TryVoidMatch(_cloud.Functions, OtherId, _lastMatch!, isLeaving: true));

    private static void BeforeTheGameKnows(Func<Task> work) => Task.Run(work).Wait();

    /// <summary>As the cloud has it.</summary>
    private CloudDocument Read(CloudPath path) => _keeper.Run(session => new DocumentTable(session).Read(path)).Result;

    /// <summary>What the cloud has told the other side.</summary>
    private DuelResult Result => _other.Result.GetAwaiter().GetResult();

    private Ware BoostWare => _run.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>("boost_swap_item")!;

    private int Boosts => _run.Player.GetPowerupAmount((Powerup)BoostWare.Stagelet!);

    private static int[] Stones => Core.LastGameMatchData.TryGetLastBoardState(out var board) ? [.. board.Slots.Select(static slot => slot.StoneCount)] : [];

    private bool IsOwnTurn => !Core.AreListenersBusy() && Board.GetService<IMatchStateService>()!.IsWaitingForMove
        && Core.LastGameMatchData.TryGetLastTurn(out var turn) && turn.TurnPlayerId == _run.Player.PlayerId;

    private async Task EnterRoom(IPwFService friends)
    {
        await Task.Yield();
        while (string.IsNullOrEmpty(friends.RoomID)) await Task.Delay(5);
        await _other.Enter(friends.RoomID);
    }

    private void Find(Action search, Task enter)
    {
        _run.Host.Do(search);
        var match = Task.Run(async () =>
        {
            await enter;
            await _other.Play(await _other.WaitForMatch());
        });
        RunUntil(() => _isFound && match.IsCompleted);
        match.GetAwaiter().GetResult();
    }

    private void PlayToTheEnd(int outageAfterMoves = -1)
    {
        var conditions = _run.Get<CloudConditions>();
        var moves = 0;
        var isLost = false;
        RunUntil(() =>
        {
            if (isLost && !Core.AreListenersBusy()) conditions.IsOffline = false;
            if (!IsOwnTurn) return !_run.Get<IBoardGameService>().IsMatchRunning && _other.Result.IsCompleted;
            // The move is shown at once and reaches the others when the line is back.
            if (moves++ == outageAfterMoves)
            {
                conditions.IsOffline = true;
                _run.Get<INetworkAdaptor>().OnPlayerDisconnected += () => isLost = true;
            }
            Sow();
            return false;
        });
    }

    private void Sow()
    {
        for (var slot = 0; slot < 6; slot++)
            if (TrySow(slot))
                break;
    }

    private bool TrySow(int slot) => Board.GetService<IInputController>()!.TrySubmitMove(
        new(MoveType.Sow, new SowMoveData { PlayerId = _run.Player.PlayerId, SlotIndex = slot, StoneCount = Stones[slot] }));

    private void RunUntil(Func<bool> condition) => _run.Host.Await(condition);
}
