using Stagix;
using Timer = Varnolo.Core.Timing.Timer;

namespace Varnolo.Ui.Toolkit;

/// <summary>
/// Represents something that takes time, such as an animation, a page change or a delay. The caller attaches the action that follows it, for example
/// <c>box.Play().Then(showPrize)</c>. The action never runs if the animated object is switched off meanwhile.
/// </summary>
public sealed partial class Callback
{
    private enum State
    {
        /// <summary>The animation, move or delay is in progress.</summary>
        Waiting,

        /// <summary>It has ended or was cut short. It is too late to attach actions: they never run.</summary>
        Over,

        /// <summary>There never was anything to wait for, so attached actions run immediately.</summary>
        Instant,
    }

    private State _state;
    private Action? _action, _onSettled;

    /// <summary>A callback for something that takes no time, such as an animation on a hidden node. Attached actions run immediately.</summary>
    public static Callback Instant => new() { _state = State.Instant };

    /// <summary>A callback for refused requests. Attached actions never run.</summary>
    public static Callback Null => new() { _state = State.Over };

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
        if (_state == State.Instant) Call();
        return Main;
    }

    /// <param name="condition">Evaluated when the callback is called. If it is false, the action doesn't run.</param>
    public Callback? Then(Func<bool> condition, Action action) => Then(() =>
    {
        if (condition()) action();
    });

    /// <summary>Runs clean-up code when the wait ends, even if the animation or move was cut short.</summary>
    internal void WhenSettled(Action action)
    {
        if (_state == State.Waiting) _onSettled += action;
        else action();
    }

    /// <summary>Runs the attached action and ends the wait. Called when the animation, move or delay has ended.</summary>
    public void Call()
    {
        _action.Raise(nameof(Callback));
        Settle();
    }

    /// <summary>Ends the wait without running the action, for example because the animation or move was cut short.</summary>
    internal void Settle()
    {
        if (_state == State.Waiting) _state = State.Over;
        var onSettled = _onSettled;
        _onSettled = null;
        onSettled.Raise(nameof(Callback));
    }
}
