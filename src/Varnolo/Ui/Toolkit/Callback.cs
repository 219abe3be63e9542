using Stagix;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// The handle of something that takes its time: a motion, a change of pages, a wait. Whoever began it hangs what comes
/// next on it: <c>box.Play().At(0).Then(turnCard).Then(showPrize)</c>. A handle whose object is switched off stays silent.
/// </summary>
public sealed class Callback
{
    private Func<bool>? _condition;
    private Action? _action, _settled;
    private Dictionary<int, Callback>? _animationEventCalls;
    private Callback? _linkedCallback;
    private bool _isInstant, _isSettled;

    /// <summary>For what has ended already, or cannot run: what is hung on it happens at once.</summary>
    public static Callback Instant
    {
        get
        {
            var callback = new Callback();
            callback.BecomeInstant();
            return callback;
        }
    }

    /// <summary>For what was refused: it never fires.</summary>
    public static Callback Null => new() { _isSettled = true };

    /// <summary>The handle from which this one was made by <see cref="At"/>.</summary>
    public Callback? Main { get; private set; }

    /// <summary>Fires after some seconds of game time, at the earliest in the next frame.</summary>
    public static Callback After(float seconds)
    {
        var callback = new Callback();
        Timer.Run(callback.Call, seconds);
        return callback;
    }

    /// <summary>Sets what happens at the end. Answers the handle that this one belongs to, so that a chain can go on there.</summary>
    public Callback? Then(Action action)
    {
        _action = action;
        if (_isInstant) Call();
        return Main;
    }

    /// <param name="condition">Asked when the handle fires.</param>
    public Callback? Then(Func<bool> condition, Action action)
    {
        _condition = condition;
        return Then(action);
    }

    /// <summary>A handle for one of the numbered events on the way.</summary>
    public Callback At(int animationEventIndex)
    {
        var child = new Callback();
        for (var callback = this; callback != null; callback = callback._linkedCallback)
        {
            child.Main = callback;
            (callback._animationEventCalls ??= [])[animationEventIndex] = child;
        }
        return child;
    }

    public void Call()
    {
        if (_action != null && _condition?.Invoke() != false) _action.Tell(nameof(Callback));
        Settle();
    }

    /// <summary>From now on, events that are hung on this handle are those of another one.</summary>
    public void LinkEventCalls(Callback callback) => _linkedCallback = callback;

    internal void CallEvent(int index) => _animationEventCalls?.GetValueOrDefault(index)?.Call();

    internal void BecomeInstant() => _isInstant = _isSettled = true;

    /// <summary>Ends the wait without firing, because what it stood for was cut short.</summary>
    internal void Settle()
    {
        _isSettled = true;
        var settled = _settled;
        _settled = null;
        settled.Tell(nameof(Callback));
    }

    /// <summary>For what must be tidied up however it ends, also when the handle stays silent.</summary>
    internal void WhenSettled(Action action)
    {
        if (_isSettled) action();
        else _settled += action;
    }
}
