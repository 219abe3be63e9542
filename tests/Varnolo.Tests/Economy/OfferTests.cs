/*
 * Tests what players get from the piggy bank, from skins and from bundles, each time in a new
 * GameRun that is disposed when the test ends. Services come from that run, and asynchronous steps
 * such as their initialization go through run.Host.Run before the results are used. Most checks
 * read the outcome back from the run's gems, wallet or player instead of trusting the service's
 * answer alone.
 */
using Varnolo.Art;
using Varnolo.Economy.Chests;
using Varnolo.Economy.Cosmetics;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Players.Profiles;
using Varnolo.Players.Wallets;

namespace Varnolo.Tests.Economy;

public class OfferTests
{
    [Fact]
    public void The_piggy_bank_fills_up_and_pays_out_its_contents()
    {
        using var run = new GameRun();
        var bank = run.Get<PiggyBankManager>();
        // At level 8 of a new game, the bank doesn't collect anything yet.
        Assert.Equal(0, bank.AddGems(Rank.None, Rank.Two, level: 8).Gained);

        run.Save.MainSagaProgression.NextLevel = 14;
        // The bank starts with 30 gems, and reaching Two adds 6, which makes 36. Going from Two to
        // One in the same level then adds nothing.
        Assert.Equal(new PiggyBankGain(30, 36, 6, WasFull: false), bank.AddGems(Rank.None, Rank.Two, level: 13));
        Assert.Equal(0, bank.AddGems(Rank.Two, Rank.One, level: 13).Gained);
        // Ten perfect levels, 14 to 23, are more than enough to reach the limit of 100.
        for (var level = 14; level < 24; level++) bank.AddGems(Rank.None, Rank.Perfect, level);
        Assert.Equal(100, bank.CurrentAmount);
        Assert.True(bank.AddGems(Rank.None, Rank.One, 24).WasFull);
        // The gain covers everything since the start, so it still begins at 30 and wasn't full
        // then. Its third number goes on counting beyond the limit: 159 were earned although only
        // 70 fitted in.
        Assert.Equal(new PiggyBankGain(30, 100, 159, WasFull: false), bank.Gain);

        // The store has to be told to accept purchases before the bank can be broken.
        run.Get<StandInAnswers>().Store = StoreAnswer.Buy;
        run.Host.Run(run.Get<IIAPService>().Initialize);
        PurchaseResult? result = null;
        run.Host.Run(async () => result = await bank.BuyBreak());
        Assert.True(result!.IsComplete);
        // The player gets the 100 gems that were in the bank, not the 159 that were counted.
        // Afterwards it starts at 30 again.
        Assert.Equal(100, run.Gems);
        Assert.Equal(30, bank.CurrentAmount);
    }

    [Fact]
    public void Levels_unlock_skins_and_only_one_can_be_equipped_at_a_time()
    {
        using var run = new GameRun();
        var stones = run.Get<ICosmeticsService<StoneCosmeticCollectible>>();
        run.Host.Run(stones.Initialize);
        Assert.True(stones.GetDefaultCosmetics(out var defaults));
        Assert.Equal("Glass", defaults.Single().Id);
        Assert.True(defaults[0].IsEquipped);

        Assert.False(stones.IsNewCosmeticAvailable(4));
        // Pebble is unlocked at level 10 and visible five levels earlier. It is reported as new at
        // level 5 only, not at each level from there on.
        Assert.True(stones.IsNewCosmeticAvailable(5));
        Assert.False(stones.IsNewCosmeticAvailable(6));
        Assert.True(stones.GetAllVisibleCosmetics(5, out var visible));
        // Pebble is visible but still locked, so equipping it has no effect and Glass stays.
        stones.EquipCosmetic(visible.Single());
        Assert.Equal("Glass", run.Wallet.TryGetEquippedID(WalletConst.StoneCosmeticID));

        Assert.Empty(stones.UnlockCosmetics(9));
        stones.EquipCosmetic(stones.UnlockCosmetics(10).Single());
        // A skin is returned only by the call that unlocks it, so asking again for the same level
        // gives nothing.
        Assert.Empty(stones.UnlockCosmetics(10));
        stones.TryPopulateOptionsFromWallet(WalletConst.StoneCosmeticID, out var all);
        Assert.Equal(["Glass False", "Pebble True"], all.Select(static stone => $"{stone.Id} {stone.IsEquipped}"));
        Assert.Equal("""{"stones":{"id":"Pebble","rarity":"Common"}}""", stones.DataForEquippedCosmetic());
    }

