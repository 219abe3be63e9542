/*
 * Builds a repository from one dictionary that joins the tiles of the boost kinds with fixed art
 * for currencies, lives and other rewards, under keys that PrizeSprites looks up.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Config;

namespace Varnolo.Players.Powerups;

/// <summary>The icons that ship with the game, by the names used in tables and prizes.</summary>
internal static class RewardSprites
{
    /// <summary>
    /// The dictionary's constructor throws if two kinds, current or older, share a PowerupId.
    /// </summary>
    public static SpriteRepository Create() => new(new Dictionary<string, Sprite>(BoostKind.All.Concat(BoostKind.OlderOnly)
        .Select(static kind => KeyValuePair.Create(kind.PowerupId, kind.Tile)))
    {
        // PrizeSprites turns the gem ID into this key. These indexer entries run after the
        // constructor, so one that matches a PowerupId replaces that tile without an error.
        ["jewel"] = GemArt.Gem,
        ["gems_1"] = GemArt.Packs[0],
        ["gems_2"] = GemArt.Packs[1],
        ["gems_3"] = GemArt.Packs[2],
        ["gems_4"] = GemArt.Packs[3],
        ["coin"] = TreasureArt.Coin,
        ["life"] = TreasureArt.Heart,
        ["infinite_lives"] = TreasureArt.EndlessHeart,
        ["boost_random"] = BoostArt.Tile(ColorScheme.Sun, MenuIcons.Bolt),
        ["mystery_prize"] = BoostArt.Tile(ColorScheme.Hero, MenuIcons.Mystery),
        ["looks"] = BoostArt.Tile(ColorScheme.Lilac, MenuIcons.Style),
        ["no_ads"] = BoostArt.Tile(ColorScheme.Opponent, MenuIcons.NoFilm),
    });
}
