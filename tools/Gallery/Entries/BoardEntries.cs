/*
 * Builds the gallery's scenes of boards and stones. Small overviews use finished pictures of
 * boards, while the scenes of single boards place separate stones in pits. Stones are scattered by
 * a random generator with a fixed seed, which is passed down through the helpers, so a scene looks
 * the same each time and can be compared with an earlier picture. Any additional draw from that
 * generator shifts the stones that are placed after it.
 */
using System.Numerics;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards;
using Varnolo.Match.Engine;
using Varnolo.Ui.Parts;

namespace Gallery;

static class BoardEntries
{
    /// <summary>
    /// The size of a stone in a pit. The margins used when filling pits allow for it, so they have
    /// to change together.
    /// </summary>
    private const float StoneSize = 52;

    private static readonly Rect[] Stores = [Rect.Around(0, 545, 600, 150), Rect.Around(0, -545, 600, 150)];
    /// <summary>
    /// Two columns of six pits. Each pair shares a row, from 378 down to -377 in steps of 151,
    /// between the two stores.
    /// </summary>
    private static readonly Rect[] Pits = [.. Enumerable.Range(0, 12).Select(i => Rect.Around(i % 2 == 0 ? -135 : 135, 378 - i / 2 * 151, 186, 136))];

    public static readonly Entry[] All =
    [
        new("boards", "all boards, reduced in size", static () => Boards(BackdropArt.Dusk)),
        .. Landscape.All.Select(static land => new Entry(
            $"boards-{land.Id.ToLowerInvariant()}", $"all boards in the landscape {land.Id}", () => Boards(land.MatchBackground))),
        .. BoardLook.All.Select(static look => new Entry($"board-{look.Id.ToLowerInvariant()}", $"the board {look.Id} with all stones", () => Stones(look))),
        new("stones-large", "all stones, large and at the size they have in a pit", Large),
    ];

    /// <summary>
    /// Four boards to a row, at -396, -132, 132 and 396, each with its miniature below. Boards take
    /// the sets of stones in turn, starting again after the last set.
    /// </summary>
    private static IEnumerable<Stagenode> Boards(Sprite ground)
    {
        yield return new("Ground") { new FillsWindow(), new Picture(ground) };
        for (var i = 0; i < BoardLook.All.Length; i++)
        {
            var x = i % 4 * 264 - 396;
            var y = 420 - i / 4 * 800;
            yield return new Stagenode(BoardLook.All[i].Id, Rect.Around(x, y, 240, 400))
            {
                new Picture(SkinPictures.Board(BoardLook.All[i], StoneSet.All[i % StoneSet.All.Length])),
            };
            yield return new Stagenode("Small", Rect.Around(x, y - 370, 172, 218)) { new Picture(BoardLook.All[i].Miniature) };
        }
    }

    /// <summary>
    /// Fills the stores and then the pits from one generator. Upper bounds are exclusive, so stores
    /// get 12 to 23 stones and pits 0 to 7, which includes empty pits.
    /// </summary>
    internal static Stagenode Board(BoardLook look, StoneSet set)
    {
        var random = new System.Random(4);
        var board = new Stagenode(look.Id, Rect.Around(0, -10, 780, 1290)) { new Picture(look.Slab) };
        foreach (var store in Stores) board.Add(Pit(look.Hollow, store, set, random.Next(12, 24), random));
        foreach (var pit in Pits) board.Add(Pit(look.Hollow, pit, set, random.Next(0, 8), random));
        return board;
    }

    /// <summary>A board as in a match, with a different set of stones in each pit.</summary>
    private static IEnumerable<Stagenode> Stones(BoardLook look)
    {
        yield return ArtEntries.Backdrop();
        yield return BoardSkinMold.From(look).Instantiate();
        var random = new System.Random(9);
        for (var slot = 0; slot < BoardStateData.SlotCount; slot++)
        {
            // Places depend on the way the board currently lies, so the stones have to ask for the
            // same pose as the board below them.
            var place = BoardPose.Current.IsSideways ? BoardSkinMold.GetSidewaysPlace(slot) : BoardSkinMold.GetPlace(slot);
            var set = StoneSet.All[slot % StoneSet.All.Length];
            // No hollow is passed, as the board's own node was yielded before. Playable slots get
            // 6 stones and the others 18.
            yield return Pit(null, place, set, BoardStateOperations.IsPlayableSlot(slot) ? 6 : 18, random);
        }
    }

    private static IEnumerable<Stagenode> Large()
    {
        yield return ArtEntries.Backdrop();
        yield return new Stagenode("Slab", Rect.Around(0, 20, 1040, 1800)) { new Picture(BoardArt.Wood) };
        // Each set takes 216 units of height, with large stones at 808 and the pit at 705 in the
        // first row. Six stones reach from -400 to 400.
        for (var row = 0; row < StoneSet.All.Length; row++)
        {
            var stones = StoneSet.All[row].Stones;
            yield return new Stagenode("Pit", Rect.Around(0, 705 - row * 216, 980, 76)) { new Picture(BoardArt.Hollow) };
            for (var i = 0; i < stones.Length; i++)
            {
                yield return Stone(stones[i], -400 + i * 160, 808 - row * 216, 112);
                yield return Stone(stones[i], -400 + i * 160, 705 - row * 216, StoneSize);
            }
        }
    }

    private static Stagenode Pit(Sprite? hollow, Rect place, StoneSet set, int count, System.Random random)
    {
        var pit = new Stagenode("Pit", place) { new Picture(hollow) };
        // The margins keep stones inside the rim. A pit of 186 by 136 leaves 48 and 26 to each
        // side of its middle. Half a stone takes 26, and its shadow lies about 9 lower.
        var places = Spread(count, place.Width / 2 - 45, place.Height / 2 - 42, random);
        for (var i = 0; i < places.Count; i++) pit.Add(Stone(set.Stones[i % set.Stones.Length], places[i].X, places[i].Y, StoneSize));
        return pit;
    }

    /// <summary>Returns random places that are as far apart as the space allows, from back to front.</summary>
    private static List<Vector2> Spread(int count, float width, float height, System.Random random)
    {
        var places = new List<Vector2>();
        for (var i = 0; i < count; i++)
        {
            // This query is lazy and draws new random numbers whenever it is enumerated, so it
            // must be enumerated only once for each stone.
            var candidates = Enumerable.Range(0, 30).Select(_ => new Vector2((random.NextSingle() * 2 - 1) * width, (random.NextSingle() * 2 - 1) * height));
            // Of 30 candidates, keeps the one whose nearest neighbour is farthest away. The first
            // stone has no neighbours, so all candidates count as 0 and the first one wins.
            places.Add(candidates.MaxBy(place => places.Count == 0 ? 0 : places.Min(other => (other - place).Length())));
        }
        // Sorting comes last, because the search needs no order but drawing does. Lower stones are
        // added later and so cover the ones behind them.
        return [.. places.OrderByDescending(place => place.Y)];
    }

    /// <summary>
    /// The shadow comes before the body to lie beneath it. Its offset is a share of the size, so
    /// large and small stones look alike.
    /// </summary>
    private static Stagenode Stone(Sprite stone, float x, float y, float size) => new("Stone", Rect.Around(x, y, size, size))
    {
        new Stagenode("Shadow", Rect.Around(0, -size * .17f, size, size)) { new Picture(StoneArt.Shadow) },
        new Stagenode("Body", Rect.Around(0, 0, size, size)) { new Picture(stone) },
    };
}
