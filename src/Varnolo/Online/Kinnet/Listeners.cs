using Varnolo.Core.Services;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// An empty interface for each event, so that listeners for different types of houses can be in the same list. Listeners don't implement these
/// interfaces directly, but the generic ones derived from them. For example, <see cref="Community.HouseJoinedListener{THouse}"/> is a
/// <see cref="HouseJoinedListener"/> for one type of house.
/// </summary>
public static class ListenerBaseInterface
{
    public interface Listener;

    public interface SelfListener : Listener;

    public interface UserRetreivedListener : Listener;

    /// <summary>Not used.</summary>
    public interface HouseListener : Listener;

    public interface HouseJoinedListener : Listener;

    public interface HouseCreateListener : Listener;

    public interface HouseLeaveListener : Listener;

    public interface HouseRetrievedListener : Listener;

    public interface HousesRetrievedListener : Listener;

    public interface HouseUpdateListener : Listener;

    public interface HouseUserUpdateListener : Listener;

    public interface HouseFindListener : Listener;

    public interface RuleListener : Listener;

    public interface FailListener : Listener;
}

/// <summary>A list of listeners for one event. This base class is for code that works with the lists of all events.</summary>
internal abstract class Listeners
{
    /// <summary>Adds the object, unless it was already added or isn't a listener for this event.</summary>
    public abstract void AddOnce(object listener);

    public abstract void Remove(object listener);
}

/// <summary>A list of listeners for one event. Each of them can be for another type of house or user.</summary>
/// <typeparam name="TKind">The interface in <see cref="ListenerBaseInterface"/> for this event.</typeparam>
internal sealed class Listeners<TKind>(string owner) : Listeners where TKind : class
{
    private readonly ListenerList<TKind> _listeners = new(owner);

    public override void AddOnce(object listener)
    {
        if (listener is TKind typedListener) _listeners.AddOnce(typedListener);
    }

    public override void Remove(object listener)
    {
        if (listener is TKind typedListener) _listeners.Remove(typedListener);
    }

    /// <summary>Whether there is a listener with these type arguments, for example a <c>HouseJoinedListener&lt;Club&gt;</c>.</summary>
    public bool Has<TListener>() where TListener : TKind
    {
        foreach (var listener in _listeners.Current)
            if (listener is TListener) return true;
        return false;
    }

    /// <summary>Notifies only the listeners with these type arguments, for example each <c>HouseJoinedListener&lt;Club&gt;</c>.</summary>
    public void Notify<TListener>(Action<TListener> notify) where TListener : TKind => _listeners.Notify(listener =>
    {
        if (listener is TListener typedListener) notify(typedListener);
    });
}
