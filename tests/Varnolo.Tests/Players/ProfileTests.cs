/*
 * Checks that a player's profile survives saving, loading, resetting and changes of equipment. The
 * tests change Player through its methods, pass it through JSON and look at the result.
 * SaveAndLoad makes the whole trip at once. Tests that need special saved text call Overwrite and
 * then AfterLoad, and call BeforeSave ahead of ToJson when they inspect what is written. xUnit
 * creates a new instance of the class for each test, so the fixture isn't shared, but
 * PlayerCulture.Region is static and has to be set back.
 */
using System.Globalization;
using Newtonsoft.Json.Linq;
using Stagix;
using Varnolo.Avatars.Rig;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Profiles;

namespace Varnolo.Tests.Players;

public class ProfileTests
{
    private readonly PlayerFixture _fixture = new();

    private PlayerProfile Player => _fixture.Player;

    [Fact]
    public void Everything_a_player_has_survives_saving_and_loading()
    {
        // The fraction is dropped and not rounded, so 25.9 is read back as 25 jewels.
        Player.Currencies = [_fixture.Currency("jewel").OfAmount(25.9), _fixture.Currency("coin").OfAmount(7)];
        Player.AddMultiWare(_fixture.Ware("boost_swap_item").OfAmount(3));
        // Nothing is equipped explicitly in this test. Adding the two wares also fills the first
        // boost slot and the perk slot, which the loadout assertions below rely on.
        Player.AddMultiWare(_fixture.Ware("perk_take_ball_item").OfAmount(1));
        Player.MakeCharacterNodeProgressSet("Challenge").UnlockLevel(4);
        Player.SetUsername("Ada");
        Player.SetTrophies(905);
        // The second, lower number replaces the trophies but not the record, so 475 and 905 must
        // both be restored.
        Player.SetTrophies(475);
        Player.PurchaseProfile.AddPurchase(new("gems", "pack", "store", "sku", 2.99, 2.99, "USD", new DateTime(2026, 1, 2, 3, 4, 5, DateTimeKind.Utc)));

        var loaded = _fixture.SaveAndLoad();
        Assert.Equal(25, loaded.Jewels);
        Assert.Equal(7, loaded.Coins);
        Assert.Equal(3, loaded.GetPowerupAmount(_fixture.Powerup("boost_swap")));
        Assert.Equal(["boost_swap", null, null], loaded.Loadout.Boosts.Select(boost => boost?.ID));
        Assert.Equal("perk_take_ball", loaded.Loadout.Perk?.ID);
        Assert.Equal(4, loaded.GetCharacterNodeProgressSet("Challenge")!.GetCurrentChallenger().Level);
        Assert.Equal("Ada", loaded.Username);
        Assert.Equal(475, loaded.Trophies);
        Assert.Equal(905, loaded.MostTrophies);
        Assert.Equal(Player.PurchaseProfile.PurchaseHistory, loaded.PurchaseProfile.PurchaseHistory);

        // Saving the loaded profile again must give identical text. This also catches a field that
        // changes on loading but has no assertion of its own above.
        var text = Player.ToJson();
        loaded.BeforeSave(_fixture.Assets);
        Assert.Equal(text, loaded.ToJson());
        Assert.Equal(["playerId", "unlockedPowerUps", "currencies", "firstOpenedTime"], JObject.Parse(text).Properties().Take(4).Select(field => field.Name));
    }

    [Fact]
    public void Unknown_data_is_kept_when_saving()
    {
        // The text mixes IDs that the fixture's assets lack, a field that the profile doesn't
        // have, and a value of the wrong type for trophies. Only boost_swap has to be resolved in
        // the loadout.
        const string Text = """
            {
              "inventoryIds": ["Pebble_item", "hat_of_tomorrow"],
              "currencies": [{ "id": "doubloon", "amount": 3.0 }],
              "multiWareInventoryIds": [{ "id": "boost_of_tomorrow_item", "amount": 2, "tag": "Powerup" }],
              "loadout": { "balls": ["Pebble"], "boosts": ["", "boost_of_tomorrow", "boost_swap"], "perk": "perk_of_tomorrow" },
              "serializableLooks": [{ "looksInventoryIds": ["hat_of_tomorrow"], "traits": [] }],
              "fieldOfTomorrow": { "a": 1 },
              "trophies": "many"
            }
            """;
        using var log = new ErrorLog();
        Player.Overwrite(Text);
        Assert.Contains("saved field 'trophies'", Assert.Single(log.Errors));
        Player.AfterLoad(_fixture.Assets);
        // An empty or unknown ID gives an empty slot, but the slots don't move up, so boost_swap
        // stays in the third one.
        Assert.Equal([null, null, "boost_swap"], Player.Loadout.Boosts.Select(boost => boost?.ID));

        Player.BeforeSave(_fixture.Assets);
        var saved = JObject.Parse(Player.ToJson());
        // Each top-level field must come back with an equal value, even the trophies that couldn't
        // be read. Fields that saving adds are not compared.
        foreach (var (name, value) in JObject.Parse(Text)) Assert.Equal(value, saved[name], JToken.EqualityComparer);
    }

    [Fact]
    public void A_damaged_time_of_the_last_update_does_not_stop_the_game_from_starting()
    {
        // The largest long lies far beyond the range of DateTime, so converting it can't succeed.
        // The session must be counted nevertheless.
        Player.LastUpdatedTime = long.MaxValue;
        Player.CountSession(DateTime.UtcNow);
        Assert.Equal(1, Player.TotalSessionCount);
    }

