/*
 * Checks how the time service moves through a list of time servers and when it adjusts its time.
 * The clock stands still at the Unix epoch, so the service's time shows nothing but the offset it
 * has learned. The servers fail a set number of times and then answer 30 seconds past the epoch.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Tests.Online;

public class TimeTests
{
    /// <summary>A clock that stands still. Short delays end immediately, and timeouts of more than two seconds never expire.</summary>
    private sealed class FastClock : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch;

        public override ITimer CreateTimer(TimerCallback callback, object? state, TimeSpan dueTime, TimeSpan period) =>
            base.CreateTimer(callback, state, dueTime > TimeSpan.FromSeconds(2) ? Timeout.InfiniteTimeSpan : TimeSpan.Zero, period);
    }

    /// <summary>Time servers that don't respond to the first few requests.</summary>
    private sealed class Servers() : BaseService(autoInitialize: false), INetworkTime
    {
        IReadOnlyList<string> INetworkTime.Servers { get; } = ["a", "b", "c", "d"];

        public List<string> Asked { get; } = [];
        public int FailuresLeft { get; set; }

        public Task<DateTime> Ask(string server)
        {
            Asked.Add(server);
            // Counts down with each request. Starting from 5, the first five fail and the sixth
            // succeeds.
            return FailuresLeft-- > 0 ? Task.FromException<DateTime>(new IOException("on purpose")) : Task.FromResult(DateTime.UnixEpoch.AddSeconds(30));
        }

        protected override Task OnInitialize() => Task.CompletedTask;
    }

    [Fact]
    public void Time_servers_are_tried_in_turn_and_failures_do_not_change_the_time()
    {
        using var host = new HeadlessHost();
        using var cloud = new EmbeddedCloud(null, null);
        var servers = new Servers { FailuresLeft = 5 };
        var time = new TimeService(new FastClock());
        var registry = new ServiceRegistry();
        registry.RegisterService<IStagixHooksProvider>(new StagixHooksService());
        registry.RegisterService<INetworkTime>(servers);
        registry.RegisterService<ICloud>(cloud);
        registry.RegisterService(time);
        registry.ResolveServiceDependencies(null);

        // The real delay of 100 ms gives synchronization that is still running time to finish
        // before the asserts.
        void SyncTime() => host.Run(async () =>
        {
            await time.GetIsConnectedAsync(trySyncTime: true);
            await Task.Delay(100, TestContext.Current.CancellationToken);
        });
        SyncTime();
        // The first sync goes through all four servers and starts over at "a", using up the five
        // failures. The time stays at the epoch, and failing time servers don't count as a lost
        // connection.
        Assert.Equal(["a", "b", "c", "d", "a"], servers.Asked);
        Assert.Equal(DateTime.UnixEpoch, time.GetOffsetUtcDateTime());
        Assert.True(time.GetCurrentConnectedStatus());
        SyncTime();
        Assert.Equal(DateTime.UnixEpoch.AddSeconds(30), time.GetOffsetUtcDateTime());
    }
}
