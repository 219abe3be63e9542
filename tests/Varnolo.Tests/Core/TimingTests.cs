/*
 * Tests how work is scheduled on the game's clock: delayed actions and update listeners of Timer,
 * conditions watched by Poller, and coroutines run as tasks. Time passes only when a test calls
 * Step or Run on the host, so the tests decide exactly what happens before and after a frame. The
 * test class owns the host and disposes it; callbacks record their calls in a shared list.
 */
using System.Collections;
using Stagix;
using Varnolo.Core.Timing;
using Varnolo.Debug.Essentials;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Tests.Core;

public sealed class TimingTests : IDisposable
{
    private sealed class EmptyStagelet : Stagelet;

    private sealed class Scheduler : Stagelet
    {
        public List<long> FramesWaited { get; } = [];

        protected override void Update()
        {
            // Remembers the frame of scheduling, so the action can record how many frames later it
            // ran.
            var scheduledFrame = Stage.Clock.Frame;
            Timer.Run(() => FramesWaited.Add(Stage.Clock.Frame - scheduledFrame));
        }
    }

    private readonly HeadlessHost _host = new();
    private readonly List<string> _calls = [];

    public void Dispose() => _host.Dispose();

    /// <summary>Returns the seconds until the action runs, rounded to a tenth, or NaN if it doesn't.</summary>
    private double TimeUntilRun(Func<Action, string> schedule)
    {
        // Stays NaN if the action never runs, and NaN minus the start time is NaN again. The four
        // seconds of running exceed the longest expected delay of three.
        var runTime = double.NaN;
        schedule(() => runTime = _host.Stage.Clock.Time);
        var startTime = _host.Stage.Clock.Time;
        _host.Run(4);
        return Math.Round(runTime - startTime, 1);
    }

    [Fact]
    public void A_delayed_action_can_be_extended_and_aborted()
    {
        Assert.Equal(2, TimeUntilRun(action => Timer.Run(action, 2)));
        Assert.Equal(3, TimeUntilRun(action =>
        {
            var id = Timer.Run(action, 2);
            Timer.Extend(id, 1);
            return id;
        }));
        Assert.Equal(double.NaN, TimeUntilRun(action =>
        {
            var id = Timer.Run(action, 2);
            Timer.Abort(id);
            return id;
        }));
    }

    [Fact]
    public async Task Actions_from_any_thread_run_on_the_main_thread_in_order()
    {
        using var log = new ErrorLog();
        var scene = _host.Stage.Scenes.Show("Short", new Stagenode());
        var threads = new HashSet<int>();
        // Schedule more actions at once than the game ever does.
        await Task.Run(() =>
        {
            // Comes first in the queue to show that a failing action is logged and the ones behind
            // it still run.
            Timer.SavedRun(() => throw new InvalidOperationException("on purpose"));
            for (var i = 0; i < 50; i++)
            {
                var name = $"{i}";
                // Even numbers have no delay and odd ones wait half a second, which makes 25 of
                // each. The list and the set need no lock, because these actions run on the main
                // thread.
                Timer.SavedRun(() => { _calls.Add(name); threads.Add(Environment.CurrentManagedThreadId); }, i % 2 * .5f);
            }
        }, TestContext.Current.CancellationToken);
        Assert.Empty(_calls);

        _host.Step();
        Assert.Equal(25, _calls.Count);
        // Saved actions must survive the end of the scene that was open when they were scheduled.
        _ = _host.Stage.Scenes.Unload(scene);
        _host.Run(1);
        // OrderBy is stable, so this expects the even numbers and then the odd ones, both in the
        // order of scheduling.
        Assert.Equal([.. Enumerable.Range(0, 50).OrderBy(i => i % 2).Select(i => $"{i}")], _calls);
        Assert.Equal([Environment.CurrentManagedThreadId], threads);
        Assert.Single(log.Errors);
    }

    private sealed class Ticker(List<string> ticks) : Stagelet, Timer.UpdateListener
    {
        public void OnUpdate() => ticks.Add(Node.Name);
    }

