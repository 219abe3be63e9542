using SkiaSharp;
using Stagix;
using Varnolo.Art;
using Varnolo.Boards.Stones;
using Varnolo.Match.Engine;
using Varnolo.Ui.Parts;

namespace Varnolo.Boards;

/// <summary>Previews of boards with stones, for choosing a look. In a wide area, the board lies sideways.</summary>
public static class SkinPictures
{
    // The number of stones in each slot, as in the middle of a match, with well-filled stores.
    private static readonly int[] StonesInSlots = [5, 7, 6, 1, 2, 3, 19, 4, 7, 6, 2, 5, 0, 16];

    /// <summary>The length of the shorter sides of a close-up, in pixels. It is then scaled to its area.</summary>
    private const float HandfulWidth = 374;

    private static readonly SpriteSet<(BoardLook Board, StoneSet Stones)> Boards = new(static look =>
        new Sprite((canvas, area) => PaintBoard(canvas, area, look.Board, look.Stones)) { Bleed = 60, Size = BoardPose.UprightSlab.Size });

    private static readonly SpriteSet<(BoardLook Board, StoneSet Stones)> Handfuls = new(static look =>
        new Sprite((canvas, area) => PaintHandful(canvas, area, look.Board, look.Stones)) { Bleed = 60 });

    /// <summary>A whole board in the middle of a match.</summary>
    public static Sprite Board(BoardLook board, StoneSet stones) => Boards[(board, stones)];

    /// <summary>A close-up of one pit with large stones.</summary>
    public static Sprite Handful(BoardLook board, StoneSet stones) => Handfuls[(board, stones)];

    private static void PaintBoard(SKCanvas canvas, SKRect area, BoardLook look, StoneSet set)
    {
        var isSideways = BoardArt.IsSideways(area);
        var slab = isSideways ? BoardPose.SidewaysSlab : BoardPose.UprightSlab;
        canvas.Save();
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(area.Width / slab.Width, area.Height / slab.Height);
        look.Slab.PaintOn(canvas, SKRect.Create(slab.Width, slab.Height));
        var random = new System.Random(4);
        for (var slot = 0; slot < BoardStateData.SlotCount; slot++)
        {
            var place = isSideways ? BoardSkinMold.GetSidewaysPlace(slot) : BoardSkinMold.GetPlace(slot);
            var pit = SKRect.Create(place.XMin - slab.XMin, slab.YMax - place.YMax, place.Width, place.Height);
            look.Hollow.PaintOn(canvas, pit);
            PaintStones(canvas, pit, set, StonesInSlots[slot], StoneSkin.Width, random);
        }
        canvas.Restore();
    }

    private static void PaintHandful(SKCanvas canvas, SKRect area, BoardLook look, StoneSet set)
    {
        var scale = Math.Min(area.Width, area.Height) / HandfulWidth;
        var slab = SKRect.Create(area.Width / scale, area.Height / scale);
        canvas.Save();
        canvas.Translate(area.Left, area.Top);
        canvas.Scale(scale);
        look.Slab.PaintOn(canvas, slab);
        var pit = SKRect.Inflate(slab, -44, -44);
        look.Hollow.PaintOn(canvas, pit);
        PaintStones(canvas, pit, set, count: 14, size: 104, new System.Random(7));
        canvas.Restore();
    }

    private static void PaintStones(SKCanvas canvas, SKRect pit, StoneSet set, int count, float size, System.Random random)
    {
        var area = SKRect.Inflate(pit, -size * .64f, -size * .68f);
        var places = new List<SKPoint>();
        for (var i = 0; i < count; i++)
        {
            // Put each stone at whichever of 40 random positions is furthest from all others.
            var candidates = Enumerable.Range(0, 40).Select(_ => PickPlace());
            places.Add(candidates.MaxBy(MeasureRoom));
        }
        foreach (var (i, place) in places.OrderBy(static place => place.Y).Index())
        {
            var stone = SKRect.Create(place.X - size / 2, place.Y - size / 2, size, size);
            StoneArt.Shadow.PaintOn(canvas, stone with { Location = new(stone.Left, stone.Top + size * .17f) });
            set.Stones[i % set.Stones.Length].PaintOn(canvas, stone);
        }

        SKPoint PickPlace() => new(area.Left + random.NextSingle() * area.Width, area.Top + random.NextSingle() * area.Height);

        float MeasureRoom(SKPoint place) => places.Count == 0 ? 0 : places.Min(other => SKPoint.Distance(other, place));
    }
}
