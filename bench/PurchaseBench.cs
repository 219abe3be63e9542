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
    private const int StartGems = 100_000, MaxChests = 1000;

    /// <summary>The key of the gems that the player starts with.</summary>
    private const string Purse = "purse";

    /// <summary>The product that the store sells for money, and its file with the orders that the game hasn't confirmed yet.</summary>
    private const string Product = "com.brivonne.gems1.2.99", StoreFile = "testStore.json";

    /// <summary>The benchmark's own list of all orders ever made.</summary>
    private const string OrdersFile = "sold.txt";

    /// <summary>What the player pays in gems, and what they get: for that price, for money, and from a chest.</summary>
    private const int PriceInGems = 10, CoinsForGems = 5, SwapsForGems = 1,
        GemsForMoney = 30, BurnsForMoney = 2, CoinsForMoney = 1,
        GemsFromChest = 3, BackOnesFromChest = 1;

    private const string Swap = "boost_swap_item", Burn = "boost_incinerate_item", BackOne = "boost_back_one_item";

    private static readonly RewardItem[] ForGems =
    [
        new(RewardItemType.Coin, WalletConst.CoinID, CoinsForGems),
        new(RewardItemType.Boost, Swap, SwapsForGems),
    ];

    private static readonly RewardItem[] ForMoney =
    [
        new(RewardItemType.Gem, WalletConst.GemID, GemsForMoney),
        new(RewardItemType.Boost, Burn, BurnsForMoney),
        new(RewardItemType.Coin, WalletConst.CoinID, CoinsForMoney),
    ];

    private static readonly RewardItem[] FromChest =
    [
        new(RewardItemType.Gem, WalletConst.GemID, GemsFromChest),
        new(RewardItemType.Boost, BackOne, BackOnesFromChest),
    ];

    public static int Run(int lives) => new CrashTrial("purchases", "purchase-player", lives) { Machines = 6, LivesPerFolder = 20, MaxSteps = 50 }.Run();

    /// <summary>Runs the game until it is killed. It first reports whether all data is intact, and then makes purchases.</summary>
    public static void Play(string folder, int steps, int seed)
    {
        // The last run may have ended after the store had written its file, but before the list of orders was updated.
        RecordOrders(folder, Path.Combine(folder, StoreFile));
        var disk = new CrashingDisk { Swapped = path => RecordOrders(folder, path) };
        using var host = Start(folder, disk);
        Get<StandInAnswers>().HasTestStore = true;
        host.Run(async () =>
        {
            await Get<IIAPService>().Initialize();
            await Get<IIAPService>().Connect();
            await Get<PurchaseFlow>().Initialize();
        }, StartTimeout);
        WaitForOpenPurchases(host);
        ReopenHalfOpenChests(host);
        var payments = Get<IPaymentsDataProvider>();
        Report(FindProblem(folder, payments), payments.TotalTransactions);

        disk.StepsLeft = steps;
        BuyUntilCrash(host, new(seed));
    }

    /// <summary>Waits until all purchases are completed, except payments that never reached the store. Those may stay pending.</summary>
    private static void WaitForOpenPurchases(HeadlessHost host)
    {
        var end = Environment.TickCount64 + 10_000;
        while (Environment.TickCount64 < end && HasOpenPurchases())
        {
            host.Step();
            Thread.Sleep(1);
        }

        static bool HasOpenPurchases() => Get<IIAPService>().CompletedPurchases.Count > 0
            || Get<IPaymentsDataProvider>().GetPendingTransactions().Exists(static purchase => !purchase.IsPaidInStore);
    }

    /// <summary>A chest may be recorded as opened only in the payments or only in the profile. Opens it again, as the player would.</summary>
    private static void ReopenHalfOpenChests(HeadlessHost host)
    {
        for (var chest = 1; chest <= MaxChests; chest++)
        {
            var key = GetChestKey(chest);
            var isInPayments = Get<IPaymentsDataProvider>().IsClaimed(key);
            var isInProfile = Get<CharacterManager>().Player.IsClaimed(key);
            if (isInPayments != isInProfile) host.Run(() => Get<RewardGranter>().GrantOnce(key, FromChest), StartTimeout);
        }
    }

    private static void BuyUntilCrash(HeadlessHost host, Random random)
    {
        var purchases = Get<PurchaseFlow>();
        var granter = Get<RewardGranter>();
        host.Run(() => granter.GrantOnce(Purse, [new(RewardItemType.Gem, WalletConst.GemID, StartGems)]), StartTimeout);
        for (var chest = 1; ; chest++)
        {
            Get<StandInAnswers>().Store = random.Next(4) == 0 ? StoreAnswer.Cancel : StoreAnswer.Buy;
            var buysForGems = random.Next(2) == 0;
            var buysForMoney = random.Next(2) == 0;
            var opensChest = random.Next(2) == 0;
            var key = GetChestKey(chest);
            // All of it happens at the same time, because that is when purchases could affect each other.
            host.Run(() =>
            {
                var actions = new List<Task>();
                if (buysForGems) actions.Add(purchases.Buy(WalletPaymentData.Gems(PriceInGems), ForGems));
                if (buysForMoney) actions.Add(purchases.Buy(purchases.ForMoney(Product, ProductType.GemBundle, "default", "bench"), ForMoney));
                if (opensChest) actions.Add(granter.GrantOnce(key, FromChest));
                return Task.WhenAll(actions);
            }, StartTimeout);
        }
    }

    /// <summary>Compares what the player has with what was sold to them. Returns the differences, or null.</summary>
    private static string? FindProblem(string folder, IPaymentsDataProvider payments)
    {
        var wallet = Get<IWalletDataProvider>();
        var boosts = Get<CharacterManager>().Player.MultiWareInventory.MultiItems;
        var orders = File.Exists(Path.Combine(folder, OrdersFile)) ? File.ReadAllLines(Path.Combine(folder, OrdersFile)).Length : 0;
        var forMoney = payments.TotalIAPTransactions;
        var forGems = payments.TotalTransactions - forMoney;
        var chests = Enumerable.Range(1, MaxChests).Count(chest => payments.IsClaimed(GetChestKey(chest)));
        var startGems = payments.IsClaimed(Purse) ? StartGems : 0;
        (string Item, int Expected, int Found)[] items =
        [
            ("products sold for money", orders, forMoney),
            ("gems", startGems + GemsForMoney * forMoney + GemsFromChest * chests - PriceInGems * forGems, wallet.GetAmount(WalletConst.GemID)),
            ("coins", CoinsForGems * forGems + CoinsForMoney * forMoney, wallet.GetAmount(WalletConst.CoinID)),
            ("swap boosts", SwapsForGems * forGems, CountBoosts(Swap)),
            ("burn boosts", BurnsForMoney * forMoney, CountBoosts(Burn)),
            ("back one boosts", BackOnesFromChest * chests, CountBoosts(BackOne)),
        ];
        var problems = items.Where(static item => item.Expected != item.Found)
            .Select(static item => $"{item.Item}: expected {item.Expected}, found {item.Found}")
            .ToArray();
        return problems.Length == 0 ? null : string.Join(", ", problems);

        int CountBoosts(string id) => boosts.Find(item => item.Ware?.ID == id).Amount;
    }

    private static string GetChestKey(int chest) => $"chest_{chest}";

    /// <summary>Adds new orders in the store's file to the list of all orders ever made. Called with every file that the game has written.</summary>
    private static void RecordOrders(string folder, string path)
    {
        if (!path.EndsWith(StoreFile, StringComparison.Ordinal)) return;
        if (new GuardedFile(path, disk: new()).Read().Text is not { } text) return;
        var list = Path.Combine(folder, OrdersFile);
        string[] recorded = File.Exists(list) ? File.ReadAllLines(list) : [];
        var orders = JsonConvert.DeserializeObject<StoreOrder[]>(text)!;
        File.AppendAllLines(list, orders.Select(static order => order.Receipt).Except(recorded));
    }
}
