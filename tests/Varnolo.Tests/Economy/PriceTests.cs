using Newtonsoft.Json;
using Stagix;
using Varnolo.Economy.Chests;
using Varnolo.Economy.LevelPrizes;
using Varnolo.Economy.Minigames;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Store;
using Varnolo.LiveOps.Offers;

namespace Varnolo.Tests.Economy;

public class PriceTests
{
    private static readonly StoreConfigState Store = Read<StoreConfigState>("Store");
    private static readonly InventoryPurchaseConfigState Popups = Read<InventoryPurchaseConfigState>("InventoryPurchases");
    private static readonly PiggyBankData PiggyBank = Read<PiggyBankData>("PiggyBank");

    /// <summary>Whoever plays well can play on without money: these are the gems that things cost. The chest is what one saves for.</summary>
    [Fact]
    public void Things_cost_what_a_good_player_can_earn()
    {
        Assert.All(
            Popups.Boosts.Where(static option => option.PurchaseType == InventoryPurchase.ForGems),
            static option => Assert.Equal((3, 60), (option.InventoryAmount, option.GemsValue)));
        Assert.Equal(("jewel", 500), (Store.PowerupBox.Currency, Store.PowerupBox.Price));
        Assert.Equal(
            (5, 40),
            Popups.Lives.Where(static option => option.PurchaseType == InventoryPurchase.ForGems)
                .Select(static option => (option.InventoryAmount, option.GemsValue))
                .Single());
    }

    [Fact]
    public void Who_wins_a_hundred_levels_has_earned_what_prices_count_on()
    {
        var chests = Read<ChestsConfigData>("Chests").Chests;
        var levels = Read<RewardsConfigData>("Rewards").LevelRewards.LevelsData.Where(static level => level.Level <= 100).ToArray();
        var firstWins = 98 * Read<MiniGameData>("RVMiniGame").RvMiniGameConfig.DefaultGemValue;
        var bosses = levels.Sum(level => level.Rewards.Sum(static reward => reward.Amount) + AverageOf("boss", level.Level));
        var stars = Enumerable.Range(0, 20).Sum(chest => AverageOf("star", 5 + chest * 5));
        Assert.Equal((490, 10), (firstWins, levels.Length));
        Assert.InRange(firstWins + bosses + stars, 1_280, 1_420);

        int AverageOf(string type, int level)
        {
            var chest = chests.Single(chest => chest.Type == type && chest.HasLevel(level));
            return (chest.MinJewels + chest.MaxJewels) / 2;
        }
    }

    [Fact]
    public void More_money_buys_more_gems_and_every_screen_asks_the_same()
    {
        (int Gems, string Id)[] packs = [.. Store.GetGemOffers(50).Select(static offer => (offer.JewelReward, offer.StoreCode))];
        Assert.Equal(
            [(100, 2.99m), (180, 4.99m), (400, 9.99m), (900, 19.99m)], packs.Select(static pack => (pack.Gems, StagixIAPService.ReadUsdPrice(pack.Id))));
        Assert.Equal(
            packs,
            Popups.Gems.Where(static option => option.PurchaseType == InventoryPurchase.ForMoney)
                .Select(static option => (option.InventoryAmount, option.PurchaseSKU)));
        Assert.Equal((100, 1.99m), (PiggyBank.MaxAmount, StagixIAPService.ReadUsdPrice(PiggyBank.ProductId)));
    }

    [Fact]
    public void Everything_for_money_has_a_name_and_a_price_and_every_day_its_bundle()
    {
        var names = Read<Dictionary<string, string>>("ProductCatalog");
        string[] sold =
        [
            .. Store.Jewels.Select(static offer => offer.StoreCode), .. Store.ChestBundles.Select(static bundle => bundle.StoreCode), PiggyBank.ProductId,
            Popups.Bundle.StoreCode,
            .. Read<StarterPackCollectionConfigData>("StarterPack").StarterPackOffers.Select(static pack => pack.PriceData.Sku),
            .. Popups.Gems.Concat(Popups.Boosts)
                .Where(static option => option.PurchaseType == InventoryPurchase.ForMoney)
                .Select(static option => option.PurchaseSKU),
        ];
        Assert.All(sold, id => Assert.True(names.ContainsKey(id) && StagixIAPService.ReadUsdPrice(id) > 0, id));
        for (var day = 0; day < 7; day++) Assert.NotNull(Store.GetBundleOfTheDay(new(2026, 3, 1 + day)));
    }

    [Theory]
    [InlineData("$1.99", "$9.00")]
    [InlineData("$1,234.56", "$9.00")]
    [InlineData("1 234,56 €", "9.00 €")]
    [InlineData("1.99 or 2.99", "9.00 or 9.00")]
    public void A_struck_out_price_takes_the_place_of_the_whole_amount(string price, string struckOut) =>
        Assert.Equal(struckOut, StagixIAPService.ReplaceAmounts(price, "9.00"));

    private static T Read<T>(string name)
    {
        using var host = new HeadlessHost();
        return JsonConvert.DeserializeObject<T>(host.Stage.Resources.Text($"Data/{name}")!)!;
    }
}
