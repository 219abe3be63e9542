/*
 * Follows prizes from claiming to the player's possessions, and through merging, filtering and
 * saving. The first two tests claim in a full GameRun and compare gems, lives and boosts with the
 * values before. The others need no game: they build prizes from the assets of the PlayerFixture,
 * with Gems as a shortcut for the most common kind.
 */
using Newtonsoft.Json;
using Varnolo.Config;
using Varnolo.Economy;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;
using Varnolo.Players.SaveGame;
using Varnolo.Players.Wallets;
using Varnolo.Tests.Players;

namespace Varnolo.Tests.Economy;

public class PrizeTests
{
    private readonly PlayerFixture _fixture = new();

    [Fact]
    public void Claimed_prizes_are_added_to_the_wallet_profile_and_lives()
    {
        using var run = new GameRun();
        var prizes = run.Get<PrizeService>();
        var assets = run.Get<IResourceLoadTask<AssetRepository>>().Resource!;
        var lives = run.Get<Lives>();
        run.Host.Run(prizes.Initialize);
        // A player may already own something, so the amounts are noted before claiming and only
        // the differences are checked.
        var gems = run.Gems;
        var coins = run.Coins;
        var hearts = lives.Count;
        var swap = assets.GetComponent<Powerup>("boost_swap")!;
        prizes.Claim(
        [
            new(assets.GetStageasset<Currency>("jewel")!.OfAmount(20)), new(new CurrencyWallet("coin", 3)), new(swap.Ware.OfAmount(2)),
            new(assets.GetStageasset<Ware>("Pebble_item")!), new(swap),
            Prize.MakeLivesPrize(3).Clone(), Prize.MakeInfiniteLivesPrize(TimeSpan.FromMinutes(5)),
        ]);
        Assert.Equal(gems + 20, run.Gems);
        Assert.Equal(coins + 3, run.Coins);
        Assert.Equal(hearts + 3, lives.Count);
        Assert.True(lives.IsInfinite);
        Assert.True(run.Player.Inventory.HasWare(assets.GetStageasset<Ware>("Pebble_item")));
        Assert.Contains(swap, run.Player.GetPowerups());

        // The profile counts the boosts, and the wallet returns the same number.
        AssertBoostCount(2);
        run.Player.ConsumePowerup(swap);
        AssertBoostCount(1);
        run.Wallet.AddAmount(swap.Ware.ID, 5);
        // The five added to the wallet don't count, because the number of boosts comes from the
        // profile.
        AssertBoostCount(1);

        void AssertBoostCount(int count)
        {
            Assert.Equal(count, run.Player.GetPowerupAmount(swap));
            Assert.Equal(count, run.Wallet.GetAmount(swap.Ware.ID));
        }
    }

    [Fact]
    public void Unique_prizes_are_given_only_once()
    {
        using var run = new GameRun();
        var prizes = run.Get<PrizeService>();
        var swap = run.Get<IResourceLoadTask<AssetRepository>>().Resource!.GetComponent<Powerup>("boost_swap")!;
        run.Host.Run(prizes.Initialize);
        var gems = run.Gems;
        Prize[] unique = [Gems(20), Gems(10), new(swap.Ware.OfAmount(2))], always = [Gems(1)];
        foreach (var (index, prize) in unique.Index())
        {
            prize.Unique = true;
            prize.UniqueId = $"first_{index}";
        }
        // The first round gives 20 + 10 + 1 gems and the second only the 1 that isn't unique,
        // which makes 32.
        for (var game = 0; game < 2; game++) prizes.Claim(prizes.MixAndFilter(unique, always));
        // Claiming without the filter must not give them again either, so the check can't be left
        // to MixAndFilter alone.
        prizes.Claim(unique);
        Assert.Equal(gems + 32, run.Gems);
        Assert.Equal(2, run.Player.GetPowerupAmount(swap));
        Assert.Empty(prizes.MixAndFilter(unique));
        // Mix doesn't look at what was claimed. The two gem prizes also stay separate here,
        // whereas ordinary ones would be merged into one of 30.
        Assert.Equal(3, prizes.Mix(unique).Count);
    }

    [Fact]
    public void Amounts_of_one_currency_are_merged_into_one_prize()
    {
        Prize coins = new(_fixture.Currency("coin").OfAmount(5)), ware = new(_fixture.Ware("Pebble_item")), wallet = new(new WalletItem("gem", 1, "currency"));
        var mixed = new PrizeService().Mix([Gems(10), coins, Gems(20), wallet], [ware]);
        // Prizes that can't be merged come first, in their original order. The merged currencies
        // follow in the order in which they first appeared: 10 + 20 gems, then 5 coins. The plain
        // wallet item isn't added to the gems, even though its ID is "gem".
        Assert.Equal([wallet, ware], mixed.Take(2));
        Assert.Equal([30, 5], mixed.Skip(2).Select(prize => prize.WalletItem!.Amount));
    }

    [Fact]
    public void A_prize_is_unchanged_after_saving_and_loading()
    {
        foreach (var prize in (Prize[])[
            Gems(20),
            new(_fixture.Ware("boost_swap_item").OfAmount(2)),
            new(_fixture.Ware("Pebble_item")),
            new(_fixture.Powerup("boost_swap")),
            Prize.MakeInfiniteLivesPrize(TimeSpan.FromMinutes(30)),
        ])
        {
            prize.SetSource("Chest", "star");
            // PrizeInstance is the form that is written as JSON. Restoring needs the assets,
            // because the saved prize refers to them by ID.
            var restored = JsonConvert.DeserializeObject<PrizeInstance>(JsonConvert.SerializeObject(PrizeInstance.Of(prize)))!.Restore(_fixture.Assets)!;
            Assert.Equal(prize.ToString(), restored.ToString());
            Assert.Equal(prize.WalletItem?.Amount, restored.WalletItem?.Amount);
            Assert.Equal(prize.InfiniteLivesDuration, restored.InfiniteLivesDuration);
            Assert.Equal(prize.PrizeSourceName, restored.PrizeSourceName);
        }
        // An ID without an asset gives no prize instead of an exception, so callers of Restore
        // have to expect null.
        Assert.Null(new PrizeInstance(Prize.Type.Ware, "hat_of_tomorrow", 1, false, null, null, null, null).Restore(_fixture.Assets));
    }

    private Prize Gems(int amount) => new(_fixture.Currency("jewel").OfAmount(amount));
}
