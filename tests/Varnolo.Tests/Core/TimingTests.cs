using System.Collections;
using Stagix;
using Varnolo.Core.Timing;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Tests.Core;

public sealed class TimingTests : IDisposable
{
    private sealed class Anybody : Stagelet;

    private sealed class Asker : Stagelet
    {
        public List<long> FramesWaited { get; } = [];

        protected override void Update()
        {
            var asked = Stage.Clock.Frame;
            Timer.Run(() => FramesWaited.Add(Stage.Clock.Frame - asked));
        }
    }

    private readonly HeadlessHost _host = new();
    private readonly List<string> _done = [];

    public void Dispose() => _host.Dispose();

    /// <summary>Returns the seconds until the action runs, rounded to a tenth, or NaN if it doesn't.</summary>
    private double TimeUntilRun(Func<Action, string> schedule)
    {
        var ran = double.NaN;
        schedule(() => ran = _host.Stage.Clock.Time);
        var begun = _host.Stage.Clock.Time;
        _host.Run(4);
        return Math.Round(ran - begun, 1);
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
        // More actions at once than the game ever schedules.
        await Task.Run(() =>
        {
            Timer.SavedRun(() => throw new InvalidOperationException("on purpose"));
            for (var i = 0; i < 50; i++)
            {
                var name = $"{i}";
                Timer.SavedRun(() => { _done.Add(name); threads.Add(Environment.CurrentManagedThreadId); }, i % 2 * .5f);
            }
        }, TestContext.Current.CancellationToken);
        Assert.Empty(_done);

        _host.Step();
        Assert.Equal(25, _done.Count);
        _ = _host.Stage.Scenes.Unload(scene);
        _host.Run(1);
        Assert.Equal([.. Enumerable.Range(0, 50).OrderBy(i => i % 2).Select(i => $"{i}")], _done);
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
        var short_ = new Stagenode("short") { new Ticker(_done) };
        var long_ = new Stagenode("long") { new Ticker(_done) };
        _host.Stage.Scenes.Show("Test", short_, long_);
        Timer.AddUpdateListener(short_.Get<Ticker>()!);
        Timer.AddUpdateListener(long_.Get<Ticker>()!);
        _host.Step();
        short_.DestroyNow();
        _host.Step();
        Assert.Equal(["short", "long", "long"], _done);
    }

    [Fact]
    public void A_scheduled_action_never_runs_in_the_same_frame()
    {
        var asker = new Asker();
        _host.Stage.Scenes.Show("Test", new Stagenode { asker });
        _host.Step(3);
        Assert.Equal([1, 1], asker.FramesWaited);
    }

    [Fact]
    public void A_poll_calls_back_once_its_condition_holds_unless_it_is_stopped()
    {
        using var log = new ErrorLog();
        var ready = false;
        var own = new Poller.Caller();
        void Poll(string name, Poller.Caller? caller = null) => Poller.Poll(() => ready, () => _done.Add(name), caller);
        Poller.Poll(() => throw new InvalidOperationException("on purpose"), () => _done.Add("never"));
        Poll("frame");
        Poll("own", own);
        Poller.Poll(() => ready, () => _done.Add("second"), 1f);
        Poller.StopPoll(Poller.Poll(() => ready, () => _done.Add("stopped"), own));
        _host.Run(.9f);
        ready = true;
        _host.Step(2);
        Assert.Equal(["frame"], _done);
        _host.Run(.5f);
        Assert.Equal(["frame", "second"], _done);
        own.Call();
        own.Call();
        Assert.Equal(["frame", "second", "own"], _done);
        Assert.Single(log.Errors);
    }

    [Theory]
    [InlineData("ends", TaskStatus.RanToCompletion)]
    [InlineData("fails", TaskStatus.Canceled)]
    [InlineData("is cancelled", TaskStatus.Canceled)]
    [InlineData("loses its host", TaskStatus.Canceled)]
    public void A_task_for_a_routine_always_completes(string how, TaskStatus expected)
    {
        var host = new Anybody();
        _host.Stage.Scenes.Show("Test", new Stagenode { host });
        using var cancellation = new CancellationTokenSource();
        IEnumerator Steps()
        {
            yield return null;
            if (how == "fails") throw new InvalidOperationException("on purpose");
            while (how != "ends") yield return null;
        }
        Task? task = null;
        _host.Stage.MainThread.Post(() => task = host.RunAsTask(Steps(), cancellation.Token));
        _host.Step();
        Assert.False(task!.IsCompleted);
        if (how == "is cancelled") cancellation.Cancel();
        if (how == "loses its host") host.Node.Destroy();
        _host.Step(4);
        Assert.Equal(expected, task.Status);
    }
}
