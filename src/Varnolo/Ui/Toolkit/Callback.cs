using Stagix;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// Represents something that takes time, such as an animation, a page change or a delay. The caller attaches the next steps.
/// For example, <c>box.Play().At(0).Then(turnCard).Then(showPrize)</c> turns a card at the animation's first event, and shows a prize when the
/// animation ends. The steps never run if the animated object is switched off meanwhile.
/// </summary>
public sealed class Callback
{
    private Func<bool>? _condition;
    private Action? _action, _onSettled;
    private Dictionary<int, Callback>? _animationEventCalls;
    private Callback? _linkedCallback;
    private bool _isInstant, _isSettled;

    /// <summary>A callback for something that has already ended or can't run. Attached actions run immediately.</summary>
    public static Callback Instant
    {
        get
        {
            var callback = new Callback();
            callback.BecomeInstant();
            return callback;
        }
    }

    /// <summary>A callback for refused requests. Attached actions never run.</summary>
    public static Callback Null => new() { _isSettled = true };

    /// <summary>For the callback of an event: the callback of the whole animation.</summary>
    public Callback? Main { get; private set; }

    /// <summary>Returns a callback that is called after the given seconds of game time, in the next frame at the earliest.</summary>
    public static Callback After(float seconds)
    {
        var callback = new Callback();
        Timer.Run(callback.Call, seconds);
        return callback;
    }

    /// <summary>Sets the action to run when this callback is called. Returns <see cref="Main"/>, so that calls can be chained.</summary>
    public Callback? Then(Action action)
    {
        _action = action;
        if (_isInstant) Call();
        return Main;
    }

    /// <param name="condition">Evaluated when the callback is called. If it is false, the action doesn't run.</param>
    public Callback? Then(Func<bool> condition, Action action)
    {
        _condition = condition;
        return Then(action);
    }

    /// <summary>Returns a callback for one of the clip's events, which are numbered from 0.</summary>
    public Callback At(int animationEventIndex)
    {
        var eventCallback = new Callback();
        SetEventCallback(animationEventIndex, eventCallback);

        // An effect's callback is linked to that of the animation it plays, which calls the events.
        var animationCallback = this;
        while (animationCallback._linkedCallback is { } linkedCallback)
        {
            linkedCallback.SetEventCallback(animationEventIndex, eventCallback);
            animationCallback = linkedCallback;
        }
        eventCallback.Main = animationCallback;
        return eventCallback;
    }

    /// <summary>Runs the attached action, unless its condition is false.</summary>
    public void Call()
    {
        if (_action != null && _condition?.Invoke() != false) _action.Raise(nameof(Callback));
        Settle();
    }

    /// <summary>Makes <see cref="At"/> also listen to the events of <paramref name="callback"/>.</summary>
    public void LinkEventCalls(Callback callback) => _linkedCallback = callback;

    internal void CallEvent(int index) => _animationEventCalls?.GetValueOrDefault(index)?.Call();

    internal void BecomeInstant()
    {
        _isInstant = true;
        _isSettled = true;
    }

    /// <summary>Ends the wait without running the action, because the animation or move was cut short.</summary>
    internal void Settle()
    {
        _isSettled = true;
        var onSettled = _onSettled;
        _onSettled = null;
        onSettled.Raise(nameof(Callback));
    }

    /// <summary>Runs clean-up code when the wait ends, even if the animation or move was cut short.</summary>
    internal void WhenSettled(Action action)
    {
        if (_isSettled) action();
        else _onSettled += action;
    }

    private void SetEventCallback(int index, Callback callback)
    {
        _animationEventCalls ??= [];
        _animationEventCalls[index] = callback;
    }
}
