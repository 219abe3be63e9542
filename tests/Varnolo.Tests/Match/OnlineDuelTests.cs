/*
 * Runs the complete game next to a simulated opponent on the same cloud file and checks what
 * searches, duels, outages, quits and crashes do to trophies, lives, coins, gems and boosts. A
 * typical test finds a match with FindMatch or Pair, launches it and drives the game with RunUntil
 * until a condition holds. The helpers share _run, _isMatchFound and _lastMatchId, and a restart
 * replaces _run with a new game from Start on the same game folder. OnlineOptions.Current and
 * GameClock.Shift are static, so Dispose resets them for the next test.
 */
using System.Diagnostics;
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

/// <summary>Tests online matches of the complete game against a simulated player in the same cloud.</summary>
public sealed class OnlineDuelTests : IDisposable
{
    /// <summary>The ID of the simulated player. It looks like a bot's, because players may have the same ID as bots.</summary>
    private const string OpponentId = "Bot";

    /// <summary>A board on which the player wins by sowing the pit next to their store.</summary>
    private static readonly int[] BoardBeforeLastMove = [1, 0, 0, 0, 0, 1, 24, 1, 0, 0, 0, 0, 1, 24];

    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;
    private readonly OnlineOptions _originalOptions = OnlineOptions.Current;
    private readonly EmbeddedCloud _cloud;
    private readonly CloudDatabase _database;
    private readonly OnlinePlayer _opponent;
    private GameRun _run;
    /// <summary>
    /// Set by the callback that Start registers and never reset by the helpers. A test that
    /// searches a second time must clear it first, or its wait for the next match ends at once.
    /// </summary>
    private bool _isMatchFound;
    /// <summary>
    /// The match that Pair made last, which is also the one that EndMatch ends. FindMatch doesn't
    /// set it, so tests that use FindMatch assign it themselves if they need it.
    /// </summary>
    private string? _lastMatchId;

    public OnlineDuelTests()
    {
        var file = Path.Combine(_folder, "cloud.db");
        // Has to be set before Start, because the game takes its cloud file from here.
        OnlineOptions.Current = new(CloudFile: file);
        _run = Start();
        _run.Host.Run(_run.Get<IGameStateService>().SaveImmediate);
        _database = new(file);
        // A client of the test's own on the same file. The outages that tests set in the game's
        // CloudConditions don't affect it, so it can write for the opponent while the game is
        // offline.
        _cloud = new(file, Path.Combine(_folder, "other.json"));
        _cloud.Account.SignInAnonymously(default).Wait();
        var card = new { multiplayerProfile = new { Name = "Bo", Trophies = 40 } };
        // The card gives the opponent the name by which the tests recognise him. A match against a
        // bot wouldn't show "Bo".
        _cloud.Documents.Set(CloudPath.Of(FirestoreConstants.UserSavesCollectionName, OpponentId), card).Wait();
        _opponent = new(_cloud.Documents, _cloud.Functions, OpponentId, 3);
    }

