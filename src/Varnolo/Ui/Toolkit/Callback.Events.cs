namespace Varnolo.Ui.Toolkit;

/// <summary>
/// The events within an animation. For example, <c>box.Play().At(0).Then(turnCard).Then(showPrize)</c> turns a card at the animation's first event, and shows a
/// prize when the animation ends.
/// </summary>
public sealed partial class Callback
{
    private Dictionary<int, Callback>? _eventCallbacks;
    private Callback? _linkedCallback;

    /// <summary>For the callback of an event: the callback of the whole animation.</summary>
    public Callback? Main { get; private set; }

    /// <summary>Returns a callback for one of the clip's events, which are numbered from 0.</summary>
    public Callback At(int animationEventIndex)
    {
        var eventCallback = new Callback();
        Register(eventCallback, animationEventIndex);
        return eventCallback;
    }

    /// <summary>Makes <see cref="At"/> also listen to the events of <paramref name="callback"/>.</summary>
    public void LinkEventCalls(Callback callback) => _linkedCallback = callback;

    /// <summary>Called when the animation has reached an event.</summary>
    internal void CallEvent(int index) => _eventCallbacks?.GetValueOrDefault(index)?.Call();

    private void Register(Callback eventCallback, int index)
    {
        _eventCallbacks ??= [];
        _eventCallbacks[index] = eventCallback;
        // An effect's callback is linked to that of the animation it plays, which is the one that is called at events.
        if (_linkedCallback != null) _linkedCallback.Register(eventCallback, index);
        else eventCallback.Main = this;
    }
}
