/*
 * Tests displays and helpers that have little state: the look of bars, a node kept within a
 * viewport, and the choice of a hint move. Only the viewport test needs the stage; the other two
 * call their part directly.
 */
using System.Numerics;
using Stagix;
using Varnolo.Match.Ai;
using Varnolo.Ui.Toolkit.Displays;
using Varnolo.Ui.Toolkit.Lists;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class ViewPartTests : IDisposable
{
    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void The_look_of_a_bar_depends_on_its_distance_from_the_last_full_one()
    {
        var bars = Enumerable.Range(0, 5).Select(static _ => (Stagenode[])[new("Full"), new("Last"), new("Empty")]).ToArray();
        // Bar i is at the distance i − 2 from the last full one. The distances −2 and 2 have no
        // entry of their own and take the look of the nearest one, −1 or 1.
        for (var i = 0; i < bars.Length; i++)
            new SimpleOffsetBarDisplay { Offsets = [new(-1, bars[i][0]), new(0, bars[i][1]), new(1, bars[i][2])] }.OnUpdate(i, 2);
        Assert.Equal(["Full", "Full", "Last", "Empty", "Empty"], bars.Select(static panels => Assert.Single(panels, static panel => panel.Active).Name));
    }

    [Theory]
    [InlineData(1, 1, false)]
    [InlineData(9, 3, true)]
    public void A_node_that_follows_its_parent_stops_at_the_edge_of_the_view(float parentX, float expectedX, bool isLimited)
    {
        var viewport = new Stagenode("Viewport", Rect.Around(0, 0, 600, 600));
        var arrow = new Stagenode("Arrow");
        var limitedNode = new Stagenode("Limited") { new ViewportLimiter { Viewport = viewport, DirectionPanel = arrow, OffsetAmount = .5f }, arrow };
        // The parent's position is given in world units but the rectangle in pixels, hence the
        // conversion.
        _host.Stage.Scenes.Show("Test", viewport, new Stagenode("Parent", Rect.Around(parentX * Canvas.PixelsPerUnit, 0, 10, 10)) { limitedNode });
        _host.Step(2);
        Assert.Equal(expectedX, MathF.Round(limitedNode.WorldPosition.X, 2));
        Assert.Equal(isLimited, arrow.Active);
        // At 9 the parent is beyond the edge, so the node stops at 3 and the arrow appears half a
        // unit further out, by `OffsetAmount`. Rounding to one decimal absorbs float errors.
        if (isLimited) Assert.Equal(new Vector2(expectedX + .5f, 0), Vector2.Round(arrow.WorldPosition * 10) / 10);
    }

    /// <summary>
    /// After the level come the 14 slots of the board, and the last number is the expected move.
    /// The same board gives 5 at level 1 but 2 at level 2. If the first six slots are empty, there
    /// is no move and the result is −1.
    /// </summary>
    [Theory]
    [InlineData(1, 4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0, 5)]
    [InlineData(2, 4, 4, 4, 4, 4, 4, 0, 4, 4, 4, 4, 4, 4, 0, 2)]
    [InlineData(3, 1, 0, 0, 0, 0, 0, 2, 0, 0, 0, 0, 6, 0, 0, 0)]
    [InlineData(3, 0, 0, 0, 0, 0, 0, 5, 4, 4, 4, 4, 4, 4, 0, -1)]
    public void Higher_hint_levels_find_better_moves(int level, params int[] slotsAndPit) =>
        Assert.Equal(slotsAndPit[^1], HintScore.GetBestMoveIndex(slotsAndPit[..^1], level));
}