    /// <summary>
    /// Looks in the cloud's database and not in the game, so the answer is also right while the
    /// game is offline.
    /// </summary>
    private bool IsInQueue => Read(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, _run.Player.PlayerId)).Exists;

    /// <summary>
    /// Looked up on each access instead of being stored, so that it belongs to the game that is
    /// running now, even after a restart.
    /// </summary>
    private static IServiceRegistry Board => ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(BoardScene.BuildIndex).Registry;

    private static IVarnoloCoreService Core => Board.GetService<IVarnoloCoreService>()!;

    private IPvPService Duels => _run.Get<IPvPService>();

    private int Gems => _run.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID);

    private int Coins => _run.Get<IWalletDataProvider>().GetAmount(WalletConst.CoinID);

    [Fact]
    public void A_duel_has_the_same_result_for_both_players_and_the_cloud()
    {
        var lives = _run.Get<Lives>().Count;
        FindMatch(Search, _opponent.Enter());
        Assert.Equal("Bo", Duels.GetDuel().OpponentProfile!.Username);
        Launch();
        // With 2, the first two moves are sent normally and the connection breaks just before the
        // third. The result must be the same as without an outage.
        PlayToTheEnd(outageAfterMoves: 2);

        var settlement = _run.Get<DuelSettlement>();
        RunUntil(() => settlement.LastOutcome != null);
        var outcome = settlement.LastOutcome!;
        var result = Result;
        // Compares the whole outcome with the result that the cloud sent to the opponent: who won,
        // the change in trophies and the new total.
        Assert.Equal((result.Winner == _run.Player.PlayerId, result.Of(_run.Player.PlayerId)), (outcome.IsWon, (outcome.Change, outcome.Total)));
        Assert.Equal((outcome.Total, outcome.IsWon ? lives : lives - 1), (_run.Player.Trophies, _run.Get<Lives>().Count));
        // The two boards start with different sides, so one has to be rotated before they can be
        // compared.
        Assert.Equal(Seat.Rotate(_opponent.Board!.Stones), Stones);
    }

    /// <summary>The player may have switched to a friend's server, which doesn't know their trophies until they save there.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Quitting_the_game_during_a_duel_against_a_bot_loses_it(bool switchesCloud)
    {
        // The cloud's card and the local save both start with 30 trophies, so the 20 expected at
        // the end can only come from the lost duel, which costs 10.
        _run.Host.Run(() => _database.Run(session => new CardTable(session).Book(_run.Player.PlayerId, 30)));
        _run.Player.SetTrophies(30);
        // With 0 seconds to search, the game doesn't wait for a person and takes a bot.
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isMatchFound);
        Launch();
        var duelId = _run.Player.HeldDuel!.MatchId;
        _run.Quit();

        if (switchesCloud) OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "elsewhere.db"));
        _run = Start();
        // The loss is settled by the restarted game. LastDuelId names the duel once that has
        // happened, even in a cloud that has never heard of it.
        RunUntil(() => _run.Player.LastDuelId == duelId);
        Assert.Equal(20, _run.Player.Trophies);
    }

    /// <summary>On a server, wins over bots earn trophies up to the highest league, but not within it.</summary>
    [Theory]
    [InlineData(1300, true)]
    [InlineData(1400, false)]
    public void A_duel_against_a_bot_promises_trophies_only_if_a_server_awards_them(int trophies, bool paysTrophies)
    {
        // Set only after the game has started on its cloud file. The promise must follow the
        // server's rule from then on: 1300 trophies can still grow, 1400 can't.
        OnlineOptions.Current = OnlineOptions.Current with { Server = ServerAddress.Parse("http://127.0.0.1:1") };
        _run.Player.SetTrophies(trophies);
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isMatchFound);
        Assert.Equal(paysTrophies, Duels.GetDuel().PaysTrophies);
    }

    [Fact]
    public void Unrecorded_wins_over_bots_earn_trophies_once_the_cloud_responds()
    {
        _run.Host.Run(() => _database.Run(session => new CardTable(session).Book(_run.Player.PlayerId, 0)));
        // Two wins that the cloud hasn't booked. Together they must add 60 trophies, and the empty
        // list shows that a later sync has nothing left to add again.
        foreach (var match in (string[])["first", "second"]) _run.Player.UnbookedDuels.Add(new(match, IsWon: true, OpponentTrophies: 0));
        _run.Host.Run(_run.Get<DuelSettlement>().SyncTrophies);
        Assert.Equal((60, 0), (_run.Player.Trophies, _run.Player.UnbookedDuels.Count));
    }

    /// <summary>
    /// The player's next cloud may be the same one at a new address. If it's a different one, it adopts the player's current trophies,
    /// which already include this duel.
    /// </summary>
    [Theory]
    [InlineData(false, null)]
    [InlineData(true, null)]
    [InlineData(false, "elsewhere.db")]
    [InlineData(false, "./cloud.db")]
    public void An_offline_win_over_a_bot_is_recorded_only_once(bool quitsTheGame, string? nextCloud)
    {
        var settlement = _run.Get<DuelSettlement>();
        SaveCard();
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isMatchFound);
        Launch();
        // A duel that ends before the player's first turn is void, so the opponent may give up
        // only after it has come.
        RunUntil(() => IsOwnTurn);
        _run.Get<CloudConditions>().IsOffline = true;
        // The ID names the player who gives up. Here it's the bot's, so the player wins.
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(Duels.GetDuel().OpponentProfile!.PlayerId, "The opponent has given up"));
        if (quitsTheGame)
        {
            // Waits until the win is in the save's list of unbooked duels. The game then quits
            // offline, and the next one must settle the duel without losing the trophies.
            RunUntil(() => _run.Player.UnbookedDuels.Count > 0);
            _run.Quit();
            _run = Start();
            RunUntil(() => _run.Player.HeldDuel == null);
            Assert.True(_run.Player.Trophies > 0);
            return;
        }
        RunUntil(() => settlement.LastOutcome != null);
        Assert.True(settlement.LastOutcome!.IsWon && _run.Player.Trophies > 0);

        var total = settlement.LastOutcome.Total;
        if (nextCloud != null)
        {
            _run.Quit();
            // "./cloud.db" leads to the same file by another path, so the cloud is the same
            // although its address differs. "elsewhere.db" is a new cloud.
            var file = Path.Combine(_folder, nextCloud);
            OnlineOptions.Current = new(CloudFile: file);
            _run = Start();
            using var nextDatabase = new CloudDatabase(file);
            // The next cloud must know the player's trophies before the sync below, otherwise the
            // test wouldn't show whether the win is added a second time.
            RunUntil(() => nextDatabase.Run(session => new CardTable(session).FindTrophies(_run.Player.PlayerId)).Result != null);
        }
        _run.Get<CloudConditions>().IsOffline = false;
        _run.Host.Run(_run.Get<DuelSettlement>().SyncTrophies);
        Assert.Equal(total, _run.Player.Trophies);
        // In a different cloud the win stays on the list, because it still has to be booked in the
        // cloud where it was won. In the same cloud, the list must be empty.
        Assert.Equal(nextCloud == "elsewhere.db", _run.Player.UnbookedDuels.Count > 0);
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    [InlineData(true, false, true)]
    public void A_victory_is_not_rewarded_until_the_cloud_has_confirmed_it(bool quitsTheGame, bool opponentWinsFirst, bool startsOffline = false)
    {
        var (lives, coins) = (_run.Get<Lives>().Count, Coins);
        WinOffline();
        if (!quitsTheGame)
        {
            // Gives a reward that comes too early the time to show up. The cloud can't confirm
            // anything while the game is offline, so neither an outcome nor coins may appear.
            RunInRealTime(seconds: 5);
            Assert.Equal((null, coins), (_run.Get<DuelSettlement>().LastOutcome, Coins));
        }
        else _run.Quit();

        // Ends the match in the database while the winning move is still unsent. The cloud's
        // result then contradicts what the player has seen, and the cloud's must count.
        if (opponentWinsFirst) EndMatch(winner: OpponentId);
        if (quitsTheGame) _run = Start(startsOffline);
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => _run.Player.HeldDuel == null);
        _run.Host.Run(_run.Get<DuelSettlement>().SyncTrophies);
        var result = DuelDocument.ReadResult(Read(DuelDocument.GetPath(_lastMatchId!)))!;
        Assert.Equal(opponentWinsFirst ? OpponentId : _run.Player.PlayerId, result.Winner);
        var total = result.Of(_run.Player.PlayerId).Total;
        // If the opponent won first, the player loses a life and gets no coins. Otherwise the
        // lives stay as they were and the coins grow by the reward of the league that the new
        // total belongs to.
        Assert.Equal(
            opponentWinsFirst ? (total, lives - 1, coins) : (total, lives, coins + LeaguesConfig.GetCoinRewardForLeague(total)),
            (_run.Player.Trophies, _run.Get<Lives>().Count, Coins));
    }

    [Fact]
    public void Quitting_after_an_offline_winning_move_still_wins()
    {
        MakeLastMoveOffline(SowWinningMove);
        // Closes the game right after the move, without waiting for the match to end as WinOffline
        // does. The restarted game has to send the move from its save.
        _run.Dispose();
        _run = Start();
        RunUntil(() => _run.Player.HeldDuel == null);
        Assert.Equal(_run.Player.PlayerId, DuelDocument.ReadResult(Read(DuelDocument.GetPath(_lastMatchId!)))!.Winner);
    }

    /// <summary>
    /// The cloud's address changes while the game is closed. The game only remembers which cloud a duel belongs to if the player has won, so it
    /// looks for this one at the new address.
    /// </summary>
    [Fact]
    public void Quitting_offline_without_a_winning_move_costs_a_life()
    {
        var lives = _run.Get<Lives>().Count;
        // Pit 0 holds one stone, which lands in pit 1. The store stays at 24, so the match isn't
        // won.
        MakeLastMoveOffline(() => Assert.True(TrySow(0)));
        _run.Dispose();
        OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "./cloud.db"));
        _run = Start();
        RunUntil(() => _run.Player.HeldDuel == null);
        Assert.Equal((OpponentId, lives - 1), (DuelDocument.ReadResult(Read(DuelDocument.GetPath(_lastMatchId!)))?.Winner, _run.Get<Lives>().Count));
    }

    [Fact]
    public void Quitting_after_the_winning_move_against_a_bot_still_wins()
    {
        var lives = _run.Get<Lives>().Count;
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isMatchFound);
        var duel = Duels.GetDuel();
        // Replaces the terms after the bot was found but before the launch, because the match
        // starts from these parameters. The player begins and needs only one move to win.
        var terms = duel.Parameters.Terms! with { Board = BoardBeforeLastMove, StartingPlayer = _run.Player.PlayerId };
        duel.MakeReady(duel.Parameters with { Terms = terms });
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Host.Do(SowWinningMove);
        _run.Dispose();
        _run = Start();
        RunUntil(() => _run.Player.HeldDuel == null);
        // The life is kept and the trophies have grown, so the restarted game has counted the duel
        // as won and not as left.
        Assert.Equal((true, lives), (_run.Player.Trophies > 0, _run.Get<Lives>().Count));
    }

    /// <summary>
    /// The cloud may recover while the player is connected elsewhere, or only when they return to it. The player may also have quit before
    /// the stones came to rest.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    [InlineData(false, true)]
    public void An_offline_victory_counts_even_if_the_player_switches_clouds(bool cloudReturnsWithPlayer, bool quitsAtOnce = false)
    {
        var (lives, coins) = (_run.Get<Lives>().Count, Coins);
        if (quitsAtOnce)
        {
            MakeLastMoveOffline(SowWinningMove);
            _run.Dispose();
        }
        else
        {
            WinOffline();
            _run.Quit();
        }
        var originalCloud = OnlineOptions.Current;
        OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "elsewhere.db"));
        // Starting offline keeps the game from reaching the first cloud during this visit, so the
        // win can be sent only after the return. In the other cases the game is online and must
        // deliver it from here.
        _run = Start(startsOffline: cloudReturnsWithPlayer);
        // The victory belongs to the other cloud. Here it must neither count as a possible win nor
        // cost a life as an abandoned duel.
        Assert.Equal((false, lives), (_run.Get<DuelSettlement>().MayHaveWon, _run.Get<Lives>().Count));
        if (cloudReturnsWithPlayer)
        {
            _run.Quit();
            OnlineOptions.Current = originalCloud;
            _run = Start();
        }
        // UnsentMoves becomes null once the cloud has the moves. The coins may follow later, so
        // both are awaited.
        RunUntil(() => _run.Player.UnsentMoves == null && Coins > coins);
        var result = DuelDocument.ReadResult(Read(DuelDocument.GetPath(_lastMatchId!)))!;
        Assert.Equal(_run.Player.PlayerId, result.Winner);
        var total = result.Of(_run.Player.PlayerId).Total;
        // Trophies count only in the cloud where they were won, so the player has 0 if they are
        // still elsewhere. Coins and lives belong to the player and are the same in both cases.
        Assert.Equal(
            (cloudReturnsWithPlayer ? total : 0, coins + LeaguesConfig.GetCoinRewardForLeague(total), lives),
            (_run.Player.Trophies, Coins, _run.Get<Lives>().Count));
    }

    [Fact]
    public void An_offline_victory_is_rewarded_once_even_if_the_cloud_address_changes()
    {
        var coins = Coins;
        WinOffline();
        _run.Quit();
        OnlineOptions.Current = new(CloudFile: Path.Combine(_folder, "./cloud.db"));
        _run = Start();
        RunUntil(() => _run.Player.UnsentMoves == null && Coins > coins);
        // The first reward has arrived. This leaves time for a second one, which could come if the
        // game took the new address for another cloud.
        RunInRealTime(seconds: 1);
        Assert.Equal(coins + LeaguesConfig.GetCoinRewardForLeague(_run.Player.Trophies), Coins);
    }

    [Fact]
    public void A_victory_confirmed_during_the_next_duel_still_earns_its_coins()
    {
        var (lives, coins) = (_run.Get<Lives>().Count, Coins);
        WinOffline();
        RunInRealTime(seconds: 5);
        // Still true from the first duel, so the wait below would end before the bot was found.
        _isMatchFound = false;
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isMatchFound);
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Get<CloudConditions>().IsOffline = false;
        // Waits for the first duel's result, so that it's confirmed while the second duel is still
        // running.
        RunUntil(() => DuelDocument.ReadResult(Read(DuelDocument.GetPath(_lastMatchId!))) != null);
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "The player has given up"));
        RunUntil(() => Coins > coins && _run.Player.HeldDuel == null);
        var total = DuelDocument.ReadResult(Read(DuelDocument.GetPath(_lastMatchId!)))!.Of(_run.Player.PlayerId).Total;
        // The coins come from the first duel. The lost life comes from the second, which the
        // player gave up after their first turn had begun.
        Assert.Equal((coins + LeaguesConfig.GetCoinRewardForLeague(total), lives - 1), (Coins, _run.Get<Lives>().Count));
    }

    [Fact]
    public void A_duel_that_ends_before_the_players_first_turn_costs_nothing()
    {
        var lives = _run.Get<Lives>().Count;
        StartBeforeLastMove(isPlayersTurn: false);
        // Nothing has been recorded yet, so the action gets number 0. Bo sows his pit next to the
        // store and wins with the first move of the match.
        var winning = DuelDocument.CreateActionWrite(_lastMatchId!, OpponentId, 0, new() { Kind = DuelActionKind.Sow, Player = OpponentId, Slot = 5 });
        _run.Host.Run(() => _cloud.Documents.Write([winning], TestContext.Current.CancellationToken));
        RunUntil(() => _run.Get<DuelSettlement>().LastOutcome != null);
        Assert.True(_run.Get<DuelSettlement>().LastOutcome!.IsVoid);
        Assert.Equal((lives, 0), (_run.Get<Lives>().Count, _run.Player.Trophies));
    }

    [Fact]
    public void Missed_rank_rewards_are_paid_once_with_the_next_result()
    {
        // The player has climbed to 255 trophies and fallen back to 205 without a reward on the
        // way, so the reward for the climb is still owed.
        _run.Player.SetTrophies(255);
        _run.Player.SetTrophies(205);
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isMatchFound);
        Launch();
        RunUntil(() => IsOwnTurn);
        var gems = Gems;
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "The player has given up"));
        RunUntil(() => _run.Get<DuelSettlement>().LastOutcome != null);
        // The 25 gems are paid together with the result of a lost duel, although the player now
        // has fewer than 250 trophies.
        Assert.Equal((gems + 25, true), (Gems, _run.Player.Trophies < 250));
        // Asks for the rewards of a climb that starts at the highest total so far. The 25 gems
        // must not be paid again.
        _run.Host.Do(() => _run.Get<DuelRankManager>().RedeemRank(255, 285));
        Assert.Equal(gems + 25, Gems);
        // The player also gets the chest of a league that they have dropped out of again.
        var prizes = _run.Get<DuelRankPrizeManager>();
        var openings = new List<bool>();
        _run.Host.Do(() => openings.AddRange([prizes.OpenChests(), prizes.OpenChests()]));
        Assert.Equal([true, false], openings);
    }

    [Fact]
    public void A_refused_move_is_undone_and_the_match_continues()
    {
        var friends = _run.Get<IPwFService>();
        FindMatch(friends.PayWithFree, EnterRoom(friends));
        Launch();
        RunUntil(() => IsOwnTurn);

        // This move was made on a board that differs from the referee's: there, the player doesn't have the boost.
        var before = Stones;
        var isCorrected = false;
        var adaptor = _run.Get<INetworkAdaptor>();
        adaptor.OnCorrected += () => isCorrected = true;
        var boost = BoostMoves.Create(BoostType.Swap, _run.Player.PlayerId, 1, Core.LastGameMatchData!.MatchParameters)!;
        // Hands the move to the network adaptor directly. The input controller, through which the
        // tests usually play, could refuse it before the referee sees it.
        _run.Host.Do(() => adaptor.SubmitRemoteMove(new(MoveType.Boost, boost)));
        // The correction may still be on its way to the board when it's announced, so the stones
        // are compared only after the listeners have finished.
        RunUntil(() => isCorrected && !Core.AreListenersBusy());
        Assert.Equal(before, Stones);
        Assert.True(_run.Get<IBoardGameService>().IsMatchRunning);
        PlayToTheEnd();
        Assert.Equal(Seat.Rotate(_opponent.Board!.Stones), Stones);
    }

    [Fact]
    public void A_boost_played_too_late_is_returned()
    {
        var amount = GiveBoost();
        var friends = _run.Get<IPwFService>();
        FindMatch(friends.PayWithFree, EnterRoom(friends));
        Launch();
        // The boost is used up on the player's board but can't reach the cloud, so the referee's
        // record still waits for a move.
        PlayBoost(isOffline: true);
        var match = Duels.GetDuel().Parameters.Terms!.MatchId;
        RunBetweenFrames(() => _database.Run(session =>
        {
            var documents = new DocumentTable(session);
            // Actions are numbered from 0, so the count of recorded ones is the next free number.
            // With three actions, 0 to 2 are taken and the timeout becomes 3.
            var number = documents.Find(new(DuelDocument.GetRecordPath(match))).Count;
            var timeout = new DuelAction { Kind = DuelActionKind.TimedOut, Player = _run.Player.PlayerId };
            // Records the timeout in the place that the unsent boost would have taken. When the
            // game is back online, its move comes too late.
            CloudMatch.Of(session, documents.Read(DuelDocument.GetPath(match)))
                .Record(DuelDocument.FormatNumber(number), Newtonsoft.Json.JsonConvert.SerializeObject(timeout));
            return true;
        }));
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => BoostCount == amount);
    }

    [Fact]
    public void A_match_the_opponent_left_while_the_player_was_offline_is_not_played()
    {
        // The game goes offline after entering the queue but before the pairing, so it doesn't
        // know that it has a match when Bo leaves it.
        Pair(Search, isOffline: true);
        LeaveMatch();
        _run.Get<CloudConditions>().IsOffline = false;
        // Once online, the game must drop the void match and wait in the queue again.
        RunUntil(() => IsInQueue);
        Assert.False(_isMatchFound);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_search_can_be_cancelled_only_until_the_opponent_has_arrived(bool hasArrived)
    {
        var terms = Pair(Search);
        // The game has to have announced itself first. Bo's arrival is then the only thing that
        // the match still waits for.
        RunUntil(() => DuelDocument.IsPresent(Read(DuelDocument.GetPath(terms.MatchId)), terms, _run.Player.PlayerId));
        // The game is blocked during the write, so it can't react to Bo's arrival before
        // CancelFind runs.
        if (hasArrived) RunBetweenFrames(() => _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId)]));
        _run.Host.Do(_run.Get<MatchmakingManager>().CancelFind);
        // If Bo was there in time, the match is found in spite of the cancellation. Otherwise the
        // cloud must declare it void, so that Bo isn't left waiting for it.
        RunUntil(() => hasArrived ? _isMatchFound : DuelDocument.ReadResult(Read(DuelDocument.GetPath(terms.MatchId)))?.IsVoid == true);
        Assert.Equal(hasArrived, _isMatchFound);
    }

    /// <summary>The player cancels while offline and starts a level. Once they are online again, the game finds the match and leaves it.</summary>
    [Fact]
    public void Cancelling_offline_as_the_opponent_arrives_costs_nothing()
    {
        var terms = Pair(Search);
        RunUntil(() => DuelDocument.IsPresent(Read(DuelDocument.GetPath(terms.MatchId)), terms, _run.Player.PlayerId));
        _run.Get<CloudConditions>().IsOffline = true;
        RunBetweenFrames(() => _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId)]));
        _run.Host.Do(_run.Get<MatchmakingManager>().CancelFind);
        // From now on, a match that the game finds is left at once.
        Duels.SubscribeToMatchFound(Duels.LeaveFoundMatch);
        _run.Get<CloudConditions>().IsOffline = false;
        RunUntil(() => DuelDocument.ReadResult(Read(DuelDocument.GetPath(terms.MatchId))) != null);
        // Both players were present when the match was left. It must be void all the same, because
        // the player never got to play it.
        Assert.True(DuelDocument.ReadResult(Read(DuelDocument.GetPath(terms.MatchId)))!.IsVoid);
    }

    [Fact]
    public void Quitting_the_game_as_the_opponent_arrives_costs_nothing()
    {
        var terms = Pair(Search);
        RunUntil(() => DuelDocument.IsPresent(Read(DuelDocument.GetPath(terms.MatchId)), terms, _run.Player.PlayerId));
        RunBetweenFrames(() => _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId)]));
        // The game closes before it has processed Bo's arrival. The document is read right
        // afterwards, so the match must be void by the time Dispose returns.
        _run.Dispose();
        Assert.True(DuelDocument.ReadResult(Read(DuelDocument.GetPath(terms.MatchId)))?.IsVoid);
    }

    [Fact]
    public void An_opponent_who_leaves_right_after_arriving_loses_the_match()
    {
        var terms = Pair(Search);
        RunUntil(() => DuelDocument.IsPresent(Read(DuelDocument.GetPath(terms.MatchId)), terms, _run.Player.PlayerId));
        // Arrival and departure are both written before the next frame, so the game never sees a
        // state in which Bo is just present.
        RunBetweenFrames(async () =>
        {
            await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId)]);
            await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId, isPresent: false)]);
        });
        RunUntil(() => _isMatchFound);
        Launch();
        RunUntil(() => _run.Get<DuelSettlement>().LastOutcome != null);
        Assert.True(_run.Get<DuelSettlement>().LastOutcome!.IsWon);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_search_cancelled_offline_ends_once_the_connection_is_back(bool isPaired)
    {
        var search = _run.Get<MatchmakingManager>();
        var hasEnded = false;
        search.SubscribeToMatchCancel(() => hasEnded = true);
        // If paired, the cloud has already assigned a match that the game hasn't heard of. If not,
        // the game has only its entry in the queue.
        var terms = isPaired ? Pair(Search, isOffline: true) : null;
        if (!isPaired)
        {
            _run.Host.Do(Search);
            RunUntil(() => IsInQueue);
            _run.Get<CloudConditions>().IsOffline = true;
        }
        _run.Host.Do(search.CancelFind);
        // The player must not have to wait for the cloud, so the search ends for them while the
        // game is still offline.
        RunUntil(() => hasEnded);
        _run.Get<CloudConditions>().IsOffline = false;
        // What remains in the cloud is tidied up later: the queue entry disappears, or the match
        // that was already assigned becomes void.
        RunUntil(() => terms == null ? !IsInQueue : DuelDocument.ReadResult(Read(DuelDocument.GetPath(terms.MatchId)))?.IsVoid == true);
        Assert.False(_isMatchFound);
    }

    [Fact]
    public void Quitting_the_game_during_a_search_leaves_the_queue()
    {
        // Built while the game is still running, because the path contains the ID of its player.
        var entry = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, _run.Player.PlayerId);
        _run.Host.Do(Search);
        RunUntil(() => IsInQueue);
        _run.Quit();
        // Read without running the game any further, so Quit has to remove the entry before it
        // returns.
        Assert.False(Read(entry).Exists);
        _run = Start();
    }

    [Fact]
    public void An_opponent_who_arrives_as_the_connection_breaks_is_found_later()
    {
        var terms = Pair(Search);
        var conditions = _run.Get<CloudConditions>();
        IDisposable? listening = null;
        // Break the connection at the moment the game learns of the opponent's arrival, before it can read their card.
        _run.Host.Do(() => listening = _run.Get<ICloud>().Documents.Listen(DuelDocument.GetPath(terms.MatchId), match =>
        {
            if (DuelDocument.FindAbsent(match).Length == 0) conditions.IsOffline = true;
        }));
        RunBetweenFrames(() => _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId)]));
        RunUntil(() => conditions.IsOffline);
        // Both players stay present, so this listener would take the game offline again after the
        // connection is restored.
        listening!.Dispose();
        // Leaves the game time to fail at reading Bo's card. It must try again later instead of
        // giving up the match.
        RunInRealTime(seconds: .5);
        conditions.IsOffline = false;
        RunUntil(() => _isMatchFound);
        Assert.Equal("Bo", Duels.GetDuel().OpponentProfile!.Username);
    }

    [Theory]
    [InlineData("board", """[50000,4,4,4,4,4,0,4,4,4,4,4,4,0]""")]
    [InlineData("turnSeconds", """{"@number":"NaN"}""")]
    [InlineData("rules", "-1")]
    public void A_bot_steps_in_if_the_servers_match_is_unplayable(string field, string value)
    {
        var match = DuelDocument.GetPath(Pair(Search).MatchId);
        _run.Host.Run(() => _database.Run(session =>
        {
            // Writes the bad value together with the presence of both players. The game therefore
            // learns that the match could begin and that it's unplayable in the same change.
            new DocumentTable(session).Write(DocumentWrite.Merge(match, new Dictionary<string, object?>
            {
                [field] = StoredValue.Read(value),
                ["player1Present"] = true,
                ["player2Present"] = true,
            }));
            return true;
        }));
        RunUntil(() => _isMatchFound);
        Assert.False(Duels.GetDuel().IsRemoteGame);
    }

    /// <summary>The server schedules the start far in the future, so neither player counts as late.</summary>
    [Fact]
    public void A_bot_steps_in_if_the_match_never_starts()
    {
        var match = DuelDocument.GetPath(Pair(Search).MatchId);
        _run.Host.Run(() => _database.Run(session =>
        {
            // Bo never arrives either, and the start lies too far ahead for the cloud to decide
            // that he is late. The game has to stop waiting by itself.
            new DocumentTable(session).Write(DocumentWrite.Merge(match, new Dictionary<string, object?> { ["startsAt"] = new DateTime(9000, 1, 1) }));
            return true;
        }));
        RunUntil(() => _isMatchFound);
        Assert.False(Duels.GetDuel().IsRemoteGame);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Quitting_the_game_lets_the_opponent_win(bool hasStarted)
    {
        var friends = _run.Get<IPwFService>();
        FindMatch(friends.PayWithFree, EnterRoom(friends));
        if (hasStarted) Launch();
        _run.Quit();
        // Result blocks until the cloud has told the opponent how the match ended. That happens
        // whether or not the player had launched it.
        Assert.Equal(OpponentId, Result.Winner);
        var terms = _opponent.Terms!;
        // Quitting also has to decline the rematch. Assert.False rejects null too, so a missing
        // answer would fail the test.
        Assert.False(DuelDocument.ReadAnswer(Read(DuelDocument.GetPath(terms.MatchId)), terms, terms.GetOpponent(OpponentId)));
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void A_crashed_duel_ends_on_restart_unless_the_player_switched_machines(bool hasStarted, bool isOtherMachine)
    {
        FindMatch(Search, _opponent.Enter());
        if (hasStarted) Launch();
        Crash();
        // Another machine gets the save from the cloud, but not the preferences.
        if (isOtherMachine) File.Delete(Path.Combine(GameFolder, "preferences.json"));
        _run = Start();
        _run.Host.Run(() => _run.Get<DuelSettlement>().LeftMatchesSettled);
        // On the same machine, the restarted game gives up the duel and Bo wins. On another one
        // there must be no result, because the duel may still be running where it was started.
        Assert.Equal(isOtherMachine ? null : OpponentId, DuelDocument.ReadResult(Read(DuelDocument.GetPath(_opponent.Terms!.MatchId)))?.Winner);
        // A life is due only if the duel had started and this machine left it.
        Assert.Equal(hasStarted && !isOtherMachine, _run.Get<Lives>().HasPaidForLeaving);
    }

    [Fact]
    public void An_unfinished_duel_unknown_to_the_cloud_costs_nothing()
    {
        _run.Player.SetTrophies(30);
        FindMatch(Search, _opponent.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Quit();
        // The save still holds the duel when its document disappears, so the restarted game finds
        // nothing that it could settle.
        _run.Host.Run(() => _database.Run(session =>
            session.Execute("DELETE FROM documents WHERE path = $0", $"{DuelDocument.GetPath(_opponent.Terms!.MatchId)}")));
        _run = Start();
        RunUntil(() => _run.Player.HeldDuel == null);
        Assert.Equal(30, _run.Player.Trophies);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_void_match_costs_nothing(bool quitsTheGame)
    {
        _run.Player.SetTrophies(30);
        var lives = _run.Get<Lives>().Count;
        // Added before the search, so that the player brings the boost into the match. The number
        // is also what must be left at the end.
        var boosts = GiveBoost();
        FindMatch(Search, _opponent.Enter());
        Launch();
        PlayBoost();
        // FindMatch leaves this field alone, but EndMatch below needs to know the match.
        _lastMatchId = _opponent.Terms!.MatchId;
        EndMatch(winner: null);
        if (quitsTheGame)
        {
            _run.Quit();
            _run = Start();
        }
        else _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "The player has given up"));
        RunUntil(() => _run.Player.HeldDuel == null);
        // A void match must give back everything: the trophies don't change, the life isn't lost
        // and the boost that was played returns.
        Assert.Equal((30, lives, boosts), (_run.Player.Trophies, _run.Get<Lives>().Count, BoostCount));
    }

    [Fact]
    public void Giving_up_offline_refunds_the_life_if_the_opponent_left()
    {
        var lives = _run.Get<Lives>().Count;
        FindMatch(Search, _opponent.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        var settlement = _run.Get<DuelSettlement>();
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "The player has given up"));
        RunUntil(() => settlement.LastOutcome != null);
        // The game can't ask the cloud yet, so it takes the life at once. A refund follows if the
        // cloud decides otherwise.
        Assert.Equal(lives - 1, _run.Get<Lives>().Count);

        // Records that Bo has left before the game is online again, so his absence is in the cloud
        // when the player's surrender arrives.
        _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(_opponent.Terms!, OpponentId, isPresent: false)]));
        _run.Get<CloudConditions>().IsOffline = false;
        _run.Host.Run(settlement.SyncTrophies);
        // The trophies now match the cloud's total and the life has been returned.
        Assert.Equal((Result.Of(_run.Player.PlayerId).Total, lives), (_run.Player.Trophies, _run.Get<Lives>().Count));
    }

    [Fact]
    public void Giving_up_a_duel_offline_does_not_affect_the_next_one()
    {
        var settlement = _run.Get<DuelSettlement>();
        FindMatch(Search, _opponent.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        // Pair waits for a match after this one, so it can't return the duel that was just given
        // up.
        _lastMatchId = _opponent.Terms!.MatchId;
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "The player has given up"));
        RunUntil(() => settlement.LastOutcome != null);
        _run.Get<CloudConditions>().IsOffline = false;

        var next = Pair(Search);
        // Both players must be in the next match before the sync, so that a surrender sent to the
        // wrong match would end it.
        _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(next, OpponentId)]));
        _run.Host.Run(settlement.SyncTrophies);
        RunUntil(() => _run.Player.HeldDuel == null);
        // The first duel is settled when HeldDuel is null. The next one must still be open.
        Assert.Null(DuelDocument.ReadResult(Read(DuelDocument.GetPath(next.MatchId))));
    }

    /// <summary>The cloud's result of the first duel contains the trophies that the player had before the second one.</summary>
    [Fact]
    public void Duels_lost_offline_to_a_person_and_a_bot_both_cost_trophies_after_a_restart()
    {
        _run.Host.Run(() => _database.Run(session => new CardTable(session).Book(_run.Player.PlayerId, 100)));
        _run.Player.SetTrophies(100);
        FindMatch(Search, _opponent.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Get<CloudConditions>().IsOffline = true;
        GiveUp();
        // Cleared so that the wait below sees the bot's match and not the one against Bo.
        _isMatchFound = false;
        _run.Host.Do(() => _run.Get<MatchmakingManager>().FindMatch("", 0));
        RunUntil(() => _isMatchFound);
        Launch();
        RunUntil(() => IsOwnTurn);
        GiveUp();
        // The total after both losses, as the game has worked it out offline. The restart must
        // neither return to the cloud's older total nor subtract a loss twice.
        var total = _run.Player.Trophies;
        _run.Quit();

        _run = Start();
        _run.Host.Run(() => _run.Get<DuelSettlement>().LeftMatchesSettled);
        Assert.Equal((OpponentId, total), (Result.Winner, _run.Player.Trophies));

        void GiveUp()
        {
            var matchId = Duels.GetDuel().Parameters.Terms!.MatchId;
            _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "The player has given up"));
            // Comparing the IDs is necessary, because LastOutcome still holds the first duel's
            // outcome when the second one ends.
            RunUntil(() => _run.Get<DuelSettlement>().LastOutcome?.MatchId == matchId);
        }
    }

    /// <summary>The cloud is restored from a backup that was made during the duel. The player has played another duel since.</summary>
    [Fact]
    public void A_duel_is_not_paid_again_after_the_cloud_is_restored_from_a_backup()
    {
        StartBeforeLastMove();
        // Keeps a copy of the document that leads the player to their match. The cloud deletes it
        // after the duel, and the test writes it back later to imitate the backup.
        var pointer = Read(Matchmaker.PointerOf(_run.Player.PlayerId));
        _run.Host.Do(SowWinningMove);
        var settlement = _run.Get<DuelSettlement>();
        RunUntil(() => settlement.LastOutcome != null && !Read(pointer.Path).Exists);
        Assert.True(settlement.LastOutcome!.Coins > 0);
        // The game can no longer recognise the restored duel by comparing it with the last one
        // that it settled.
        _run.Player.LastDuelId = "a later one";
        var coins = Coins;
        _run.Quit();
        // Puts the pointer back while the game is closed, so the next start finds the old duel as
        // if it had just been left.
        RunBetweenFrames(() => _database.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(pointer.Path, pointer.Fields!));
            return true;
        }));
        _run = Start();
        _run.Host.Run(() => _run.Get<DuelSettlement>().LeftMatchesSettled);
        Assert.Equal(coins, Coins);
    }

    [Fact]
    public void A_duel_deleted_from_the_cloud_ends_and_costs_nothing()
    {
        var lives = _run.Get<Lives>().Count;
        FindMatch(Search, _opponent.Enter());
        Launch();
        RunUntil(() => IsOwnTurn);
        // Deletes the match while it's being played, so neither player can get a result for it any
        // more.
        _run.Host.Run(() => _database.Run(session =>
            session.Execute("DELETE FROM documents WHERE path = $0", $"{DuelDocument.GetPath(_opponent.Terms!.MatchId)}")));
        var settlement = _run.Get<DuelSettlement>();
        RunUntil(() => settlement.LastOutcome != null);
        Assert.Equal((0, lives), (settlement.LastOutcome!.Change, _run.Get<Lives>().Count));
    }

    [Fact]
    public void A_room_ignores_earlier_matches_and_reopens_if_the_friend_leaves()
    {
        var friends = _run.Get<IPwFService>();
        Pair(friends.PayWithFree);
        LeaveMatch();
        // Starts no new search. The room must have reopened by itself, and Pair waits until it's
        // back in the queue before Bo enters again.
        var terms = Pair(static () => { });
        _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId)]));
        RunUntil(() => _isMatchFound);

        // The match above is never finished, so the cloud keeps its documents. A new room must ignore them.
        _isMatchFound = false;
        // Bo enters the new room but isn't present in its match yet. If the game reports a match
        // now, it has taken an earlier one for the new one.
        Pair(friends.CreateMatch);
        Assert.False(_isMatchFound);
    }

    [Fact]
    public void After_cancelling_and_creating_a_room_again_the_new_code_is_shown()
    {
        var friends = _run.Get<IPwFService>();
        // Slows the cloud down, so that the first room is still being created when the player
        // cancels and pays for another.
        _run.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(.5);
        _run.Host.Do(friends.PayWithFree);
        _run.Host.Run(.1f);
        _run.Host.Do(() =>
        {
            friends.CancelFindMatchConfirmed();
            friends.PayWithFree();
        });
        // The cancelled search must be finished too, because it could still change the queue entry
        // that is read below.
        RunUntil(() => !string.IsNullOrEmpty(friends.RoomID) && _run.Get<MatchmakingManager>().EarlierSearches.IsCompleted);
        Assert.True(Read(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, _run.Player.PlayerId)).TryGet<string>(MatchQueue.RoomCode, out var code));
        Assert.Equal(friends.RoomID, code);
    }

    [Theory]
    [InlineData("the friend joins", 1)]
    [InlineData("the room times out", 0)]
    [InlineData("the player closes the room", 0)]
    [InlineData("the player quits the game", 0)]
    [InlineData("the game crashes", 0)]
    public void A_room_is_charged_only_if_the_friend_joins(string ending, int expectedUses)
    {
        var friends = _run.Get<IPwFService>();
        var search = _run.Get<MatchmakingManager>();
        if (expectedUses > 0) FindMatch(friends.PayWithFree, EnterRoom(friends));
        else
        {
            // Start a search that times out sooner than the room's own. Only one search runs at a time.
            if (ending == "the room times out") _run.Host.Do(() => search.CreatePwFMatch(2));
            _run.Host.Do(friends.PayWithFree);
            RunUntil(() => !string.IsNullOrEmpty(friends.RoomID));
            // The free room is counted as soon as it opens. The endings below that expect 0
            // therefore show that the use is given back.
            Assert.Equal(1, _run.Get<IPwfSaveDataProvider>().GetUsedFreeRoomCount());
        }
        // Only one of these endings applies to each case. Quitting and crashing need a restart,
        // because the use is then given back by the next game.
        if (ending == "the player closes the room") _run.Host.Do(friends.CancelFindMatchConfirmed);
        if (ending == "the player quits the game")
        {
            _run.Quit();
            _run = Start();
        }
        else if (ending == "the game crashes")
        {
            Crash();
            _run = Start();
        }
        else RunUntil(() => !search.IsFindingMatch);
        Assert.Equal(expectedUses, _run.Get<IPwfSaveDataProvider>().GetUsedFreeRoomCount());
    }

    [Fact]
    public void A_crash_while_paying_for_a_room_costs_no_gems()
    {
        // Uses up the free rooms, so that the player has to pay with gems.
        var rooms = _run.Get<IPwfSaveDataProvider>();
        while (rooms.GetUsedFreeRoomCount() < _run.Get<IPwFConfigProvider>().NumberOfFreeRoomGenerations) rooms.UseFreeRoomGeneration();
        _run.Get<IWalletDataProvider>().SetAmount(WalletConst.GemID, 10);
        _run.Host.Run(_run.Get<IGameStateService>().SaveImmediate);
        // Leaves three seconds between the request and the cloud's response, in which the crash
        // can happen.
        _run.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(3);
        var saveFile = Path.Combine(GameFolder, "localFileSave.json");
        // The wait below recognises the local save by a newer time than this one.
        var lastSaved = File.GetLastWriteTimeUtc(saveFile);
        _run.Host.Do(_run.Get<IPwFService>().PayWithGems);
        // Crash after the local save, before the cloud has responded.
        RunUntil(() => File.GetLastWriteTimeUtc(saveFile) > lastSaved);
        // Crash would save the game once more and so hide what the payment itself has written.
        CrashNow();
        _run = Start();
        Assert.Equal(10, Gems);
    }

    [Theory]
    [InlineData(.1f)]
    [InlineData(120)]
    public void A_declined_rematch_does_not_affect_the_next_search(float secondsToWait)
    {
        var friends = _run.Get<IPwFService>();
        FindMatch(friends.PayWithFree, EnterRoom(friends));
        Launch();
        RunUntil(() => IsOwnTurn);
        _run.Host.Do(() => Board.GetService<IMatchStateService>()!.TryAbortMatch(_run.Player.PlayerId, "The player has given up"));
        RunUntil(() => !_run.Get<IBoardGameService>().IsMatchRunning);

        var rematches = _run.Get<Rematches>();
        var search = _run.Get<MatchmakingManager>();
        // Finish all uploads first, because an interrupted one would log errors of its own.
        _run.Host.Run(((GameStateService)_run.Get<IGameStateService>()).SaveGameState);

        // Declining a rematch while offline isn't an error.
        using (var log = new ErrorLog())
        {
            _run.Get<CloudConditions>().IsOffline = true;
            _run.Host.Do(() =>
            {
                rematches.Open();
                rematches.Answer(isWanted: false);
            });
            // Waits until the failed attempt to decline has been logged, so that Errors is checked
            // only after it had a chance to grow.
            _run.Host.Run(() => log.WaitFor("[Rematches]", TestContext.Current.CancellationToken));
            _run.Get<CloudConditions>().IsOffline = false;
            Assert.Empty(log.Errors);
        }
        // The refusal must reach the cloud now that the connection is back.
        RunUntil(() => DuelDocument.ReadAnswer(Read(DuelDocument.GetPath(_opponent.Terms!.MatchId)), _opponent.Terms, _run.Player.PlayerId) == false);
        // The two cases end the rematch search differently. With .1 seconds it times out, with 120
        // it lasts until Bo declines. The long one also starts offline and enters the queue only
        // later.
        _run.Get<CloudConditions>().IsOffline = secondsToWait > 1;
        _run.Host.Do(() =>
        {
            rematches.Open();
            rematches.Answer(isWanted: true);
            search.FindRematch(_opponent.Terms!.MatchId, secondsToWait);
        });
        if (secondsToWait > 1)
        {
            _run.Host.Run(1);
            _run.Get<CloudConditions>().IsOffline = false;
            RunUntil(() => IsInQueue);
            Answer(isWanted: false);
        }
        RunUntil(() => !search.IsFindingMatch);
        // Starts an ordinary search. Bo's answers below still concern the old match, so they must
        // not end it.
        _run.Host.Do(Search);
        RunUntil(() => IsInQueue);
        Answer(isWanted: true);
        Answer(isWanted: false);
        Assert.True(search.IsFindingMatch);

        void Answer(bool isWanted)
        {
            _run.Host.Run(() => _cloud.Documents.Write([DuelDocument.CreateAnswerWrite(_opponent.Terms!, OpponentId, isWanted)]));
            // Gives the cloud time to pass the answer on to the game before the test continues.
            RunInRealTime(seconds: .2);
        }
    }

    [Fact]
    public void An_abandoned_room_does_not_affect_the_next_search()
    {
        var failures = new List<string>();
        var search = _run.Get<MatchmakingManager>();
        search.OnRoomFull += () => failures.Add("Room not found");
        search.SubscribeToMatchCancel(() => failures.Add("Search cancelled"));
        // The room can be found, but its owner is gone.
        var room = new Dictionary<string, object?>
        {
            ["room_code"] = "ROOM42", ["rules"] = DuelTerms.CurrentRules, ["waitsSince"] = DateTime.UtcNow.AddHours(-1),
        };
        // The room has been waiting for an hour, but the player behind it no longer responds.
        RunBetweenFrames(() => _database.Run(session =>
        {
            new DocumentTable(session).Write(DocumentWrite.Set(CloudPath.Of(FirestoreConstants.MatchQueueCollectionName, OpponentId), room));
            return true;
        }));

        // Each response takes half a second. After .75 seconds the room has been found, and the
        // request to enter it is still open until about one second has passed.
        _run.Get<CloudConditions>().Delay = TimeSpan.FromSeconds(.5);
        _run.Host.Do(() => search.JoinPwFMatch("ROOM42", 3000));
        // Wait until the game has found the room and its request to enter is on the way.
        RunInRealTime(seconds: .75);
        // Cancels and searches again in the same step, so the answer about the room arrives while
        // the new search is running.
        _run.Host.Do(() =>
        {
            search.CancelFind();
            search.FindMatch("", 3000);
        });
        // Ends in either case, so that the assertions can tell which one occurred. A late answer
        // must not report a failure or stop the new search.
        RunUntil(() => IsInQueue || !search.IsFindingMatch);
        Assert.Empty(failures);
        Assert.True(search.IsFindingMatch);
    }

    [Fact]
    public void Trophies_won_in_another_cloud_do_not_count_in_this_one()
    {
        SaveCard();
        _run.Player.SetTrophies(1500);
        // The cloud has a card for the player but no trophies, so its 0 replaces the 1500 of the
        // save.
        _run.Host.Run(_run.Get<DuelSettlement>().SyncTrophies);
        Assert.Equal(0, _run.Player.Trophies);
    }

    [Fact]
    public void The_match_continues_after_an_error_in_a_move()
    {
        FindMatch(Search, _opponent.Enter());
        Launch();
        var hasThrown = false;
        Board.GetService<IMatchStateService>()!.OnMove += move =>
        {
            if (hasThrown || move.MoveType != MoveType.Sow || move.MovePlayed.MoveData?.PlayerId != OpponentId) return;
            // Set before the exception, so that the handler fails only for Bo's first sowing move
            // and the later ones are played normally.
            hasThrown = true;
            throw new InvalidOperationException("on purpose");
        };
        PlayToTheEnd();
        Assert.True(hasThrown);
        Assert.Equal(Seat.Rotate(_opponent.Board!.Stones), Stones);
    }

    [Fact]
    public void A_cloud_outage_restarts_the_turn_timer()
    {
        FindMatch(Search, _opponent.Enter());
        Launch();
        // Waits until the player's time has run out, so that the full turn afterwards can only
        // come from the outage.
        RunUntil(() => IsOwnTurn && Core.GetTurnTimerRemainingTime() <= 0);
        RunDuringOutage(static () => { });
        RunUntil(() => Core.GetTurnTimerRemainingTime() > DuelTerms.DefaultTurnSeconds - 5);

        // The referee allows extra time until the opponent has seen the move. A slow machine may use up some of it.
        RunDuringOutage(Sow);
        RunUntil(() => Core.GetTurnTimerRemainingTime() > DuelTerms.DefaultTurnSeconds - 2);

        void RunDuringOutage(Action work)
        {
            _run.Get<CloudConditions>().IsOffline = true;
            _run.Host.Do(work);
            _run.Host.Run(5);
            // Moves the start of the cloud's uninterrupted run up to its last heartbeat. To the
            // referee, an outage has then just ended.
            _run.Host.Run(() => _database.Run(static session => session.Execute("UPDATE heartbeat SET since = last")));
            _run.Get<CloudConditions>().IsOffline = false;
        }
    }

    [Fact]
    public void After_the_computer_wakes_up_the_turn_timer_is_synchronised_with_the_referee()
    {
        StartBeforeLastMove();
        RunBetweenFrames(() => _database.Run(session =>
        {
            var documents = new DocumentTable(session);
            // Puts the start of the match and Bo's first move 12 seconds into the past. By the
            // referee's clock, the player has therefore used up 12 seconds of their turn.
            var startTime = session.Now.ToDateTime().AddSeconds(-12);
            documents.Write(DocumentWrite.Merge(DuelDocument.GetPath(_lastMatchId!), new Dictionary<string, object?> { [DuelDocument.StartsAt] = startTime }));
            documents.Write(DocumentWrite.Merge(
                DuelDocument.GetRecordPath(_lastMatchId!).Child(DuelDocument.FormatNumber(0)),
                new Dictionary<string, object?> { [FirestoreConstants.TimestampFieldName] = startTime }));
            // Extends the cloud's uninterrupted run by a minute, so that the times set above don't
            // fall before its beginning and look like part of an outage.
            session.Execute("UPDATE heartbeat SET since = since - $0", TimeSpan.FromMinutes(1).Ticks);
            return true;
        }));
        // Lets the game's clock jump as it does when a computer wakes up. This is what should make
        // the game compare its timer with the cloud again.
        GameClock.Shift += TimeSpan.FromSeconds(3);
        // The turn timer drops suddenly when the game notices how much time has passed.
        var remaining = 0f;
        // The jump itself accounts for 3 seconds, so a drop of more than 5 between two checks
        // shows that the referee's 12 seconds were taken over. The first check compares with 0 and
        // can't succeed.
        RunUntil(() =>
        {
            var previous = remaining;
            remaining = Core.GetTurnTimerRemainingTime();
            return previous - remaining > 5;
        });
    }

    public void Dispose()
    {
        // The players close before the cloud and the database that they use. The folder goes last,
        // because their files lie in it.
        GameClock.Shift = default;
        _opponent.Dispose();
        _run.Dispose();
        _cloud.Dispose();
        _database.Dispose();
        OnlineOptions.Current = _originalOptions;
        TestFolder.Delete(_folder);
    }

    private string GameFolder => Path.Combine(_folder, "game");

    /// <summary>Saves everything and then crashes the game. Nothing is saved or sent afterwards.</summary>
    private void Crash()
    {
        _run.Host.Run(_run.Get<IGameStateService>().SaveImmediate);
        CrashNow();
    }

    /// <summary>
    /// Going offline first keeps Dispose from telling the cloud anything, such as that the player
    /// is leaving a match. To the cloud, the player just falls silent.
    /// </summary>
    private void CrashNow() => TestFolder.Crash(GameFolder, () =>
    {
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Dispose();
    });

    private GameRun Start(bool startsOffline = false)
    {
        // The folder is the same for each start, so a restarted game finds the save of the
        // previous one.
        var run = new GameRun(Directory.CreateDirectory(GameFolder).FullName, startsOffline);
        // The scene must be loaded first, because the match controller initialised below is one of
        // its services.
        run.Host.Run(() => run.Host.Stage.Scenes.Load(BoardScene.BuildIndex).Done);
        run.Host.Run(() => Task.WhenAll(run.Get<GameEvent>().Initialize(), run.Get<IBoardGameService>().Initialize()));
        run.Host.Run(() => Board.GetService<IMatchController>()!.Initialize());
        run.Host.Run(() => Task.WhenAll(run.Get<DuelSettlement>().Initialize(), run.Get<IPwFService>().Initialize()));
        // The subscription belongs to this game alone, so each restart needs a new one.
        run.Get<IPvPService>().SubscribeToMatchFound(() => _isMatchFound = true);
        return run;
    }

    /// <summary>Saves the player's card with a name. Without one, the cloud doesn't show it to anybody.</summary>
    private void SaveCard()
    {
        _run.Player.SetUsername("Ada");
        var save = CloudPath.Of(FirestoreConstants.UserSavesCollectionName, _run.Player.PlayerId);
        var card = new Dictionary<string, object?> { [FirestoreConstants.MultiplayerProfileFieldName] = new { Name = "Ada" } };
        // Merges the name into the player's document, so that the other fields of the save remain.
        _run.Host.Run(() => _run.Get<ICloud>().Documents.Write([DocumentWrite.Merge(save, card)]));
    }

    private void Launch() => _run.Host.Do(() => Assert.True(Duels.LaunchPvPMatch()));

    /// <summary>
    /// Half a minute leaves Bo enough time to enter before a bot takes his place.
    /// </summary>
    private void Search() => _run.Get<MatchmakingManager>().FindMatch("", 30);

    /// <summary>Pairs the player with Bo, who doesn't join the match yet.</summary>
    private DuelTerms Pair(Action search, bool isOffline = false)
    {
        _run.Host.Do(search);
        var friends = _run.Get<IPwFService>();
        // The queue entry must exist before Bo enters, and RoomID must be set because it's passed
        // on to him.
        RunUntil(() => IsInQueue && friends.RoomID != null);
        // Switched only now, because the entry couldn't have reached the cloud during an outage.
        _run.Get<CloudConditions>().IsOffline = isOffline;
        _run.Host.Run(async () =>
        {
            await _opponent.Enter(friends.RoomID!);
            // Skips the match of an earlier pairing, so a second call returns the new one.
            _lastMatchId = await _opponent.WaitForMatch(after: _lastMatchId);
        });
        return DuelDocument.ReadTerms(Read(DuelDocument.GetPath(_lastMatchId!)));
    }

    /// <summary>Starts a match against Bo on a board that the player's next move wins.</summary>
    /// <param name="isPlayersTurn">If false, Bo wins instead, with the first move.</param>
    private void StartBeforeLastMove(bool isPlayersTurn = true)
    {
        var terms = Pair(Search);
        var board = new Dictionary<string, object?>
        {
            [DuelDocument.Board] = BoardBeforeLastMove,
            [FirestoreConstants.StartingPlayerIdFieldName] = OpponentId,
        };
        // Bo sows his pit 0, which holds one stone. His store stays at 24, so the move doesn't win
        // and the turn passes to the player.
        var firstMove = Newtonsoft.Json.JsonConvert.SerializeObject(new DuelAction { Kind = DuelActionKind.Sow, Player = OpponentId });
        RunBetweenFrames(async () =>
        {
            await _database.Run(session =>
            {
                var documents = new DocumentTable(session);
                // The board and the first move must be in the cloud before Bo arrives, because the
                // game reads the match when both players are present.
                documents.Write(DocumentWrite.Merge(DuelDocument.GetPath(terms.MatchId), board));
                if (isPlayersTurn) CloudMatch.Of(session, documents.Read(DuelDocument.GetPath(terms.MatchId))).Record(DuelDocument.FormatNumber(0), firstMove);
                return true;
            });
            await _cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, OpponentId)]);
        });
        RunUntil(() => _isMatchFound);
        Launch();
        if (isPlayersTurn) RunUntil(() => IsOwnTurn);
    }

    private void WinOffline()
    {
        MakeLastMoveOffline(SowWinningMove);
        // Waits until the player has seen the end of the match. Tests that need to quit earlier
        // call MakeLastMoveOffline themselves.
        RunUntil(() => !_run.Get<IBoardGameService>().IsMatchRunning);
    }

    private void MakeLastMoveOffline(Action move)
    {
        StartBeforeLastMove();
        _run.Get<CloudConditions>().IsOffline = true;
        _run.Host.Do(move);
    }

    /// <summary>
    /// Pit 5 holds one stone and lies next to the store, which grows from 24 to 25.
    /// </summary>
    private void SowWinningMove() => Assert.True(TrySow(5));

    /// <param name="winner">Null for a match that doesn't count.</param>
    private void EndMatch(string? winner)
    {
        var match = Read(DuelDocument.GetPath(_lastMatchId!));
        RunBetweenFrames(() => _database.Run(session =>
        {
            CloudMatch.Of(session, match).End(winner);
            return true;
        }));
    }

    /// <returns>The number of Swap boosts that the player now has.</returns>
    private int GiveBoost()
    {
        // The player must own the boost before it can go into the loadout.
        _run.Player.AddMultiWare(BoostWare.OfAmount(1));
        _run.Player.Loadout.SetBoosts([(Powerup)BoostWare.Stagelet!]);
        return BoostCount;
    }

    private void PlayBoost(bool isOffline = false)
    {
        // Sows one pit per turn until the store, which is slot 6, can pay for the boost. Returning
        // false after a move lets the game run until the player's next turn.
        RunUntil(() =>
        {
            if (!IsOwnTurn) return false;
            if (Stones[6] >= BoostRule.Find(BoostType.Swap)!.Price) return true;
            // Sows the pit nearest to the store first, otherwise the match may end before the store can pay for a boost.
            Assert.True(TrySow(Array.FindLastIndex(Stones[..6], static stones => stones > 0)));
            return false;
        });
        var amount = BoostCount;
        // Set only after the sowing, so that those moves have been sent and the boost alone is
        // held back.
        _run.Get<CloudConditions>().IsOffline = isOffline;
        var boost = BoostMoves.Create(BoostType.Swap, _run.Player.PlayerId, Array.FindIndex(Stones, static stones => stones > 0), Core.LastGameMatchData!.MatchParameters)!;
        _run.Host.Do(() => Assert.True(Board.GetService<IInputController>()!.TrySubmitMove(new(MoveType.Boost, boost), forceMove: true)));
        // The amount falls when the boost is used, even offline. Callers can then check whether
        // it's returned.
        RunUntil(() => BoostCount == amount - 1);
    }

    /// <summary>
    /// Leaves the match in Bo's name, so the game learns of it only through the cloud.
    /// </summary>
    private void LeaveMatch() => _run.Host.Run(() => Matchmaker.TryVoidMatch(_cloud.Functions, OpponentId, _lastMatchId!, isLeaving: true));

    /// <summary>Blocks the game while the work runs, so that the game sees all its changes at once.</summary>
    private static void RunBetweenFrames(Func<Task> work) => Task.Run(work).Wait();

    /// <summary>Reads a document directly from the cloud's database.</summary>
    private CloudDocument Read(CloudPath path) => _database.Run(session => new DocumentTable(session).Read(path)).Result;

    /// <summary>The result that the cloud has sent to the opponent.</summary>
    private DuelResult Result => _opponent.Result.GetAwaiter().GetResult();

    private Ware BoostWare => _run.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>("boost_swap_item")!;

    private int BoostCount => _run.Player.GetPowerupAmount((Powerup)BoostWare.Stagelet!);

    /// <summary>
    /// The player's six pits come first, then their store at index 6, then the opponent's side.
    /// Empty if no board has been recorded yet.
    /// </summary>
    private static int[] Stones => Core.LastGameMatchData.TryGetLastBoardState(out var board) ? [.. board.Slots.Select(static slot => slot.StoneCount)] : [];

    /// <summary>
    /// While listeners are busy, the last move is still being shown. A move made then could rest on
    /// a board that is about to change.
    /// </summary>
    private bool IsOwnTurn => !Core.AreListenersBusy() && Board.GetService<IMatchStateService>()!.IsWaitingForMove
        && Core.LastGameMatchData.TryGetLastTurn(out var turn) && turn.TurnPlayerId == _run.Player.PlayerId;

    /// <summary>
    /// The caller creates this task before FindMatch starts the search. It must therefore return at
    /// once and wait for the room's code in the background.
    /// </summary>
    private async Task EnterRoom(IPwFService friends)
    {
        await Task.Yield();
        while (string.IsNullOrEmpty(friends.RoomID)) await Task.Delay(5);
        await _opponent.Enter(friends.RoomID);
    }

    /// <summary>Starts the player's search and waits for the opponent. Then both begin to play the match.</summary>
    private void FindMatch(Action search, Task opponentArrival)
    {
        _run.Host.Do(search);
        // Bo runs on another thread, because the game needs this one for its frames. Waiting for
        // him directly would stop the game that he is waiting for.
        var match = Task.Run(async () =>
        {
            await opponentArrival;
            await _opponent.Play(await _opponent.WaitForMatch());
        });
        RunUntil(() => _isMatchFound && match.IsCompleted);
        // Throws the exception of Bo's task, if it had one.
        match.GetAwaiter().GetResult();
    }

    private void PlayToTheEnd(int outageAfterMoves = -1)
    {
        var conditions = _run.Get<CloudConditions>();
        // Compared before it's increased, so the first move has number 0. The default of -1 never
        // matches, and there is no outage.
        var moves = 0;
        var isDisconnected = false;
        RunUntil(() =>
        {
            // The connection returns only after the game has noticed the outage and finished
            // showing the move, so the move really waits offline.
            if (isDisconnected && !Core.AreListenersBusy()) conditions.IsOffline = false;
            // The match must be over on both sides. The game can show its end before the cloud has
            // sent Bo the result.
            if (!IsOwnTurn) return !_run.Get<IBoardGameService>().IsMatchRunning && _opponent.Result.IsCompleted;
            // The move is shown immediately and reaches the opponent when the connection is back.
            if (moves++ == outageAfterMoves)
            {
                conditions.IsOffline = true;
                _run.Get<INetworkAdaptor>().OnPlayerDisconnected += () => isDisconnected = true;
            }
            Sow();
            return false;
        });
    }

    private void Sow()
    {
        // Tries the pits in order and stops at the first that the game accepts. Empty pits are
        // refused, so the loop passes over them.
        for (var slot = 0; slot < 6; slot++)
            if (TrySow(slot))
                break;
    }

    /// <summary>
    /// Takes the number of stones from the current board, so the call belongs after a check that no
    /// earlier move is still being shown. Returns false if the game refuses the move.
    /// </summary>
    private bool TrySow(int slot) => Board.GetService<IInputController>()!.TrySubmitMove(
        new(MoveType.Sow, new SowMoveData { PlayerId = _run.Player.PlayerId, SlotIndex = slot, StoneCount = Stones[slot] }));

    private void RunUntil(Func<bool> condition) => _run.Host.Await(condition);

    /// <summary>Runs the game for this many real seconds, to give the cloud's threads time to respond.</summary>
    private void RunInRealTime(double seconds)
    {
        // Measures real time, because the game's own time can pass at another speed while it runs
        // under the test's control.
        var stopwatch = Stopwatch.StartNew();
        RunUntil(() => stopwatch.Elapsed.TotalSeconds > seconds);
    }
}