    [Fact]
    public void A_skin_saved_as_locked_is_unlocked_once_its_level_is_reached()
    {
        using var run = new GameRun();
        var stones = run.Get<ICosmeticsService<StoneCosmeticCollectible>>();
        run.Host.Run(stones.Initialize);
        // Glass is available from level 0, so a wallet that has it as locked contradicts the
        // catalogue. Unlocking at level 1 repairs the entry, and only once.
        stones.AddCosmeticToWallet(WalletConst.StoneCosmeticID, new CosmeticCollectible("Glass", isUnlocked: false, isEquipped: false, isViewed: true));
        Assert.True(stones.UnlockCosmetics(1).Single().IsUnlocked);
        Assert.Empty(stones.UnlockCosmetics(1));
    }

    [Fact]
    public void Every_available_skin_is_unlocked_by_a_level()
    {
        using var run = new GameRun();
        run.Host.Run(() => Task.WhenAll(
            BoardCosmeticsDataProvider.Instance.Initialize(force: false), StoneCosmeticsDataProvider.Instance.Initialize(force: false)));
        // The numbers are the unlock levels in the order of the catalogue, so a new skin needs its
        // level here at the right position. The art may be listed in any order.
        Check(BoardCosmeticsDataProvider.Instance.All, BoardLook.All.Select(static look => look.Id), 0, 20, 60, 120, 200, 350, 600, 1000);
        Check(StoneCosmeticsDataProvider.Instance.All, StoneSet.All.Select(static set => set.Id), 0, 10, 40, 90, 160, 260, 450, 800);

        static void Check(IReadOnlyList<Cosmetic> catalogue, IEnumerable<string> artIds, params int[] levels)
        {
            Assert.Equal(artIds.Order(), catalogue.Select(static skin => skin.Id).Order());
            Assert.Equal(levels, catalogue.Select(static skin => skin.UnlockLevel));
            // Skins appear five levels before they are unlocked, but not below zero: 20 gives 15,
            // and 0 stays 0.
            Assert.All(catalogue, static skin => Assert.Equal(Math.Max(0, skin.UnlockLevel - 5), skin.VisibleFromLevel));
            Assert.All(catalogue, static skin => Assert.Contains(RarityLook.All, look => look.Id == skin.Rarity.ToUpperInvariant()));
        }
    }

    [Fact]
    public void Bundles_are_converted_to_rewards()
    {
        using var run = new GameRun();
        var bundles = run.Get<BundleController>();
        run.Host.Run(bundles.Initialize);
        var rewards = bundles.GetBundleRewardData([
            new(StoreBundleItemType.Currency, "jewel", 50),
            new(StoreBundleItemType.Currency, "gold", 200),
            new(StoreBundleItemType.PowerUp, "boost_swap", 2),
            new(StoreBundleItemType.InfiniteLife, "", 60),
        ]);
        // Bundles use other IDs than rewards: "jewel" becomes "gem", "gold" becomes "coin", and
        // the boost gets the ID of its item.
        Assert.Equal(
            ["gem gem 50 common", "coin coin 200 common", "boost boost_swap_item 2 uncommon", "InfiniteLives InfiniteLives 60 epic"],
            rewards.RewardItems.Select(static reward => reward.ToString()));
        bundles.AwardItem(rewards.RewardItems[2]);
        Assert.Equal(2, run.Player.MultiWareInventory.MultiItems.Find(static item => item.Ware?.ID == "boost_swap_item").Amount);

        // A player who has every piece gets gems for a duplicate.
        foreach (var piece in run.Get<ChestUnpacker>().GetMissingCosmetics([ChestUnpacker.SoldCosmetics])) Give(piece.ItemId!);
        // Counted after the loop, so that gems granted while completing the collection can't make
        // the last check pass.
        var gems = run.Gems;
        Give(bundles.GetBundleRewardData([new(StoreBundleItemType.Customization, "", 1)]).RewardItems[0].Id);
        Assert.True(run.Gems > gems);

        void Give(string piece) => run.Get<RewardGranter>().AssignReward(new(RewardItemType.Cosmetic, piece, 1));
    }
}
