using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Players.SaveGame;

namespace Varnolo.Tests.Match.Online;

/// <summary>Tests what happens to a duel against a person if the player makes the winning move while the cloud is unavailable.</summary>
public sealed class OfflineVictoryTests : OnlineGameTests
{
    /// <summary>Whether the player restarts the game before the cloud is back, and if so, whether the game starts online.</summary>
    public enum Restart { None, Online, Offline }

    [Theory]
    [InlineData(Restart.None)]
    [InlineData(Restart.Online)]
    [InlineData(Restart.Offline)]
    public void An_offline_victory_is_rewarded_once_the_cloud_has_confirmed_it(Restart restart)
    {
        var livesBefore = LifeCount;
        var coinsBefore = Coins;
        WinOffline();
        Reconnect(restart);

        var result = ReadResult()!;
        var total = result.Of(PlayerId).Total;
        Assert.Equal(PlayerId, result.Winner);
        Assert.Equal(total, Player.Trophies);
        Assert.Equal(livesBefore, LifeCount);
        Assert.Equal(coinsBefore + LeaguesConfig.GetCoinRewardForLeague(total), Coins);
    }

    [Theory]
    [InlineData(Restart.None)]
    [InlineData(Restart.Online)]
    public void An_offline_victory_does_not_count_if_the_opponent_has_won_first(Restart restart)
    {
        var livesBefore = LifeCount;
        var coinsBefore = Coins;
        WinOffline();
        Reconnect(restart, beforeReconnecting: () => EndMatch(winner: OpponentId));

        var result = ReadResult()!;
        Assert.Equal(OpponentId, result.Winner);
        Assert.Equal(result.Of(PlayerId).Total, Player.Trophies);
        Assert.Equal(livesBefore - 1, LifeCount);
        Assert.Equal(coinsBefore, Coins);
    }

    [Fact]
    public void Quitting_after_an_offline_winning_move_still_wins()
    {
        MakeMoveOffline(SowWinningMove);
        Game.Dispose();
        StartGame();
        RunUntil(() => Player.HeldDuel == null);
        Assert.Equal(PlayerId, ReadResult()!.Winner);
    }

    /// <summary>
    /// The cloud's address changes while the game is closed. The game only remembers which cloud a duel belongs to if the player has won, so it
    /// looks for this one at the new address.
    /// </summary>
    [Fact]
    public void Quitting_offline_without_a_winning_move_costs_a_life()
    {
        var livesBefore = LifeCount;
        MakeMoveOffline(() => Assert.True(TrySow(0)));
        Game.Dispose();
        SwitchCloud(OriginalCloudMoved);
        StartGame();
        RunUntil(() => Player.HeldDuel == null);
        Assert.Equal(OpponentId, ReadResult()?.Winner);
        Assert.Equal(livesBefore - 1, LifeCount);
    }

    /// <summary>The player may quit before the stones have come to rest. The original cloud is back while they are connected elsewhere.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_offline_victory_counts_even_if_the_player_has_switched_to_another_cloud(bool quitsAtOnce)
    {
        var livesBefore = LifeCount;
        var coinsBefore = Coins;
        if (quitsAtOnce)
        {
            MakeMoveOffline(SowWinningMove);
            Game.Dispose();
        }
        else
        {
            WinOffline();
            Game.Quit();
        }
        SwitchCloud(OtherCloud);
        StartGame();
        Assert.False(Settlement.MayHaveWon);
        Assert.Equal(livesBefore, LifeCount);

        RunUntil(() => Player.UnsentMoves == null && Coins > coinsBefore);
        var result = ReadResult()!;
        Assert.Equal(PlayerId, result.Winner);
        Assert.Equal(coinsBefore + LeaguesConfig.GetCoinRewardForLeague(result.Of(PlayerId).Total), Coins);
        Assert.Equal(livesBefore, LifeCount);
        // Each cloud has its own trophies.
        Assert.Equal(0, Player.Trophies);
    }

