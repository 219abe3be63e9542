using System.Diagnostics;
using System.Globalization;
using Newtonsoft.Json;
using Stagix;
using Varnolo.App;
using Varnolo.Core.Files;
using Varnolo.Core.Services;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Players;
using Varnolo.Players.Wallets;

namespace Bench;

/// <summary>
/// Buys at random, for gems and for money, opens chests, and ends the game after any step of a file. At the next start
/// everything must be there that was paid for, and nothing twice.
/// </summary>
static class PurchaseBench
{
    private const int Machines = 6, LivesOfAFolder = 20, MostSteps = 50, GemsOfAPurse = 100_000, MostChests = 1000, Price = 10;
    /// <summary>In seconds; the machine may have other things to do.</summary>
    private const float LongestStart = 300;

    private const string Product = "com.brivonne.gems1.2.99", Sold = "sold.txt";

    private static readonly RewardItem[]
        ForGems = [new(RewardItemType.Coin, WalletConst.CoinID, 5), new(RewardItemType.Boost, "boost_swap_item", 1)],
        ForMoney = [new(RewardItemType.Gem, WalletConst.GemID, 30), new(RewardItemType.Boost, "boost_incinerate_item", 2), new(RewardItemType.Coin, WalletConst.CoinID, 1)],
        OfChest = [new(RewardItemType.Gem, WalletConst.GemID, 3), new(RewardItemType.Boost, "boost_back_one_item", 1)];

    public static int Run(int lives)
    {
        var since = Stopwatch.GetTimestamp();
        var (done, losses, purchases) = (0, 0, 0);
        Parallel.For(0, Machines, new() { MaxDegreeOfParallelism = Machines }, machine =>
        {
            var random = new Random(machine);
            while (done < lives)
            {
                var (folder, bought, isWhole) = (Directory.CreateTempSubdirectory("purchases").FullName, 0, true);
                for (var life = 0; life < LivesOfAFolder && isWhole && Interlocked.Increment(ref done) <= lives; life++)
                {
                    var found = Live(folder, random.Next(1, MostSteps), random.Next());
                    isWhole = found.StartsWith("whole", StringComparison.Ordinal);
                    if (done % 100 == 0) Console.WriteLine($"{done} crashes, {losses} losses");
                    if (isWhole) bought = int.Parse(found.Split(' ')[1], CultureInfo.InvariantCulture);
                    else Console.WriteLine($"Machine {machine}, life {life}: {found} in {folder}");
                }
                Interlocked.Add(ref purchases, bought);
                if (isWhole) Directory.Delete(folder, recursive: true);
                else Interlocked.Increment(ref losses);
            }
        });
        Console.WriteLine($"{lives} crashes among {purchases} purchases in {Stopwatch.GetElapsedTime(since).TotalSeconds:F0} s, {losses} losses");
        return losses == 0 ? 0 : 1;
    }

