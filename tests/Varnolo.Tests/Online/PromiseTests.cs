using Stagix;
using Varnolo.Online.Promises;

namespace Varnolo.Tests.Online;

public sealed class PromiseTests : IDisposable
{
    private readonly HeadlessHost _host = new();
    private readonly List<string> _heard = [];

    public void Dispose() => _host.Dispose();

    [Fact]
    public void A_callback_receives_every_call_in_a_later_frame()
    {
        var promise = new Promise<string, int>();
        promise.Call("a", 1);
        promise.Call("b", 2);
        promise.Then((text, number) => _heard.Add($"{text}{number}"));
        Assert.Empty(_heard);
        _host.Step();
        Assert.Equal(["a1", "b2"], _heard);
        Promise<string>.Instant("now").Then(_heard.Add);
        Assert.Equal("now", _heard[^1]);
    }

    [Fact]
    public void A_failure_reaches_the_matching_handler_or_is_logged()
    {
        using var log = new ErrorLog();
        var inner = new Promise();
        var outer = new Promise();
        inner.Catch(text => _heard.Add($"inner {text}"));
        outer.Catch("FULL", text => _heard.Add($"outer {text}"));
        inner.CallException("FULL", "x");
        outer.Then(() => inner.CatchAndPassUp());
        outer.Call();
        _host.Step();
        inner.CallException("FULL", "x");
        inner.CallException("GONE");
        _host.Step();
        Assert.Equal(["inner FULL: x", "outer FULL: x"], _heard);
        Assert.Contains("Uncaught Promise Fail: GONE", Assert.Single(log.Errors));
        Assert.Contains($"{nameof(PromiseTests)}.cs", log.Errors[0]);

        outer.CatchAndPass(inner);
        inner.CallException("CIRCLE");
        _host.Step();
        Assert.Equal(2, log.Errors.Count);
        Handler.InstantException<Promise>("EARLY").Catch("EARLY", _heard.Add);
        _host.Step(2);
        Assert.Equal("EARLY: ", _heard[^1]);

        // The result may arrive from another thread before the caller has attached its handlers.
        var late = new Promise();
        late.CallException("LATE");
        late.Catch("LATE", _heard.Add);
        _host.Step(2);
        Assert.Equal("LATE: ", _heard[^1]);
    }

    [Fact]
    public void A_group_calls_back_once_all_are_done_and_after_each_further_call()
    {
        var one = new Promise<string>();
        var two = new Promise<string>();
        var three = new Promise<string>();
        var group = ((Handler[])[one, two, three]).ToPromiseGroup();
        group.Then(output => _heard.Add(string.Join(' ', output.GetResults<string>()) + output.GetResult(one)));
        three.Call("c");
        one.Call("a");
        _host.Step();
        Assert.Empty(_heard);
        two.Call("b");
        _host.Step();
        one.Call("A");
        _host.Step();
        Assert.Equal(["c a ba", "c A bA"], _heard);
        group.Catch("BAD", _heard.Add);
        two.CallException("BAD");
        _host.Step();
        Assert.Equal("BAD: ", _heard[^1]);
        Assert.Throws<InvalidOperationException>(() => new PromiseGroup.Output().GetResult(one));
    }

    [Fact]
    public void A_task_that_fails_or_is_cancelled_fails_its_promise()
    {
        Task.FromResult("done").Then(_heard.Add);
        Task.FromException(new InvalidOperationException("outside", new IOException("inside"))).ToPromise().Catch("inside", _ => _heard.Add("failed"));
        Task.FromCanceled<string>(new(true)).Then(_heard.Add).Catch(_ => _heard.Add("cancelled"));
        _host.Run(async () => { while (_heard.Count < 3) await Task.Delay(1, TestContext.Current.CancellationToken); });
        Assert.Equal(["cancelled", "done", "failed"], _heard.Order());
    }
}
