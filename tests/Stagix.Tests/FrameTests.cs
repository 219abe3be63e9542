/*
 * Checks when the stage calls its Stagelets, how it runs queued and awaited code, and how
 * Stagenodes compute their positions. Most tests attach a Witness, which writes its callbacks into
 * a list shared by several nodes, so that the list shows the order across nodes. HeadlessHost.Step
 * moves the stage on by a frame, and comparisons before and after it tell which effects are
 * immediate and which wait for the frame. The test of positions needs no host, because they are
 * computed from the nodes alone.
 */
using System.Numerics;

namespace Stagix.Tests;

public class FrameTests
{
    private sealed class Witness(string name, List<string> log) : Stagelet
    {
        protected override void Awake() => log.Add($"{name} awake");
        protected override void OnEnable() => log.Add($"{name} on");
        protected override void Start() => log.Add($"{name} start");
        protected override void FixedUpdate() => log.Add($"{name} fixed");
        protected override void Update() => log.Add($"{name} update");
        protected override void LateUpdate() => log.Add($"{name} late");
        protected override void OnDisable() => log.Add($"{name} off");
        protected override void OnDestroy() => log.Add($"{name} destroyed");
    }

    /// <summary>
    /// Stands before the witnesses in the test, so their update entries prove that an exception in
    /// one stagelet doesn't keep the others from running.
    /// </summary>
    private sealed class Failing : Stagelet
    {
        protected override void Update() => throw new InvalidOperationException("on purpose");
    }

    [Fact]
    public void The_loaded_event_of_a_scene_is_raised_between_awake_and_start()
    {
        using var host = new HeadlessHost();
        var log = new List<string>();
        host.Stage.Scenes.Register(
            1, "Main", () => [new Stagenode("A") { new Failing(), new Witness("a", log), new Stagenode("B") { new Witness("b", log) } }]);
        host.Stage.Scenes.Loaded += scene => log.Add($"{scene.Name} loaded");

        var load = host.Stage.Scenes.Load(1);
        // Keeps the loaded scene waiting: no callback may run until activation is allowed, even if
        // a frame passes.
        load.AllowActivation = false;
        host.Step();
        Assert.Empty(log);

        load.AllowActivation = true;
        host.Step();
        // Awake and OnEnable come in pairs, node by node. The later phases each go through all
        // nodes before the next phase begins.
        Assert.Equal(
            ["a awake", "a on", "b awake", "b on", "Main loaded", "a start", "b start", "a fixed", "b fixed", "a update", "b update", "a late", "b late"], log);

        log.Clear();
        // Unloading only takes effect at the end of the next frame, so the nodes still get one
        // complete frame before they are disabled and destroyed.
        host.Stage.Scenes.Unload(load.Scene);
        host.Step();
        Assert.Equal(["a fixed", "b fixed", "a update", "b update", "a late", "b late", "a off", "b off", "a destroyed", "b destroyed"], log);
    }

    [Fact]
    public void Disabling_or_destroying_a_node_also_disables_or_destroys_its_children()
    {
        using var host = new HeadlessHost();
        var log = new List<string>();
        var child = new Stagenode("Child") { new Witness("c", log) };
        var parent = new Stagenode("Parent") { child };
        // A node shown under an inactive parent isn't even woken. Awake follows on the first
        // activation and isn't repeated on the second.
        parent.Active = false;
        host.Stage.Scenes.Show("Test", parent);
        Assert.Empty(log);

        parent.Active = true;
        parent.Active = false;
        parent.Active = true;
        Assert.Equal(["c awake", "c on", "c off", "c on"], log);

        // Destruction waits for the frame to end, so the child is still alive until the step
        // below.
        parent.Destroy();
        Assert.NotNull(child.IfAlive());
        host.Step();
        Assert.Null(child.IfAlive());
        Assert.Equal("c destroyed", log[^1]);
    }

    [Fact]
    public void Queued_actions_run_in_order_and_leave_time_for_drawing()
    {
        using var host = new HeadlessHost();
        var done = new List<int>();
        for (var i = 0; i < 3; i++)
        {
            // Copies the loop variable, which all closures would otherwise share; each action
            // would then add 3.
            var number = i;
            host.Stage.MainThread.Post(() =>
            {
                done.Add(number);
                Thread.Sleep(10);
            });
        }
        // While loading and painting ahead, queued actions get limited time per frame. The first
        // one sleeps for 10 milliseconds and uses it up, so the other two have to wait. Without
        // loading, a single step runs all that are left.
        host.Stage.IsLoading = host.Stage.PaintsAhead = true;
        host.Step();
        Assert.Equal([0], done);
        host.Stage.IsLoading = false;
        host.Step();
        Assert.Equal([0, 1, 2], done);
    }

    [Fact]
    public void Code_resumes_on_the_main_thread_after_an_await()
    {
        using var host = new HeadlessHost();
        var thread = 0;
        host.Run(async () =>
        {
            // Task.Run finishes on a pool thread, so the next line only runs on the main thread if
            // the host brings it back there.
            await Task.Run(() => { }, TestContext.Current.CancellationToken);
            thread = Environment.CurrentManagedThreadId;
        });
        Assert.Equal(Environment.CurrentManagedThreadId, thread);
    }

    [Fact]
    public void Positions_follow_anchors_pivots_and_parents()
    {
        var child = new Stagenode("Corner")
        {
            AnchorMin = new(1, 1),
            AnchorMax = new(1, 1),
            Pivot = new(1, 1),
            SizeDelta = new(100, 50),
            AnchoredPosition = new(-10, -20),
        };
        var parent = new Stagenode("Panel", Rect.Around(0, 100, 400, 200)) { child };
        // The parent's top right corner is at (200, 200), and the offset leads to (190, 180).
        // World coordinates are a hundredth of that.
        Assert.Equal(new Vector2(1.9f, 1.8f), child.WorldPosition);
        Assert.Equal(new Rect(-100, -50, 100, 50), child.Rect);

        parent.Rotation = 90;
        // Seen from the parent's centre, the child is at (190, 80). A quarter turn makes that
        // (-80, 190), and adding the centre (0, 100) gives (-80, 290).
        Assert.True(Vector2.Distance(new(-.8f, 2.9f), child.WorldPosition) < 1e-4f);

        var newParent = new Stagenode("Other") { Scale = new(2), Rotation = 30 };
        var before = child.WorldPosition;
        // A new parent must not move the child on screen. Its world rotation also stays at 90,
        // although the new parent is rotated by 30 and scaled.
        child.SetParent(newParent);
        Assert.True(Vector2.Distance(before, child.WorldPosition) < 1e-4f);
        Assert.Equal(90, child.WorldRotation, 1e-3f);
    }
}
