/*
 * Interrupts duels by quitting, crashing, losing the connection or deleting the match, then checks
 * lives, trophies, coins and the stored result. Where a balance must stay the same, it is noted
 * before the interruption. A running game reports the end through Settlement.LastOutcome, while
 * after a restart the tests wait for Settlement.LateSettlement or an empty Player.HeldDuel. The
 * order of going offline, giving up and reconnecting matters, because it decides what the cloud
 * knows when the surrender reaches it.
 */
using Varnolo.Match.Duels;
using Varnolo.Match.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;
using Varnolo.Players.SaveGame;

namespace Varnolo.Tests.Match.Online;

/// <summary>Tests what a duel against a person costs and earns if it doesn't end normally.</summary>
public sealed class DuelSettlementTests : OnlineGameTests
{
    /// <summary>
    /// The opponent wins with their opening move, so the player never gets a turn and the outcome
    /// is void instead of lost.
    /// </summary>
    [Fact]
    public void A_duel_that_ends_before_the_players_first_turn_costs_nothing()
    {
        var livesBefore = LifeCount;
        StartDuelBeforeLastMove(hasOpponentMoved: false);
        var winningMove = new DuelAction { Kind = DuelActionKind.Sow, Player = OpponentId, Slot = LastPit };
        Game.Host.Run(() => OpponentCloud.Documents.Write([DuelDocument.CreateActionWrite(MatchId, OpponentId, 0, winningMove)]));
        RunUntil(() => Settlement.LastOutcome != null);
        Assert.True(Settlement.LastOutcome!.IsVoid);
        Assert.Equal(livesBefore, LifeCount);
        Assert.Equal(0, Player.Trophies);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Quitting_the_game_lets_the_opponent_win(bool hasStarted)
    {
        MeetOpponentInRoom();
        if (hasStarted) Launch();
        var player = PlayerId;
        Game.Quit();
        Assert.Equal(OpponentId, WaitForOpponentsResult().Winner);
        // Bo doesn't have to wait for an answer to their request for a rematch.
        Assert.False(DuelDocument.ReadAnswer(ReadMatch(), Terms!, player));
    }

    /// <summary>
    /// Both cases end in a loss, but only a launched duel is also charged for leaving:
    /// HasPaidForLeaving must be false if the opponent was merely found and true if the duel had
    /// begun.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_duel_interrupted_by_a_crash_is_lost_at_the_next_start(bool hasStarted)
    {
        FindOpponent();
        if (hasStarted) Launch();
        SaveAndCrash();
        StartGame();
        Game.Host.Run(() => Settlement.LateSettlement);
        Assert.Equal(OpponentId, ReadResult()?.Winner);
        Assert.Equal(hasStarted, Game.Get<Lives>().HasPaidForLeaving);
    }

    [Fact]
    public void A_duel_interrupted_by_a_crash_continues_if_the_game_starts_on_another_machine()
    {
        StartDuel();
        SaveAndCrash();
        // Another machine gets the save from the cloud, but not the preferences.
        File.Delete(Path.Combine(GameFolder, "preferences.json"));
        StartGame();
        Game.Host.Run(() => Settlement.LateSettlement);
        // Without the preferences, the same crash leaves the duel open: no result is written and
        // nothing is charged for leaving.
        Assert.Null(ReadResult());
        Assert.False(Game.Get<Lives>().HasPaidForLeaving);
    }

    [Fact]
    public void An_unfinished_duel_unknown_to_the_cloud_costs_nothing()
    {
        Player.SetTrophies(30);
        StartDuel();
        WaitForOwnTurn();
        Game.Quit();
        DeleteMatch();
        StartGame();
        RunUntil(() => Player.HeldDuel == null);
        Assert.Equal(30, Player.Trophies);
    }

    [Fact]
    public void A_duel_deleted_from_the_cloud_ends_and_costs_nothing()
    {
        var livesBefore = LifeCount;
        StartDuel();
        WaitForOwnTurn();
        DeleteMatch();
        RunUntil(() => Settlement.LastOutcome != null);
        Assert.Equal(0, Settlement.LastOutcome!.Change);
        Assert.Equal(livesBefore, LifeCount);
    }

    [Fact]
    public void Giving_up_offline_refunds_the_life_if_the_opponent_left()
    {
        var livesBefore = LifeCount;
        StartDuel();
        WaitForOwnTurn();
        GoOffline();
        GiveUp();
        RunUntil(() => Settlement.LastOutcome != null);
        // The life is gone at first, although the opponent's absence could still change that. This
        // check proves that the equal count at the end is a refund.
        Assert.Equal(livesBefore - 1, LifeCount);

        // The opponent must be marked absent before the player reconnects, so that the cloud knows
        // of it when the surrender arrives.
        Game.Host.Run(() => SetOpponentPresence(isPresent: false));
        GoOnline();
        Game.Host.Run(Settlement.SyncTrophies);
        Assert.Equal(WaitForOpponentsResult().Of(PlayerId).Total, Player.Trophies);
        Assert.Equal(livesBefore, LifeCount);
    }

    /// <summary>An outage disconnects both players, so the cloud can't tell afterwards who left first.</summary>
    [Fact]
    public void Giving_up_during_an_outage_costs_nothing_after_a_restart()
    {
        SaveCard();
        AddTrophiesInCloud(100);
        Player.SetTrophies(100);
        var livesBefore = LifeCount;
        StartDuelBeforeLastMove();
        GoOffline();
        GiveUp();
        RunUntil(() => Settlement.LastOutcome != null);
        // The loss is first applied locally, so the 100 trophies at the end show that it was taken
        // back.
        Assert.True(Player.Trophies < 100);

        // Without a heartbeat, the cloud was down until now.
        Game.Host.Run(() => Database.Run(static session => session.Execute("DELETE FROM heartbeat")));
        Game.Quit();
        StartGame();
        Game.Host.Run(() => Settlement.LateSettlement);
        Assert.True(ReadResult()!.IsVoid);
        Assert.Equal((100, livesBefore), (Player.Trophies, LifeCount));
    }

    [Fact]
    public void Giving_up_a_duel_offline_does_not_affect_the_next_one()
    {
        StartDuel();
        WaitForOwnTurn();
        GoOffline();
        GiveUp();
        RunUntil(() => Settlement.LastOutcome != null);
        GoOnline();

        PairWithOpponent(Search);
        LetOpponentJoin();
        Game.Host.Run(Settlement.SyncTrophies);
        // An empty HeldDuel shows that the first duel is settled. The null result then belongs to
        // the new match, which the earlier surrender must not have ended.
        RunUntil(() => Player.HeldDuel == null);
        Assert.Null(ReadResult());
    }

    /// <summary>The cloud's result of the first duel contains the trophies that the player had before the second one.</summary>
    [Fact]
    public void Duels_lost_offline_to_a_person_and_a_bot_both_cost_trophies_after_a_restart()
    {
        AddTrophiesInCloud(100);
        Player.SetTrophies(100);
        StartDuel();
        WaitForOwnTurn();
        GoOffline();
        LoseDuel();
        StartBotDuel();
        LoseDuel();
        var total = Player.Trophies;
        Game.Quit();

        StartGame();
        Game.Host.Run(() => Settlement.LateSettlement);
        Assert.Equal(OpponentId, WaitForOpponentsResult().Winner);
        // The total includes both losses. Taking over the cloud's total from the first duel alone
        // would give back what the bot duel cost.
        Assert.Equal(total, Player.Trophies);

        // The id is noted before giving up, because LastOutcome still holds the first duel's
        // outcome when the second call begins. Waiting for just any outcome would then return at
        // once.
        void LoseDuel()
        {
            var duelId = Duels.GetDuel().Parameters.Terms!.MatchId;
            GiveUp();
            RunUntil(() => Settlement.LastOutcome?.MatchId == duelId);
        }
    }

    /// <summary>The cloud is restored from a backup that was made during the duel. The player has played another duel since.</summary>
    [Fact]
    public void A_duel_is_not_paid_again_after_the_cloud_is_restored_from_a_backup()
    {
        StartDuelBeforeLastMove();
        var invitation = Read(Invitations.GetPath(PlayerId));
        Game.Host.Do(SowWinningMove);
        // The invitation has to be gone first. Written back later, it makes the finished duel look
        // open again, as the backup would.
        RunUntil(() => Settlement.LastOutcome != null && !Read(invitation.Path).Exists);
        Assert.True(Settlement.LastOutcome!.Coins > 0);
        // With another id here, the game can't recognise the restored duel merely as the last one
        // played.
        Player.LastDuelId = "a later one";
        var coinsBefore = Coins;
        Game.Quit();

        WriteToDatabase(DocumentWrite.Set(invitation.Path, invitation.Fields!));
        StartGame();
        Game.Host.Run(() => Settlement.LateSettlement);
        Assert.Equal(coinsBefore, Coins);
    }

    [Fact]
    public void A_duel_closed_while_its_victory_is_announced_is_paid_even_if_the_player_switches_to_another_cloud()
    {
        var coinsBefore = Coins;
        CloseGameWhileVictoryIsAnnounced();
        SwitchCloud(OtherCloud);
        StartGame();
        RunUntil(() => Coins > coinsBefore);
    }

    [Fact]
    public void A_duel_closed_while_its_victory_is_announced_does_not_replace_an_earlier_win()
    {
        // The reference is taken before the game is disposed, so that the save data can still be
        // inspected afterwards.
        var player = Player;
        player.UnsentMoves = new("earlier", Number: 0, Moves: []) { Cloud = OtherCloud, SavedAt = DateTime.UtcNow };
        CloseGameWhileVictoryIsAnnounced();
        Assert.Equal("earlier", player.UnsentMoves?.MatchId);
    }

    [Fact]
    public void Trophies_won_in_another_cloud_do_not_count_in_this_one()
    {
        SaveCard();
        Player.SetTrophies(1500);
        Game.Host.Run(Settlement.SyncTrophies);
        Assert.Equal(0, Player.Trophies);
    }

    /// <summary>
    /// Closes the game in the short window after the winning move has reached the cloud and before
    /// the match has ended on screen.
    /// </summary>
    private void CloseGameWhileVictoryIsAnnounced()
    {
        StartDuelBeforeLastMove();
        Game.Host.Do(SowWinningMove);
        RunUntil(() =>
        {
            // Between frames, give the cloud time to receive the moves before the announcement ends.
            Thread.Sleep(20);
            return Game.Get<INetworkAdaptor>().Unsent == null;
        });
        // If the announcement were already over, the tests could pass without covering this
        // window.
        Assert.True(Core.IsMatchRunning);
        Game.Dispose();
    }
}
