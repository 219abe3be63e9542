/*
 * Exercises the wallet provider alone and together with the services that share its amounts. Apart
 * from the GameRun test, each test works on a provider started from a TestSaves, whose Saving task
 * can hold a save open and whose Features.AreOn flag switches between the newer and the older
 * wallet. The loading tests write a wallet as text, cloud data or an older save, load it and
 * compare amounts or equipped cosmetics. xUnit creates the class anew for each test case, so no
 * amounts carry over from one case to the next.
 */
using Newtonsoft.Json.Linq;
using Varnolo.Economy.Rewards;
using Varnolo.Economy.Wallets;
using Varnolo.Players.Wallets;
using Varnolo.Save.Data;
using Varnolo.Tests.Players;
using Varnolo.Tests.Save;
using Mercantile = Varnolo.Players.Mercantile;

namespace Varnolo.Tests.Economy;

public class WalletTests
{
    private readonly TestSaves _saves = new();

    /// <summary>
    /// Field initializers run before the constructor body, so _saves exists here. Tests change its
    /// Features.AreOn after this call and expect the provider that is already running to follow.
    /// </summary>
    public WalletTests() => Wallet = _saves.Start(new WalletDataProvider());

    private WalletDataProvider Wallet { get; }

    [Fact]
    public async Task Spent_gems_are_deducted_immediately_but_reported_only_after_saving()
    {
        var reportedAmounts = new List<int>();
        Wallet.SubscribeOnItemAmountChanged("gem", reportedAmounts.Add);
        Wallet.AddAmount("gem", 10);
        // Asking for 11 of 10 gems and asking for a negative amount are both refused. Neither may
        // reach the subscriber, which is why the list below still holds only the 10.
        Assert.False(await Wallet.TrySubtractAmount("gem", 11));
        Assert.False(await Wallet.TrySubtractAmount("gem", -5));

        // From here on a save stays pending until SetResult. The spend on the next line must not
        // be awaited yet, because the test would then wait for a save that only its own later line
        // completes.
        _saves.Saving = new();
        var spend = Wallet.TrySubtractAmount("gem", 10);
        // The pending spend has already taken 10 - 10 = 0, so even one gem is too many. Awaiting
        // this call works only because a refusal returns without waiting for the open save.
        Assert.False(await Wallet.TrySubtractAmount("gem", 1), "Gems that were being spent could be spent again");
        Assert.Equal([10], reportedAmounts);
        _saves.Saving.SetResult();
        Assert.True(await spend);
        Assert.Equal([10, 0], reportedAmounts);
    }

    [Fact]
    public void The_wallet_can_be_restored_from_json_and_from_the_cloud()
    {
        Wallet.AddAmount("gem", 10);
        Wallet.TryAddCosmeticWallet(new("board_cosmetic", 1, "cosmetic", []));
        // The skin starts unequipped, so finding it equipped after loading proves that the later
        // status change was stored, not just the collectible as it was added.
        Wallet.TryAddCollectibleToWalletItem("board_cosmetic", new CosmeticCollectible("oak", isUnlocked: true, isEquipped: false, isViewed: false));
        Assert.True(Wallet.UpdateCollectibleEquippedStatus("board_cosmetic", "oak"));
        var text = Wallet.SerializeToString();
        // The sequences are compared in order, so renaming, adding or reordering a stored field
        // fails here even if this version could still read its own output.
        Assert.Equal(
            ["Id", "Amount", "Type", "CollectiblesInWallet"], ((JObject)JObject.Parse(text)["CosmeticItems"]![0]!).Properties().Select(field => field.Name));

        var cloud = (FirestoreWalletData)Wallet.ConvertToCloudFirestore();
        // Each format is loaded into a new provider with its own TestSaves. Otherwise the amounts
        // from the text could hide a cloud conversion that restores nothing.
        foreach (var load in (Action<WalletDataProvider>[])[
            wallet => wallet.DeserializeFromString(text),
            wallet => Assert.True(wallet.ConvertFromCloudFirestore(new GameState { WalletData = cloud }).IsSuccess),
        ])
        {
            var restored = new TestSaves().Start(new WalletDataProvider());
            load(restored);
            Assert.Equal(10, restored.GetAmount("gem"));
            Assert.Equal("oak", restored.TryGetEquippedID("board_cosmetic"));
        }
    }

