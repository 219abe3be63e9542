using Varnolo.Core.Services;

namespace Varnolo.Online.Kinnet;

/// <summary>The kinds of listeners. Each has a typed interface, which says whose news it wants.</summary>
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

/// <summary>Listeners of one kind, of which each hears only the news of its own types.</summary>
internal sealed class Listeners<TKind>(string owner) where TKind : class
{
    private readonly ListenerList<TKind> _listeners = new(owner);

    /// <summary>Also takes somebody who may be of this kind or not.</summary>
    public void AddOnce(object listener)
    {
        if (listener is TKind own) _listeners.AddOnce(own);
    }

    public void Remove(object listener)
    {
        if (listener is TKind own) _listeners.Remove(own);
    }

    public bool Has<TListener>() where TListener : TKind
    {
        foreach (var listener in _listeners.Current)
            if (listener is TListener) return true;
        return false;
    }

    public void Tell<TListener, TNews>(TNews news, Action<TListener, TNews> tell) where TListener : TKind =>
        _listeners.Tell((news, tell), static (listener, told) =>
        {
            if (listener is TListener own) told.tell(own, told.news);
        });
}
