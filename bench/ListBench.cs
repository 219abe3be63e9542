/*
 * Compares a frame at rest with a frame in which a recycled list moves by half a row. Setup builds
 * the list on a headless stage and scrolls it, so that the first measured frames are not the first
 * ones ever laid out. Both benchmarks then step the same host, and the scroll position and
 * direction carry over from call to call.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Stagix;
using Varnolo.Ui.Toolkit.Lists;

namespace Bench;

/// <summary>Measures a frame in which a list of 1,000 rows scrolls by half a row: update and layout, without painting.</summary>
public class ListBench
{
    private const float RowHeight = 128, Step = RowHeight / 2;

    private readonly HeadlessHost _host = new();
    private readonly Stagenode _content = new("Content", Rect.Around(0, 0, 900, 1400));
    private float _step = Step;

    [GlobalSetup]
    public void Setup()
    {
        var list = new SampleLayoutRecycler
        {
            Axis = LayoutUtility.Axis.Vertical, Spacing = 12, Elements = [.. Enumerable.Range(0, 1000)],
            ElementStagemold = new(static () => new("Row", Rect.Around(0, 0, 900, RowHeight))
            {
                new Picture(), new Label(), new Stagenode("Icon") { new Picture() },
                new Stagenode("Button") { new Button(), new Stagenode("Face") { new Picture() } },
            }),
        };
        _host.Stage.Scenes.Show("List", new Stagenode("List", Rect.Around(0, 0, 900, 1400)) { list, new ScrollView { Content = _content }, _content });
        _host.Step(3);
        for (var i = 0; i < 100; i++) Scroll();
        // Guards against timing a list that stands still. A hundred steps of 64 make 6,400, and
        // rows lie 140 apart, so row 50 at about 7,000 should be in the 1,400 high view.
        if (!_content.Children.Any(static row => row.Get<Label>()!.Text == "50")) throw new InvalidOperationException("The list does not scroll");
    }

    [Benchmark(Baseline = true)]
    public void Rest() => _host.Step();

    [Benchmark]
    public void Scroll()
    {
        // Turns round well before the end of the rows, at about 140,000, so that any number of
        // calls keeps scrolling. Between the two limits the direction stays as it was.
        if (_content.Position.Y > 100_000) _step = -Step;
        if (_content.Position.Y < 2_000) _step = Step;
        _content.Position += new Vector2(0, _step);
        _host.Step();
    }
}
