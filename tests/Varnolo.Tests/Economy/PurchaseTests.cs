/*
 * Plays whole purchases through a running game and checks what the player owns, what the log says
 * and which orders the store still holds. Buy and BuyForMoney send a purchase through PurchaseFlow
 * and wait for its result. Restarts are simulated by ending one GameRun and starting another on
 * the same TestDisk folder, often after the save or the store's file has been changed in between;
 * Settle then lets the new run finish what was left over. The rule behind these tests is that a
 * paid reward arrives exactly once, whatever fails, comes late or is restored from an older save.
 */
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using Stagix;
using Stagix.Tests;
using Varnolo.Config;
using Varnolo.Core.Utilities;
using Varnolo.Debug.Cheats;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Match.Online;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Wallets;
using Varnolo.Save;
using Varnolo.Save.Providers;
using Varnolo.Sound;
using Varnolo.Tracking;
using Varnolo.Tracking.Events;

namespace Varnolo.Tests.Economy;

public class PurchaseTests
{
    /// <summary>
    /// The product behind the purchases for money. The rewards are passed separately, so the same
    /// product can deliver gems in one test and boosts in another.
    /// </summary>
    private const string Product = "com.varnolo.gem_pouch.2.99";

    /// <summary>
    /// The store's file holds the orders that it has not been told are delivered. Tests write to it
    /// to let a payment arrive while the game is closed.
    /// </summary>
    private const string SaveFile = "localFileSave.json", StoreFile = "testStore.json";

    /// <summary>The name of the player's profile in the save file.</summary>
    private const string ProfileRecord = "SaveGame";

    /// <summary>The files that purchases change.</summary>
    private static readonly string[] Files = [SaveFile, "gamestate.json", StoreFile];

    /// <summary>
    /// The amounts return as plain numbers in the checks: 30 gems and 3 boosts for one delivery, so
    /// 60 gems or 6 boosts would mean that it was granted twice.
    /// </summary>
    private static readonly RewardItem Gems = new(RewardItemType.Gem, WalletConst.GemID, 30, "common"),
        Boosts = new(RewardItemType.Boost, "boost_swap_item", 3, "uncommon");

    [Fact]
    public void Buying_boosts_spends_gems_and_plays_a_sound_only_if_it_succeeds()
    {
        using var run = new GameRun();
        var coinSounds = 0;
        run.Host.Stage.Scenes.Show("Sounds", [NoiseManager.Build()]);
        // Counts just the coin sound, so that other sounds of the interface don't disturb the
        // check for exactly one.
        run.Host.Stage.Sound.Played += sound => coinSounds += sound == UiSounds.Coin.Sound ? 1 : 0;
        run.Wallet.AddAmount(WalletConst.GemID, 50);
        var boostsBefore = CountBoosts(run);
        Assert.True(Buy(run, WalletPaymentData.Gems(40), Boosts).IsComplete);
        Assert.Equal(10, run.Gems);
        Assert.Equal(boostsBefore + 3, CountBoosts(run));

        // The 10 gems left can't pay for another 40. Gems, boosts and the sound counter must all
        // stay as they were, so a refusal may not take a part of the price.
        var refused = Buy(run, WalletPaymentData.Gems(40), Boosts);
        Assert.False(refused.IsComplete);
        Assert.Equal(PaymentResultType.InsufficientFunds, refused.FailureReason);
        Assert.Equal(10, run.Gems);
        Assert.Equal(boostsBefore + 3, CountBoosts(run));
        Assert.Equal(1, coinSounds);
    }

    [Fact]
    public void Gems_spent_on_a_room_are_reported_with_the_number_of_friend_games()
    {
        using var run = new GameRun();
        run.Wallet.AddAmount(WalletConst.GemID, 5);
        var stats = run.Get<IPlayerStatsDataProvider>();
        // Two friend games and one other game are counted, and the other mode is set as the last
        // one played. The report must still name PwF with the number 2, not the last mode or the
        // total of 3.
        foreach (var type in (string[])["PwF", "PwF", "PvP"]) stats.UpdateGamePlayedCount(type);
        stats.UpdateLastGameModePlayed("PvP");
        var reports = new Reports();
        reports.Subscribe<GemsSpendEvent>();
        run.Get<VarnoloTrackingServiceManager>().AddTrackingService(reports);
        run.Host.Run(() => run.Get<IRoomPayments>().PayGems(5, static () => { }));
        run.Host.Step();
        // Compares the start of the report, which holds the fields of interest: 5 gems spent, 0
        // left. What follows them is left open.
        Assert.StartsWith("ge_gems_spend_source_game_room_create_delta_amount_-5_new_amount_0_game_mode_PwF_game_number_2", Assert.Single(reports.Sent));
    }

