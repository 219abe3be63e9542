namespace Stagix.Tests;

public class MotionTests
{
    private static readonly Clip Rise = new(new ClipTrack(ClipProperty.Y, Curve.Between(0, 100, .5f, Curve.Linear))) { Events = [(.1f, 1), (.4f, 2)] };

    [Fact]
    public void Every_play_ends_exactly_once()
    {
        using var host = new HeadlessHost();
        var ends = new List<string>();
        var events = new List<int>();
        var player = new ClipPlayer { EventReached = events.Add };
        var node = new Stagenode("Box") { player };
        host.Stage.Scenes.Show("Test", node);

        player.Play(Rise, ended: whole => ends.Add($"a {whole}"));
        host.Run(.2f);
        player.Play(Rise, speed: -1, ended: whole => ends.Add($"b {whole}"));
        Assert.Equal(100, node.AnchoredPosition.Y);
        host.Run(.6f);
        Assert.Equal(0, node.AnchoredPosition.Y);
        player.Play(Rise, ended: whole => ends.Add($"c {whole}"));
        player.Enqueue(Rise, ended: whole => ends.Add($"d {whole}"));
        node.Destroy();
        host.Step(2);
        Assert.Equal(["a False", "b True", "c False", "d False"], ends);
        Assert.Equal([1, 2, 1], events);
    }

    [Fact]
    public void An_animator_takes_the_way_that_a_trigger_opens_and_comes_back_by_itself()
    {
        using var host = new HeadlessHost();
        var animator = new Animator
        {
            States = [new("Idle", new Clip()), new("Won", Rise)],
            Transitions = [new(null, "_won", "Won"), new("Won", null, "Idle")],
        };
        host.Stage.Scenes.Show("Test", new Stagenode("Board") { animator });
        animator.SetTrigger("_won");
        host.Run(.25f);
        Assert.Equal("Won", animator.CurrentState);
        Assert.InRange(animator.NormalizedTime, .4f, .6f);
        host.Run(.5f);
        Assert.Equal("Idle", animator.CurrentState);
    }

    [Fact]
    public void A_stopped_particle_system_lets_the_rest_live_out()
    {
        using var host = new HeadlessHost();
        var confetti = new ParticleSystem(new(Resources.MissingSprite) { Life = .5f }) { Rate = 100, Burst = 10 };
        host.Stage.Scenes.Show("Test", new Stagenode("Party") { confetti });
        confetti.Play();
        host.Run(1);
        confetti.Stop();
        Assert.True(confetti.IsAlive);
        host.Run(.6f);
        Assert.False(confetti.IsAlive);
    }
}
