/*
 * Checks the game's price and reward data for consistency, so that a change in one data file can't
 * silently upset the others. Read loads a file from the game's resources, and the fields hold
 * those that several tests need. Prices in gems are compared with the income that
 * CountGemsInHundredLevels computes from the chest, reward and minigame data. Prices in money come
 * from the product IDs through StorePrices. The last two tests cover how amounts are replaced and
 * formatted in price texts.
 */
using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.Economy.Chests;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Economy.Minigames;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Store;
using Varnolo.LiveOps.Offers;
using Varnolo.Players.Wallets;

namespace Varnolo.Tests.Economy;

public class PriceTests
{
    private static readonly StoreConfigState Store = Read<StoreConfigState>("Store");
    private static readonly InventoryPurchaseConfigState Popups = Read<InventoryPurchaseConfigState>("InventoryPurchases");
    private static readonly PiggyBankData PiggyBank = Read<PiggyBankData>("PiggyBank");

    /// <summary>
    /// Good players can keep playing without spending money: ten levels pay for boosts or new lives. They have to save longer for a chest.
    /// </summary>
    [Fact]
    public void Prices_match_what_a_good_player_can_earn()
    {
        // The common yardstick of this test. Changing any reward that is counted there moves all
        // the ranges below.
        var tenLevels = CountGemsInHundredLevels() / 10;
        // A purchase for gems has to cost what a player earns in two to ten levels. With 200 gems
        // in ten levels, that would be 40 to 200.
        Assert.All(
            Popups.Boosts.Concat(Popups.Lives).Where(static option => option.PurchaseType == InventoryPurchase.ForGems),
            option => Assert.InRange(option.GemsValue, tenLevels / 5, tenLevels));
        // Each boost needs exactly three offers. Sorted by amount, the ad gives the least and
        // money the most.
        Assert.All(Popups.Boosts.GroupBy(static option => option.BoostId), static offers => Assert.Equal(
            [InventoryPurchase.ForAd, InventoryPurchase.ForGems, InventoryPurchase.ForMoney],
            offers.OrderBy(static offer => offer.InventoryAmount).Select(static offer => offer.PurchaseType)));
        Assert.All(
            Read<EndGameOfferData>("SagaEndGameOffers").EndGameOffers!.Where(static offer => offer.PaymentMethod == InGameSpendMethod.Currency),
            offer => Assert.InRange(offer.Price!.Amount, 1, tenLevels));
        Assert.Equal("jewel", Store.PowerupBox.Currency);
        // The chest has to cost the income of 30 to 50 levels.
        var (price, lowest, highest) = (Store.PowerupBox.Price, 3 * tenLevels, 5 * tenLevels);
        Assert.True(price >= lowest && price <= highest, $"powerupBox in Store.json costs {price} gems instead of {lowest} to {highest}");
    }

    /// <summary>
    /// Adds up the minigame's gems, the rewards and chests of the ten boss levels, and one star
    /// chest every five levels. Chests count with their average contents.
    /// </summary>
    private static int CountGemsInHundredLevels()
    {
        var chests = Read<ChestsConfigData>("Chests").Chests;
        var bosses = Read<RewardsConfigData>("Rewards").LevelRewards.LevelsData.Where(static level => level.Level <= 100).ToArray();
        Assert.Equal(10, bosses.Length);
        return 98 * Read<MiniGameData>("RVMiniGame").RvMiniGameConfig.DefaultGemValue
            + bosses.Sum(level => level.Rewards.Sum(static reward => reward.Amount) + AverageOf("boss", level.Level))
            + Enumerable.Range(0, 20).Sum(chest => AverageOf("star", 5 + chest * 5));

        int AverageOf(string type, int level)
        {
            // Exactly one chest of a type may cover a level. A gap or an overlap in the level
            // ranges fails here with a message instead of distorting the sum.
            var matches = chests.FindAll(chest => chest.Type == type && chest.HasLevel(level));
            Assert.True(matches.Count == 1, $"Chests.json has {matches.Count} chests of type {type} for level {level} instead of one");
            return (matches[0].MinJewels + matches[0].MaxJewels) / 2;
        }
    }

    /// <summary>Larger packs also give more gems per dollar. A full piggy bank is better value than the smallest pack.</summary>
    [Fact]
    public void Larger_gem_packs_are_better_value_and_cost_the_same_everywhere()
    {
        (int Gems, string Id)[] packs = [.. Store.GetGemOffers(50).Select(static offer => (offer.JewelReward, offer.StoreCode))];
        // Pairs each pack with the next one, so the offers have to be sorted from small to large.
        // Both price and gems per dollar must strictly increase.
        Assert.All(packs.Zip(packs.Skip(1)), static pair => Assert.True(
            PriceOf(pair.First) < PriceOf(pair.Second) && GemsForADollar(pair.First) < GemsForADollar(pair.Second), pair.Second.Id));
        // The popup has to offer the same amounts and products as the store, in the same order.
        Assert.Equal(
            packs,
            Popups.Gems.Where(static option => option.PurchaseType == InventoryPurchase.ForMoney)
                .Select(static option => (option.InventoryAmount, option.PurchaseSKU)));
        Assert.True(GemsForADollar(packs[0]) < GemsForADollar((PiggyBank.MaxAmount, PiggyBank.ProductId)));

        static decimal PriceOf((int Gems, string Id) pack) => StorePrices.ReadUsdPrice(pack.Id);
        // The price is a decimal, so the division keeps its fraction and close values can still be
        // told apart.
        static decimal GemsForADollar((int Gems, string Id) pack) => pack.Gems / PriceOf(pack);
    }