    [Theory]
    [InlineData(StoreAnswer.Buy, "")]
    [InlineData(StoreAnswer.Cancel, PaymentResultType.UserCancelled)]
    [InlineData(StoreAnswer.Decline, PaymentResultType.PaymentDeclined)]
    public void A_purchase_succeeds_only_if_the_store_completes_it(StoreAnswer answer, string reason)
    {
        using var run = new GameRun();
        run.Get<StandInAnswers>().Store = answer;
        var boostsBefore = CountBoosts(run);
        var result = BuyForMoney(run, Boosts);
        Assert.Equal(answer == StoreAnswer.Buy, result.IsComplete);
        Assert.Equal(reason, result.FailureReason);
        Assert.Equal(boostsBefore + (result.IsComplete ? Boosts.Amount : 0), CountBoosts(run));
        // The count per product must not rise for a cancelled or declined purchase, even though
        // such a purchase has been attempted.
        Assert.Equal(result.IsComplete ? 1 : 0, run.Get<IPaymentsDataProvider>().GetTransactionCountFromProductSubtype(ProductType.BundleOffer, "default"));
    }

    [Fact]
    public void No_purchase_begins_if_the_store_is_unavailable()
    {
        using var run = new GameRun();
        run.Get<StandInAnswers>().HasTestStore = false;
        Assert.Equal(PaymentResultType.PurchasingUnavailable, BuyForMoney(run, Boosts).FailureReason);
        // Nothing may be left in the log. An entry without a payment request would look like a
        // purchase that still waits for the store.
        Assert.Null(run.Get<IPaymentsDataProvider>().Find("", Product));
    }

    /// <summary>A refusal may arrive late, for example if the player closes the store's dialog after the purchase has timed out.</summary>
    [Fact]
    public void A_refused_purchase_does_not_block_later_ones()
    {
        using var run = new GameRun();
        var store = run.Get<IIAPService>();
        var answers = run.Get<StandInAnswers>();
        run.Host.Run(store.Initialize);
        answers.Store = StoreAnswer.Cancel;
        // Asks the store directly, without a purchase in the log, so the refusal has nothing to
        // belong to. The purchase of the same product that follows must not pick it up as its own
        // answer.
        run.Host.Do(() => store.InitiatePurchase(Product));
        answers.Store = StoreAnswer.Buy;
        Assert.True(BuyForMoney(run, Gems).IsComplete);
    }

    [Fact]
    public void Orders_that_the_store_delivers_on_another_thread_are_processed_on_the_main_thread()
    {
        using var run = new GameRun();
        run.Get<StandInAnswers>().Store = StoreAnswer.Buy;
        var store = run.Get<IIAPService>();
        run.Host.Run(store.Initialize);
        SynchronizationContext? context = null;
        store.OnPurchaseComplete += _ => context = SynchronizationContext.Current;
        // Task.Run moves the call to a pool thread, where there is no synchronization context. The
        // handler notes the context it is called in, which has to be that of the main thread,
        // since game state is changed from there.
        run.Host.Run(() => Task.Run(() => run.Get<IPlatformStore>().Purchase(Product, "other thread")));
        run.Host.Await(() => store.CompletedPurchases.Count > 0);
        Assert.Same(run.Host.Stage.MainThread, context);
    }

