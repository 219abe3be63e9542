/*
 * Checks single interface components on a bare HeadlessHost, without the game. The constructor
 * shows an empty root that fills the stage. Tests put components below it, through Add or in nodes
 * of their own, and then move time on with Step for frames and Run for seconds. Callbacks passed
 * to Then record what has finished, so most assertions depend on the moment at which they are
 * made. The last two tests are plain calculations and need no time.
 */
using System.Numerics;
using Stagix;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Toolkit.Buttons;
using Varnolo.Ui.Toolkit.Effects;
using Varnolo.Ui.Toolkit.Motion;
using Varnolo.Ui.Toolkit.Values;
using TextWriter = Varnolo.Ui.Toolkit.Displays.TextWriter;

namespace Varnolo.Tests.Ui.Toolkit;

public sealed class BehaviourTests : IDisposable
{
    /// <summary>
    /// Takes half a second, which the waiting times in the tests are chosen around.
    /// </summary>
    private static readonly Clip Grow = new(new ClipTrack(ClipProperty.Scale, Curve.Between(0, 1, .5f)));

    private readonly HeadlessHost _host = new();
    private readonly Stagenode _root = new Stagenode("Root").Fill();

    public BehaviourTests() => _host.Stage.Scenes.Show("Test", _root);

    public void Dispose() => _host.Dispose();

    [Fact]
    public void An_animated_display_ends_in_the_requested_state()
    {
        var events = new List<string>();
        var display = Add(new AnimatedDisplayer { ShowAnimation = Grow });
        Assert.False(display.Node.Active);
        display.Show().Then(() => events.Add("shown"));
        _host.Run(1);
        Assert.True(display.Node.ActiveInTree);
        Assert.Equal(Vector2.One, display.Node.Scale);

        display.Hide().Then(() => events.Add("hidden"));
        _host.Run(.2f);
        // Interrupts the hiding after 0.2 seconds. The display must still end up inactive, but its
        // callback is dropped, which is why "hidden" is missing from the events below.
        _root.Active = false;
        _root.Active = true;
        _host.Run(1);
        Assert.False(display.Node.Active);
        display.Show().Then(() => events.Add("shown again"));
        _host.Run(1);
        Assert.True(display.Node.Active);
        Assert.Equal(["shown", "shown again"], events);
    }

    [Fact]
    public void An_animated_display_can_be_hidden_as_soon_as_it_has_appeared()
    {
        var isHidden = false;
        var display = Add(new AnimatedDisplayer { ShowAnimation = Grow });
        display.Show().Then(() => display.Hide().Then(() => isHidden = true));
        // Showing ends at 0.5 seconds and its callback starts the hiding, which takes time as
        // well. At 0.75 seconds the node is still active, and by 1.25 seconds it's gone.
        _host.Run(.75f);
        Assert.True(display.Node.Active);
        _host.Run(.5f);
        Assert.True(isHidden && !display.Node.Active);
    }

    [Fact]
    public void A_mover_keeps_the_time_scale_with_which_it_started()
    {
        var clock = Add(new TimeControl());
        clock.SetTimeScale(.5f);
        // The path takes one second of the mover's own time, so two real seconds at half speed.
        var mover = new Mover { Movement = new CurveMovement { LocalOffset = new(Curve.Between(50, 50, 1)) } };
        clock.Node.Add(new Stagenode("Card") { mover });
        _host.Step();
        var arrived = false;
        mover.MoveToLocal(new(0, 200)).Then(() => arrived = true);
        _host.Run(1);
        // Halfway up, and 50 pixels to the right of the straight path.
        Assert.Equal(50, (int)MathF.Round(mover.Node.Position.X));
        // Rounds to the nearest multiple of 5 to allow for frame lengths: 101.7 becomes 100.
        Assert.Equal(100, (int)MathF.Round(mover.Node.Position.Y / 5) * 5);
        // Takes the mover out of the slowed branch halfway. At normal speed it would arrive after
        // another 0.5 seconds. With the scale it started with it needs a full second, so it's
        // still moving at 1.9 seconds and has arrived at 2.1.
        mover.Node.SetParent(_root);
        _host.Run(.9f);
        Assert.False(arrived);
        _host.Run(.2f);
        Assert.True(arrived && mover.AtTarget);
    }

