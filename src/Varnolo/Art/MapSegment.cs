/*
 * Builds the tree of pictures and labels for ten consecutive levels of the map. Build adds the
 * nodes from back to front. The iterator methods supply islands, beads and stones at the places
 * that Road gives for a flipped or unflipped segment, and compare each index with Next to choose
 * how it looks. Indexes count from 0 within the segment, and First is added only for the visible
 * number. Y points up.
 */
using System.Numerics;
using Stagix;

namespace Varnolo.Art;

/// <summary>
/// Ten levels of the map on their road. From behind: landmark, islands, beads, level stones, and above all the next
/// level, so that only it is drawn anew when it pulses.
/// </summary>
/// <param name="First">The number of the first level.</param>
/// <param name="Next">The level to play now, from 0 to 9; below 0 when the player has not come so far, above 9 when all is done.</param>
/// <param name="Stars">What has been won on each level that is done.</param>
public sealed record MapSegment(Landscape Landscape, int First, int Next, bool IsFlipped, IReadOnlyList<int> Stars)
{
    /// <summary>
    /// Beads marks the right neighbour with a literal 10, which has to stay equal to this.
    /// </summary>
    public const int Levels = 10;

    private const int Boss = Levels - 1;
    /// <summary>
    /// The stones carry no number, so that all segments can share these few sprites. Numbered puts
    /// a label on top.
    /// </summary>
    private static readonly Sprite Done = Stone(Coat.Player), Now = Stone(Coat.Sun), BossStone = Stone(Coat.Opponent), Later = SlabArt.Slab(Coat.Off, 44, 12);
    private static readonly Sprite BossChest = ChestArt.Closed(ChestLook.Boss);

    private static Sprite Stone(Coat coat) => SlabArt.Sweet(coat, 44, 12);

    /// <summary>What is shown of the player beside the next level.</summary>
    public Sprite? Face { get; init; }

    private Ground Ground => Landscape.Ground;

    /// <param name="play">The button below the next level.</param>
    public Stagenode Build(Stagenode? play = null)
    {
        // The island reaches 73 above the lower edge of the landmark, which therefore seems to
        // stand on it. For a landmark 300 high, these edges are 77 and 150 below place.Y.
        var (place, size) = (Road.Landmark(IsFlipped), Landscape.LandmarkSize);
        return new("Segment", Rect.Around(0, 60, Road.Width, 1400))
        {
            Piece(IslandArt.Island(Ground.Hazy(Landscape.Dream)), place.X, place.Y - size.Y / 2 - 58, 350, 262),
            Piece(Landscape.Landmark, place.X, place.Y, size.X, size.Y),
            Islands(),
            Beads(),
            Enumerable.Range(0, Levels).Where(i => i != Next).SelectMany(i => i == Boss ? BossLevel() : Level(i)),
            Next is >= 0 and < Levels ? NextLevel(play) : [],
        };
    }

    private Vector2 Place(int index) => Road.Island(index, IsFlipped);

    private IEnumerable<Stagenode> Islands()
    {
        var asleep = Ground.Asleep(Landscape.Dream);
        // Awake islands come first, then sleeping ones. The second of each pair is for levels
        // without a plant at the left. If Next is 4 and level 6 is such a level, it gets 2 + 1 =
        // 3, the last one.
        Sprite[] lands = [IslandArt.Island(Ground), IslandArt.Island(Ground, true), IslandArt.Island(asleep), IslandArt.Island(asleep, true)];
        for (var i = 0; i < Levels; i++)
        {
            var at = Place(i);
            // The boss is tested first, so it keeps its own island even when it is the next level.
            if (i == Boss) yield return Piece(IslandArt.Island(Ground.Boss), at.X, at.Y - 124, 300, 225);
            else if (i == Next) yield return Piece(IslandArt.Island(Ground with { Plant = null }), at.X, at.Y - 118, 300, 180);
            else yield return Piece(lands[(i < Next ? 0 : 2) + (Road.HasPlantAtLeft(i) ? 0 : 1)], at.X, at.Y - 99, 210, 157);
        }
    }

