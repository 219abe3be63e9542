/*
 * Checks when promises deliver results and failures to their handlers, alone, in groups and when
 * made from tasks. Calls on a promise are queued, and the host's Step advances the frame in which
 * they are delivered. The handlers write to one shared list, so its content shows both what
 * arrived and in which order.
 */
using Stagix;
using Varnolo.Online.Promises;

namespace Varnolo.Tests.Online;

public sealed class PromiseTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _received = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_callback_added_late_still_receives_earlier_results_in_the_next_frame()
    {
        var promise = new Promise<string, int>();
        promise.Call("a", 1);
        promise.Call("b", 2);
        promise.Then((text, number) => _received.Add($"{text}{number}"));
        Assert.Empty(_received);
        _host.Step();
        Assert.Equal(["a1", "b2"], _received);
        // An instant promise is the exception: its handler runs during Then, without a further
        // step.
        Promise<string>.Instant("now").Then(_received.Add);
        Assert.Equal("now", _received[^1]);
    }

    [Fact]
    public void A_failed_promise_calls_the_matching_handler_or_logs_the_failure()
    {
        using var log = new ErrorLog();
        var inner = new Promise();
        var outer = new Promise();
        inner.Catch(text => _received.Add($"inner {text}"));
        outer.Catch("FULL", text => _received.Add($"outer {text}"));
        inner.CallException("FULL", "x");
        outer.Then(() => inner.CatchAndPassUp());
        outer.Call();
        _host.Step();
        inner.CallException("FULL", "x");
        inner.CallException("GONE");
        _host.Step();
        // Once inner passes its failures up, its own handler no longer runs. The second FULL
        // therefore reaches outer, and GONE, which matches no handler there, is logged as
        // uncaught.
        Assert.Equal(["inner FULL: x", "outer FULL: x"], _received);
        Assert.Contains("Uncaught Promise Fail: GONE", Assert.Single(log.Errors));
        Assert.Contains($"{nameof(PromiseTests)}.cs", log.Errors[0]);

        // Now each promise passes its failures to the other. CIRCLE must end as one more logged
        // error instead of going round forever.
        outer.CatchAndPass(inner);
        inner.CallException("CIRCLE");
        _host.Step();
        Assert.Equal(2, log.Errors.Count);
        Handler.InstantException<Promise>("EARLY").Catch("EARLY", _received.Add);
        _host.Step(2);
        Assert.Equal("EARLY: ", _received[^1]);

        // The result may arrive from another thread before the caller has attached its handlers.
        var late = new Promise();
        late.CallException("LATE");
        late.Catch("LATE", _received.Add);
        _host.Step(2);
        Assert.Equal("LATE: ", _received[^1]);
    }

    [Fact]
    public void A_promise_group_calls_back_when_complete_and_after_each_later_result()
    {
        var one = new Promise<string>();
        var two = new Promise<string>();
        var three = new Promise<string>();
        var group = ((Handler[])[one, two, three]).ToPromiseGroup();
        // Results are listed in the order in which the promises first delivered: c, a, b.
        // GetResult(one) then appends "a", giving "c a ba". A later "A" replaces the old value in
        // its place, giving "c A bA".
        group.Then(output => _received.Add(string.Join(' ', output.GetResults<string>()) + output.GetResult(one)));
        three.Call("c");
        one.Call("a");
        _host.Step();
        Assert.Empty(_received);
        two.Call("b");
        _host.Step();
        one.Call("A");
        _host.Step();
        Assert.Equal(["c a ba", "c A bA"], _received);
        group.Catch("BAD", _received.Add);
        two.CallException("BAD");
        _host.Step();
        Assert.Equal("BAD: ", _received[^1]);
        Assert.Throws<InvalidOperationException>(() => new PromiseGroup.Output().GetResult(one));
    }

    [Fact]
    public void A_task_that_fails_or_is_cancelled_fails_its_promise()
    {
        Task.FromResult("done").Then(_received.Add);
        // The handler is matched against the message of the inner exception, not "outside".
        Task.FromException(new InvalidOperationException("outside", new IOException("inside"))).ToPromise().Catch("inside", _ => _received.Add("failed"));
        Task.FromCanceled<string>(new(true)).Then(_received.Add).Catch(_ => _received.Add("cancelled"));
        // The three tasks may report in any order, so the test waits for all of them and compares
        // sorted texts.
        _host.Run(async () => { while (_received.Count < 3) await Task.Delay(1, TestContext.Current.CancellationToken); });
        Assert.Equal(["cancelled", "done", "failed"], _received.Order());
    }
}