    [Fact]
    public void Holding_a_button_does_not_click_it()
    {
        var events = new List<string>();
        var button = new HoldButton { HoldTime = .5f, OnHold = () => events.Add("hold"), Clicked = () => events.Add("click") };
        _root.Add(new Stagenode("Button", Rect.Around(0, 0, 200, 200)) { button });
        _host.Step();
        // Four gestures follow: a tap, a long press, a long press released outside the button, and
        // a tap. The last one shows that releasing elsewhere doesn't leave the button stuck.
        _host.Tap(0, 0);
        _host.Press(0, 0);
        _host.Run(1);
        _host.Release(0, 0);
        _host.Press(0, 0);
        _host.Run(1);
        _host.Release(900, 900);
        _host.Tap(0, 0);
        Assert.Equal(["click", "hold", "hold", "click"], events);
    }

    [Fact]
    public void A_text_is_typed_completely_and_with_pauses()
    {
        var label = new Label();
        var done = false;
        var writer = new TextWriter { WriteTime = 1, Pauses = [new(".", .5f)] };
        _root.Add(new Stagenode("Text") { writer, label });
        _host.Step();
        writer.WriteText(CombinedText.Untranslated("Sow. Reap!")).Then(() => done = true);
        // Ten characters in one second make 0.1 seconds each, so "Sow." is complete at 0.4. The
        // pause lasts until 0.9 and covers the check at 0.85. The other six characters end at 1.5,
        // just before the last check at 1.55.
        _host.Run(.45f);
        Assert.Equal("Sow.", label.Text);
        _host.Run(.4f);
        Assert.Equal("Sow.", label.Text);
        _host.Run(.7f);
        Assert.Equal("Sow. Reap!", label.Text);
        Assert.True(done);
    }

    [Fact]
    public void Playing_an_effect_elsewhere_uses_a_copy_that_is_removed_afterwards()
    {
        var mold = new Stagemold(static () => new("Flash") { new AnimationEffect(), new Animatable(Grow) });
        var effect = new AnimationEffect { Mold = mold };
        _root.Add(new Stagenode("Flash") { effect, new Animatable(Grow) });
        _root.Add(new Stagenode("Effects") { new Effector() });
        _host.Step();
        var completedCount = 0;
        effect.ShowAndDieAt(new Vector2(2, 3)).Then(() => completedCount++);
        Effector.ShowEffect(effect, new(1, 1)).Then(() => completedCount++);
        // The original and one copy for each of the two calls.
        Assert.Equal(3, _root.AllBelow<Effect>().Count());
        _host.Run(.7f);
        Assert.Equal(2, completedCount);
        // Both callbacks have run by now, but one copy stays for a while after its own.
        Assert.Equal(2, _root.AllBelow<Effect>().Count());
        _host.Run(1);
        Assert.Same(effect, Assert.Single(_root.AllBelow<Effect>()));
    }

    [Fact]
    public void A_serialised_curve_interpolates_only_after_linear_keys()
    {
        var steps = new SerializedCurve
        {
            Keys =
            [
                new() { Value = 1, Type = SerializedCurve.Type.Flat },
                new() { Time = 1, Value = 2, Type = SerializedCurve.Type.Linear },
                new() { Time = 3, Value = 6 },
            ],
        }.Parse();
        // The flat key holds 1 until the next key at time 1. From there the value rises from 2 to
        // 6 within two seconds, giving 4 at time 2. After the last key it stays at 6.
        Assert.Equal([1, 1, 2, 4, 6], new[] { 0, .9f, 1, 2, 5 }.Select(steps.Evaluate));
    }

    [Fact]
    public void Scaled_values_grow_with_the_level()
    {
        // Rises from 10 to 20 over ten levels, so level 5 gives 15, and level 12 is held at 20.
        Assert.Equal([15, 20], new[] { 5f, 12 }.Select(static level => CurveValueScaler.ScaleTo(level, 10, Curve.Linear, 20, 10)));
        // Starts at 2, then squares the value and adds 1 per level: 2, 5, 26. Level 1.5 already
        // counts as 2.
        Assert.Equal([2, 5, 26, 26], new[] { 0, 1, 1.5f, 2 }.Select(static level => MathValueScaler.ScaleTo(level, 2, 1, 1, 2)));
    }

    /// <summary>
    /// Gives the component a node of its own and runs one frame, so that it's set up before the
    /// test uses it.
    /// </summary>
    private T Add<T>(T component) where T : Stagelet
    {
        _root.Add(new Stagenode(typeof(T).Name) { component });
        _host.Step();
        return component;
    }
}
