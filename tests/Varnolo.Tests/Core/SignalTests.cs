using Varnolo.Core.Services;

namespace Varnolo.Tests.Core;

public class SignalTests
{
    private sealed class Call : Signal;

    private readonly SignalService _signals = new();
    private readonly List<string> _heard = [];

    [Fact]
    public void Mutators_change_a_signal_in_order_before_any_listener_gets_it()
    {
        Func<Call, Call> Add(string letter) => signal => new() { SourceView = signal.SourceView + letter };
        var a = Add("a");
        var b = Add("b");
        _signals.Subscribe<Call>(signal => _heard.Add(signal.SourceView!));
        foreach (var mutator in new[] { a, b, a }) _signals.SubscribeMutator(mutator);
        _signals.Emit(new Call());
        _signals.UnSubscribeMutator(a);
        _signals.Emit(new Call());
        Assert.Equal(["aba", "ba"], _heard);
    }

    [Fact]
    public void Listeners_are_called_once_for_each_subscription()
    {
        Action<Signal> any = _ => _heard.Add("any");
        Action<Call> once = null!;
        once = _ =>
        {
            _heard.Add("once");
            _signals.UnSubscribe(once);
        };
        _signals.Subscribe<Call>(any);
        _signals.Subscribe(once);
        _signals.Subscribe<Call>(any);
        _signals.Emit(new Call());
        _signals.UnSubscribe<Call>(any);
        _signals.Emit(new Call());
        _signals.Emit<Signal>(new Call());
        Assert.Equal(["any", "once", "any", "any"], _heard);
    }
}
