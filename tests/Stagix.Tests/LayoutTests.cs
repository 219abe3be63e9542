using System.Numerics;

namespace Stagix.Tests;

public class LayoutTests
{
    [Fact]
    public void Groups_place_their_children_and_follow_changes_within_the_frame()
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
        Assert.Equal(new(60, 70), inner.Size);
        Assert.Equal(new(0, -20), last.Position);
        Assert.Equal(new(7, 7), ignored.Position);
        Assert.Equal(-180 + 25, small.Position.X);
        Assert.Equal(360 - 20 - 50 - 60, flexible.Size.X);

        // What grows into free room also gives it back.
        small.Active = false;
        host.Step();
        Assert.Equal(360 - 10 - 60, flexible.Size.X);
        small.Active = true;
        last.Size = new(200, 30);
        host.Step();
        Assert.Equal((200, 360 - 20 - 50 - 200), (inner.Size.X, flexible.Size.X));
        last.Size = new(300, 30);
        host.Step();
        Assert.Equal(0, flexible.Size.X);

        group.IsReversed = true;
        last.Size = new(60, 30);
        group.Rebuild();
        Assert.Equal(180 - 25, small.Position.X);
    }

    [Fact]
    public void A_column_of_wrapped_texts_is_as_high_as_they_are()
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
        Assert.Equal(text.PreferredSize.Y + 25, column.Size.Y, 2);
        var height = column.Size.Y;
        text.Text += " nine ten eleven twelve";
        host.Step();
        Assert.True(column.Size.Y > height);
    }

    [Fact]
    public void A_grid_breaks_its_rows_at_its_width()
    {
        using var host = new HeadlessHost();
        var grid = new Stagenode("Grid", Rect.Around(0, 0, 330, 0)) { new GridGroup { CellSize = new(100, 50), Spacing = 10, Align = Vector2.Zero } };
        for (var i = 0; i < 5; i++) grid.Add(Box("Cell", 1, 1));
        host.Stage.Scenes.Show("Test", grid);
        host.Step();
        Assert.Equal(new(330, 110), grid.Size);
        Assert.Equal([new(-115, 30), new(-5, 30), new(105, 30), new(-115, -30), new(-5, -30)], grid.Children.Select(static cell => cell.Position));
    }

    [Fact]
    public void A_backdrop_fills_the_window_below_a_parent_that_moves_and_grows()
    {
        using var host = new HeadlessHost(1000, 960);
        var shade = new Stagenode("Shade") { new FillsWindow() };
        var popup = new Stagenode("Popup", Rect.Around(0, 0, 400, 300)) { shade };
        host.Stage.Scenes.Show("Test", popup);
        popup.Scale = new(.5f);
        popup.Position = new(100, -40);
        host.Step();
        Span<Vector2> corners = stackalloc Vector2[4];
        shade.GetWorldCorners(corners);
        var visible = host.Stage.View.Visible;
        Assert.Equal(visible.Size.X / 100, corners[2].X - corners[0].X, 3);
        Assert.Equal(visible.XMin / 100, corners[0].X, 3);
        Assert.Equal(visible.YMin / 100, corners[0].Y, 3);
    }

    private static Stagenode Box(string name, float width, float height) => new(name, Rect.Around(0, 0, width, height));
}
