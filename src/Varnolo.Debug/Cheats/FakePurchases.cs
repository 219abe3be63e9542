/*
 * Creates 1000 completed purchases with random contents and adds them to the payment history. Add
 * stores each one and marks its rewards as granted, while CreateTransaction puts it together from
 * the tables below. Saving is left to the caller, which can then do it once for all of them.
 */
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Players.Wallets;

namespace Varnolo.Debug.Cheats;

/// <summary>Fills the purchase history as if the player had been playing and buying for half a year.</summary>
internal static class FakePurchases
{
    private const int Count = 1000, MaxDays = 179;
    private const float MinPrice = .99f, MaxPrice = 19.99f;

    /// <summary>
    /// Each value is picked independently of the others, so a purchase can pair a product id with
    /// the type, source or price of another product.
    /// </summary>
    private static readonly string[]
        ProductIds =
        [
            "com.brivonne.gems1_under_lvl100.2.99", "com.brivonne.shop_special_wd_5.99", "com.brivonne.gems2_under_lvl100.4.99",
            "com.brivonne.gems3_under_lvl100.9.99", "com.brivonne.booster_bundle_1.99", "com.brivonne.premium_pass_9.99",
        ],
        SubTypes = ["gem_purchase_default", "default", "booster_purchase", "premium_pass"],
        Sources = ["gem_purchase_popup", "bundle_offer_display", "shop_display", "premium_pass_popup"];

    /// <summary>
    /// The rewards are functions so that each purchase gets its own items and a newly drawn amount
    /// of gems.
    /// </summary>
    private static readonly (string ProductType, Func<RewardItem[]> Rewards)[] Products =
    [
        ("GemBundle", static () => [Gems(100, 1000)]),
        ("BundleOffer", static () => [Gems(200, 800), new("InfiniteLives", "InfiniteLives", 60, "epic")]),
        ("BoosterBundle", static () => [new("boost", "boost_incinerate", 5, "rare"), new("boost", "boost_swap", 3, "rare")]),
        ("PremiumPass", static () => []),
    ];

    public static void Add(IPaymentsDataProvider payments, RewardGranter granter)
    {
        for (var i = 0; i < Count; i++)
        {
            var purchase = CreateTransaction();
            // Each purchase has a new id, so this adds an entry instead of updating one, and
            // calling Add again adds another 1000.
            payments.AddOrUpdateTransaction(purchase);
            // Otherwise, the next launch would grant the rewards, because they're missing from the save.
            granter.MarkGranted(purchase.Uid);
        }
        Log.Info("Added 1000 fake transactions for testing");
    }

    private static Transaction CreateTransaction()
    {
        var id = PickRandom(ProductIds);
        var product = PickRandom(Products);
        var price = (decimal)Random.Range(MinPrice, MaxPrice);
        // The price is already in dollars, so both price fields get the same amount.
        var data = new IAPData(
            product.ProductType, PickRandom(SubTypes), ProductId: id, PickRandom(Sources), Sku: id, Price: price, UsdPrice: price, CurrencyCode: "USD");
        var rewards = new RewardData([.. product.Rewards()]);
        // The upper bound of Range is exclusive, so adding one to MaxDays gives dates from 1 to
        // 179 days ago.
        return new Transaction($"{Guid.NewGuid()}", new StagixIAPPaymentData(id, data), rewards)
        {
            TransactionState = TransactionState.Complete,
            CreatedAt = GameClock.UtcNow.AddDays(-Random.Range(1, MaxDays + 1)),
            IsDirty = false,
        };
    }

    /// <summary>
    /// The amount stays below the second number: Gems(100, 1000) gives 100 to 999.
    /// </summary>
    private static RewardItem Gems(int min, int below) => new("gem", "gem", Random.Range(min, below), "common");

    /// <summary>
    /// The array must not be empty. As the upper bound is excluded, its length gives each index a
    /// chance without passing the end.
    /// </summary>
    private static T PickRandom<T>(T[] choices) => choices[Random.Range(0, choices.Length)];
}
