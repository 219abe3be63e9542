/*
 * Checks the cheats for testers, first as text and then in a game. CheatBook reads a line of
 * comma-separated cheats into calls; TesterGame starts with such a line and takes more while it
 * runs. The results are read from the game's own services, which are fetched anew for each check
 * because some cheats restart the game.
 */
using Varnolo.Core.Utilities;
using Varnolo.Debug.Cheats;
using Varnolo.Economy.Ads;
using Varnolo.Economy.StandIns;
using Varnolo.Match.Online;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;

namespace Varnolo.Tests.Debug;

public class CheatTests
{
    /// <summary>
    /// The count is the number of cheats read. One bad entry rejects the whole line, as in "gems 5,
    /// gold 7", and a clock shift needs a unit, so a bare 5 is refused.
    /// </summary>
    [Theory]
    [InlineData("level 250, gems 5000, clock 5d", 3)]
    [InlineData("clock -2h30m", 1)]
    [InlineData("win", 1)]
    [InlineData("answer advert=ask", 1)]
    [InlineData("level 0", 0)]
    [InlineData("level 5000", 0)]
    [InlineData("gems 5, gold 7", 0)]
    [InlineData("gems many", 0)]
    [InlineData("clock", 0)]
    [InlineData("clock -", 0)]
    [InlineData("clock 5", 0)]
    [InlineData("answer store=0", 0)]
    [InlineData("win 3", 0)]
    public void A_line_of_cheats_is_accepted_completely_or_not_at_all(string line, int count)
    {
        Assert.Equal(count > 0, CheatBook.TryRead(line, out var calls, out var problem));
        Assert.Equal(count, calls.Length);
        Assert.Equal(count == 0, problem.Contains(CheatBook.Help));
    }

    [Fact]
    public void Cheats_can_change_progress_resources_and_time()
    {
        using var game = new TesterGame("level 20, gems 5000, clock 5d, lives 2, answer store=cancel, community on");
        Assert.Equal(20, TesterGame.Get<PlayerState>().NextLevel);
        Assert.Equal(20, TesterGame.Get<PlayerState>().NextBossChest);
        Assert.Equal(5000, TesterGame.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID));
        // Rounding to a thousandth of a day, about 86 seconds, hides the moment between the two
        // clock readings.
        Assert.Equal(5, Math.Round((GameClock.UtcNow - DateTime.UtcNow).TotalDays, 3));
        Assert.Equal(2, TesterGame.Get<Lives>().Count);
        Assert.Equal(StoreAnswer.Cancel, TesterGame.Get<StandInAnswers>().Store);
        // The community connects in the background, so the host has to keep running until the
        // player is known.
        game.Host.Await(static () => SocialManager.Instance is { Self: not null });

        // Cheats also work in the running game. Some restart it without losing the player's other data.
        game.Cheat("gems -6000, answer advert=skipped, clock now, lives 4");
        Assert.Equal(AdOutcome.Skipped, TesterGame.Get<StandInAnswers>().Advert);
        game.Cheat("level 25, infinite 60");
        Assert.Equal(25, TesterGame.Get<PlayerState>().NextLevel);
        // Moving from level 20 to 25 passes the chest at 20, so it counts as unlocked and the next
        // one is at 30.
        Assert.Equal(30, TesterGame.Get<PlayerState>().NextBossChest);
        Assert.True(TesterGame.Get<ISagaService>().MainSaga.NodeManager.IsBossChestUnlocked(20));
        // 5000 - 6000 would be negative, but the amount stops at 0, and the later restart keeps
        // it.
        Assert.Equal(0, TesterGame.Get<IWalletDataProvider>().GetAmount(WalletConst.GemID));
        Assert.True(TesterGame.Get<Lives>().IsInfinite);
        Assert.Equal(TimeSpan.Zero, GameClock.Shift);
    }
}