    [Fact]
    public void Every_product_has_a_name_and_price_and_there_is_a_bundle_for_every_day()
    {
        var names = Read<Dictionary<string, string>>("ProductCatalog");
        // Everything that is sold for money. A product from a new source has to be added here to
        // be checked.
        string[] productIds =
        [
            .. Store.Jewels.Select(static offer => offer.StoreCode), .. Store.ChestBundles.Select(static bundle => bundle.StoreCode), PiggyBank.ProductId,
            Popups.Bundle!.StoreCode,
            .. Read<StarterPackCollectionConfigData>("StarterPack").StarterPackOffers.Select(static pack => pack.PriceData.Sku),
            .. Read<NoAdsCollectionConfigData>("NoAds").NoAdsOfferData.Select(static offer => offer.PriceData.Sku),
            .. Popups.Gems.Concat(Popups.Boosts)
                .Where(static option => option.PurchaseType == InventoryPurchase.ForMoney)
                .Select(static option => option.PurchaseSKU),
        ];
        Assert.All(productIds, id => Assert.True(names.ContainsKey(id) && StorePrices.ReadUsdPrice(id) > 0, id));
        // Seven days in a row include each day of the week once.
        for (var day = 0; day < 7; day++) Assert.NotNull(Store.GetBundleOfTheDay(new(2026, 3, 1 + day)));
    }

    [Fact]
    public void No_chest_is_empty_or_contains_as_much_as_it_costs()
    {
        // Fails if two chests have the same name. The lookups below also fail if the store sells a
        // chest that doesn't exist.
        var chests = Read<ChestsConfigData>("Chests").Chests.ToDictionary(static chest => chest.Name);
        // Even the best result has to stay at least one gem below the price, so buying chests
        // can't become a source of gems.
        Assert.InRange(chests["powerup"].MaxJewels, 0, Store.PowerupBox.Price - 1);
        Assert.All(Store.CosmeticChests, offer => Assert.InRange(chests[offer.ChestName].MaxCoins, 0, offer.CoinPrice - 1));
        // Something with a guaranteed amount is needed, as items that are merely possible could
        // all be missed.
        Assert.All(chests.Values, static chest => Assert.True(
            chest.GetPotentialItems().Exists(static item => item.GuaranteedAmount > 0), $"The chest {chest.Name} in Chests.json can be empty"));
    }

    /// <summary>The store charges the price in the product's ID, whatever the offer says.</summary>
    [Fact]
    public void Offers_state_the_price_of_their_product()
    {
        var offers = Read<StarterPackCollectionConfigData>("StarterPack").StarterPackOffers.Select(static pack => pack.PriceData)
            .Concat(Read<NoAdsCollectionConfigData>("NoAds").NoAdsOfferData.Select(static offer => offer.PriceData));
        Assert.All(offers, static price => Assert.Equal(StorePrices.ReadUsdPrice(price.Sku), (decimal)price.DisplayPrice));
    }

    /// <summary>
    /// An amount is replaced as a whole, with its group and decimal separators, so "1,234.56"
    /// doesn't leave parts behind. If a text has several amounts, each is replaced.
    /// </summary>
    [Theory]
    [InlineData("$1.99", "$9.00")]
    [InlineData("$1,234.56", "$9.00")]
    [InlineData("1 234,56 €", "9.00 €")]
    [InlineData("1٫99 €", "9.00 €")]
    [InlineData("1.99 or 2.99", "9.00 or 9.00")]
    public void Replacing_the_amount_in_a_price_keeps_its_currency(string price, string struckOut) =>
        Assert.Equal(struckOut, StorePrices.ReplaceAmounts(price, "9.00"));

    /// <summary>
    /// The currency decides on the decimals and the region on the position of the symbol: yen have
    /// no decimals, so 1.99 becomes 2 and 4.99 becomes 5.
    /// </summary>
    [Theory]
    [InlineData("en-US", "$1.99", "$4.99")]
    [InlineData("ja-JP", "￥2", "￥5")]
    [InlineData("fr-CH", "1.99 CHF", "4.99 CHF")]
    public void Struck_out_prices_have_the_format_of_the_currency(string region, string price, string struckOut)
    {
        const string Pack = "com.brivonne.starter_pack1.1.99";
        // The region is static and outlives the test. It is set before the run starts and reset in
        // the finally block, or later tests would get their prices in this format.
        PlayerCulture.Region = CultureInfo.GetCultureInfo(region);
        try
        {
            using var run = new GameRun();
            var store = run.Get<IIAPService>();
            run.Host.Run(store.Initialize);
            Assert.Equal(price, store.GetLocalizedPriceString(Pack));
            Assert.Equal(struckOut, store.GetIncreasedPriceFor(Pack, 1.99m, 4.99m));
        }
        finally
        {
            PlayerCulture.Region = CultureInfo.InvariantCulture;
        }
    }

    /// <summary>
    /// Takes the name without its extension. Each call starts a host of its own and disposes it
    /// after reading, so the static fields need no running game.
    /// </summary>
    private static T Read<T>(string name)
    {
        using var host = new HeadlessHost();
        return JsonConvert.DeserializeObject<T>(host.Stage.Resources.Text($"Data/{name}")!)!;
    }
}
