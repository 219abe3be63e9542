using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;

namespace Varnolo.Players;

/// <summary>What players can own, by the ids that saves and tables use.</summary>
internal static class PlayerAssets
{
    public static AssetRepository Create()
    {
        var assets = new AssetRepository();
        AddCurrencies(assets);

        AddPowerup(assets, new("boost_incinerate") { PowerupName = "Burn", PowerupDescription = "Burns all stones of a pit.", Image = BoostArt.Burn, Color = Palette.Opponent });
        AddPowerup(assets, new("boost_swap") { PowerupName = "Swap", PowerupDescription = "Swaps the stones of a pit with those across.", Image = BoostArt.Swap, Color = Palette.Player });
        AddPowerup(assets, new("boost_back_one") { PowerupName = "Back one", PowerupDescription = "Moves the stones of a pit back by one.", Image = BoostArt.BackOne, Color = Palette.Go });
        var perk = AddPowerup(assets, new("perk_take_ball") { Tag = Powerup.PerkTag, PowerupName = "Take one", PowerupDescription = "Brings one stone of a pit home.", Image = BoostArt.TakeOne, Color = Palette.Sun });
        AddCounted(assets, "perk_take_ball_shard", PerkShard.StaticTag, new PerkShard("perk_take_ball_shard", perk, "perk_take_ball") { ShardName = "Take one", Icon = BoostArt.TakeOne });

        var pebble = new Ball("Pebble");
        var stone = new Ware("Pebble_item") { Name = "Pebble", Stagelet = pebble, Tag = pebble.GetTag() };
        assets.Add(pebble.ID, pebble);
        assets.Add(stone.ID, stone);
        assets.Add("default_inventory", new Stock("", WareInventory.Make([stone])));
        return assets;
    }

    private static void AddCurrencies(AssetRepository assets)
    {
        Currency[] currencies =
        [
            new("jewel", "Jewel") { SingularDescriptor = "gem", PluralDescriptor = "gems", CurrencyInfos = [new("Icon", GemArt.Gem), new("color", (Color)Palette.Lilac)] },
            new("coin", "Coin") { SingularDescriptor = "coin", PluralDescriptor = "coins", CurrencyInfos = [new("Icon", TreasureArt.Coin), new("color", (Color)Palette.Sun)] },
            new("life", "Life") { SingularDescriptor = "life", PluralDescriptor = "lives", CurrencyInfos = [new("Icon", TreasureArt.Heart), new("color", (Color)Palette.Opponent)] },
            new("birr", "Birr"),
            new("online_life", "Online life"),
            new("event_life", "Event life"),
        ];
        foreach (var currency in currencies) assets.Add(currency.ID, currency);
    }

    private static Ware AddPowerup(AssetRepository assets, Powerup powerup)
    {
        assets.Add(powerup.ID, powerup);
        return powerup.Ware = AddCounted(assets, powerup.ID + "_item", powerup.Tag, powerup, powerup.PowerupName, powerup.Image);
    }

    private static Ware AddCounted(AssetRepository assets, string id, string tag, Stagelet content, string? name = null, Sprite? image = null)
    {
        var ware = new Ware(id) { Name = name ?? id, Stagelet = content, Tag = tag, Image = image, MultiWare = true };
        assets.Add(id, ware);
        return ware;
    }
}
