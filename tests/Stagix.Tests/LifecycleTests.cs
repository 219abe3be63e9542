/*
 * Steps a headless stage through frames while components throw, or move or destroy nodes, from
 * inside their own callbacks. A test scripts an Actor through its hooks, shows it in a scene,
 * steps the host and compares the log with an exact list, so the order of entries matters as much
 * as their presence. Actors that merely trigger something log to a throwaway list and stay out of
 * the comparison. xUnit creates a new instance of the class for each test, so _log and _messages
 * start empty.
 */
using System.Collections;
using SkiaSharp;

namespace Stagix.Tests;

/// <summary>Tests that the stage copes with components that throw, or are moved or destroyed, in the middle of a callback.</summary>
public class LifecycleTests
{
    /// <summary>A component that logs its callbacks and runs actions supplied by the test.</summary>
    private sealed class Actor(string name, List<string> log) : Stagelet
    {
        /// <summary>
        /// The hooks receive the actor itself, so a lambda can be static or clear its own hook.
        /// </summary>
        public Action<Actor>? Waking, Updating, Leaving;

        protected override void Awake() { log.Add($"{name} awake"); Waking?.Invoke(this); }
        protected override void OnEnable() => log.Add($"{name} on");
        protected override void Start() => log.Add($"{name} start");
        protected override void Update() => Updating?.Invoke(this);
        protected override void LateUpdate() => log.Add($"{name} late");
        /// <summary>
        /// Logs before running the hook, so entries caused by the hook come after "off".
        /// </summary>
        protected override void OnDisable() { log.Add($"{name} off"); Leaving?.Invoke(this); }
        protected override void OnDestroy() => log.Add($"{name} destroyed");
        protected override void OnParentChanged() => log.Add($"{name} moved");
    }

    private sealed class BadGraphic : Graphic
    {
        protected override void Draw(DrawList list)
        {
            // Queued before the throw below and still run by the stage: the failure in Paint is
            // one of the eight messages that the test expects.
            list.Paint(Paint, 0, Color.White);
            throw new InvalidOperationException("on purpose");
        }

        private static void Paint(SKCanvas canvas, Color color) => throw new InvalidOperationException("on purpose");
    }

    private sealed class Sink(List<string> lines) : ILogSink
    {
        public void Write(LogLevel level, string message, Exception? exception) => lines.Add(message);
    }

    private readonly List<string> _log = [], _messages = [];

    [Fact]
    public void Components_added_during_a_frame_start_before_they_are_updated()
    {
        using var host = new HeadlessHost();
        var parent = new Actor("a", []);
        parent.Updating = self =>
        {
            self.Updating = null;
            self.Node.Add(new Actor("b", _log));
        };
        host.Stage.Scenes.Show("Test", new Stagenode("Parent") { parent });
        // One step is enough: b is added during the update phase, yet starts and reaches
        // LateUpdate in the same frame.
        host.Step();
        Assert.Equal(["b awake", "b on", "b start", "b late"], _log);
    }

    [Fact]
    public void A_node_destroyed_in_its_own_callback_is_destroyed_only_once()
    {
        using var host = new HeadlessHost();
        var child = new Actor("b", _log);
        // DestroyNow disables the actor, whose Leaving hook then calls DestroyNow on the node that
        // is already being destroyed. The second frame must add nothing to the log.
        var actor = new Actor("a", _log) { Updating = static self => self.Node.DestroyNow(), Leaving = static self => self.Node.DestroyNow() };
        host.Stage.Scenes.Show("Test", new Stagenode("Parent") { actor, new Stagenode("Child") { child } });
        host.Step(2);
        Assert.Equal(["a awake", "a on", "b awake", "b on", "a start", "b start", "a off", "a destroyed", "b off", "b destroyed"], _log);
    }

    [Fact]
    public void A_node_moved_while_its_scene_loads_or_unloads_follows_its_new_parent()
    {
        using var host = new HeadlessHost();
        var inactiveParent = new Stagenode("Inactive") { Active = false };
        // The logging actor sits one level below the node that is moved, so its entries show that
        // a move reaches descendants.
        var guest = new Stagenode("Guest") { new Stagenode("Inner") { new Actor("guest", _log) } };
        var first = new Actor("a", []);
        var late = new Stagenode("Late") { new Actor("late", _log) };
        // Runs while Show is still waking the scene. The guest moves below an inactive node before
        // its turn, so it must stay asleep; late moves below the active Mover and must wake just
        // once.
        first.Waking = self =>
        {
            guest.SetParent(inactiveParent);
            late.SetParent(self.Node);
        };
        var scene = host.Stage.Scenes.Show("Test", inactiveParent, new Stagenode("First") { new Stagenode("Mover") { first }, guest }, late);
        Assert.Equal(["late awake", "late on", "late moved"], _log);

        _log.Clear();
        late.DestroyNow();
        inactiveParent.Active = true;
        // Runs while the scene is being taken down. The guest has started and had its late update
        // by then; it is switched off and on again, but must not be destroyed.
        first.Leaving = _ => guest.SurviveSceneLoads();
        host.Stage.Scenes.Unload(scene);
        host.Step();
        Assert.Equal(["late off", "late destroyed", "guest awake", "guest on", "guest start", "guest late", "guest off", "guest on", "guest moved"], _log);
    }