    [Fact]
    public void Won_cosmetics_are_collectibles_that_can_be_equipped_and_viewed()
    {
        using var run = new GameRun();
        var collectibles = run.Get<ICollectiblesService>();
        // Taken first because the count is compared only relative to this value: plus one after
        // the reward, and back to it after the removal.
        var count = collectibles.GetCosmeticCount("cosmetic");
        collectibles.AssignNewCollectible(new RewardItem(RewardItemType.Cosmetic, "oak", 1, "rare"));
        Assert.Equal(count + 1, collectibles.GetCosmeticCount("cosmetic"));
        // The same call toggles the status: the first pass equips the skin and the second takes it
        // off again.
        foreach (var isEquipped in new[] { true, false })
        {
            Assert.True(collectibles.TryUpdateCollectibleEquippedStatus("cosmetic", "oak"));
            Assert.Equal(isEquipped, collectibles.RetrieveCollectibleFromWallet("cosmetic", "oak")!.IsEquipped);
        }
        // Viewing works in one direction only. The second call returns false because there is
        // nothing left to change.
        Assert.True(collectibles.TryUpdateCollectibleViewedStatus("cosmetic", "oak"));
        Assert.False(collectibles.TryUpdateCollectibleViewedStatus("cosmetic", "oak"));
        Assert.True(collectibles.TryRemoveCollectibleFromWallet("cosmetic", "oak"));
        Assert.Equal(count, collectibles.GetCosmeticCount("cosmetic"));
    }

    /// <summary>
    /// A null amount means that the text must be refused. A list of WalletItems alone is enough to
    /// load 5 gems, while a negative amount, an id that appears in both lists (1 and 1 are not
    /// summed to 2) and JSON that breaks off all throw.
    /// </summary>
    [Theory]
    [InlineData("""{ "WalletItems": [{ "Id": "gem", "Amount": 5, "Type": "generic" }] }""", 5)]
    [InlineData("""{ "CurrencyItems": [{ "Id": "gem", "Amount": 6 }], "WalletItems": [{ "Id": "", "Amount": 1 }] }""", 6)]
    [InlineData("""{ "CurrencyItems": [{ "Id": "", "Amount": 6 }] }""", null)]
    [InlineData("""{ "CurrencyItems": [{ "Id": "gem", "Amount": -1 }] }""", null)]
    [InlineData("""{ "CurrencyItems": [{ "Id": "gem", "Amount": 1 }], "WalletItems": [{ "Id": "gem", "Amount": 1 }] }""", null)]
    [InlineData("{ \"CurrencyItems\": [", null)]
    [InlineData("", null)]
    public void A_saved_wallet_is_loaded_completely_or_not_at_all(string text, int? gems)
    {
        foreach (var isNewer in new[] { true, false })
        {
            _saves.Features.AreOn = isNewer;
            Wallet.Reset();
            // The 99 shows both outcomes: a successful load replaces it, giving 5 and not 104, and
            // a refused load must leave it untouched. Reset comes first because the second pass
            // reuses the same provider.
            Wallet.AddAmount("gem", 99);
            if (gems != null) Wallet.DeserializeFromString(text);
            else Assert.Throws<InvalidOperationException>(() => Wallet.DeserializeFromString(text));
            Assert.Equal(gems ?? 99, Wallet.GetAmount("gem"));
        }
    }

    [Fact]
    public void The_wallet_in_an_older_save_is_imported()
    {
        var older = new Varnolo.Players.Wallets.Data.Wallet();
        older.Items.AddRange([new("gem", 12, "currency"), new("boost_swap_item", 2, "generic"), new("board_cosmetic", 1, "cosmetic")]);
        // The older wallet is serialized by itself and then placed as one value inside the JSON of
        // the save, so the import has to parse twice.
        Wallet.ConvertFromSaveGameGameState(new JObject { ["wallet"] = older.Serialize(), ["version"] = 3 }.ToString());
        Assert.Equal(12, Wallet.GetAmount("gem"));
        Assert.Equal(2, Wallet.GetAmount("boost_swap_item"));
        Assert.False(Wallet.HasWalletItem("board_cosmetic"), "The cosmetic was stored as an amount");
        // The outer JSON is valid here and only the nested wallet is broken. The import must throw
        // before it changes anything, so the 12 gems from the previous import remain.
        Assert.ThrowsAny<Exception>(() => Wallet.ConvertFromSaveGameGameState("{ \"wallet\": \"{\" }"));
        Assert.Equal(12, Wallet.GetAmount("gem"));
    }