    [Fact]
    public void A_refusal_only_ends_the_purchase_it_belongs_to()
    {
        using var run = new GameRun();
        run.Get<StandInAnswers>().Store = StoreAnswer.Cancel;
        var store = run.Get<IIAPService>();
        var flow = run.Get<PurchaseFlow>();
        run.Host.Run(() => Task.WhenAll(store.Initialize(), flow.Initialize()));
        // The purchase is put into the log by hand, so the test decides when and with which uid
        // the store answers. Both refusals below are for the same product, and the uid alone tells
        // them apart.
        var purchase = new Transaction("current", flow.ForMoney(Product, ProductType.BundleOffer, "default", "test"), new([Gems]));
        run.Host.Do(() => run.Get<ITransactionModule>().TryAdd(purchase));

        Refuse("earlier");
        Assert.Equal(TransactionState.PaymentPending, purchase.TransactionState);
        Refuse("current");
        Assert.Equal(TransactionState.Failed, purchase.TransactionState);
        Assert.Equal(PaymentResultType.UserCancelled, purchase.FailureReason);

        void Refuse(string uid)
        {
            // The extra steps give the refusal time to reach the purchase. Without them the check
            // that "earlier" changes nothing could pass simply because nothing had arrived yet.
            run.Host.Do(() => store.InitiatePurchase(Product, uid));
            run.Host.Step(3);
        }
    }

    [Fact]
    public void Callbacks_follow_a_purchase_until_it_ends()
    {
        using var run = new GameRun();
        run.Host.Run(run.Get<PurchaseFlow>().Initialize);
        run.Wallet.AddAmount(WalletConst.GemID, 50);
        var states = new List<TransactionState>();
        run.Host.Do(() =>
        {
            // Subscribes before the payment starts, so that no change of state is missed. The list
            // ends with a single Complete: the callback isn't told of steps in between, nor of the
            // second purchase, which has another uid.
            run.Get<ITransactionModule>().SubscribeToProcessTransaction("mine", (_, purchase) => states.Add(purchase.TransactionState));
            run.Get<PaymentManager>().ProcessPayment("mine", WalletPaymentData.Gems(40), new([Boosts]));
        });
        run.Host.Await(() => states.Count > 0);
        Assert.True(Buy(run, WalletPaymentData.Gems(10), Boosts).IsComplete);
        Assert.Equal([TransactionState.Complete], states);
        // 50 - 40 - 10 = 0 shows that the second purchase did go through, so its absence from the
        // list means something.
        Assert.Equal(0, run.Gems);
    }

    [Fact]
    public void A_late_payment_is_granted_once()
    {
        using var disk = new TestDisk();
        using (var run = new GameRun(disk.Folder))
        {
            run.Get<StandInAnswers>().Store = StoreAnswer.Decline;
            Assert.False(BuyForMoney(run, Gems).IsComplete);
            var uid = run.Get<IPaymentsDataProvider>().Find("", Product)!.Uid;
            // Writes the orders as if the store had accepted the payments after the refusal. One
            // carries the uid of the declined purchase, the other a uid that the log doesn't know.
            StoreOrder[] paidOrders = [new(Product, uid, "late"), new(Product, "of somebody else", "strange")];
            File.WriteAllText(disk.At(StoreFile), JsonConvert.SerializeObject(paidOrders));
        }
        // The first start grants the 30 gems, the second must not add to them. The unknown order
        // stays unconfirmed at both, as confirming it would tell the store that somebody had
        // received the goods.
        for (var start = 0; start < 2; start++)
        {
            using var run = new GameRun(disk.Folder);
            Settle(run, foreignOrders: 1);
            Assert.Equal(30, run.Gems);
            Assert.Equal("strange", Assert.Single(run.Get<IIAPService>().CompletedPurchases).Receipt);
        }
    }

    /// <summary>If the store didn't keep the uids, only the receipts show how often the player has paid.</summary>
    [Fact]
    public void Late_payments_without_a_uid_are_granted_once_each_although_the_product_was_bought_again()
    {
        using var disk = new TestDisk();
        using (var run = new GameRun(disk.Folder))
        {
            // Three purchases fail before the last one succeeds, so the latest purchase of the
            // product is one that has already been granted. Late orders without a uid must not be
            // dismissed on its account.
            foreach (var answer in new[] { StoreAnswer.Cancel, StoreAnswer.Decline, StoreAnswer.Decline, StoreAnswer.Buy })
            {
                run.Get<StandInAnswers>().Store = answer;
                BuyForMoney(run, Gems);
            }
            Assert.Equal(30, run.Gems);
        }
        // The second start repeats "late" and adds "later", the third repeats both. A receipt pays
        // once, so the gems go from 30 to 60, 90 and again 90, which is what the formula below
        // gives.
        foreach (var receipts in new string[][] { ["late"], ["late", "later"], ["late", "later"] })
        {
            File.WriteAllText(disk.At(StoreFile), JsonConvert.SerializeObject(receipts.Select(static receipt => new StoreOrder(Product, Uid: "", receipt))));
            using var run = new GameRun(disk.Folder);
            Settle(run);
            Assert.Equal(30 + 30 * receipts.Length, run.Gems);
        }
    }

