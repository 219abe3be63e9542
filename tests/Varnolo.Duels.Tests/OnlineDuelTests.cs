using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Match.Duels;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;

namespace Varnolo.Tests.Match.Online;

/// <summary>Tests the course of a match between the complete game and an opponent in the same cloud.</summary>
public sealed class OnlineDuelTests : OnlineGameTests
{
    private Ware SwapWare => Game.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetStageasset<Ware>("boost_swap_item")!;

    private int SwapCount => Player.GetPowerupAmount((Powerup)SwapWare.Stagelet!);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_duel_has_the_same_result_for_both_players_and_the_cloud(bool opponentStarts)
    {
        var livesBefore = LifeCount;
        FindOpponent(startingPlayer: opponentStarts ? OpponentId : PlayerId);
        Assert.Equal("Bo", Duels.GetDuel().OpponentProfile!.Username);
        Launch();
        PlayToTheEnd(outageAfterMoves: 2);

        RunUntil(() => Settlement.LastOutcome != null);
        var outcome = Settlement.LastOutcome!;
        var result = WaitForOpponentsResult();
        Assert.Equal(result.Winner == PlayerId, outcome.IsWon);
        Assert.Equal(result.Of(PlayerId), (outcome.Change, outcome.Total));
        Assert.Equal(outcome.Total, Player.Trophies);
        Assert.Equal(outcome.IsWon ? livesBefore : livesBefore - 1, LifeCount);
        Assert.Equal(Seat.Rotate(Opponent.Board!.Stones), Stones);
    }

    [Fact]
    public void A_refused_move_is_undone_and_the_match_continues()
    {
        MeetOpponentInRoom();
        Launch();
        WaitForOwnTurn();

        // This move was made on a board that differs from the referee's: there, the player doesn't have the boost.
        var stonesBefore = Stones;
        var isCorrected = false;
        var adaptor = Game.Get<INetworkAdaptor>();
        adaptor.OnCorrected += () => isCorrected = true;
        Game.Host.Do(() => adaptor.SendMove(CreateSwapMove(pit: 1)));
        RunUntil(() => isCorrected && !Core.AreListenersBusy());
        Assert.Equal(stonesBefore, Stones);
        Assert.True(Game.Get<IBoardGameService>().IsMatchRunning);
        PlayToTheEnd();
        Assert.Equal(Seat.Rotate(Opponent.Board!.Stones), Stones);
    }

