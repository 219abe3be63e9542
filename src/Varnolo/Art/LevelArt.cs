using System.Numerics;
using SkiaSharp;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// The stones that mark levels on the map's islands. Each is a single sprite with its permanent decorations baked in. <c>MapArtPreloader</c> lists the
/// stones and numbers that are painted before they scroll into view, so add new ones there too.
/// </summary>
public static class LevelArt
{
    public static readonly Vector2 DoneSize = new(124, 108), LaterSize = new(118, 102), NextSize = new(176, 150), BossSize = new(152, 130);
    public static readonly Vector2 ChestSize = new(140, 140), OpenChestSize = new(150, 150);

    public static readonly Numerals DoneNumber = new(ColorScheme.Player.TextStyle(FontSize.Title));
    public static readonly Numerals LaterNumber = new(new TextStyle(FontSize.Title) { Color = Typography.Soft, LetterSpacing = .02f });
    public static readonly Numerals NextNumber = new(ColorScheme.Sun.TextStyle(FontSize.Action));
    public static readonly Numerals BossNumber = new(ColorScheme.Opponent.TextStyle(FontSize.Action));
    public static readonly Numerals LongBossNumber = new(ColorScheme.Opponent.TextStyle(FontSize.Title));

    private const int MaxRank = 5;

    // The first levels have no stars. All others have a rank: up to three stars, and two emblems for even better results.
    private static readonly Sprite Plain = Stone(ColorScheme.Player, null);
    private static readonly Sprite[] Done = [.. Enumerable.Range(0, MaxRank + 1).Select(static rank => Stone(ColorScheme.Player, rank))];
    private static readonly Sprite[] Bosses = [.. Enumerable.Range(0, MaxRank + 1).Select(static rank => Stone(ColorScheme.Opponent, rank, isBoss: true))];

    public static readonly Sprite Later = Stone(ColorScheme.Off, null, isGlossy: false);
    public static readonly Sprite Next = Stone(ColorScheme.Sun, null);
    public static readonly Sprite Boss = Stone(ColorScheme.Opponent, null, isBoss: true);
    public static readonly Sprite Chest = ChestArt.Closed(ChestLook.Boss);

    /// <summary>A chest that has been emptied, with its lid open.</summary>
    public static readonly Sprite OpenChest = new(static (canvas, area) =>
    {
        OpenChestArt.Lid(ChestLook.Boss).PaintOn(canvas, area);
        OpenChestArt.Body(ChestLook.Boss).PaintOn(canvas, area);
    }) { Bleed = 24 };

    /// <param name="rank">The number of stars, 4 or 5 for an emblem, or null for one of the first levels.</param>
    public static Sprite DoneStone(int? rank) => rank is { } stars ? Done[Math.Clamp(stars, 0, MaxRank)] : Plain;

    public static Sprite DoneBoss(int rank) => Bosses[Math.Clamp(rank, 0, MaxRank)];

    /// <summary>Returns the position of a star on a stone, relative to the stone's centre.</summary>
    public static Rect StarPlace(int index)
    {
        var isMiddle = index == 1;
        return Rect.Around((index - 1) * 40, isMiddle ? -58 : -50, 44, 44);
    }

    /// <summary>The position of the emblem that replaces the three stars for even better results, as on the panel after the match.</summary>
    public static readonly Rect EmblemPlace = Rect.Around(0, -52, 72, 72);

    /// <param name="rank">4 or 5.</param>
    public static Sprite Emblem(int rank) => rank == 4 ? TreasureArt.SuperbStar : TreasureArt.PerfectStar;

    private static Sprite Stone(ColorScheme colorScheme, int? rank, bool isGlossy = true, bool isBoss = false) => new((canvas, area) =>
    {
        if (isBoss) Paint(canvas, IslandArt.Horns, area, Rect.Around(0, 62, 200, 80));
        var stone = isGlossy ? SlabArt.Sweet(colorScheme, corner: 44, depth: 12) : SlabArt.Slab(colorScheme, corner: 44, depth: 12);
        stone.PaintOn(canvas, area);
        if (rank is not { } stars) return;

        // The stars are on the lower edge, which is further down on the larger stones of bosses.
        var offset = area.Height / 2 - DoneSize.Y / 2;
        if (stars > 3)
        {
            Paint(canvas, Emblem(stars), area, Lower(EmblemPlace));
            return;
        }
        for (var i = 0; i < 3; i++) Paint(canvas, i < stars ? TreasureArt.Star : TreasureArt.EmptyStar, area, Lower(StarPlace(i)));

        Rect Lower(Rect place) => new(place.X, place.Y - offset, place.Width, place.Height);
    }) { Bleed = 56 };

    /// <param name="place">Relative to the stone's centre, with y pointing up.</param>
    private static void Paint(SKCanvas canvas, Sprite sprite, SKRect stoneArea, Rect place) =>
        sprite.PaintOn(canvas, SKRect.Create(stoneArea.MidX + place.XMin, stoneArea.MidY - place.YMax, place.Width, place.Height));
}
