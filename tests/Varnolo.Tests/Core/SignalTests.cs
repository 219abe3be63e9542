/*
 * Checks the order and number of calls SignalService makes when a signal passes its mutators and
 * then its listeners, which the tests record in a shared list.
 */
using Varnolo.Core.Services;

namespace Varnolo.Tests.Core;

public class SignalTests
{
    private sealed class TestSignal : Signal;

    private readonly SignalService _signals = new();
    private readonly List<string> _received = [];

    [Fact]
    public void Mutators_change_a_signal_in_order_before_any_listener_gets_it()
    {
        Func<TestSignal, TestSignal> Add(string letter) => signal => new() { SourceView = signal.SourceView + letter };
        var a = Add("a");
        var b = Add("b");
        _signals.Subscribe<TestSignal>(signal => _received.Add(signal.SourceView!));
        foreach (var mutator in new[] { a, b, a }) _signals.SubscribeMutator(mutator);
        _signals.Emit(new TestSignal());
        // Removes the first of the two equal mutators; removing the last would give "ab" instead
        // of "ba".
        _signals.UnSubscribeMutator(a);
        _signals.Emit(new TestSignal());
        Assert.Equal(["aba", "ba"], _received);
    }

    [Fact]
    public void Listeners_are_called_once_for_each_subscription()
    {
        Action<Signal> any = _ => _received.Add("any");
        Action<TestSignal> once = null!;
        once = _ =>
        {
            _received.Add("once");
            // Unsubscribes during the emit, which must not skip the listener after it.
            _signals.UnSubscribe(once);
        };
        _signals.Subscribe<TestSignal>(any);
        _signals.Subscribe(once);
        _signals.Subscribe<TestSignal>(any);
        _signals.Emit(new TestSignal());
        _signals.UnSubscribe<TestSignal>(any);
        _signals.Emit(new TestSignal());
        // Listeners are found by the type argument, not the object's own type, so this call
        // reaches none of them.
        _signals.Emit<Signal>(new TestSignal());
        Assert.Equal(["any", "once", "any", "any"], _received);
    }
}
