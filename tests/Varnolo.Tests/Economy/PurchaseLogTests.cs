/*
 * Checks how the log of purchases is written, read, shortened and searched, and how the next step
 * of an unfinished purchase is chosen. Make builds the sample purchases and dates them relative to
 * the fixed time Now, which is also handed to the culling and to PurchaseRules so that ages come
 * out exact. The conversions in TransactionForms are tested on plain data, by turning a log into
 * text or a cloud record and back. Two tests start a PaymentsDataProvider instead, to cover the
 * upload to the cloud and the search for a purchase by its product.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Varnolo.Core.Utilities;
using Varnolo.Economy.Payments;
using Varnolo.Players.Wallets;
using Varnolo.Save.Data;
using Varnolo.Tests.Save;

namespace Varnolo.Tests.Economy;

public class PurchaseLogTests
{
    private static readonly DateTime Now = new(2026, 5, 5, 12, 0, 0, DateTimeKind.Utc);

    /// <summary>
    /// Stands for a purchase with real money. Its product type and subtype, PiggyBank and
    /// "default", form the key under which removed purchases are counted, so the culling test
    /// expects that pair in Counts.
    /// </summary>
    private static readonly StagixIAPPaymentData MoneyPayment = new(
        "com.brivonne.piggy.1.99",
        new(ProductType.PiggyBank, "default", "com.brivonne.piggy.1.99", "Piggy Bank", "com.brivonne.piggy.1.99", 1.99m, 1.99m, "EUR"));

    [Fact]
    public void The_purchase_log_can_be_restored_from_json_and_from_the_cloud()
    {
        // Holds a purchase of either payment kind, a count and a claim, so that a part lost in a
        // conversion shows up as a difference in the text.
        var log = new TransactionsData
        {
            Transactions = [Make("a", MoneyPayment, TransactionState.Complete), Make("b", WalletPaymentData.Gems(30), TransactionState.RewardPending)],
            Counts = [new(ProductType.StarterPackOffer, "small", 2)],
            Claims = ["star_chest_1"],
        };
        var text = TransactionForms.ToText(log);
        var stored = (JObject)JObject.Parse(text)["Transactions"]![0]!;
        // Names and order are compared as a whole, so adding, renaming or moving a stored field
        // fails here.
        Assert.Equal(
            ["Uid", "PaymentData", "TransactionState", "RewardData", "FailureReason", "CreatedAt", "IsDirty"],
            stored.Properties().Select(static field => field.Name));
        // Json.NET turns strings that look like dates into dates by default, which would hide how
        // the time was written. With that switched off the raw string is compared: noon in UTC,
        // without a zone suffix.
        Assert.Equal(
            "2026-05-05T12:00:00",
            JsonConvert.DeserializeObject<JObject>(
                text, new JsonSerializerSettings { DateParseHandling = DateParseHandling.None })!["Transactions"]![0]!["CreatedAt"]);
        // Comparing texts avoids the need for value equality on the log: what FromText loses is
        // missing from the second text. The next line makes the same round trip through the cloud
        // record.
        Assert.Equal(text, TransactionForms.ToText(TransactionForms.FromText(text)));
        Assert.Equal(text, TransactionForms.ToText(TransactionForms.FromRecord(TransactionForms.ToRecord(log))));
    }

    [Fact]
    public void Unreadable_purchases_are_kept_and_do_not_affect_the_others()
    {
        // Puts an entry in front whose PaymentData is a number where an object belongs. Because
        // the damage comes first, reading has to carry on past it to reach "a".
        var text = TransactionForms.ToText(new() { Transactions = [Make("a", MoneyPayment, TransactionState.RewardPending)] })
            .Replace("[{", "[{\"Uid\":\"broken\",\"PaymentData\":7},{", StringComparison.Ordinal);
        var log = TransactionForms.FromText(text);
        Assert.Equal("a", Assert.Single(log.Transactions).Uid);
        // The unreadable entry must come out again when the log is written, or loading and saving
        // once would destroy it. The same holds for a whole text that isn't JSON, such as "{oh".
        Assert.Contains("broken", TransactionForms.ToText(log));
        Assert.Contains("{oh", TransactionForms.ToText(TransactionForms.FromText("{oh")));

        // An unknown state makes "c" a failed purchase instead of losing it. "e" covers numbers,
        // which .NET's enum parsing would accept as a state: "0" has to end as Failed too. "d", a
        // store payment with neither details nor a state, is left out.
        var record = new FirestoreTransactionsData
        {
            Transactions =
            [
                new() { Uid = "c", PaymentData = new() { Type = "Wallet" }, TransactionState = "Whatever" },
                new() { Uid = "d", PaymentData = new() { Type = "IAP" } },
                new() { Uid = "e", PaymentData = new() { Type = "Wallet" }, TransactionState = "0" },
            ],
        };
        Assert.Equal(
            [("c", TransactionState.Failed), ("e", TransactionState.Failed)],
            TransactionForms.FromRecord(record).Transactions.Select(static purchase => (purchase.Uid, purchase.TransactionState)));
    }

    [Fact]
    public void Old_purchases_are_removed_from_the_log_but_still_counted()
    {
        var log = new TransactionsData
        {
            Transactions =
            [
                .. Enumerable.Range(0, 300).Select(static i => Make($"old{i}", MoneyPayment, TransactionState.Complete, daysAgo: 31)),
                .. Enumerable.Range(0, 900).Select(static i => Make($"new{i}", MoneyPayment, TransactionState.Complete)),
                Make("waits", MoneyPayment, TransactionState.PaymentPending, daysAgo: 400),
                Make("refused by the wallet", WalletPaymentData.Gems(3), TransactionState.Failed),
                Make("may be paid late", MoneyPayment, TransactionState.Failed),
            ],
        };
        log.CullOldTransactions(Now, aggressive: true);
        // Of 1203 purchases, the 300 completed ones that are 31 days old and the refused wallet
        // payment go: 900 + 2 = 902. A pending purchase stays even after 400 days, and a failed
        // store purchase stays because its payment may still arrive.
        Assert.Equal(902, log.Transactions.Count);
        Assert.Equal(["new0", "new899", "waits", "may be paid late"], new[] { 0, 899, 900, 901 }.Select(i => log.Transactions[i].Uid));
        // The 300 removed purchases live on as a number. The refused wallet payment is gone as
        // well but adds nothing, because it was never completed.
        Assert.Equal([new(ProductType.PiggyBank, "default", 300)], log.Counts);
    }

    [Fact]
    public void The_cloud_only_gets_the_last_payments_from_the_wallet()
    {
        var provider = new TestSaves().Start(new PaymentsDataProvider());
        provider.AddOrUpdateTransaction(Make("for money", MoneyPayment, TransactionState.Complete, daysAgo: 3));
        provider.AddOrUpdateTransaction(Make("old", WalletPaymentData.Gems(3), TransactionState.Complete, daysAgo: 2));
        for (var i = 0; i < 100; i++) provider.AddOrUpdateTransaction(Make($"new{i}", WalletPaymentData.Gems(3), TransactionState.Failed));
        var record = (FirestoreTransactionsData)provider.ConvertToCloudFirestore();
        // There are 101 wallet payments, and "old" is the one too many. "for money" is older still
        // but stays, since the limit applies to wallet payments.
        Assert.Equal(["for money", "new0", "new1"], record.Transactions!.Take(3).Select(static purchase => purchase.Uid));
        // "old" was completed, so leaving it out of the upload must raise a count. The total below
        // is 2, "for money" and "old": the 100 failed ones don't count, and the upload doesn't
        // make "old" count twice.
        Assert.Equal(1, Assert.Single(record.Counts!).Count);
        Assert.Equal(2, provider.TotalTransactions);
    }

    /// <summary>The player's clock may have been ahead during an earlier purchase, and earlier versions of the game saved the latest purchase first.</summary>
    [Theory]
    [InlineData(true, 31, -7, 1)]
    [InlineData(false, 1, 7, 31)]
    public void An_order_without_a_uid_belongs_to_the_latest_purchase_of_its_product(bool isInOrder, params int[] daysAgo)
    {
        // Provider.Find works with the real clock rather than Now, so this difference shifts the
        // dates: days - age puts a purchase about that many days before the current time. A value
        // of -7 lies a week in the future.
        var age = (GameClock.UtcNow - Now).Days;
        var log = new TransactionsData
        {
            Transactions = [.. daysAgo.Select(days => Make(days == 1 ? "latest" : $"{Math.Abs(days)}", MoneyPayment, TransactionState.Failed, days - age))],
        };
        var text = TransactionForms.ToText(log);
        var provider = new TestSaves().Start(new PaymentsDataProvider());
        // Without the IsInOrder mark the log counts as one saved with the latest purchase first.
        // With the mark, position decides and not the date: in 31, -7, 1 the last entry wins
        // although the second has a later date.
        provider.DeserializeFromString(isInOrder ? text : text.Replace(",\"IsInOrder\":true", "", StringComparison.Ordinal));
        Assert.Equal("latest", provider.Find("", MoneyPayment.Id)?.Uid);
        // The payment for an earlier purchase arrives.
        provider.AddOrUpdateTransaction(provider.Find("7", MoneyPayment.Id)!);
        // Updating a known purchase must leave it in its place. If it moved to the end, it would
        // now be taken for the latest.
        Assert.Equal("latest", provider.Find("", MoneyPayment.Id)?.Uid);
    }

    [Fact]
    public void Purchases_in_an_older_save_are_converted()
    {
        // The player's profile is a JSON text inside the JSON save, hence the two calls of
        // ToString. The history entry with a product becomes a store payment under its Sku, the
        // other one a payment with gems.
        var profile = new JObject
        {
            ["purchaseProfile"] = JObject.Parse("""{ "purchaseHistory": [{ "ProductType": "StarterPackOffer", "PurchaseId": "small", "Sku": "pack.1.99", "USDPrice": 1.99, "DateOfPurchase": "2020-01-02T03:04:05" }, { "Sku": "" }] }"""),
        };
        var log = TransactionForms.FromOlderSave(new JObject { ["playerProfile"] = profile.ToString() }.ToString());
        Assert.Equal(["IAP pack.1.99", "Wallet gem"], log.Transactions.Select(static purchase => $"{purchase.PaymentData.Type} {purchase.PaymentData.Id}"));
        // The purchase from 2020 is old enough to be removed, which shows that its date, type and
        // PurchaseId were converted: it is counted under "small".
        log.CullOldTransactions(Now, aggressive: true);
        Assert.Contains(new(ProductType.StarterPackOffer, "small", 1), log.Counts);
    }

    /// <param name="leftOver">The next step if the game was closed in the meantime.</param>
    [Theory]
    [InlineData(TransactionState.PaymentPending, StorePurchaseState.NotInvolved, 2, PurchaseStep.Wait, PurchaseStep.Wait)]
    [InlineData(TransactionState.PaymentPending, StorePurchaseState.NotInvolved, 3, PurchaseStep.TimeOut, PurchaseStep.TimeOut)]
    [InlineData(TransactionState.PaymentPending, StorePurchaseState.Unknown, 999, PurchaseStep.Wait, PurchaseStep.Wait)]
    [InlineData(TransactionState.PaymentPending, StorePurchaseState.None, 2, PurchaseStep.Wait, PurchaseStep.Refuse)]
    [InlineData(TransactionState.PaymentPending, StorePurchaseState.None, 3, PurchaseStep.TimeOut, PurchaseStep.Refuse)]
    [InlineData(TransactionState.PaymentPending, StorePurchaseState.Paid, 999, PurchaseStep.MarkPaid, PurchaseStep.MarkPaid)]
    [InlineData(TransactionState.PaymentPending, StorePurchaseState.Refused, 0, PurchaseStep.Refuse, PurchaseStep.Refuse)]
    [InlineData(TransactionState.RewardPending, StorePurchaseState.NotInvolved, 999, PurchaseStep.Grant, PurchaseStep.Grant)]
    [InlineData(TransactionState.RewardPending, StorePurchaseState.Unknown, 999, PurchaseStep.Wait, PurchaseStep.Wait)]
    [InlineData(TransactionState.RewardPending, StorePurchaseState.None, 2, PurchaseStep.Wait, PurchaseStep.Wait)]
    [InlineData(TransactionState.RewardPending, StorePurchaseState.None, 3, PurchaseStep.TimeOut, PurchaseStep.TimeOut)]
    [InlineData(TransactionState.RewardPending, StorePurchaseState.Paid, 999, PurchaseStep.Grant, PurchaseStep.Grant)]
    [InlineData(TransactionState.RewardPending, StorePurchaseState.Refused, 3, PurchaseStep.TimeOut, PurchaseStep.TimeOut)]
    [InlineData(TransactionState.Complete, StorePurchaseState.Paid, 0, PurchaseStep.End, PurchaseStep.End)]
    [InlineData(TransactionState.Failed, StorePurchaseState.Paid, 0, PurchaseStep.End, PurchaseStep.End)]
    internal void The_state_age_and_store_response_of_a_purchase_determine_its_next_step(
        TransactionState state, StorePurchaseState storeState, int minutesAgo, PurchaseStep next, PurchaseStep leftOver)
    {
        // The payment has to fit the store state, as NotInvolved means that the wallet pays. Make
        // dates the purchase at Now, so minutesAgo is its age. The rows pin the limit at 3
        // minutes, while an Unknown store state makes the game wait even after 999.
        var purchase = Make("a", storeState == StorePurchaseState.NotInvolved ? WalletPaymentData.Gems(3) : MoneyPayment, state);
        Assert.Equal(next, PurchaseRules.GetNextStep(purchase, storeState, Now.AddMinutes(minutesAgo)));
        // A restart changes the outcome in one case: a pending payment of which the store knows
        // nothing is refused at once, without waiting for the limit. A purchase whose reward is
        // pending keeps its normal step.
        Assert.Equal(leftOver, PurchaseRules.GetNextStep(purchase, storeState, Now.AddMinutes(minutesAgo), isLeftOver: true));
    }

    /// <summary>
    /// The reward is 100 gems whatever the payment. A negative daysAgo gives a date after Now.
    /// </summary>
    private static Transaction Make(string uid, IPaymentData payment, TransactionState state, int daysAgo = 0) =>
        new(uid, payment, new([new(RewardItemType.Gem, WalletConst.GemID, 100, "common")])) { CreatedAt = Now.AddDays(-daysAgo), TransactionState = state };
}
