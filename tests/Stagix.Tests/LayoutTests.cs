/*
 * Checks the sizes and positions that layout groups, mirroring and window filling give to nodes. A
 * test builds a small tree, lets Step arrange it, and compares the result with values worked out
 * from sizes, spacing and padding. It then often changes something and steps again, because a
 * layout must also follow later changes. Positions are those of a node's pivot, measured from its
 * parent's centre in these trees, with y pointing up.
 */
using System.Globalization;
using System.Numerics;

namespace Stagix.Tests;

public class LayoutTests
{
    [Fact]
    public void Groups_rearrange_their_children_in_the_same_frame_as_a_change()
    {
        using var host = new HeadlessHost();
        var small = Box("Small", 50, 20);
        var ignored = new Stagenode("Ignored", Rect.Around(7, 7, 50, 20)) { new LayoutItem { IsIgnored = true } };
        var flexible = new Stagenode("Flexible", Rect.Around(0, 0, 50, 40)) { new LayoutItem { Flexible = 1 } };
        var last = Box("B", 60, 30);
        var inner = new Stagenode("Inner") { new VerticalGroup { Spacing = 10 }, Box("A", 30, 30), last };
        var group = new HorizontalGroup { Spacing = 10, Padding = new(20) };
        host.Stage.Scenes.Show("Test", new Stagenode("Row", Rect.Around(0, 0, 400, 100)) { group, small, ignored, flexible, inner });
        host.Step();
        // The inner group takes its widest child, 60, and the height 30 + 10 + 30 = 70. Its last
        // child is centred at -35 + 15 = -20.
        Assert.Equal(new(60, 70), inner.Size);
        Assert.Equal(new(0, -20), last.Position);
        Assert.Equal(new(7, 7), ignored.Position);
        // The padding of 20 leaves the range from -180 to 180. Of these 360 units, two gaps, the
        // small box and the inner group take 130, so 230 remain for the flexible item. The ignored
        // item takes neither space nor a gap.
        Assert.Equal(-180 + 25, small.Position.X);
        Assert.Equal(360 - 20 - 50 - 60, flexible.Size.X);

        // Flexible items grow into free space and also give it back.
        small.Active = false;
        host.Step();
        // Without the small box there is only one gap left, so the flexible item grows to 290.
        Assert.Equal(360 - 10 - 60, flexible.Size.X);
        small.Active = true;
        last.Size = new(200, 30);
        host.Step();
        Assert.Equal((200, 360 - 20 - 50 - 200), (inner.Size.X, flexible.Size.X));
        last.Size = new(300, 30);
        host.Step();
        // 360 - 20 - 50 - 300 would be -10, but a size doesn't go below zero.
        Assert.Equal(0, flexible.Size.X);

        group.IsReversed = true;
        last.Size = new(60, 30);
        // Arranges the children at once, without waiting for a step.
        group.Rebuild();
        Assert.Equal(180 - 25, small.Position.X);
    }

    /// <summary>Children placed by anchors or by a group are mirrored. A position set in world coordinates is kept.</summary>
    [Fact]
    public void Rows_are_mirrored_in_right_to_left_languages()
    {
        using var host = new HeadlessHost();
        var name = new Label("Mila", new(20)) { Align = TextAlign.Left };
        var tag = new Stagenode("Tag", Rect.Around(0, 0, 60, 20)) { Anchor = new(1, .5f), Pivot = new(1, 0), AnchoredPosition = new(-10, 5), Rotation = 30 };
        var row = new Stagenode("Row", Rect.Around(100, 0, 400, 80)) { new RtlLayout(), new Stagenode("Name", Rect.Around(-100, 0, 200, 40)) { name }, tag };
        var shelf = new Stagenode("Shelf", Rect.Around(0, 200, 300, 80))
        {
            new HorizontalGroup(), new RtlLayout(), Box("First", 100, 20), Box("Last", 200, 20),
        };
        host.Stage.Scenes.Show("Test", row, shelf);
        host.Step();
        // The top left corner of the rotated tag, remembered to compare it with its mirror image
        // later.
        var originalCorner = Corner(0, 1);
        var first = shelf.Children[0];
        Assert.Equal((0, -1), (X(name.Node), X(first)));
        // The name's box is 200 wide, so text aligned to the left begins at about -100. Once
        // mirrored, it ends at the right edge instead, and the caret moves to the right half.
        Assert.True(name.GetCaret(0).X < -90);

        PlayerCulture.Current = CultureInfo.GetCultureInfo("ar");
        try
        {
            host.Step();
            // The row's centre is at 1 in world units, so the name moves from 0 to 2. The shelf is
            // centred at 0, so its first box moves from -1 to 1.
            Assert.Equal((2, 1), (X(name.Node), X(first)));
            Assert.True(name.GetCaret(0).X > 40);
            // The right corner of the mirrored tag is the mirror image of the original left corner.
            Assert.True(Vector2.Distance(originalCorner with { X = 2 - originalCorner.X }, Corner(1, 1)) < 1e-4f);

            tag.WorldPosition = new(1.5f, .25f);
            Assert.True(Vector2.Distance(new(1.5f, .25f), tag.WorldPosition) < 1e-4f);
        }
        finally
        {
            // The culture is static and would otherwise leak into other tests. The step after this
            // also checks that mirroring is undone completely.
            PlayerCulture.Current = CultureInfo.InvariantCulture;
        }
        host.Step();
        Assert.Equal((0, -1), (X(name.Node), X(first)));

        // Turns a position within the tag, from (0, 0) at the bottom left to (1, 1) at the top
        // right, into world coordinates, rotation included.
        Vector2 Corner(float x, float y) => tag.ToWorld(new Vector2(tag.Rect.XMin, tag.Rect.YMin) + tag.Size * new Vector2(x, y));

        static float X(Stagenode node) => MathF.Round(node.WorldPosition.X, 3);
    }