    [Fact]
    public void A_granted_order_without_a_uid_is_confirmed_even_if_its_purchase_has_left_the_log()
    {
        using var disk = new TestDisk();
        // In the second round the clock is 31 days ahead, so the purchase that "late" paid for is
        // old enough to leave the log. The same receipt turns up again beside a newly declined
        // purchase and must not pay for that one.
        foreach (var days in new[] { 0, 31 })
        {
            GameClock.Shift = TimeSpan.FromDays(days);
            using (var run = new GameRun(disk.Folder))
            {
                run.Get<StandInAnswers>().Store = StoreAnswer.Decline;
                BuyForMoney(run, Gems);
            }
            File.WriteAllText(disk.At(StoreFile), JsonConvert.SerializeObject(new[] { new StoreOrder(Product, Uid: "", "late") }));
            using (var run = new GameRun(disk.Folder))
            {
                // Settle returns once the store has no orders left, so it also proves the
                // confirmation. The gems stay at 30 in both rounds.
                Settle(run);
                Assert.Equal(30, run.Gems);
            }
        }
        // The shift is static and would otherwise move the clock for tests that run later.
        GameClock.Shift = default;
    }

    [Fact]
    public void The_game_does_not_close_before_a_confirmation_is_saved()
    {
        using var folder = new TestDisk();
        // Makes writing the store's file slow enough that a game which didn't wait for it would
        // end first.
        Disk.Local = new SlowStoreDisk();
        try
        {
            // The run is declared inside the try block, so it is disposed before the finally block
            // puts the normal disk back. Its last writes therefore still go through the slow one.
            using var run = new GameRun(folder.Folder);
            run.Get<StandInAnswers>().Store = StoreAnswer.Buy;
            BuyForMoney(run, Gems);
        }
        finally
        {
            Disk.Local = new();
        }
        // An empty list means that the order was confirmed and the confirmation reached the disk.
        // Had the game closed too early, the order would still be in the file.
        Assert.Equal("[]", File.ReadAllText(folder.At(StoreFile)));
    }

    [Fact]
    public void Paid_items_that_cannot_be_granted_arrive_at_the_next_launch()
    {
        using var disk = new TestDisk();
        using (var run = new GameRun(disk.Folder))
        {
            run.Wallet.AddAmount(WalletConst.GemID, 50);
            // The error strikes after the wallet has paid: the gems fall from 50 to 10 while no
            // boost arrives.
            run.Get<ITransactionModule>().DebugAssignRewardError = true;
            var result = Buy(run, WalletPaymentData.Gems(40), Boosts);
            Assert.False(result.IsComplete);
            Assert.Equal("Simulating a reward assignment error", result.FailureReason);
            Assert.Equal(10, run.Gems);
            Assert.Equal(0, CountBoosts(run));
        }
        using (var run = new GameRun(disk.Folder))
        {
            // This run has no simulated error. It must deliver the boosts without charging again,
            // so the gems stay at 10.
            Settle(run);
            Assert.Equal(10, run.Gems);
            Assert.Equal(3, CountBoosts(run));
        }
    }

