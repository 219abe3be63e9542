/*
 * Checks that the IDs in the shipped tables lead to real content, and how power-ups and icons are
 * chosen when an ID is unknown or not available. The first test loads the tables into a
 * ConfigWorld and then reads them through their static Instance properties, so loading has to come
 * first. The other two tests load no tables and work on PlayerAssets and on the sprite repository
 * that the tests share.
 */
using Varnolo.Config;
using Varnolo.Economy.Offers;
using Varnolo.Players;
using Varnolo.Players.Looks;
using Varnolo.Players.Mercantile;
using Varnolo.Players.Powerups;
using Varnolo.Players.Prizes;

namespace Varnolo.Tests.Config;

public class RepositoryTests
{
    private static readonly SpriteRepository Sprites = RewardSprites.Create();

    /// <summary>Missing content would only be noticed in the middle of a frame. Add each table that refers to content here.</summary>
    [Fact]
    public void Shipped_tables_refer_only_to_existing_content()
    {
        using var world = new ConfigWorld(ownResources: false);
        world.Load(ConfigWorld.FindTables());
        var assets = PlayerAssets.Create();
        var packs = InventoryPurchaseConfig.Instance.Data;
        // Each spread adds a label for every row without its content, so one run reports all gaps
        // at once. An empty ShardId means that the row has no shard and is skipped.
        string[] missing =
        [
            .. PowerUpsConfig.Instance.PowerUps.Where(row => assets.GetComponent<Powerup>(row.Id) == null).Select(row => $"powerup {row.Id}"),
            .. PowerUpsConfig.Instance.PowerUps.Where(row => !Sprites.SpriteAssets.ContainsKey(row.Id)).Select(row => $"icon {row.Id}"),
            .. PowerUpsConfig.Instance.PowerUps.Where(row => row.ShardId != "" && assets.GetStageasset<Ware>(row.ShardId) == null)
                .Select(row => $"shard {row.ShardId}"),
            .. packs.Boosts.Concat(packs.Gems).Concat(packs.Lives).Where(pack => !Sprites.SpriteAssets.ContainsKey(pack.ImageKey))
                .Select(pack => $"icon {pack.ImageKey}"),
            .. CosmeticItemsConfig.Instance.Data.Cosmetics.Where(item => assets.GetStageasset<Ware>(item.ItemId) == null).Select(item => $"ware {item.ItemId}"),
        ];
        Assert.Empty(missing);
    }

    [Fact]
    public void A_match_offers_the_requested_powerup_or_another_available_one()
    {
        var assets = PlayerAssets.Create();
        var swap = assets.GetComponent<Powerup>("boost_swap")!;
        var burn = assets.GetComponent<Powerup>("boost_incinerate")!;
        var owned = new MultiWareInventory();
        Assert.Null(assets.SelectAvailablePowerUp("boost_swap", [], owned));
        owned.AddMultiWare(new("", assets.GetStageasset<Ware>("perk_take_ball_item")!, 1));
        owned.AddMultiWare(new("", assets.GetStageasset<Ware>("boost_swap_item")!, 2));
        // The requested power-up is neither listed nor owned, so the owned swap takes its place.
        Assert.Same(swap, assets.SelectAvailablePowerUp("boost_incinerate", [], owned));
        // Being in the list is enough: burn is returned although the inventory holds none of it.
        Assert.Same(burn, assets.SelectAvailablePowerUp("boost_incinerate", [swap, burn], owned));
        // An unknown ID gives null even though swap is available, so the fallback works only for
        // power-ups that exist.
        Assert.Null(assets.SelectAvailablePowerUp("boost_of_tomorrow", [swap], owned));
        // An unknown ID leaves a null in its place, which keeps the results aligned with the
        // requested IDs.
        Assert.Equal([swap, null], assets.GetPowerUps(["boost_swap", "nothing"]));
    }

    [Fact]
    public void A_prize_always_has_an_icon()
    {
        using var log = new ErrorLog();
        Assert.All(Enum.GetValues<Prize.Type>(), type => Assert.NotNull(Sprites.GetIconFor(type, "Jewel")));
        Assert.Same(Sprites.TryGetSprite("boost_random"), Sprites.GetBoosterByName("boost_of_tomorrow"));
        Assert.Null(Sprites.TryGetSprite("nothing"));
        // Comparing the whole log also proves that none of the icon lookups above reported an
        // error.
        Assert.Equal(["[SpriteRepository] Could not find image with key (nothing)"], log.Errors);
    }
}