    /// <summary>The newer wallet may be disabled remotely for a few days, so the player's items may be in either wallet.</summary>
    [Theory]
    [InlineData("", 0)]
    [InlineData("""{ "items": [{ "Id": "gem", "Amount": 100, "Type": "currency" }, { "Id": "key", "Amount": 7, "Type": "currency" }] }""", 7)]
    public void Switching_between_the_older_and_newer_wallet_changes_no_amounts(string olderWallet, int keys)
    {
        Wallet.AddAmount("gem", 100);
        Wallet.AddAmount("coin", 10);
        _saves.Features.AreOn = false;
        // The older wallet in the second case also lists 100 gems, yet 120 are expected below and
        // not 220, so a gem known to both wallets must not be counted twice. The 7 keys exist only
        // there and have to be picked up.
        if (olderWallet != "") Wallet.LoadOlderWallet(olderWallet);
        Wallet.AddAmount("gem", 50);
        Assert.True(Wallet.TrySubtractDeferred("gem", 30));
        Wallet.AddAmount("coin", 1);
        Wallet.AddAmount("boost", 2);
        // The changes made with the flag off continue from the earlier amounts: 100 + 50 - 30 =
        // 120 gems and 10 + 1 = 11 coins. The boosts were added only after the switch.
        Assert.Equal(120, Wallet.GetAmount("gem"));
        Assert.Equal(11, Wallet.GetAmount("coin"));
        Assert.Equal(2, Wallet.GetAmount("boost"));
        Assert.Equal(keys, Wallet.GetAmount("key"));
        var saved = Wallet.SerializeToString();
        // The text was saved with the flag off and is read with it on, so the same four amounts
        // must survive the way back.
        _saves.Features.AreOn = true;
        Wallet.DeserializeFromString(saved);
        Assert.Equal(120, Wallet.GetAmount("gem"));
        Assert.Equal(11, Wallet.GetAmount("coin"));
        Assert.Equal(2, Wallet.GetAmount("boost"));
        Assert.Equal(keys, Wallet.GetAmount("key"));
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(false, true)]
    public void Skins_survive_a_restart_whichever_wallet_is_enabled(bool isNewerEnabled, bool isNewerEnabledLater)
    {
        _saves.Features.AreOn = isNewerEnabled;
        Wallet.TryAddCosmeticWallet(new("board_cosmetic", 1, "cosmetic", [new CosmeticCollectible("oak", true, true, true)]));
        var record = Wallet.SerializeToString();
        // Null when GetWallet returns another type than the older wallet; the load further down is
        // then skipped. It has to be read before the flag changes, since the flag may decide which
        // wallet is returned.
        var olderWallet = (Wallet.GetWallet() as Varnolo.Players.Wallets.Data.Wallet)?.Serialize();

        _saves.Features.AreOn = isNewerEnabledLater;
        // A new provider holds nothing in memory, so the skin can come only from the record or the
        // older wallet. It starts from the same _saves and therefore sees the flag set above.
        var restarted = _saves.Start(new WalletDataProvider());
        restarted.DeserializeFromString(record);
        if (olderWallet != null) restarted.LoadOlderWallet(olderWallet);
        Assert.Equal("oak", restarted.TryGetEquippedID("board_cosmetic"));
        Assert.True(restarted.TryAddCollectibleToWalletItem("board_cosmetic", new CosmeticCollectible("marble", true, false, true)));
        Assert.True(restarted.EquipOnly("board_cosmetic", "marble"));
    }

    [Fact]
    public void Wallet_and_profile_share_the_same_gems()
    {
        var fixture = new PlayerFixture();
        var gems = fixture.Currency("jewel");
        var birr = fixture.Currency("birr");
        var life = fixture.Currency("life");
        fixture.Player.Currencies = [gems.OfAmount(500), birr.OfAmount(4), life.OfAmount(3)];
        Wallet.AddAmount("gem", 30);
        var wallet = new Mercantile.Wallet([gems, birr, life], Wallet, fixture);
        // The profile begins with 500 jewels and the provider with 30 gems. Once the source is set
        // the provider's amount wins, so the profile shows 30.
        wallet.SetSource(fixture.Player);
        Assert.Equal(30, fixture.Player.Jewels);

        var spent = wallet.SpendCurrency(gems.OfAmount(10));
        Assert.True(spent.Successful);
        // The transferred amount is reported as a positive 10, but the entry in the
        // multi-transaction result carries the sign of the change, -10. The balance afterwards is
        // 30 - 10 = 20.
        Assert.Equal(10, spent.TransferredCurrency.IntValue);
        Assert.Equal(20, spent.PostTransactionCurrency.IntValue);
        Assert.Equal(gems.OfAmount(-10), Assert.Single(spent.MultiTransactionResult.TransferredCurrencies!));
        // One more than the 20 gems left is refused. So is a negative price, which would otherwise
        // raise the balance; the last assertion confirms that birr is still 4.
        Assert.False(wallet.SpendCurrency(gems.OfAmount(21)).Successful);
        Assert.False(wallet.SpendCurrency(birr.OfAmount(-1)).Successful);
        // This bypasses the profile's wallet and changes the provider directly, yet the profile
        // must show 20 + 5 = 25 as well.
        Wallet.AddAmount("gem", 5);
        Assert.Equal(25, Wallet.GetAmount("gem"));
        Assert.Equal(25, fixture.Player.Jewels);

        // Lives are handed to the fixture instead of being kept as a balance. The wallet therefore
        // reads 0 despite the 3 in the profile, and no life can be spent from it.
        wallet.AddCurrency(life.OfAmount(2));
        Assert.Equal(2, fixture.LivesGiven);
        Assert.Equal(0, wallet[life].IntValue);
        Assert.False(wallet.SpendCurrency(life.OfAmount(1)).Successful);
        Assert.Equal(4, wallet[birr].IntValue);
    }
}