    [Fact]
    public void A_profile_older_than_the_purchase_log_gets_the_missing_rewards()
    {
        using var disk = new TestDisk();
        JObject before;
        using (var run = new GameRun(disk.Folder))
        {
            run.Wallet.AddAmount(WalletConst.GemID, 50);
            run.SaveNow();
            // Taken after SaveNow, so this profile belongs to a player who has 50 gems and hasn't
            // bought anything yet.
            before = ReadSave(disk);
            Assert.True(Buy(run, WalletPaymentData.Gems(40), Gems, Boosts).IsComplete);
        }
        var after = ReadSave(disk);
        // Goes back to the older profile but keeps the newer log and wallet, as can happen if the
        // parts are restored from different saves.
        FindRecord(after, ProfileRecord)["SerializedData"] = FindRecord(before, ProfileRecord)["SerializedData"];
        ReplaceSave(disk, after);

        using (var run = new GameRun(disk.Folder))
        {
            Settle(run);
            // The wallet already holds 50 - 40 + 30 = 40 gems, and granting them again would give
            // 70. The boosts were in the replaced profile and have to be delivered anew.
            Assert.Equal(40, run.Gems);
            Assert.Equal(3, CountBoosts(run));
        }
    }

    /// <summary>The first versions of the game didn't record which purchases they had granted.</summary>
    [Fact]
    public void Purchases_completed_in_an_earlier_version_are_not_granted_again()
    {
        using var disk = new TestDisk();
        using (var run = new GameRun(disk.Folder))
        {
            // Enters a completed purchase straight into the log, so its rewards have not been
            // given out in this test. If the next run granted them, the counts below would not be
            // 0.
            run.Get<IPaymentsDataProvider>().AddOrUpdateTransaction(
                new("earlier", WalletPaymentData.Gems(40), new([Gems, Boosts])) { TransactionState = TransactionState.Complete });
            run.SaveNow();
        }
        var save = File.ReadAllText(disk.At(SaveFile));
        foreach (var file in Directory.GetFiles(disk.Folder, "cloud*")) File.Delete(file);
        // Cuts the list of claims out of the save, which turns the log into one without a record
        // of grants. The quotes are escaped because the log is stored as a JSON text inside the
        // JSON save. The cloud copies are deleted first, as the game could restore the list from
        // them.
        File.WriteAllText(disk.At(SaveFile), save.Replace(@",\""Claims\"":[]", "", StringComparison.Ordinal));
        using (var run = new GameRun(disk.Folder))
        {
            Settle(run);
            Assert.Equal(1, run.Get<IPaymentsDataProvider>().TotalTransactions);
            Assert.Equal(0, run.Gems);
            Assert.Equal(0, CountBoosts(run));
        }
    }

    [Fact]
    public void Purchases_that_testers_add_to_the_history_are_never_granted()
    {
        using var disk = new TestDisk();
        using (var run = new GameRun(disk.Folder))
        {
            // The added purchases must count in the history, 1000 of them, without the next launch
            // taking them for deliveries that are still owed.
            FakePurchases.Add(run.Get<IPaymentsDataProvider>(), run.Get<RewardGranter>());
            run.SaveNow();
        }
        using (var run = new GameRun(disk.Folder))
        {
            Settle(run);
            Assert.Equal(1000, run.Get<IPaymentsDataProvider>().TotalIAPTransactions);
            Assert.Equal(0, run.Gems);
        }
    }

    /// <summary>The skin is saved in the profile and its gems in the wallet. Either may come from an older save than the other.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Gems_for_a_duplicate_skin_are_paid_only_once(bool isProfileOlder)
    {
        using var disk = new TestDisk();
        var skin = new CosmeticItem { ItemId = "skin_of_tomorrow", GemConversion = 7 };
        JObject before;
        using (var run = new GameRun(disk.Folder))
        {
            // The save is read before the gift, so it contains neither the duplicate's gems nor a
            // record that they were paid.
            before = ReadSave(disk);
            GiveDuplicate(run);
            Assert.Equal(7, run.Gems);
        }

        // Combine the profile from before the gift with the wallet from after it, or the other way round.
        var after = ReadSave(disk);
        foreach (var record in after["GameState"]!)
        {
            var name = (string)record["DataFieldName"]!;
            // One flag covers both cases: if the profile is the older part, the other records stay
            // new, and the other way round. The wallet is among those other records.
            var isOlder = name == ProfileRecord ? isProfileOlder : !isProfileOlder;
            if (isOlder) record["SerializedData"] = FindRecord(before, name)["SerializedData"];
        }
        ReplaceSave(disk, after);

        using (var run = new GameRun(disk.Folder))
        {
            // Repeats the gift under the same key. With the older profile the wallet already holds
            // the 7 gems and must not reach 14; with the older wallet it starts from 0 and must
            // get them again.
            GiveDuplicate(run);
            Assert.Equal(7, run.Gems);
        }

        void GiveDuplicate(GameRun run)
        {
            // Prepares the skin as something that the game knows and the player already owns.
            // GrantOnce then pays its GemConversion of 7 gems instead of giving it a second time.
            var ware = new Ware(skin.ItemId!) { Stagelet = new Ball("Tomorrow") };
            var table = run.Get<ICosmeticItemsConfigProvider>().Data.Cosmetics;
            run.Get<IResourceLoadTask<AssetRepository>>().Resource!.Add(ware.ID, ware);
            run.Player.AddWare(ware);
            table.Add(skin);
            run.Host.Run(() => run.Get<RewardGranter>().GrantOnce("gift_1", [new(RewardItemType.Cosmetic, ware.ID, 1)]));
            table.Remove(skin);
        }
    }

    [Fact]
    public void Each_reward_is_granted_once_and_failed_ones_are_retried()
    {
        using var disk = new TestDisk();
        // The unknown boost stands in the middle, so the test sees whether the rewards after a
        // failing one are still granted.
        RewardItem[] rewards = [Gems, new(RewardItemType.Boost, "boost_of_tomorrow_item", 1), Boosts];
        using (var run = new GameRun(disk.Folder))
        {
            // The call reports the failure, but only after the other two rewards have been handed
            // out.
            run.Host.Run(async () => await Assert.ThrowsAsync<InvalidOperationException>(() => run.Get<RewardGranter>().GrantOnce("chest_1", rewards)));
            Assert.Equal(30, run.Gems);
            Assert.Equal(3, CountBoosts(run));
            Assert.Equal(0, CountBoosts(run, "boost_of_tomorrow_item"));

            var tomorrow = new Ware("boost_of_tomorrow_item") { Stagelet = new Ball("Tomorrow") };
            run.Get<IResourceLoadTask<AssetRepository>>().Resource!.Add(tomorrow.ID, tomorrow);
            // Uses the same key once the missing boost exists. The key alone can't mean that
            // everything is done, since the gems and boosts must be skipped while the third reward
            // is caught up on.
            run.Host.Run(() => run.Get<RewardGranter>().GrantOnce("chest_1", rewards));
            Assert.Equal(30, run.Gems);
            Assert.Equal(3, CountBoosts(run));
            Assert.Equal(1, CountBoosts(run, "boost_of_tomorrow_item"));
        }
        using (var run = new GameRun(disk.Folder))
        {
            run.Host.Run(() => run.Get<RewardGranter>().GrantOnce("chest_1", rewards));
            Assert.Equal(30, run.Gems);
            Assert.Equal(3, CountBoosts(run));
        }
    }

    [Fact]
    public void Old_rewards_are_forgotten_unless_they_could_be_granted_again()
    {
        using var disk = new TestDisk();
        // Twelve hex digits give the keys equal length and make them sort in the order of their
        // numbers.
        string[] chests = [.. Enumerable.Range(0, 600).Select(static number => $"chest_{number:X12}")];
        int boosts;
        using (var run = new GameRun(disk.Folder))
        {
            // Earlier versions of the game could save this.
            run.Player.Claim(null!);
            run.Wallet.AddAmount(WalletConst.GemID, 40);
            Buy(run, WalletPaymentData.Gems(40), Boosts);
            boosts = CountBoosts(run);
            // "level_gems_1" is marked before the 600 chests, so it is the oldest of them. If age
            // alone decided, it would be the first to go.
            foreach (var key in chests.Prepend("level_gems_1")) run.Get<RewardGranter>().MarkGranted(key);
        }
        for (var restart = 0; restart < 2; restart++)
        {
            using var run = new GameRun(disk.Folder);
            Settle(run);
            // The latest 500 chests remain, from number 100 on, and the level reward stays despite
            // its age. A second restart must give the same result, so the shortening doesn't eat
            // further into the list.
            Assert.Equal(["level_gems_1", .. chests[100..]], run.Get<IPaymentsDataProvider>().ClaimedPrizes);
            // The player's list keeps two further entries in front, from before the keys were
            // marked. The unchanged number of boosts shows that the purchase isn't delivered again
            // after the shortening.
            Assert.Equal(["level_gems_1", .. chests[100..]], run.Player.ClaimedPrizes.Skip(2));
            Assert.Equal(boosts, CountBoosts(run));
        }
    }

    /// <summary>Ends the game after each step of a purchase and restarts it from what had been saved by then.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_paid_purchase_is_delivered_once_even_if_the_game_crashes_at_any_step(bool isPaidInStore)
    {
        // Covers rewards of five types, which the game keeps in different places, so a crash
        // between two writes can separate them.
        RewardItem[] everything =
        [
            Gems, new(RewardItemType.Coin, WalletConst.CoinID, 5, "common"), Boosts,
            new(RewardItemType.Lives, RewardItemType.Lives, 2, "uncommon"), new(RewardItemType.NoAds, RewardItemType.NoAds, 7, "epic"),
        ];
        using var errors = new ErrorLog();
        using var disk = new TestDisk();
        var crashFolders = new List<string>();
        var grantedAfterCrash = new List<bool>();
        Belongings before, after;
        Disk.Local = disk;
        try
        {
            using var run = new GameRun(disk.Folder);
            run.Get<StandInAnswers>().Store = StoreAnswer.Buy;
            run.Wallet.AddAmount(WalletConst.GemID, 50);
            // Saving here makes the 50 gems part of the state before the purchase. A crash at the
            // first step would otherwise bring back a player without them.
            run.SaveNow();
            before = Belongings.Of(run);
            var savedStates = new HashSet<string>();
            // Called with a folder that holds what was on the disk at that step. Steps that leave
            // the three files as they were are skipped, since restarting from them would repeat
            // the same test.
            disk.Crashed = folder =>
            {
                var savedState = string.Concat(Files.Select(file => Path.Combine(folder, file)).Where(File.Exists).Select(File.ReadAllText));
                if (savedStates.Add(savedState)) crashFolders.Add(folder);
            };
            var purchase = isPaidInStore ? BuyForMoney(run, everything) : Buy(run, WalletPaymentData.Gems(10), everything);
            // Stops the recording before the run ends, so the list covers the purchase and not the
            // closing of the game.
            disk.Crashed = null;
            Assert.True(purchase.IsComplete);
            after = before.WithPurchase(gemsPaid: isPaidInStore ? 0 : 10);
            Assert.Equal(after, Belongings.Of(run));
        }
        finally
        {
            Disk.Local = new();
        }

        // With fewer than two recorded steps the loop below would prove little, so that case fails
        // with the logged errors as a hint.
        Assert.True(crashFolders.Count > 1, $"Only {crashFolders.Count} steps were saved: {string.Join("\n", errors.Errors)}");
        foreach (var folder in crashFolders)
        {
            using var run = new GameRun(folder);
            Settle(run);
            var isGranted = run.Get<IPaymentsDataProvider>().TotalTransactions == 1;
            // Everything or nothing: a purchase in the log means that all rewards have arrived and
            // the price is paid, otherwise the player has exactly what they had before. With 50
            // gems at the start that is 80 or 50 in the store case, 70 or 50 with the wallet.
            Assert.Equal(isGranted ? after : before, Belongings.Of(run));
            // A paid order that stayed open here would be one that the game neither granted nor
            // confirmed.
            Assert.Empty(run.Get<IIAPService>().CompletedPurchases);
            grantedAfterCrash.Add(isGranted);
        }
        // If the purchase survives a crash at one step, it must also survive a crash at every later step.
        Assert.Equal(grantedAfterCrash.Order(), grantedAfterCrash);
        Assert.True(grantedAfterCrash[^1]);
    }

    /// <summary>
    /// As a record struct it is compared by value, so a single check covers all five belongings,
    /// and a failure prints both sides.
    /// </summary>
    private readonly record struct Belongings(int Gems, int Coins, int Boosts, int Lives, bool HasAds)
    {
        public static Belongings Of(GameRun run) =>
            new(
                run.Gems,
                run.Coins,
                CountBoosts(run),
                run.Save.SagaLives!.CurrentLives,
                !run.Save.InterstitialNoAdsData.IsAdBlockActive);

        /// <summary>
        /// Adds the amounts listed in the crash test by hand: 30 gems, 5 coins, 3 boosts, 2 lives
        /// and no more ads. A change to that list has to be made here too.
        /// </summary>
        public Belongings WithPurchase(int gemsPaid) => new(Gems + 30 - gemsPaid, Coins + 5, Boosts + 3, Lives + 2, HasAds: false);
    }

    /// <summary>
    /// Keeps reports as single strings instead of sending them, so that a test can compare their
    /// fields in order.
    /// </summary>
    private sealed class Reports : BaseTrackingService
    {
        public List<string> Sent { get; } = [];

        public override void SendEvent(AnalyticEvent analyticEvent) => Sent.Add(analyticEvent.ToSingleString());
    }

    /// <summary>Waits until the game has finished the purchases of the previous run.</summary>
    /// <param name="foreignOrders">The number of orders in the store that this game didn't place.</param>
    private static void Settle(GameRun run, int foreignOrders = 0)
    {
        // Both services are started before the wait, because its condition is also met by a store
        // that has no orders to show yet.
        run.Host.Run(async () =>
        {
            await run.Get<PurchaseFlow>().Initialize();
            await run.Get<IIAPService>().Initialize();
        });
        var log = run.Get<IPaymentsDataProvider>();
        var store = run.Get<IIAPService>();
        // Don't wait for payments made in the store. If the store doesn't know a payment yet, it stays pending, because it may still arrive.
        run.Host.Await(
            () => store.CompletedPurchases.Count <= foreignOrders && !log.GetPendingTransactions().Exists(static purchase => !purchase.IsPaidInStore));
    }

    private static PurchaseResult BuyForMoney(GameRun run, params RewardItem[] rewards)
    {
        // The store has to be ready before ForMoney builds the payment for the product. Tests call
        // this several times in one run, so starting the store again must do no harm.
        run.Host.Run(run.Get<IIAPService>().Initialize);
        return Buy(run, run.Get<PurchaseFlow>().ForMoney(Product, ProductType.BundleOffer, "default", "test"), rewards);
    }

    private static PurchaseResult Buy(GameRun run, IPaymentData payment, params RewardItem[] rewards)
    {
        PurchaseResult? result = null;
        // Run returns after the awaited purchase has ended, so the result is set by the time it is
        // returned. An exception from the purchase would surface here.
        run.Host.Run(async () => result = await run.Get<PurchaseFlow>().Buy(payment, rewards));
        return result!;
    }

    /// <summary>
    /// A boost that the player doesn't have counts as 0, because Find then returns a default item.
    /// </summary>
    private static int CountBoosts(GameRun run, string id = "boost_swap_item") =>
        run.Player.MultiWareInventory.MultiItems.Find(item => item.Ware?.ID == id).Amount;

    private static JObject ReadSave(TestDisk disk) => JObject.Parse(File.ReadAllText(disk.At(SaveFile)));

    /// <summary>
    /// Single throws if the record is missing or occurs twice, so a renamed record fails loudly.
    /// The result is a part of the given save, and assigning to it changes that save.
    /// </summary>
    private static JToken FindRecord(JObject save, string name) => save["GameState"]!.Single(record => (string?)record["DataFieldName"] == name);

    /// <summary>Replaces the player's save, and deletes the copies from which the game would restore it.</summary>
    private static void ReplaceSave(TestDisk disk, JObject save)
    {
        // The copies must be gone before the game starts again, or it could bring back the very
        // state that the test has just replaced.
        foreach (var file in Directory.GetFiles(disk.Folder, "cloud*").Concat(Directory.GetFiles(disk.Folder, "gamestate*"))) File.Delete(file);
        File.WriteAllText(disk.At(SaveFile), save.ToString(Formatting.None));
    }

    /// <summary>Takes a while to write the store's file.</summary>
    private sealed class SlowStoreDisk : Disk
    {
        /// <summary>
        /// Sleeps before the swap, so the file keeps its previous content for another 300
        /// milliseconds. Other files are written without delay, which keeps the rest of the game at
        /// its usual speed.
        /// </summary>
        public override void Swap(string fresh, string path, string? backup)
        {
            if (Path.GetFileName(path) == StoreFile) Thread.Sleep(300);
            base.Swap(fresh, path, backup);
        }
    }
}
