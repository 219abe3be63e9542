/*
 * Plays clips on a headless stage for a given time and checks the resulting node properties,
 * events and end callbacks. Most tests share two clips: Rise, which runs once, and Sway, which
 * loops and animates a child node. Run times go a little past the end of a clip, such as .6
 * seconds for the half second of Rise, so that the final value has been applied when it is
 * checked. The animator tests play the same clips through states and transitions.
 */
namespace Stagix.Tests;

public class MotionTests
{
    /// <summary>
    /// Climbs 200 units per second, so the height tells the clip's time: 25 is reached after .125
    /// seconds, a quarter of the clip.
    /// </summary>
    private static readonly Clip Rise = new(new ClipTrack(ClipProperty.Y, Curve.Between(0, 100, .5f, Curve.Linear)))
    {
        // Pairs of time and number. The first and last lie exactly on the ends of the clip, where
        // an event is easily missed or raised twice.
        Events = [(0, 0), (.1f, 1), (.4f, 2), (.5f, 3)],
    };

    /// <summary>
    /// Turns the child node named "Flag", not the node that has the player.
    /// </summary>
    private static readonly Clip Sway = new(new ClipTrack(ClipProperty.Rotation, Curve.Between(0, 90, .25f, Curve.Linear), "Flag"))
    {
        Loops = true,
        Events = [(0, 0), (.2f, 1)],
    };

    /// <summary>
    /// Filled in the order in which the callbacks run, which the tests compare too.
    /// </summary>
    private readonly List<string> _ends = [];

    [Fact]
    public void Every_playback_calls_its_end_callback_exactly_once()
    {
        using var host = new HeadlessHost();
        var player = new ClipPlayer();
        var node = new Stagenode("Box") { player };
        host.Stage.Scenes.Show("Test", node);

        player.Play(Rise, ended: RecordEnd("replaced"));
        host.Run(.2f);
        // Ends the first playback early, hence "replaced False". Playing backward starts at the
        // end of the clip, and the height of 100 is applied at once, without a step.
        player.Play(Rise, speed: -1, ended: RecordEnd("backward"));
        Assert.Equal(100, node.AnchoredPosition.Y);
        host.Run(.6f);
        Assert.Equal(0, node.AnchoredPosition.Y);

        // Records the call before throwing, so the log shows that it ran once and that the queue
        // went on regardless.
        player.Play(Rise, ended: ranToEnd => { RecordEnd("failing")(ranToEnd); throw new InvalidOperationException("on purpose"); });
        player.Enqueue(Rise, ended: RecordEnd("queued"));
        host.Run(.6f);
        // "queued" has been playing for about .1 seconds by now. The next Play ends it and also
        // discards "dropped", which never started.
        player.Enqueue(Rise, ended: RecordEnd("dropped"));
        player.Play(Rise, ended: RecordEnd("hidden"));
        node.Active = false;
        // Playing on an inactive node doesn't start anything, but still has to report an end.
        player.Play(Rise, ended: RecordEnd("unseen"));
        Assert.False(player.IsPlaying);
        host.Step();

        node.Active = true;
        player.Play(Rise, ended: RecordEnd("destroyed"));
        node.Destroy();
        host.Step(2);
        Assert.Equal(
            ["replaced False", "backward True", "failing True", "queued False", "dropped False", "hidden False", "unseen False", "destroyed False"], _ends);
    }

    [Fact]
    public void A_clip_that_disables_its_own_node_still_counts_as_completed()
    {
        using var host = new HeadlessHost();
        var player = new ClipPlayer();
        var node = new Stagenode("Mark") { player };
        host.Stage.Scenes.Show("Test", node);
        // Two keys at .2 make a sudden step from 1 to 0. Disabling a node normally ends its
        // playback with False, as "hidden" shows above, but here the clip itself does so with its
        // last key.
        player.Play(new(new ClipTrack(ClipProperty.Active, new(new(0, 1), new(.2f, 1), new(.2f, 0)))), ended: RecordEnd("mark"));
        host.Run(.3f);
        Assert.False(node.Active);
        Assert.Equal(["mark True"], _ends);
    }

    [Theory]
    [InlineData(1, new[] { 0, 1, 2, 3 })]
    [InlineData(-1, new[] { 3, 2, 1, 0 })]
    [InlineData(100, new[] { 0, 1, 2, 3 })]
    public void Each_event_is_raised_once_in_playback_order(float speed, int[] expected)
    {
        using var host = new HeadlessHost();
        var events = new List<int>();
        var player = new ClipPlayer { EventReached = events.Add };
        host.Stage.Scenes.Show("Test", new Stagenode("Box") { player });
        player.Play(Rise, speed);
        // No time passes during these three frames, so the event at the starting point must not be
        // raised again.
        host.Stage.Clock.Scale = 0;
        host.Step(3);
        host.Stage.Clock.Scale = 1;
        // At speed 100 the clip lasts .005 seconds, so events that fall into the same frame still
        // have to come in order.
        host.Run(.6f);
        Assert.Equal(expected, events);
    }

    [Fact]
    public void A_looping_clip_repeats_its_events_without_allocating()
    {
        using var host = new HeadlessHost();
        // Allocated up front, so that the callback itself doesn't add to the measured bytes.
        var events = new int[100];
        var count = 0;
        var flag = new Stagenode("Flag");
        var player = new ClipPlayer(Sway) { PlaysOnEnable = true, EventReached = number => events[count++] = number };
        host.Stage.Scenes.Show("Test", new Stagenode("Mast") { player, flag });
        host.Run(.36f);
        // After .36 seconds the second round is .11 seconds in: .11 / .25 * 90 is about 40
        // degrees.
        Assert.InRange(flag.Rotation, 30, 45);
        // The run above has already looped once, so one-time allocations are not counted.
        var before = GC.GetAllocatedBytesForCurrentThread();
        host.Run(.35f);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // The events fall at 0, .2, .25, .45, .5 and .7 seconds, within the total of .71.
        Assert.Equal([0, 1, 0, 1, 0, 1], events[..count]);

        // The track loses its target, which must not stop the player.
        flag.DestroyNow();
        host.Step();
        Assert.True(player.IsPlaying);
    }