    [Fact]
    public void An_offline_victory_counts_once_the_player_returns_to_the_original_cloud()
    {
        var livesBefore = LifeCount;
        var coinsBefore = Coins;
        WinOffline();
        Game.Quit();
        SwitchCloud(OtherCloud);
        StartGame(startsOffline: true);
        Assert.False(Settlement.MayHaveWon);
        Assert.Equal(livesBefore, LifeCount);

        Game.Quit();
        SwitchCloud(OriginalCloud);
        StartGame();
        RunUntil(() => Player.UnsentMoves == null && Coins > coinsBefore);
        var result = ReadResult()!;
        var total = result.Of(PlayerId).Total;
        Assert.Equal(PlayerId, result.Winner);
        Assert.Equal(total, Player.Trophies);
        Assert.Equal(coinsBefore + LeaguesConfig.GetCoinRewardForLeague(total), Coins);
        Assert.Equal(livesBefore, LifeCount);
    }

    [Fact]
    public void An_offline_victory_is_rewarded_once_even_if_the_cloud_address_changes()
    {
        var coinsBefore = Coins;
        WinOffline();
        Game.Quit();
        SwitchCloud(OriginalCloudMoved);
        StartGame();
        RunUntil(() => Player.UnsentMoves == null && Coins > coinsBefore);
        RunInRealTime(seconds: 1);
        Assert.Equal(coinsBefore + LeaguesConfig.GetCoinRewardForLeague(Player.Trophies), Coins);
    }

    [Fact]
    public void A_victory_confirmed_during_the_next_duel_still_earns_its_coins()
    {
        var livesBefore = LifeCount;
        var coinsBefore = Coins;
        WinOffline();
        RunInRealTime(seconds: 5);
        StartBotDuel();
        GoOnline();
        RunUntil(() => ReadResult() != null);
        GiveUp();
        RunUntil(() => Coins > coinsBefore && Player.HeldDuel == null);
        Assert.Equal(coinsBefore + LeaguesConfig.GetCoinRewardForLeague(ReadResult()!.Of(PlayerId).Total), Coins);
        // Only the duel against the bot was lost.
        Assert.Equal(livesBefore - 1, LifeCount);
    }

    [Fact]
    public void Leaving_a_level_costs_a_life_even_if_an_offline_victory_is_confirmed_later()
    {
        var livesBefore = LifeCount;
        WinOffline();
        Assert.True(Game.Get<Lives>().TryReserve(20));
        Reconnect(Restart.Online);
        Assert.Equal(PlayerId, ReadResult()!.Winner);
        Assert.Equal(livesBefore - 1, LifeCount);
    }

    /// <summary>Wins a duel offline and waits until the match is over on the player's screen.</summary>
    private void WinOffline()
    {
        MakeMoveOffline(SowWinningMove);
        RunUntil(() => !Game.Get<IBoardGameService>().IsMatchRunning);
    }

    /// <summary>Makes a move offline in a duel that the player can win with it.</summary>
    private void MakeMoveOffline(Action sow)
    {
        StartDuelBeforeLastMove();
        GoOffline();
        Game.Host.Do(sow);
    }

    /// <summary>Reconnects the game after a while and waits until the duel is settled. Until then, a victory earns nothing.</summary>
    private void Reconnect(Restart restart, Action? beforeReconnecting = null)
    {
        if (restart == Restart.None)
        {
            var coinsBefore = Coins;
            RunInRealTime(seconds: 5);
            Assert.Null(Settlement.LastOutcome);
            Assert.Equal(coinsBefore, Coins);
        }
        else Game.Quit();

        beforeReconnecting?.Invoke();
        if (restart != Restart.None) StartGame(startsOffline: restart == Restart.Offline);
        GoOnline();
        RunUntil(() => Player.HeldDuel == null);
        Game.Host.Run(Settlement.SyncTrophies);
    }
}
