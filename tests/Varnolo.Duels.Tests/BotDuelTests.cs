using Varnolo.Economy.LevelPrizes;
using Varnolo.Match.Online.Ranks;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Players.SaveGame;

namespace Varnolo.Tests.Match.Online;

/// <summary>Tests what duels against bots earn and cost. The game plays them without the cloud and reports the results to it.</summary>
public sealed class BotDuelTests : OnlineGameTests
{
    /// <summary>The player may have switched to a friend's server, which doesn't know their trophies until they save there.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Quitting_the_game_during_a_duel_against_a_bot_loses_it(bool switchesCloud)
    {
        AddTrophiesInCloud(30);
        Player.SetTrophies(30);
        FindBot();
        Launch();
        var duelId = Player.HeldDuel!.MatchId;
        Game.Quit();

        if (switchesCloud) SwitchCloud(OtherCloud);
        StartGame();
        RunUntil(() => Player.LastDuelId == duelId);
        Assert.Equal(20, Player.Trophies);
    }

    /// <summary>The connection may be lost after the winning move. The cloud then doesn't answer before the game is closed.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Quitting_after_the_winning_move_against_a_bot_still_wins(bool losesConnection)
    {
        var livesBefore = LifeCount;
        var coinsBefore = Coins;
        SaveCard();
        StartBotDuelBeforeLastMove();
        if (losesConnection) Game.Get<CloudConditions>().Delay = TimeSpan.FromMinutes(1);
        Game.Host.Do(SowWinningMove);
        Game.Dispose();
        StartGame(startsOffline: losesConnection);
        RunUntil(() => Player.HeldDuel == null);
        Assert.False(Game.Get<Lives>().HasPaidForLeaving);
        GoOnline();
        Game.Host.Run(Settlement.SyncTrophies);
        Assert.True(Player.Trophies > 0);
        Assert.True(Coins > coinsBefore);
        Assert.Equal(livesBefore, LifeCount);
    }

    /// <summary>On a server, wins over bots earn trophies up to the highest league, but not within it.</summary>
    [Theory]
    [InlineData(1300, true)]
    [InlineData(1400, false)]
    public void A_duel_against_a_bot_promises_trophies_only_if_a_server_awards_them(int trophies, bool paysTrophies)
    {
        OnlineOptions.Current = OnlineOptions.Current with { FriendsServer = ServerAddress.Parse("http://127.0.0.1:1") };
        Player.SetTrophies(trophies);
        FindBot();
        Assert.Equal(paysTrophies, Duels.GetDuel().PaysTrophies);
    }

    [Fact]
    public void Unrecorded_wins_over_bots_earn_trophies_once_the_cloud_responds()
    {
        AddTrophiesInCloud(0);
        Player.UnbookedDuels.Add(new("first", IsWon: true, OpponentTrophies: 0));
        Player.UnbookedDuels.Add(new("second", IsWon: true, OpponentTrophies: 0));
        Game.Host.Run(Settlement.SyncTrophies);
        Assert.Equal(60, Player.Trophies);
        Assert.Empty(Player.UnbookedDuels);
    }

    [Fact]
    public void Quitting_after_an_offline_win_over_a_bot_keeps_the_trophies()
    {
        BeatBotOffline();
        RunUntil(() => Player.UnbookedDuels.Count > 0);
        Game.Quit();
        StartGame();
        RunUntil(() => Player.HeldDuel == null);
        Assert.True(Player.Trophies > 0);
    }

    /// <summary>
    /// The player's next cloud may be the same one at a new address. If it's a different one, it adopts the player's current trophies,
    /// which already include this duel.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData(OtherCloud)]
    [InlineData(OriginalCloudMoved)]
    public void An_offline_win_over_a_bot_is_recorded_only_once(string? nextCloud)
    {
        BeatBotOffline();
        RunUntil(() => Settlement.LastOutcome != null);
        var outcome = Settlement.LastOutcome!;
        Assert.True(outcome.IsWon);
        Assert.True(Player.Trophies > 0);

        if (nextCloud != null)
        {
            Game.Quit();
            SwitchCloud(nextCloud);
            StartGame();
            using var nextDatabase = new CloudDatabase(GetCloudFile(nextCloud));
            RunUntil(() => nextDatabase.Run(session => new CardTable(session).FindTrophies(PlayerId)).Result != null);
        }
        GoOnline();
        Game.Host.Run(Settlement.SyncTrophies);
        Assert.Equal(outcome.Total, Player.Trophies);
        // The duel can only be recorded in the cloud in which it was played.
        Assert.Equal(nextCloud == OtherCloud, Player.UnbookedDuels.Count > 0);
    }

    [Fact]
    public void Missed_rank_rewards_are_paid_once_with_the_next_result()
    {
        // The player reached the rank at 250 trophies and dropped out of it again without getting its reward.
        Player.SetTrophies(255);
        Player.SetTrophies(205);
        StartBotDuel();
        var gemsBefore = Gems;
        GoOffline();
        GiveUp();
        RunUntil(() => Settlement.LastOutcome != null);
        Assert.Equal(gemsBefore + 25, Gems);
        Assert.True(Player.Trophies < 250);
        Game.Host.Do(() => Game.Get<DuelRankManager>().EndDuel(255, 285));
        Assert.Equal(gemsBefore + 25, Gems);

        // The player also gets the chest of a league that they have dropped out of again.
        var prizes = Game.Get<DuelRankPrizeManager>();
        Game.Host.Do(() => Assert.True(prizes.OpenChests()));
        Game.Host.Do(() => Assert.False(prizes.OpenChests()));
    }

    private void BeatBotOffline()
    {
        SaveCard();
        StartBotDuel();
        GoOffline();
        LetOpponentGiveUp();
    }
}
