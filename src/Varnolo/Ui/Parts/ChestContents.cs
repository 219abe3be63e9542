using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Economy.Chests;
using Varnolo.Players.Prizes;
using Varnolo.Ui.Results.Prizes;
using Varnolo.Ui.Store;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Parts;

/// <summary>What may be in a chest, for who thinks about buying it.</summary>
internal static class ChestContents
{
    private const int Most = 5;

    public static Reward[] Describe(Chest chest, SpriteRepository? sprites) => [.. chest.GetPotentialItems().Take(Most).Select(prize => new Reward(GetIconFor(prize, sprites) ?? Signs.Mystery, Write(prize)))];

    private static Sprite? GetIconFor(ChestPotentialPrize prize, SpriteRepository? sprites) => prize.Type switch
    {
        Prize.Type.Life => TreasureArt.Heart,
        Prize.Type.InfiniteLives => TreasureArt.EndlessHeart,
        Prize.Type.Ware => sprites?.TryGetSprite("looks"),
        Prize.Type.MultiWare => sprites?.GetBoosterByName(prize.Name == "random" ? "boost_random" : prize.Name),
        _ => sprites?.TryGetSprite(prize.Name),
    };

    private static string Write(ChestPotentialPrize prize) => prize.Type switch
    {
        Prize.Type.InfiniteLives when prize.Minimal == prize.Maximal => PrizeFace.WriteTime(TimeSpan.FromMinutes(prize.Maximal)),
        Prize.Type.MultiWare or Prize.Type.Life => $"×{prize.Display}",
        _ => prize.Display.Replace('-', '–'),
    };
}