    [Fact]
    public void A_group_remembers_the_size_of_a_child_that_filled_it()
    {
        using var host = new HeadlessHost();
        var filling = new Stagenode("Filling") { new LayoutItem { Flexible = 1 } }.Fill();
        var row = new Stagenode("Row", Rect.Around(0, 0, 400, 100)) { new HorizontalGroup(), filling, Box("Small", 50, 20) };
        host.Stage.Scenes.Show("Test", row);
        host.Step();
        // The small box leaves 400 - 50 = 350 units of width. The height of 100 is the one the
        // node had while it filled the row.
        Assert.Equal(new(350, 100), filling.Size);
    }

    [Fact]
    public void A_column_grows_with_its_wrapped_text()
    {
        using var host = new HeadlessHost();
        var text = new Label("One two three four five six seven eight", new(40)) { Fit = TextFit.Wrap };
        var column = new Stagenode("Column", Rect.Around(0, 0, 300, 0))
        {
            new VerticalGroup { Stretches = true, Padding = new(10) },
            new Stagenode("Text") { text },
            Box("Line", 40, 5),
        };
        host.Stage.Scenes.Show("Test", column);
        host.Step();
        Assert.Equal(300, column.Size.X);
        // The text is followed by the line of 5 and two paddings of 10, which adds 25. The column
        // starts with a height of 0, so all of this comes from its content.
        Assert.Equal(text.PreferredSize.Y + 25, column.Size.Y, 2);
        var height = column.Size.Y;
        text.Text += " nine ten eleven twelve";
        host.Step();
        Assert.True(column.Size.Y > height);
    }

    [Fact]
    public void A_grid_starts_a_new_row_when_its_width_is_full()
    {
        using var host = new HeadlessHost();
        var grid = new Stagenode("Grid", Rect.Around(0, 0, 330, 0)) { new GridGroup { CellSize = new(100, 50), Spacing = 10, Align = Vector2.Zero } };
        for (var i = 0; i < 5; i++) grid.Add(Box("Cell", 1, 1));
        host.Stage.Scenes.Show("Test", grid);
        host.Step();
        Assert.Equal(new(330, 110), grid.Size);
        // Three cells and two gaps need 320 of the 330 units, and a fourth would not fit. Two rows
        // make 50 + 10 + 50 = 110. The first cell is centred at -165 + 50 = -115 and 55 - 25 = 30,
        // and the shorter last row starts at the left as well.
        Assert.Equal([new(-115, 30), new(-5, 30), new(105, 30), new(-115, -30), new(-5, -30)], grid.Children.Select(static cell => cell.Position));
    }

    [Fact]
    public void A_backdrop_fills_the_window_even_if_its_parent_moves_or_scales()
    {
        using var host = new HeadlessHost(1000, 960);
        var shade = new Stagenode("Shade") { new FillsWindow() };
        var popup = new Stagenode("Popup", Rect.Around(0, 0, 400, 300)) { shade };
        host.Stage.Scenes.Show("Test", popup);
        // Scale and position change after the scene is shown, so the shade has to make up for both
        // to keep covering the window.
        popup.Scale = new(.5f);
        popup.Position = new(100, -40);
        host.Step();
        Span<Vector2> corners = stackalloc Vector2[4];
        shade.GetWorldCorners(corners);
        var visible = host.Stage.View.Visible;
        // Corner 0 is the bottom left and corner 2 the top right. The visible area is in layout
        // units, hence the division by 100.
        Assert.Equal(visible.Size.X / 100, corners[2].X - corners[0].X, 3);
        Assert.Equal(visible.XMin / 100, corners[0].X, 3);
        Assert.Equal(visible.YMin / 100, corners[0].Y, 3);
    }

    /// <summary>
    /// A box without content and centred on its parent; a group around it replaces that position.
    /// </summary>
    private static Stagenode Box(string name, float width, float height) => new(name, Rect.Around(0, 0, width, height));
}