    /// <summary>The game as it runs until it is ended: it tells whether all is whole, and then buys on.</summary>
    public static void Play(string folder, int steps, int seed)
    {
        // The last end may have come between the store's file and this list.
        CountSold(folder, Path.Combine(folder, "testStore.json"));
        var disk = new LastingDisk { Swapped = path => CountSold(folder, path) };
        Disk.Local = disk;
        using var host = new HeadlessHost(dataFolder: folder);
        var game = new Game();
        host.Stage.Scenes.Persistent.Add(new Stagenode("Game") { game });
        host.Step();
        host.Run(() => game.Started, LongestStart);
        var (log, store, purchases, granter) = (Get<IPaymentsDataProvider>(), Get<IIAPService>(), Get<PurchaseFlow>(), Get<RewardGranter>());
        Get<StandInAnswers>().HasTestStore = true;
        host.Run(async () =>
        {
            await store.Initialize();
            await store.Connect();
            await purchases.Initialize();
        }, LongestStart);
        // Payments that the store has not seen may wait; everything else ends now.
        for (var end = Environment.TickCount64 + 10_000; Environment.TickCount64 < end && (store.CompletedPurchases.Count > 0 || log.GetPendingTransactions().Exists(static purchase => !purchase.IsPaidInStore)); Thread.Sleep(1))
            host.Step();
        // Whoever opens chests tries again where he does not know the chest to be open.
        for (var chest = 1; chest <= MostChests; chest++)
        {
            var key = $"chest_{chest}";
            if (log.IsClaimed(key) != Get<CharacterManager>().Player.IsClaimed(key)) host.Run(() => granter.GrantOnce(key, OfChest), LongestStart);
        }
        Console.WriteLine(Check(folder, log));
        Console.Out.Flush();

        disk.StepsLeft = steps;
        var random = new Random(seed);
        host.Run(() => granter.GrantOnce("purse", [new(RewardItemType.Gem, WalletConst.GemID, GemsOfAPurse)]), LongestStart);
        for (var chest = 1; ; chest++)
        {
            Get<StandInAnswers>().Store = random.Next(4) == 0 ? StoreAnswer.Cancel : StoreAnswer.Buy;
            Task[] all = [.. new Func<Task>[]
            {
                () => purchases.Buy(WalletPaymentData.Gems(Price), ForGems),
                () => purchases.Buy(purchases.ForMoney(Product, ProductType.GemBundle, "default", "bench"), ForMoney),
                () => granter.GrantOnce($"chest_{chest}", OfChest),
            }.Where(_ => random.Next(2) == 0).Select(static action => action())];
            host.Run(() => Task.WhenAll(all), LongestStart);
        }
    }

    private static string Check(string folder, IPaymentsDataProvider log)
    {
        var (wallet, player) = (Get<IWalletDataProvider>(), Get<CharacterManager>().Player);
        var (forMoney, forGems) = (log.TotalIAPTransactions, log.TotalTransactions - log.TotalIAPTransactions);
        var chests = Enumerable.Range(1, MostChests).Count(chest => log.IsClaimed($"chest_{chest}"));
        var sold = File.Exists(Path.Combine(folder, Sold)) ? File.ReadAllLines(Path.Combine(folder, Sold)).Length : 0;
        var should = (sold, (log.IsClaimed("purse") ? GemsOfAPurse : 0) + 30 * forMoney + 3 * chests - Price * forGems, 5 * forGems + forMoney, forGems, 2 * forMoney, chests);
        var found = (forMoney, wallet.GetAmount(WalletConst.GemID), wallet.GetAmount(WalletConst.CoinID), Count("boost_swap_item"), Count("boost_incinerate_item"), Count("boost_back_one_item"));
        return should == found ? $"whole {log.TotalTransactions}" : $"sold, gems, coins, swaps, burns, steps back should be {should} and are {found}";

        int Count(string id) => player.MultiWareInventory.MultiItems.Find(item => item.Ware?.ID == id).Amount;
    }

    /// <summary>Remembers every order that the store has ever kept.</summary>
    private static void CountSold(string folder, string path)
    {
        if (!path.EndsWith("testStore.json", StringComparison.Ordinal) || new GuardedFile(path, disk: new()).Read().Text is not { } orders) return;
        var list = Path.Combine(folder, Sold);
        string[] known = File.Exists(list) ? File.ReadAllLines(list) : [];
        File.AppendAllLines(list, JsonConvert.DeserializeObject<StoreOrder[]>(orders)!.Select(static order => order.Receipt).Except(known));
    }

    /// <summary>One run of the game in a process of its own, from start to crash.</summary>
    private static string Live(string folder, int steps, int seed)
    {
        using var game = GameProcess.Start("purchase-player", folder, steps.ToString(CultureInfo.InvariantCulture), seed.ToString(CultureInfo.InvariantCulture));
        string? found = null;
        while (game.StandardOutput.ReadLine() is { } line)
            if (line.StartsWith("whole", StringComparison.Ordinal) || line.StartsWith("sold", StringComparison.Ordinal)) found = line;
        game.WaitForExit();
        return found ?? "did not start";
    }

    private static T Get<T>() where T : class => ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry.GetService<T>()!;
}