    [Fact]
    public void Failing_components_are_logged_once_and_do_not_affect_others()
    {
        using var host = new HeadlessHost();
        using var sink = Log.AddSink(new Sink(_messages));
        var failing = new Actor("a", []) { Updating = static _ => throw new InvalidOperationException("on purpose") };
        var good = new Actor("b", []);
        var broken = new Sprite(static (_, _) => throw new InvalidOperationException("on purpose"));
        // Four of the eight messages come from this node: the update, the sprite, Draw and Paint.
        // The other four come from the focus handler, the scene factory, the throwing condition
        // and the throwing Ended handler.
        host.Stage.Scenes.Show("Test", new Stagenode("Node") { failing, good, new Picture(broken), new BadGraphic() });
        var ranToEnd = new List<bool>();
        host.Stage.FocusChanged += static _ => throw new InvalidOperationException("on purpose");
        // The exception doesn't escape from Load but faults the Done task, which is checked below.
        host.Stage.Scenes.Register(1, "Broken", static () => throw new InvalidOperationException("on purpose"));
        var load = host.Stage.Scenes.Load(1);
        good.StartRoutine(WaitFor(static () => throw new InvalidOperationException("on purpose"))).Ended += ranToEnd.Add;
        // The condition stays false, so this routine lasts until its node is destroyed below, and
        // its handler throws then.
        good.StartRoutine(WaitFor(static () => false)).Ended += _ => throw new InvalidOperationException("on purpose");

        // Updates and draws five times. A message per frame instead of per failure would push the
        // count past eight.
        for (var i = 0; i < 5; i++)
        {
            host.Step();
            host.Picture().Dispose();
        }
        host.Stage.HasFocus = false;
        good.Node.DestroyNow();
        Assert.Equal([false], ranToEnd);
        Assert.True(load.Done.IsFaulted);
        // One message for each exception above.
        Assert.Equal(8, _messages.Count);
    }

    [Fact]
    public void A_routine_ends_when_its_node_is_disabled_or_destroyed()
    {
        using var host = new HeadlessHost();
        var actor = new Actor("a", []);
        host.Stage.Scenes.Show("Test", new Stagenode("Node") { actor });
        var frames = new List<long>();
        actor.Updating = self =>
        {
            self.Updating = null;
            self.StartRoutine(Steps());
        };
        host.Step(3);
        Assert.Equal([1, 2, 3], frames);

        actor.Node.Active = false;
        Assert.Equal([1, 2, 3, -1], frames);
        // A routine started on an inactive node is refused without running its body: frames gets
        // no further entry here.
        Assert.True(actor.StartRoutine(Steps()) is { IsDone: true, RanToEnd: false });

        // Disabling only the component doesn't affect its routines.
        actor.Node.Active = true;
        actor.Enabled = false;
        // The body runs up to its first yield within this call, while the clock still shows frame
        // 3. The step then adds 4.
        actor.StartRoutine(Steps());
        host.Step();
        Assert.Equal([1, 2, 3, -1, 3, 4], frames);
        actor.Node.DestroyNow();
        Assert.Equal([1, 2, 3, -1, 3, 4, -1], frames);
        Assert.True(actor.StartRoutine(Steps()) is { IsDone: true, RanToEnd: false });
        // The refused routine added nothing, not even -1, because the finally block of an iterator
        // that was never advanced doesn't run.
        Assert.Equal(7, frames.Count);

        IEnumerator Steps()
        {
            try
            {
                for (; ; )
                {
                    frames.Add(host.Stage.Clock.Frame);
                    yield return null;
                }
            }
            finally
            {
                // The loop has no exit, so -1 shows that the stage disposed the enumerator.
                frames.Add(-1);
            }
        }
    }

    [Fact]
    public void Code_awaiting_a_scene_continues_before_the_scene_starts()
    {
        using var host = new HeadlessHost();
        host.Stage.Scenes.Register(1, "One", () => [new Stagenode("Node") { new Actor("one", _log) }]);
        host.Stage.Scenes.Register(2, "Two", () => [new Stagenode("Node") { new Actor("two", _log) }]);
        host.Run(async () =>
        {
            // Both scenes are requested before the first await, so both wake before "loaded" is
            // logged, and both start after it.
            var one = host.Stage.Scenes.Load(1);
            var two = host.Stage.Scenes.Load(2);
            await one.Done;
            _log.Add("loaded");
            Assert.True(two.IsDone);
            // Takes effect after the late updates of the frame, so "two late" still comes before
            // "two off".
            await host.Stage.Scenes.Unload(two.Scene);
        });
        Assert.Equal(
            ["one awake", "one on", "two awake", "two on", "loaded", "one start", "two start", "one late", "two late", "two off", "two destroyed"],
            _log.Take(11));
    }

    [Fact]
    public void Quitting_waits_for_a_save_in_progress()
    {
        // Creates an empty file, so quitting too early would make the test read an empty text.
        var path = Path.GetTempFileName();
        var host = new HeadlessHost();
        // The host has no using declaration, because its disposal is the step being tested.
        host.Stage.Quitting += () => host.Stage.FinishBeforeExit(Save());
        host.Dispose();
        Assert.Equal("all of it", File.ReadAllText(path));
        File.Delete(path);

        async Task Save()
        {
            await Task.Delay(20, TestContext.Current.CancellationToken);
            await File.WriteAllTextAsync(path, "all of it", TestContext.Current.CancellationToken);
        }
    }

    /// <summary>
    /// The single yield makes the routine end right after its wait does.
    /// </summary>
    private static IEnumerator WaitFor(Func<bool> condition)
    {
        yield return Wait.Until(condition);
    }
}
