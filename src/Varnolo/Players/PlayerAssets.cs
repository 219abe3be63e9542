/*
 * Builds the repository that maps the IDs in saves and tables to currencies, powerups, perk
 * shards, avatar pieces, rigs, backdrops and the starting inventory. Create makes one repository
 * and passes it to each helper, which adds its own assets to it. Some steps need the result of
 * another: a perk's shard takes the ware that AddPowerup returns, and the default inventory looks
 * up pieces that AddLooks has added. PlayersServices calls Create and adds the repository to the
 * stage's resources.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Art.Avatars;
using Varnolo.Config;
using Varnolo.Players.Loadouts;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;

namespace Varnolo.Players;

/// <summary>Everything that players can own, by the IDs used in saves and tables.</summary>
internal static class PlayerAssets
{
    /// <summary>The pieces shown on parts of the body where an avatar wears nothing.</summary>
    private static readonly string[] DefaultPieces = ["body_round", "eyes_round", "nose_round", "mouth_smile", "clothes_sweater"];

    public static AssetRepository Create()
    {
        var assets = new AssetRepository();
        AddCurrencies(assets);

        // The boosts in OlderOnly get assets too, although All leaves them out, so their IDs can
        // be looked up here. BoostKind.Find doesn't know them, because it searches only All.
        foreach (var kind in (BoostKind[])[.. BoostKind.All, .. BoostKind.OlderOnly])
        {
            var ware = AddPowerup(assets, kind);
            if (kind.IsPerk) AddPerkShard(assets, kind, ware);
        }

        AddLooks(assets);
        AddAvatars(assets);
        var pebble = new Ball("Pebble");
        var pebbleWare = new Ware("Pebble_item") { Name = "inventory.pebble", Stagelet = pebble, Tag = pebble.GetTag() };
        assets.Add(pebble.ID, pebble);
        assets.Add(pebbleWare.ID, pebbleWare);
        // This must run after AddLooks, because the pieces are looked up by ID in the repository.
        // Each ID in DefaultPieces must be a key in AvatarPieces.All: the ! only silences the
        // compiler and checks nothing.
        Ware[] defaultWares = [pebbleWare, .. DefaultPieces.Select(id => assets.GetStageasset<Ware>(id)!)];
        assets.Add("default_inventory", new Stock(tag: "", WareInventory.Make(defaultWares)));
        return assets;
    }

    /// <summary>Adds everything that avatars can wear.</summary>
    private static void AddLooks(AssetRepository assets)
    {
        foreach (var (id, piece) in AvatarPieces.All)
        {
            var tag = AvatarSpaces.TagOf(piece.Space);
            piece.Node.Add(new AvatarComponentPurchasable(tag));
            // The name is a key made from the tag: a tag "Left Hand" would give "look.left-hand".
            assets.Add(id,
                new Ware(id) { Name = $"look.{tag.ToLowerInvariant().Replace(' ', '-')}", Stagelet = piece, Tag = tag, Image = StaticAvatars.Tile(id) });
        }
    }

    /// <summary>Adds the default avatar rig, the bosses' rigs with their crowns, and the backdrops.</summary>
    private static void AddAvatars(AssetRepository assets)
    {
        // The default rig has two IDs: saves from earlier versions of the game contain the first, and opponents have the second.
        assets.Add("You", AvatarRig.Mold);
        assets.Add("character_you_stagemold", AvatarRig.Mold);
        // The mold gets a function instead of a finished rig, so the crowned rig is built when
        // that function runs. Each function captures its own boss.
        foreach (var boss in Cast.Bosses) assets.Add(boss.Id, new Stagemold(() => AvatarRig.Crown(boss.Outfit).Node));
        foreach (var backdrop in Looks.Backdrop.All) assets.Add(backdrop.ID, backdrop);
    }

    private static void AddCurrencies(AssetRepository assets)
    {
        Currency[] currencies =
        [
            new("jewel", "Jewel")
            {
                SingularDescriptor = "gem",
                PluralDescriptor = "gems",
                CurrencyInfos = [new("Icon", GemArt.Gem), new("color", (Color)Palette.Lilac)],
            },
            new("coin", "Coin")
            {
                SingularDescriptor = "coin",
                PluralDescriptor = "coins",
                CurrencyInfos = [new("Icon", TreasureArt.Coin), new("color", (Color)Palette.Sun)],
            },
            new("life", "Life")
            {
                SingularDescriptor = "life",
                PluralDescriptor = "lives",
                CurrencyInfos = [new("Icon", TreasureArt.Heart), new("color", (Color)Palette.Opponent)],
            },
            new("birr", "Birr"),
            new("online_life", "Online life"),
            new("event_life", "Event life"),
        ];
        foreach (var currency in currencies) assets.Add(currency.ID, currency);
    }

    private static Ware AddPowerup(AssetRepository assets, BoostKind kind)
    {
        var powerup = new Powerup(kind.PowerupId)
        {
            Tag = kind.IsPerk ? Powerup.PerkTag : Powerup.BoostTag,
            PowerupName = kind.Name,
            PowerupDescription = kind.Effect.ToEnglish(),
            Image = kind.Tile,
            Color = kind.ColorScheme.Bottom,
        };
        assets.Add(powerup.ID, powerup);
        // Powerup and ware refer to each other. The ware takes the powerup as its content, so the
        // powerup is created first and its Ware stays null until this assignment. For the ID
        // "boost_bomb", the ware is stored as "boost_bomb_item".
        powerup.Ware = AddCountedWare(assets, kind.WareId, powerup.Tag, powerup, kind.Name, kind.Tile);
        return powerup.Ware;
    }

    private static void AddPerkShard(AssetRepository assets, BoostKind perk, Ware perkWare)
    {
        var id = $"{perk.PowerupId}_shard";
        var shard = new PerkShard(id, perkWare, perk.PowerupId) { ShardName = perk.Name, Icon = perk.Tile };
        // Only the ware is added to the repository, with the shard as its content. No name is
        // passed, so the ware is named after its ID.
        AddCountedWare(assets, id, PerkShard.StaticTag, shard);
    }

    private static Ware AddCountedWare(AssetRepository assets, string id, string tag, Stagelet content, string? name = null, Sprite? image = null)
    {
        var ware = new Ware(id) { Name = name ?? id, Stagelet = content, Tag = tag, Image = image, MultiWare = true };
        assets.Add(id, ware);
        return ware;
    }
}
