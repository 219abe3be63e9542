using Varnolo.Core.Services;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// The kinds of listeners. Each has a generic interface, whose type arguments select the events that it receives. For example,
/// <see cref="Community.HouseJoinedListener{THouse}"/> is a <see cref="HouseJoinedListener"/> for one type of house.
/// </summary>
public static class ListenerBaseInterface
{
    public interface Listener;

    public interface SelfListener : Listener;

    public interface UserRetreivedListener : Listener;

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

/// <summary>The base class of <see cref="Listeners{TKind}"/>, for code that doesn't know the kind.</summary>
internal abstract class Listeners
{
    /// <summary>Adds the object, unless it was already added or isn't a listener of this kind.</summary>
    public abstract void AddOnce(object listener);

    public abstract void Remove(object listener);
}

/// <typeparam name="TKind">One of the kinds in <see cref="ListenerBaseInterface"/>.</typeparam>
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

    public bool Has<TListener>() where TListener : TKind
    {
        foreach (var listener in _listeners.Current)
            if (listener is TListener) return true;
        return false;
    }

    /// <summary>Notifies the listeners that implement the generic interface with these type arguments.</summary>
    public void Notify<TListener>(Action<TListener> notify) where TListener : TKind => _listeners.Notify(listener =>
    {
        if (listener is TListener typedListener) notify(typedListener);
    });
}