    [Fact]
    public void A_fade_never_jumps_even_if_it_interrupts_another_one()
    {
        using var host = new HeadlessHost();
        var player = new ClipPlayer();
        var node = new Stagenode("Box") { player };
        host.Stage.Scenes.Show("Test", node);
        // The targets lie up to 250 units apart, so a jump would far exceed the limit of 25 per
        // frame.
        Clip[] clips = [Rise, HoldAt(200), HoldAt(-50), Rise];
        var previousY = 0f;
        var largestStep = 0f;
        foreach (var clip in clips)
        {
            player.Play(clip, fade: .3f);
            for (var i = 0; i < 9; i++)
            {
                host.Step();
                largestStep = Math.Max(largestStep, Math.Abs(node.AnchoredPosition.Y - previousY));
                previousY = node.AnchoredPosition.Y;
            }
        }
        // The lower limit makes sure that the node moved at all.
        Assert.InRange(largestStep, 1, 25);
        host.Run(.6f);
        Assert.Equal(100, node.AnchoredPosition.Y);
    }

    [Fact]
    public void A_node_can_be_posed_at_any_point_of_a_clip()
    {
        using var host = new HeadlessHost();
        var player = new ClipPlayer(Rise);
        var node = new Stagenode("Box") { player };
        host.Stage.Scenes.Show("Test", node);
        player.Pose(atEnd: true);
        Assert.Equal((100, 1), (node.AnchoredPosition.Y, player.NormalizedTime));
        player.NormalizedTime = .25f;
        Assert.Equal((25, .25f), (node.AnchoredPosition.Y, player.NormalizedTime));
        player.Pose();
        // Posing doesn't start playback, so the node stays where it is as frames pass.
        host.Step(5);
        Assert.Equal((0, 0), (node.AnchoredPosition.Y, player.NormalizedTime));
    }

    [Fact]
    public void A_triggered_animator_returns_to_idle_by_itself()
    {
        using var host = new HeadlessHost();
        var animator = new Animator
        {
            States = [new("Idle", new Clip()), new("Won", Rise)],
            Transitions = [new(null, "_won", "Won"), new("Won", null, "Idle")],
        };
        host.Stage.Scenes.Show("Test", new Stagenode("Board") { animator });
        // The first transition names no source state, so it applies while the animator is in
        // "Idle". The second has neither trigger nor condition and is taken once Rise has ended.
        animator.SetTrigger("_won");
        host.Run(.25f);
        Assert.Equal("Won", animator.CurrentState);
        Assert.InRange(animator.NormalizedTime, .4f, .6f);
        host.Run(.5f);
        Assert.Equal("Idle", animator.CurrentState);
    }

    [Fact]
    public void Properties_not_animated_by_the_new_state_gradually_return_to_their_old_values()
    {
        using var host = new HeadlessHost();
        var flag = new Stagenode("Flag") { Rotation = 10 };
        var animator = new Animator
        {
            States = [new("Idle", HoldAt(5)), new("Waving", Sway)],
            Transitions =
            [
                new("Idle", null, "Waving", .1f) { Condition = static it => it.GetFlag("wind") > 3 },
                new("Waving", null, "Idle", .1f) { Condition = static it => it.GetFlag("wind") <= 3 },
            ],
        };
        var mast = new Stagenode("Mast") { animator, flag };
        host.Stage.Scenes.Show("Test", mast);
        host.Step();
        Assert.Equal(5, mast.AnchoredPosition.Y);
        // The two conditions exclude each other: 4 leads to "Waving", and 0 leads back.
        animator.SetFlag("wind", 4);
        host.Run(.4f);
        // Sway has no track for the height, so it returns from 5 to the 0 it had before the
        // animator ran. Later the rotation returns to 10 in the same way.
        Assert.Equal((0, "Waving"), (mast.AnchoredPosition.Y, animator.CurrentState));
        Assert.NotEqual(10, flag.Rotation);
        animator.SetFlag("wind", 0);
        host.Run(.2f);
        Assert.Equal((5, 10, "Idle"), (mast.AnchoredPosition.Y, flag.Rotation, animator.CurrentState));
    }

    [Fact]
    public void Stopping_a_particle_system_keeps_its_existing_particles_alive()
    {
        using var host = new HeadlessHost();
        var confetti = new ParticleSystem(new(Resources.MissingSprite) { Life = .5f }) { Rate = 100, Burst = 10 };
        host.Stage.Scenes.Show("Test", new Stagenode("Party") { confetti });
        confetti.Play();
        host.Run(1);
        confetti.Stop();
        Assert.True(confetti.IsAlive);
        // Longer than the particle life of .5 seconds, so the last one emitted before Stop is gone
        // too.
        host.Run(.6f);
        Assert.False(confetti.IsAlive);
    }

    /// <summary>
    /// A single key gives the curve the same value at whatever time it is read.
    /// </summary>
    private static Clip HoldAt(float y) => new(new ClipTrack(ClipProperty.Y, new(new CurveKey(0, y))));

    /// <summary>
    /// Returns a callback that adds an entry such as "queued False", where False means that the
    /// clip was cut short.
    /// </summary>
    private Action<bool> RecordEnd(string name) => ranToEnd => _ends.Add($"{name} {ranToEnd}");
}