    [Fact]
    public void A_boost_played_too_late_is_returned()
    {
        GiveSwapBoost();
        var boostsBefore = SwapCount;
        MeetOpponentInRoom();
        Launch();
        WaitUntilSwapIsAffordable();
        GoOffline();
        PlaySwap();
        RecordAction(new() { Kind = DuelActionKind.TimedOut, Player = PlayerId });
        GoOnline();
        RunUntil(() => SwapCount == boostsBefore);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_void_match_costs_nothing(bool quitsTheGame)
    {
        Player.SetTrophies(30);
        GiveSwapBoost();
        var livesBefore = LifeCount;
        var boostsBefore = SwapCount;
        StartDuel();
        WaitUntilSwapIsAffordable();
        PlaySwap();
        EndMatch(winner: null);
        if (quitsTheGame)
        {
            Game.Quit();
            StartGame();
        }
        else GiveUp();
        RunUntil(() => Player.HeldDuel == null);
        Assert.Equal(30, Player.Trophies);
        Assert.Equal(livesBefore, LifeCount);
        Assert.Equal(boostsBefore, SwapCount);
    }

    [Fact]
    public void The_match_continues_after_an_error_in_a_move()
    {
        StartDuel();
        var hasThrown = false;
        Board.GetService<IMatchStateService>()!.OnMove += move =>
        {
            if (hasThrown || move.MoveType != MoveType.Sow || move.MovePlayed.MoveData?.PlayerId != OpponentId) return;
            hasThrown = true;
            throw new InvalidOperationException("on purpose");
        };
        PlayToTheEnd();
        Assert.True(hasThrown);
        Assert.Equal(Seat.Rotate(Opponent.Board!.Stones), Stones);
    }

    [Fact]
    public void A_cloud_outage_restarts_the_turn_timer()
    {
        FindOpponent();
        // Skip the time that players have to get to the board.
        GameClock.Shift = MatchCoordinator.TimeToBegin;
        Launch();
        RunUntil(() => IsOwnTurn && Core.GetTurnTimerRemainingTime() <= 0);
        RunDuringOutage(static () => { });
        RunUntil(() => Core.GetTurnTimerRemainingTime() > DuelTerms.DefaultTurnSeconds - 5);

        // The referee allows extra time until the opponent has seen the move. A slow machine may use up some of it.
        RunDuringOutage(SowFirstPit);
        RunUntil(() => Core.GetTurnTimerRemainingTime() > DuelTerms.DefaultTurnSeconds - 2);

        void RunDuringOutage(Action work)
        {
            GoOffline();
            Game.Host.Do(work);
            Game.Host.Run(5);
            Game.Host.Run(() => Database.Run(static session => session.Execute("UPDATE heartbeat SET since = last")));
            GoOnline();
        }
    }

    [Fact]
    public void After_the_computer_wakes_up_the_turn_timer_is_synchronised_with_the_referee()
    {
        StartDuelBeforeLastMove();
        // For the referee, the match and Bo's move are twelve seconds old.
        RunBetweenFrames(() => Database.Run(session =>
        {
            var documents = new DocumentTable(session);
            var startTime = session.Now.ToDateTime().AddSeconds(-12);
            var firstMove = DuelDocument.GetRecordPath(MatchId).Child(DuelDocument.FormatNumber(0));
            documents.Write(DocumentWrite.Merge(DuelDocument.GetPath(MatchId), new Dictionary<string, object?> { [DuelDocument.StartsAt] = startTime }));
            documents.Write(DocumentWrite.Merge(firstMove, new Dictionary<string, object?> { [FirestoreConstants.TimestampFieldName] = startTime }));
            session.Execute("UPDATE heartbeat SET since = since - $0", TimeSpan.FromMinutes(1).Ticks);
            return true;
        }));
        GameClock.Shift += TimeSpan.FromSeconds(3);
        // The turn timer drops suddenly when the game notices how much time has passed.
        var remaining = 0f;
        RunUntil(() =>
        {
            var previous = remaining;
            remaining = Core.GetTurnTimerRemainingTime();
            return previous - remaining > 5;
        });
    }

    private void GiveSwapBoost()
    {
        Player.AddMultiWare(SwapWare.OfAmount(1));
        Player.Loadout.SetBoosts([(Powerup)SwapWare.Stagelet!]);
    }

    /// <summary>Plays until it's the player's turn and their store contains enough stones for a Swap boost.</summary>
    private void WaitUntilSwapIsAffordable()
    {
        var price = BoostRule.Find(BoostType.Swap)!.Price;
        RunUntil(() =>
        {
            if (!IsOwnTurn) return false;
            if (Stones[BoardStateData.PlayerStore] >= price) return true;
            // Sow the pit nearest to the store first, otherwise the match may end before the store can pay for a boost.
            Assert.True(TrySow(Array.FindLastIndex(Stones[..BoardStateData.PlayerStore], static stones => stones > 0)));
            return false;
        });
    }

    private void PlaySwap()
    {
        var countBefore = SwapCount;
        var move = CreateSwapMove(pit: Array.FindIndex(Stones, static stones => stones > 0));
        Game.Host.Do(() => Assert.True(Board.GetService<IInputController>()!.TrySubmitMove(move, forceMove: true)));
        RunUntil(() => SwapCount == countBefore - 1);
    }

    private Move CreateSwapMove(int pit) =>
        new(MoveType.Boost, BoostMoves.Create(BoostType.Swap, PlayerId, pit, Core.LastGameMatchData!.MatchParameters)!);

    /// <param name="outageAfterMoves">The number of moves after which the player loses the connection for a while. Negative for never.</param>
    private void PlayToTheEnd(int outageAfterMoves = -1)
    {
        var moves = 0;
        var hasNoticedOutage = false;
        RunUntil(() =>
        {
            if (hasNoticedOutage && !Core.AreListenersBusy()) GoOnline();
            if (!IsOwnTurn) return !Game.Get<IBoardGameService>().IsMatchRunning && Opponent.Result.IsCompleted;
            // The move is shown immediately and reaches the opponent when the connection is back.
            if (moves == outageAfterMoves)
            {
                GoOffline();
                Game.Get<INetworkAdaptor>().OnPlayerDisconnected += () => hasNoticedOutage = true;
            }
            moves++;
            SowFirstPit();
            return false;
        });
    }
}
