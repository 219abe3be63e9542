using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Values;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class MotionTests : IDisposable
{
    private static readonly Clip Turn = new(new ClipTrack(ClipProperty.Rotation, Curve.Between(0, 90, 1))) { Events = [(.25f, 1), (.5f, 2)] };

    private readonly HeadlessHost _host = new();
    private readonly List<string> _told = [];
    private readonly Animatable _animatable = new(Turn);
    private readonly Stagenode _node;

    public MotionTests()
    {
        _node = new("Box") { _animatable };
        _host.Stage.Scenes.Show("Test", _node);
        _host.Step();
    }

    public void Dispose() => _host.Dispose();

    [Fact]
    public void Callbacks_run_at_the_events_and_the_end_at_any_speed()
    {
        _animatable.Speed = 2;
        _animatable.Delay = .5f;
        var end = _animatable.Play().At(1).Then(() => _told.Add("second"))!.At(0).Then(() => _told.Add("first"))!.Then(() => _told.Add("end"));
        Assert.Null(end);
        _host.Run(.4f);
        Assert.Equal(0, _node.Rotation);
        _host.Run(.7f);
        Assert.Equal(["first", "second"], _told);
        Assert.Equal(90, _node.Rotation);
        _host.Run(.5f);
        Assert.Equal(["first", "second", "end"], _told);
    }

    [Fact]
    public void An_empty_clip_that_replays_itself_does_so_once_per_frame()
    {
        var plays = 0;
        var nothing = new Clip();
        Again();
        for (var frame = 0; frame < 5; frame++) _host.Step();
        Assert.InRange(plays, 4, 6);

        void Again()
        {
            plays++;
            _animatable.Play(nothing, delay: 0).Then(Again);
        }
    }

    [Fact]
    public void Deactivating_a_node_ends_its_animation_without_a_callback()
    {
        _animatable.PlayReverse().Then(() => _told.Add("end"));
        _host.Run(.3f);
        _node.Active = false;
        Assert.Equal(0, _node.Rotation);
        _node.Active = true;
        _host.Run(2);
        Assert.Empty(_told);

        _node.Active = false;
        _animatable.Play().Then(() => _told.Add("refused, at once"));
        _animatable.EnableOnPlay = true;
        _animatable.Play().Then(() => _told.Add($"played, {(_node.Active ? "on" : "off")}"));
        Assert.True(_node.Active);
        _host.Run(1.1f);
        Assert.Equal(["refused, at once", "played, off"], _told);
    }

    [Fact]
    public void Endless_animations_never_report_their_end()
    {
        _animatable.Repeat = WrapMode.PingPong;
        _animatable.Play().At(0).Then(() => _told.Add("event"))!.Then(() => _told.Add("end"));
        _host.Run(1.5f);
        Assert.InRange(_node.Rotation, 35, 55);
        _host.Run(5);
        Assert.Equal(["event"], _told);
    }

    [Fact]
    public void An_approacher_reports_its_progress_and_stops_at_its_target()
    {
        var bar = CurvedApproacher.EaseInOut(.5f);
        var last = 0f;
        bar.ApproachStarted += () => _told.Add("start");
        bar.FloatValueUpdated += value => last = value;
        bar.ApproachCompleted += () =>
        {
            _told.Add($"{last}");
            if (last == 1) bar.Approach(0);
        };
        bar.Approach(1);
        _host.Run(.5f);
        Assert.Equal(["start"], _told);
        _host.Run(2);
        Assert.Equal(["start", "1", "start", "0"], _told);

        var coins = new SmoothApproacher();
        coins.Approach(10);
        coins.Update();
        coins.Update();
        Assert.Equal(1.9f, coins.DisplayValue, 1e-5f);
        for (var i = 0; i < 100; i++) coins.Update();
        Assert.True(!coins.IsApproaching && coins.IsAtValue(10) && coins.DisplayValueInt == 10 && coins.DisplayValue < 10);
    }
}
