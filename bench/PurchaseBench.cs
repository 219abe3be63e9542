using Newtonsoft.Json;
using Stagix;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Players;
using Varnolo.Players.Wallets;
using static Bench.CrashTrial;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>
/// Makes random purchases for gems and for money, opens chests, and kills the game after a random
/// file operation. At the next start, everything that was paid for must be there exactly once.
/// </summary>
static class PurchaseBench
{
    private const int Machines = 6, LivesPerFolder = 20, MaxSteps = 50, StartGems = 100_000, MaxChests = 1000, Price = 10;
    private const string Product = "com.brivonne.gems1.2.99", OrdersFile = "sold.txt";

    private static readonly RewardItem[]
        ForGems = [new(RewardItemType.Coin, WalletConst.CoinID, 5), new(RewardItemType.Boost, "boost_swap_item", 1)],
        ForMoney =
        [
            new(RewardItemType.Gem, WalletConst.GemID, 30),
            new(RewardItemType.Boost, "boost_incinerate_item", 2),
            new(RewardItemType.Coin, WalletConst.CoinID, 1),
        ],
        FromChest = [new(RewardItemType.Gem, WalletConst.GemID, 3), new(RewardItemType.Boost, "boost_back_one_item", 1)];

    public static int Run(int lives) => CrashTrial.Run("purchases", "purchase-player", Machines, LivesPerFolder, MaxSteps, lives);

    /// <summary>Runs the game until it is killed. It first reports whether all data is intact, and then makes purchases.</summary>
    public static void Play(string folder, int steps, int seed)
    {
        // The last run may have ended after the store had written its file, but before the list of orders was updated.
        RecordOrders(folder, Path.Combine(folder, "testStore.json"));
        var disk = new CrashingDisk { Swapped = path => RecordOrders(folder, path) };
        using var host = Start(folder, disk);
        var payments = Get<IPaymentsDataProvider>();
        var store = Get<IIAPService>();
        var purchases = Get<PurchaseFlow>();
        var granter = Get<RewardGranter>();
        Get<StandInAnswers>().HasTestStore = true;
        host.Run(async () =>
        {
            await store.Initialize();
            await store.Connect();
            await purchases.Initialize();
        }, StartTimeout);
        // Wait until all purchases are completed, except payments that never reached the store. Those may stay pending.
        for (var end = Environment.TickCount64 + 10_000; Environment.TickCount64 < end
            && (store.CompletedPurchases.Count > 0 || payments.GetPendingTransactions().Exists(static purchase => !purchase.IsPaidInStore)); Thread.Sleep(1))
            host.Step();
        // A chest may be recorded as opened only in the payments or only in the profile. Open it again, as the player would.
        for (var chest = 1; chest <= MaxChests; chest++)
        {
            var key = $"chest_{chest}";
            if (payments.IsClaimed(key) != Get<CharacterManager>().Player.IsClaimed(key)) host.Run(() => granter.GrantOnce(key, FromChest), StartTimeout);
        }
        Report(FindProblem(folder, payments), payments.TotalTransactions);

        disk.StepsLeft = steps;
        var random = new Random(seed);
        host.Run(() => granter.GrantOnce("purse", [new(RewardItemType.Gem, WalletConst.GemID, StartGems)]), StartTimeout);
        for (var chest = 1; ; chest++)
        {
            Get<StandInAnswers>().Store = random.Next(4) == 0 ? StoreAnswer.Cancel : StoreAnswer.Buy;
            Func<Task>[] actions = [.. new Func<Task>[]
            {
                () => purchases.Buy(WalletPaymentData.Gems(Price), ForGems),
                () => purchases.Buy(purchases.ForMoney(Product, ProductType.GemBundle, "default", "bench"), ForMoney),
                () => granter.GrantOnce($"chest_{chest}", FromChest),
            }.Where(_ => random.Next(2) == 0)];
            host.Run(() => Task.WhenAll(actions.Select(static action => action())), StartTimeout);
        }
    }

    private static string? FindProblem(string folder, IPaymentsDataProvider payments)
    {
        var wallet = Get<IWalletDataProvider>();
        var player = Get<CharacterManager>().Player;
        var forMoney = payments.TotalIAPTransactions;
        var forGems = payments.TotalTransactions - payments.TotalIAPTransactions;
        var chests = Enumerable.Range(1, MaxChests).Count(chest => payments.IsClaimed($"chest_{chest}"));
        var orderCount = File.Exists(Path.Combine(folder, OrdersFile)) ? File.ReadAllLines(Path.Combine(folder, OrdersFile)).Length : 0;
        var expected = (
            orderCount, (payments.IsClaimed("purse") ? StartGems : 0) + 30 * forMoney + 3 * chests - Price * forGems, 5 * forGems + forMoney, forGems,
            2 * forMoney, chests);
        var actual = (
            forMoney, wallet.GetAmount(WalletConst.GemID), wallet.GetAmount(WalletConst.CoinID), Count("boost_swap_item"), Count("boost_incinerate_item"),
            Count("boost_back_one_item"));
        return expected == actual ? null : $"sold products, gems, coins and boosts (swap, burn, back one): expected {expected}, found {actual}";

        int Count(string id) => player.MultiWareInventory.MultiItems.Find(item => item.Ware?.ID == id).Amount;
    }

    /// <summary>Adds new orders in the store's file to the list of all orders ever made.</summary>
    private static void RecordOrders(string folder, string path)
    {
        if (!path.EndsWith("testStore.json", StringComparison.Ordinal) || new GuardedFile(path, disk: new()).Read().Text is not { } orders) return;
        var list = Path.Combine(folder, OrdersFile);
        string[] recorded = File.Exists(list) ? File.ReadAllLines(list) : [];
        File.AppendAllLines(list, JsonConvert.DeserializeObject<StoreOrder[]>(orders)!.Select(static order => order.Receipt).Except(recorded));
    }
}
