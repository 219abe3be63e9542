/*
 * Builds a RankDisplay with five stars, whose places all scale with the given size. Three ordinary
 * stars stand side by side, and the larger Superb and Perfect stars share one place in the middle.
 * With a size of 100, the outer stars are centred at -92 and 92, and the two large ones measure
 * 140.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;

namespace Varnolo.Ui.Results.Stars;

/// <summary>A small row with the stars of a level, without animations.</summary>
public static class SmallStarRow
{
    /// <param name="size">The size of one star.</param>
    public static RankDisplay Build(float size) => new()
    {
        Stars =
        [
            BuildStar(Rank.One, TreasureArt.Star, Rect.Around(-size * .92f, 0, size, size)),
            BuildStar(Rank.Two, TreasureArt.Star, Rect.Around(0, size * .12f, size, size)),
            BuildStar(Rank.Three, TreasureArt.Star, Rect.Around(size * .92f, 0, size, size)),
            BuildStar(Rank.Superb, TreasureArt.SuperbStar, Rect.Around(0, size * .1f, size * 1.4f, size * 1.4f)),
            BuildStar(Rank.Perfect, TreasureArt.PerfectStar, Rect.Around(0, size * .1f, size * 1.4f, size * 1.4f)),
        ],
    };

    private static Star BuildStar(Rank rank, Sprite picture, Rect place)
    {
        var filled = StarRow.BuildPicture("Filled", picture);
        // Special ranks have no empty picture, so null goes to both the star and PutOnNode.
        var empty = Star.IsSpecialRank(rank) ? null : StarRow.BuildPicture("Empty", TreasureArt.EmptyStar);
        var star = new Star { Rank = rank, Filled = filled, Empty = empty };
        StarRow.PutOnNode(star, place, empty, filled);
        return star;
    }
}
