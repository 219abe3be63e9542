/*
 * Checks that a scrolling list creates nodes for just the rows in view and puts them in the right
 * place. Show builds a list whose elements equal their indices, and GetPositions reads the index
 * of an active row back from its label, together with its distance from the centre of the view.
 * Scrolling and refreshing take effect in a later frame, so tests step the host before they
 * measure.
 */
using Stagix;
using Varnolo.Ui.Toolkit.Lists;
using Axis = Varnolo.Ui.Toolkit.Lists.LayoutUtility.Axis;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class ListTests
{
    /// <summary>
    /// With the spacing of 20 set in Show, rows are 120 pixels apart and five of them touch the
    /// view.
    /// </summary>
    private const float ViewSize = 500, RowSize = 100;

    [Theory]
    [InlineData(Axis.Vertical, false)]
    [InlineData(Axis.Vertical, true)]
    [InlineData(Axis.Horizontal, false)]
    [InlineData(Axis.Horizontal, true)]
    public void Only_visible_rows_have_a_node(Axis axis, bool reverse)
    {
        using var host = new HeadlessHost();
        var list = Show(host, axis, reverse, count: 1000);
        var content = list.Node.Children[0];
        // True for a vertical list or a reversed horizontal one, but not for both at once. Row 0
        // then has the highest coordinate, and GetPositions flips the sign so that positions grow
        // with the index.
        var startsHigh = axis == Axis.Vertical != reverse;
        // Spacing lies only between rows, so the last one adds none: 119,980 pixels.
        Assert.Equal(1000 * 120 - 20, list.TotalDistance);

        // Mixes long jumps, a step to the neighbour and a way back. The checks after the loop rely
        // on 3 being the last index.
        foreach (var index in new[] { 0, 500, 501, 999, 3 })
        {
            list.ScrollToIndex(index, .5f);
            host.Step();
            // Positions in the direction of the list, relative to the centre of the view.
            var positions = GetPositions(list, axis, startsHigh);
            Assert.InRange(positions.Count, 4, 6);
            Assert.Equal(positions.Keys.Order(), positions.Keys);
            // A row is centred unless the list ends first. The first and last rows stop at the
            // edge of the view, 200 pixels from its centre.
            var expected = index switch { 0 => -(ViewSize - RowSize) / 2, 999 => (ViewSize - RowSize) / 2, _ => 0 };
            Assert.Equal(expected, positions[index], .1f);
            Assert.All(positions, position => Assert.Equal(positions[index] + (position.Key - index) * 120, position.Value, .1f));
        }
        // After all these jumps, few nodes exist, so rows are reused instead of piling up.
        Assert.InRange(content.Children.Count, 5, 7);
        Assert.Equal(0, list.GetIndexViewportDirection(3));
        Assert.Equal(1, list.GetIndexViewportDirection(20));
        // Moves the same list, so row 20 now lies before the view instead of after it.
        Assert.Equal(-1, ScrolledTo(900).GetIndexViewportDirection(20));

        SampleLayoutRecycler ScrolledTo(int index)
        {
            list.ScrollToIndex(index, .5f);
            host.Step();
            return list;
        }
    }

    [Fact]
    public void Smooth_scrolling_reaches_its_target_unless_the_player_drags()
    {
        using var host = new HeadlessHost();
        var list = Show(host, Axis.Vertical, reverse: false, count: 100);
        list.SmoothScroll(50);
        host.Run(1);
        Assert.Equal(0, GetPositions(list, Axis.Vertical, true)[50], .5f);

        list.SmoothScroll(0);
        host.Run(.1f);
        // The drag has to cancel the scrolling, which would otherwise arrive at row 0.
        host.Drag(default, new(0, 60), frames: 60);
        Assert.DoesNotContain(0, GetPositions(list, Axis.Vertical, true).Keys);
    }

    [Fact]
    public void A_list_updates_when_its_elements_change()
    {
        using var host = new HeadlessHost();
        var list = Show(host, Axis.Vertical, reverse: false, count: 1000);
        // Starts at the far end, so that the shorter lists leave the scroll position beyond their
        // last row.
        list.ScrollToIndex(999, 1);
        foreach (var count in new[] { 2, 0, 50 })
        {
            list.Elements = [.. Enumerable.Range(0, count)];
            list.Refresh();
            host.Step(2);
            Assert.Equal(Math.Min(count, 5), GetPositions(list, Axis.Vertical, true).Count);
        }
    }

    private static SampleLayoutRecycler Show(HeadlessHost host, Axis axis, bool reverse, int count)
    {
        var isVertical = axis == Axis.Vertical;
        var content = new Stagenode("Content", Rect.Around(0, 0, ViewSize, ViewSize));
        var list = new SampleLayoutRecycler
        {
            Axis = axis, Reverse = reverse, Spacing = 20, Elements = [.. Enumerable.Range(0, count)],
            ElementStagemold = new(static () => new("Row", Rect.Around(0, 0, RowSize, RowSize)) { new Label() }),
        };
        // The list and the scroll view are components, so the content is the first child node, as
        // the tests expect.
        host.Stage.Scenes.Show("Test", new Stagenode("List", Rect.Around(0, 0, ViewSize, ViewSize))
        {
            list, new ScrollView { Content = content, Vertical = isVertical, Horizontal = !isVertical }, content,
        });
        host.Step();
        return list;
    }

    /// <summary>Returns the position of each row's centre.</summary>
    private static Dictionary<int, float> GetPositions(SampleLayoutRecycler list, Axis axis, bool startsHigh) =>
        list.Node.Children[0].Children.Where(static row => row.Active).ToDictionary(
            static row => int.Parse(row.Get<Label>()!.Text),
            row => LayoutUtility.GetAxis(axis, row.WorldPosition * Canvas.PixelsPerUnit) * (startsHigh ? -1 : 1));
}
