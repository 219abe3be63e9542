/*
 * Tests small toolkit parts that don't depend on each other: lists, scroll helpers, a sprite
 * sheet, bars, a pulser, method interception and paths. A test that needs the stage puts its part
 * into a scene of its own, mostly through `ShowList` or `Show`, and lets `_host` run. Expected
 * values follow from the sizes and times set in the test, so the two must be changed together.
 */
using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Displays;
using Varnolo.Ui.Toolkit.Lists;
using Varnolo.Ui.Toolkit.Motion;
using Varnolo.Ui.Toolkit.Utilities;
using Path = Varnolo.Ui.Toolkit.Utilities.Path;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class SmallPartTests : IDisposable
{
    private sealed class RowHolder(Stagenode itemView) : RowAdapter.ViewHolder(itemView);

    private sealed class RowAdapter : RecyclerView<RowHolder>.Adapter
    {
        public int Count { get; set; } = 100;

        public override Stagenode OnCreateViewHolder() => new("Row", Rect.Around(0, 0, 100, 100)) { new Label() };

        public override void OnBindViewHolder(RowHolder holder, int i) => holder.ItemView.Get<Label>()!.SetNumber(i);

        public override int GetItemCount() => Count;
    }

    private sealed class Bar : SimpleAnimatedBarDisplay;

    private readonly HeadlessHost _host = new();

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_recycler_view_creates_only_the_visible_rows()
    {
        var adapter = new RowAdapter { Axis = LayoutUtility.Axis.Vertical };
        ShowList(adapter, new("Content", Rect.Around(0, 0, 500, 500)));
        // Five rows of 100 fill the view of 500, and the row that touches its lower edge, number
        // 5, is attached as well.
        Assert.Equal("Attached: {0,1,2,3,4,5,} Pool: {}", $"{adapter}");
        adapter.ScrollTo(50);
        // With 100 rows the last index is 99. The request beyond it must leave the list at row 50.
        adapter.ScrollTo(100);
        _host.Step();
        Assert.StartsWith("Attached: {50,51,", $"{adapter}");
        adapter.Count = 2;
        // Changing `Count` alone tells the list nothing. After the notice it has to return from
        // row 50 to the top, as only rows 0 and 1 are left.
        adapter.NotifyDatasetChanged();
        _host.Step();
        Assert.StartsWith("Attached: {0,1,}", $"{adapter}");
    }

    [Fact]
    public void Items_scrolled_out_of_view_return_intact()
    {
        var hiddenParent = new Stagenode("Hidden");
        var content = new Stagenode("Content", Rect.Around(0, 0, 500, 2000));
        // Item i is centred at 750 − 500·i in a content from 1000 to −1000. The view of 500 thus
        // holds exactly one item: the first at the top, the fourth at the bottom.
        for (var i = 0; i < 4; i++) content.Add(new Stagenode($"{i}", Rect.Around(0, 750 - 500 * i, 400, 400)) { new Stagenode("A"), new Stagenode("B") });
        content.Add(new ScrollViewHider { HideTarget = ScrollViewHider.Target.Children, HiddenParent = hiddenParent });
        var view = ShowList(null, content);
        Assert.Equal([true, false, false, false], content.Children.Select(static child => child.Active));
        // The three hidden items have each handed over their two children, A and B.
        Assert.Equal(6, hiddenParent.Children.Count);
        // The default position is (0, 0), the lower end of the content.
        view.NormalizedPosition = default;
        _host.Step();
        Assert.Equal([false, false, false, true], content.Children.Select(static child => child.Active));
        Assert.Equal(["A", "B"], content.Children[3].Children.Select(static child => child.Name));
    }

    [Fact]
    public void Content_is_sized_to_fit_its_layout_group()
    {
        // Nine rows of 90 and eight gaps of 10 make 890; the extra spacing of 10 brings the
        // content to 900.
        var group = new VerticalGroup { Spacing = 10 };
        var rows = new Stagenode("Rows", Rect.Around(0, 0, 500, 0))
        {
            group,
            Enumerable.Range(0, 9).Select(static _ => new Stagenode("Row", Rect.Around(0, 0, 100, 90))),
        };
        var content = new Stagenode("Content", Rect.Around(0, 0, 500, 500))
        {
            rows,
            new LayoutSizer { Layout = group, ExtraSpacing = 10, Fade = new(ProgressPerUnit: .5f) },
        };
        ShowList(null, content);
        Assert.Equal(900, content.Size.Y);
        Assert.All(rows.Children, static row => Assert.InRange(row.Get<Group>()!.Alpha, 0, 1));
    }

    [Fact]
    public void A_sprite_sheet_pauses_before_it_plays_its_frames()
    {
        var sheet = new SpriteSheet { Sheet = (4, 4, 10), StartIndex = -3, Speed = .1f };
        Show(sheet);
        _host.Run(.9f);
        // Index 3 still stands at .9 s and index 5 is reached at 1.23 s. At .1 s a frame, the
        // frames therefore begin to advance after about 1 s.
        Assert.Equal(3, sheet.GetCurrentIndex());
        _host.Run(.33f);
        Assert.Equal(5, sheet.GetCurrentIndex());
        // With four columns, frame 5 is in the second column and the second row from the top. Its
        // lower left corner is at x = 1/4 and, as y counts from the bottom, at y = 1 − 2/4.
        Assert.Equal(new Rect(.25f, .5f, .25f, .25f), sheet.GetCurrentUVRect());
        sheet.PauseAfterCurrentCycle();
        _host.Run(3);
        // The sheet finishes its cycle and stops at the index it started with, not at the frame
        // where it was told to pause.
        Assert.Equal(3, sheet.GetCurrentIndex());
        Assert.False(sheet.Playing);
    }

    [Fact]
    public void A_meter_shows_the_requested_number_of_bars()
    {
        var meter = new BarMeter(new(MakeBar));
        var row = new Stagenode("Bars") { MakeBar() };
        _host.Stage.Scenes.Show("Test", row);
        meter.SetParent(row);
        // The row has one bar so far, so the meter must make the other two from its mold.
        meter.SetBars(3, 3);
        meter.ShowBars(1, animated: true);
        _host.Run(1);
        Assert.Equal([1, 0, 0], row.Children.Select(static bar => bar.Scale.X));

        static Stagenode MakeBar()
        {
            // The clip shrinks a bar from 1 to 0, so its end is the look of an empty bar.
            var animatable = new Animatable(new(new ClipTrack(ClipProperty.Scale, Curve.Between(1, 0, .2f))));
            return new("Bar") { animatable, new Bar { Animatable = animatable } };
        }
    }

    [Fact]
    public void A_nudge_changes_a_pulse_only_temporarily()
    {
        var pulser = new Pulser(new Pulser.Pulse(Pulser.AffectType.ScaleValue, 1, 2) { Period = 4 });
        Show(pulser);
        _host.Run(1);
        Assert.Equal(2, pulser.Node.Scale.X, .01f);
        // The curve starts and ends at 0, so nothing of the nudge remains once it is over. The
        // scale is read 1, 2 and 3 s after the start, a quarter of the period apart.
        pulser.Nudge(new(new(0, 0), new(.5f, .5f), new(1, 0)));
        _host.Run(1);
        Assert.Equal(1.5f, pulser.Node.Scale.X, .05f);
        _host.Run(1);
        Assert.Equal(1, pulser.Node.Scale.X, .01f);
    }

    [Fact]
    public void An_interceptor_can_call_the_method_that_it_replaces()
    {
        var calls = new List<string>();
        // `Fill` and its interceptor refer to each other, so the variable has to exist first. It
        // is assigned before the first call of `Fill`.
        Intercept intercept = null!;
        intercept = Intercept.Method(Fill);
        Fill(1);
        // Calling `Fill` directly in here would be intercepted again and never end.
        // `InvokeInterceptedMethod` gets past the check, so `Fill(1)` adds "instead" and then "2".
        intercept.StartIntercepting((int count) => { calls.Add("instead"); intercept.InvokeInterceptedMethod(count + 1); });
        Fill(1);
        // A replacement must take the same parameters as the method it stands in for.
        Assert.Throws<ArgumentException>(() => intercept.StartIntercepting((string text) => { }));
        intercept.StopIntercepting();
        Fill(3);
        Assert.Equal(["1", "instead", "2", "3"], calls);

        void Fill(int count)
        {
            // Interception depends on the method's cooperation: it passes on its arguments and
            // does its own work only if the answer is no.
            if (!intercept.IsIntercepted(count)) calls.Add($"{count}");
        }
    }

    [Fact]
    public void A_path_runs_through_its_points()
    {
        var path = new Path { CreateOffset = 5 };
        Show(path);
        // The first point is an ordinary child node at 0. `AddPoint` places the next two at 5 and
        // 10, hence the length of 10 and the middle at 5.
        path.Node.Add(new Stagenode("Point 1"));
        path.AddPoint();
        path.AddPoint();
        Assert.Equal(new Vector2(5, 0), path.GetPointAt(.5f));
        Assert.Equal(10, path.GetLength());
        path.Curve = true;
        // The points lie on a straight line, so the curved path must keep nearly the same length,
        // and a quarter of the way must still be a quarter of the distance.
        path.SmoothScale();
        Assert.Equal(10, path.GetLength(), .1f);
        Assert.Equal(2.5f, path.GetPointAt(.25f).X, .01f);
    }

    /// <summary>
    /// Shows `content` in a scroll view of 500 by 500 and steps until the layout has settled.
    /// `list` goes onto the node of the view itself; it is null if the part under test sits within
    /// the content.
    /// </summary>
    private ScrollView ShowList(Stagelet? list, Stagenode content)
    {
        var view = new ScrollView { Content = content };
        var node = new Stagenode("List", Rect.Around(0, 0, 500, 500)) { view, content };
        if (list != null) node.Add(list);
        _host.Stage.Scenes.Show("Test", node);
        _host.Step(3);
        return view;
    }

    /// <summary>
    /// Doesn't step the host, so a test that depends on time starts its count at 0.
    /// </summary>
    private void Show(Stagelet component) => _host.Stage.Scenes.Show("Test", new Stagenode("Test") { component });
}
