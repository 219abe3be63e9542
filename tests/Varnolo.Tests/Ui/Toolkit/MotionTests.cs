/*
 * Checks the timing of clips and of values that change gradually, on a HeadlessHost with one
 * animated node. Play and its variants return a handle: Then registers a callback for the end, and
 * At picks an event of the clip by its index. Callbacks add to a shared list, whose order the
 * tests compare after running the host for a set time.
 */
using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Values;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class MotionTests : IDisposable
{
    /// <summary>
    /// Turns by 90 degrees in one second, so the rotation tells how far the clip has come. The
    /// events lie at 0.25 and 0.5 seconds.
    /// </summary>
    private static readonly Clip Turn = new(new ClipTrack(ClipProperty.Rotation, Curve.Between(0, 90, 1))) { Events = [(.25f, 1), (.5f, 2)] };

    private readonly HeadlessHost _host = new();
    private readonly List<string> _callbacks = [];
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
    public void Event_and_end_callbacks_run_at_any_playback_speed()
    {
        _animatable.Speed = 2;
        _animatable.Delay = .5f;
        // Registers the later event first, to show that callbacks follow the clip's time and not
        // the order of registration. Nothing can be chained after the end, so the last Then
        // returns null.
        var end = _animatable.Play().At(1).Then(() => _callbacks.Add("second"))!.At(0).Then(() => _callbacks.Add("first"))!.Then(() => _callbacks.Add("end"));
        Assert.Null(end);
        // The delay isn't shortened by the speed: the node rests until 0.5 seconds, then turns
        // within another half second. At 1.1 seconds it has arrived, but the end is reported only
        // during the next wait.
        _host.Run(.4f);
        Assert.Equal(0, _node.Rotation);
        _host.Run(.7f);
        Assert.Equal(["first", "second"], _callbacks);
        Assert.Equal(90, _node.Rotation);
        _host.Run(.5f);
        Assert.Equal(["first", "second", "end"], _callbacks);
    }

    [Fact]
    public void An_empty_clip_that_replays_itself_does_so_once_per_frame()
    {
        var plays = 0;
        var emptyClip = new Clip();
        Replay();
        for (var frame = 0; frame < 5; frame++) _host.Step();
        Assert.InRange(plays, 4, 6);

        void Replay()
        {
            plays++;
            // The callback has to wait for a frame. If it ran inside Then, this would recurse
            // without end.
            _animatable.Play(emptyClip, delay: 0).Then(Replay);
        }
    }

    [Fact]
    public void Deactivating_a_node_ends_its_animation_without_a_callback()
    {
        _animatable.PlayReverse().Then(() => _callbacks.Add("end"));
        _host.Run(.3f);
        // Cut off after 0.3 seconds, the reversed clip jumps to its final rotation of 0 instead of
        // stopping near 63.
        _node.Active = false;
        Assert.Equal(0, _node.Rotation);
        _node.Active = true;
        _host.Run(2);
        Assert.Empty(_callbacks);

        _node.Active = false;
        // An inactive node refuses to play, and the callback runs immediately. With EnableOnPlay,
        // playing activates the node, which is off again when the end is reported.
        _animatable.Play().Then(() => _callbacks.Add("refused, at once"));
        _animatable.EnableOnPlay = true;
        _animatable.Play().Then(() => _callbacks.Add($"played, {(_node.Active ? "on" : "off")}"));
        Assert.True(_node.Active);
        _host.Run(1.1f);
        Assert.Equal(["refused, at once", "played, off"], _callbacks);
    }

    [Fact]
    public void Endless_animations_never_report_their_end()
    {
        _animatable.Repeat = WrapMode.PingPong;
        _animatable.Play().At(0).Then(() => _callbacks.Add("event"))!.Then(() => _callbacks.Add("end"));
        _host.Run(1.5f);
        // After one second up and half a second back, the rotation is about 45.
        Assert.InRange(_node.Rotation, 35, 55);
        _host.Run(5);
        Assert.Equal(["event"], _callbacks);
    }

    [Fact]
    public void A_gradually_changing_value_reports_its_progress_and_stops_at_its_target()
    {
        var bar = CurvedApproacher.EaseInOut(.5f);
        var lastValue = 0f;
        bar.ApproachStarted += () => _callbacks.Add("start");
        bar.FloatValueUpdated += value => lastValue = value;
        bar.ApproachCompleted += () =>
        {
            _callbacks.Add($"{lastValue}");
            // Starts the way back from within the callback. The condition keeps the arrival at 0
            // from starting a third approach.
            if (lastValue == 1) bar.Approach(0);
        };
        bar.Approach(1);
        _host.Run(.5f);
        Assert.Equal(["start"], _callbacks);
        _host.Run(2);
        Assert.Equal(["start", "1", "start", "0"], _callbacks);

        var coins = new SmoothApproacher();
        coins.Approach(10);
        coins.Update();
        coins.Update();
        // Each update covers a tenth of the remaining distance: 1, then 0.9.
        Assert.Equal(1.9f, coins.DisplayValue, 1e-5f);
        for (var i = 0; i < 100; i++) coins.Update();
        // Such steps don't reach 10 exactly, so a value slightly below counts as arrived and is
        // rounded up for display.
        Assert.True(!coins.IsApproaching && coins.IsAtValue(10) && coins.DisplayValueInt == 10 && coins.DisplayValue < 10);
    }
}