    [Fact]
    public void Destroyed_listeners_are_no_longer_updated()
    {
        var shortLived = new Stagenode("short") { new Ticker(_calls) };
        var longLived = new Stagenode("long") { new Ticker(_calls) };
        _host.Stage.Scenes.Show("Test", shortLived, longLived);
        Timer.AddUpdateListener(shortLived.Get<Ticker>()!);
        Timer.AddUpdateListener(longLived.Get<Ticker>()!);
        _host.Step();
        // The listener is never removed from Timer; destroying its node has to be enough.
        shortLived.DestroyNow();
        _host.Step();
        Assert.Equal(["short", "long", "long"], _calls);
    }

    [Fact]
    public void A_scheduled_action_never_runs_in_the_same_frame()
    {
        var scheduler = new Scheduler();
        _host.Stage.Scenes.Show("Test", new Stagenode { scheduler });
        _host.Step(3);
        // Three updates schedule three actions, but the last would run in a fourth frame, so two
        // waits of one frame are recorded.
        Assert.Equal([1, 1], scheduler.FramesWaited);
    }

    [Fact]
    public void A_poll_calls_back_once_its_condition_holds_unless_it_is_stopped()
    {
        using var log = new ErrorLog();
        var ready = false;
        var manualCaller = new Poller.Caller();
        void Poll(string name, Poller.Caller? caller = null) => Poller.Poll(() => ready, () => _calls.Add(name), caller);
        // The condition throws on its first check. A single logged error after many frames shows
        // that the poll is then dropped.
        Poller.Poll(() => throw new InvalidOperationException("on purpose"), () => _calls.Add("never"));
        Poll("frame");
        Poll("manual", manualCaller);
        Poller.Poll(() => ready, () => _calls.Add("second"), 1f);
        // Stopped at once, so the manual calls below must not trigger it although it shares their
        // caller.
        Poller.StopPoll(Poller.Poll(() => ready, () => _calls.Add("stopped"), manualCaller));
        // Ends just before the first check of the poll with a one-second interval. That poll
        // therefore misses the two frames after ready is set and reacts only in the next half
        // second.
        _host.Run(.9f);
        ready = true;
        _host.Step(2);
        Assert.Equal(["frame"], _calls);
        _host.Run(.5f);
        Assert.Equal(["frame", "second"], _calls);
        manualCaller.Call();
        // The poll ended with its first callback, so the second call adds nothing.
        manualCaller.Call();
        Assert.Equal(["frame", "second", "manual"], _calls);
        Assert.Single(log.Errors);
    }

    /// <summary>
    /// A coroutine that throws ends its task as cancelled, not faulted, just like one that is
    /// stopped from outside.
    /// </summary>
    [Theory]
    [InlineData("ends", TaskStatus.RanToCompletion)]
    [InlineData("fails", TaskStatus.Canceled)]
    [InlineData("is cancelled", TaskStatus.Canceled)]
    [InlineData("loses its host", TaskStatus.Canceled)]
    public void A_task_for_a_coroutine_always_completes(string ending, TaskStatus expected)
    {
        var host = new EmptyStagelet();
        _host.Stage.Scenes.Show("Test", new Stagenode { host });
        using var cancellation = new CancellationTokenSource();
        IEnumerator Steps()
        {
            // Waits a frame, so the task is still open when the test checks it and then picks the
            // ending.
            yield return null;
            if (ending == "fails") throw new InvalidOperationException("on purpose");
            while (ending != "ends") yield return null;
        }
        Task? task = null;
        // Starts the coroutine from within the next frame, so task is null until the host has
        // stepped.
        _host.Stage.MainThread.Post(() => task = host.RunAsTask(Steps(), cancellation.Token));
        _host.Step();
        Assert.False(task!.IsCompleted);
        if (ending == "is cancelled") cancellation.Cancel();
        if (ending == "loses its host") host.Node.Destroy();
        _host.Step(4);
        Assert.Equal(expected, task.Status);
    }
}