    [Fact]
    public void A_reset_keeps_the_players_id_and_currencies()
    {
        Player.AdoptPlayerId("ada");
        // An ID is adopted only once, so this second call has no effect and the player remains
        // "ada".
        Player.AdoptPlayerId("somebody");
        Player.Currencies = [_fixture.Currency("jewel").OfAmount(5)];
        Player.Claim("first");
        Player.RememberOpenedStarChest();
        // The state is written to the saved fields before the reset and read from them after it.
        // The jewels therefore have to outlast the reset in their saved form, while the claim must
        // be gone.
        Player.BeforeSave(_fixture.Assets);
        Player.Reset();
        Player.AfterLoad(_fixture.Assets);
        Assert.Equal("ada", Player.PlayerId);
        Assert.Equal(5, Player.Jewels);
        Assert.False(Player.IsClaimed("first"));
        Assert.Equal(0, Player.GachaBoxLevel);
    }

    [Fact]
    public void Only_one_hat_is_worn_at_a_time_even_after_loading()
    {
        // The hats must be among the assets before AfterLoad, because IDs are matched with wares
        // there.
        AddHats("cap", "crown");
        // This look wears two hats at once. The last one listed wins on loading, so the crown is
        // worn and the cap is only owned.
        Player.Overwrite("""{ "inventoryIds": ["cap", "crown"], "serializableLooks": [{ "looksInventoryIds": ["cap", "crown"], "traits": [{ "name": "Hair", "color": { "r": 1.0, "g": 0.5, "b": 0.0, "a": 1.0 } }] }] }""");
        Player.AfterLoad(_fixture.Assets);
        Assert.True(Player.IsWareEquipped(_fixture.Ware("crown")));
        Assert.False(Player.IsWareEquipped(_fixture.Ware("cap")));

        // Equipping the cap takes off the crown. The hair trait isn't touched by this and must
        // keep its colour through another save.
        Player.EquipWare(_fixture.Ware("cap"));
        var look = Assert.Single(_fixture.SaveAndLoad().Looks);
        Assert.Equal("cap", Assert.Single(look.Inventory.Wares).ID);
        Assert.Equal(new Color(1, .5f, 0), look.GetTraitValue("Hair")!.Color);
    }

    [Fact]
    public void A_newly_worn_hat_replaces_one_unknown_to_this_version()
    {
        // Only the cap is registered, so the worn crown is an unknown ID when the cap is equipped.
        AddHats("cap");
        Player.Overwrite("""{ "inventoryIds": ["cap", "crown"], "serializableLooks": [{ "looksInventoryIds": ["crown"], "traits": [] }] }""");
        Player.AfterLoad(_fixture.Assets);
        Player.EquipWare(_fixture.Ware("cap"));
        Player.BeforeSave(_fixture.Assets);
        // The crown becomes known only now, and the same profile is loaded again. If its ID had
        // been kept in the look beside the cap, it would turn up as a second hat or replace the
        // cap.
        AddHats("crown");
        Player.AfterLoad(_fixture.Assets);
        Assert.Equal("cap", Assert.Single(Player.Looks[0].Inventory.Wares).ID);
    }

    [Fact]
    public void A_boost_is_used_up_but_a_perk_is_not()
    {
        var boost = _fixture.Powerup("boost_swap");
        var perk = _fixture.Powerup("perk_take_ball");
        var changes = new List<(string, int)>();
        // Records each reported amount in order, so that the assertion also shows which calls
        // report nothing.
        Player.OnPowerupAmountChanged += (powerup, amount) => changes.Add((powerup.ID, amount));
        Player.FullyUnlockPowerup(boost.ID);
        Player.FullyUnlockPowerup(perk.ID);

        var loadout = Player.GetLoadout();
        loadout.ConsumePowerup(boost);
        // The amount is already 0 here. It doesn't become negative, and no change is reported.
        // Using the perk reports nothing either, which leaves three changes: two unlocks and one
        // used boost.
        loadout.ConsumePowerup(boost);
        loadout.ConsumePowerup(perk);
        Assert.Equal([(boost.ID, 1), (perk.ID, 1), (boost.ID, 0)], changes);
        Assert.True(Player.HasPowerupAvailable(perk));
        Assert.True(loadout.IsEquipped(boost), "The boost was removed from its slot");
    }

    /// <summary>
    /// "de" names a language without a country, and the empty name is the invariant culture.
    /// Neither yields a country, so Find returns null, which the test compares as an empty string.
    /// </summary>
    [Theory]
    [InlineData("de-CH", "CH")]
    [InlineData("de", "")]
    [InlineData("", "")]
    public void The_country_is_read_from_the_system_region(string region, string country)
    {
        PlayerCulture.Region = CultureInfo.GetCultureInfo(region);
        try
        {
            Assert.Equal(country, PlayerCountry.Find()?.TwoLetterISORegionName ?? "");
        }
        finally
        {
            // The region is static and would otherwise stay set for tests that run later, even
            // after a failed assertion.
            PlayerCulture.Region = CultureInfo.InvariantCulture;
        }
    }

    /// <summary>
    /// Registers wares that can be worn as hats, under the given names. Call it before AfterLoad if
    /// the saved data should find them.
    /// </summary>
    private void AddHats(params ReadOnlySpan<string> names)
    {
        foreach (var name in names)
        {
            var wearable = new AvatarComponentPurchasable("Hats");
            // The node needs no variable. Adding both components to it puts them together, and the
            // ware then refers to the wearable.
            _ = new Stagenode(name) { new AvatarComponent("Hat"), wearable };
            _fixture.Assets.Add(name, new Ware(name) { Stagelet = wearable, Tag = "Hats" });
        }
    }
}
