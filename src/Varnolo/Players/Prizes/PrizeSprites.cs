using Stagix;
using Varnolo.Config;

namespace Varnolo.Players.Prizes;

public static class PrizeSprites
{
    /// <summary>The icon of a kind of prize. What cannot be shown before it is won is a riddle.</summary>
    /// <param name="name">The currency or the booster.</param>
    public static Sprite? GetIconFor(this SpriteRepository sprites, Prize.Type type, string name) => type switch
    {
        Prize.Type.Currency => sprites.TryGetSprite(name.ToLowerInvariant()),
        Prize.Type.Ware => sprites.TryGetSprite("looks"),
        Prize.Type.MultiWare => sprites.GetBoosterByName(name),
        Prize.Type.Life => sprites.TryGetSprite("life"),
        Prize.Type.InfiniteLives => sprites.TryGetSprite("infinite_lives"),
        _ => sprites.TryGetSprite("mystery_prize"),
    };
}