    /// <summary>The road goes on to both neighbours, as far as they can be seen.</summary>
    private IEnumerable<Stagenode> Beads()
    {
        var beads = Road.Beads(IsFlipped).ToArray();
        // The copies continue the road into the neighbours. Island 0 fills the beads at the left
        // as soon as Next is at least 0, and island 10 fills those at the right only when all ten
        // levels are done.
        var aside = new Vector2(Road.Width, 0);
        (Vector2 Place, int Island)[] all = [.. beads, .. beads.Select(bead => (bead.Place - aside, 0)), .. beads.Select(bead => (bead.Place + aside, 10))];
        return all.Where(bead => MathF.Abs(bead.Place.X) < 560 && !Enumerable.Range(0, Levels).Any(i => Covers(i, Place(i) - bead.Place)))
            .Select(bead => Piece(bead.Island <= Next ? IslandArt.Bead : IslandArt.Hollow, bead.Place.X, bead.Place.Y, 26, 26));
    }

    private bool Covers(int island, Vector2 away)
    {
        // The vector points from the bead to the level, so a positive y means that the bead is
        // lower. At the boss's x, a bead 100 below is drawn, as 100 is not less than 96, but one
        // 100 above is hidden, as -100 is greater than -112.
        var (side, above, below) = island == Boss ? (150, 112, 96) : island == Next ? (140, 84, 214) : (84, 66, 88);
        return MathF.Abs(away.X) < side && away.Y < below && away.Y > -above;
    }

    private IEnumerable<Stagenode> Level(int index)
    {
        var at = Place(index);
        // Build leaves out Next itself, so an index that isn't greater belongs to a level that is
        // done.
        if (index > Next)
        {
            yield return Numbered(index, at, new(118, 102), Later, new TextStyle(Words.Title) { Color = Words.Soft });
            yield break;
        }
        yield return Numbered(index, at, new(124, 108), Done, Coat.Player.Words(Words.Title), raised: 8);
        // A level missing from the list gets three empty stars. A value of 2 fills the stars at
        // -40 and 0, and leaves the one at +40 empty.
        for (var i = 0; i < 3; i++) yield return Piece(index < Stars.Count && i < Stars[index] ? TreasureArt.Star : TreasureArt.EmptyStar, at.X + (i - 1) * 40, at.Y - 50 - (i == 1 ? 8 : 0), 44, 44);
    }

    private IEnumerable<Stagenode> BossLevel()
    {
        var at = Place(Boss);
        // The chest and horns come before the stone, which covers their inner parts. Stone and
        // horns are shifted 46 to the left to make room for the chest.
        yield return Piece(BossChest, at.X + 84, at.Y + 20, 140, 140);
        yield return Piece(IslandArt.Horns, at.X - 46, at.Y + 62, 200, 80);
        yield return Numbered(Boss, at - new Vector2(46, 0), new(152, 130), BossStone, Coat.Opponent.Words(Words.Action));
    }

    private IEnumerable<Stagenode> NextLevel(Stagenode? play)
    {
        var at = Place(Next);
        yield return new("Glow", Rect.Around(at.X, at.Y - 10, 660, 660)) { new Picture(HaloArt.Glow) { Color = Landscape.Halo with { A = Landscape.Halo.A * .5f } } };
        yield return new("Rays", Rect.Around(at.X, at.Y - 10, 560, 560)) { new Picture(CardArt.Rays) { Color = Color.Hex(0xFFF3C8, .34f) } };
        if (Next == Boss) foreach (var node in BossLevel()) yield return node;
        else yield return Numbered(Next, at, new(176, 150), Now, Coat.Sun.Words(Words.Action));
        if (Face != null) yield return Piece(Face, at.X + (Road.HasFaceAtLeft(Next, IsFlipped) ? -1 : 1) * (Next == Boss ? 190 : 146), at.Y + 60, 136, 136);
        if (play == null) yield break;
        // This moves the caller's own node. It comes last, so that it is in front of the whole
        // segment. If Next is outside 0 to 9, the node is neither moved nor added.
        play.AnchoredPosition = at - new Vector2(0, 140);
        yield return play;
    }

    /// <summary>
    /// If First is 21, index 4 shows 25. The label is 16 narrower than the stone, and long numbers
    /// shrink to fit.
    /// </summary>
    private Stagenode Numbered(int index, Vector2 at, Vector2 size, Sprite stone, TextStyle style, float raised = 3) => new($"Level {First + index}", Rect.Around(at, size))
    {
        new Picture(stone),
        new Stagenode("Number", Rect.Around(0, raised, size.X - 16, size.Y)) { new Label($"{First + index}", style) { Fit = TextFit.Shrink } },
    };

    private static Stagenode Piece(Sprite sprite, float x, float y, float width, float height) => new("Piece", Rect.Around(x, y, width, height)) { new Picture(sprite) };
}
