namespace Varnolo.Online.Kinnet;

/// <summary>
/// The interfaces of listeners, one for each event. With its type arguments, a listener chooses the type of house or user that it is notified about: a
/// <c>HouseLeaveListener&lt;Club&gt;</c> only learns when the player leaves a club. Each interface has a base without type arguments in
/// <see cref="ListenerBaseInterface"/>, so that one list can contain the listeners for all types.
/// </summary>
public sealed partial class Community
{
    public interface InitializedListener : ListenerBaseInterface.Listener
    {
        void OnInitialized();
    }

    public interface SelfListener<TUser> : ListenerBaseInterface.SelfListener
    {
        void OnSelfUpdated(TUser user);
    }

    public interface UserRetreivedListener<TUser> : ListenerBaseInterface.UserRetreivedListener
    {
        void OnUserRetreived(TUser? user);
    }

    public interface HouseJoinedListener<THouse> : ListenerBaseInterface.HouseJoinedListener
    {
        void OnHouseJoined(THouse house);
    }

    public interface HouseCreateListener<THouse> : ListenerBaseInterface.HouseCreateListener
    {
        void OnHouseCreate(THouse house);
    }

    public interface HouseLeaveListener<THouse> : ListenerBaseInterface.HouseLeaveListener
    {
        void OnHouseLeave(THouse house);
    }

    public interface HouseRetrievedListener<THouse> : ListenerBaseInterface.HouseRetrievedListener
    {
        void OnHouseRetrieved(THouse house);
    }

    public interface HousesRetrievedListener<THouse> : ListenerBaseInterface.HousesRetrievedListener
    {
        void OnHousesRetrieved(List<THouse> houses);
    }

    public interface HouseUpdateListener<THouse> : ListenerBaseInterface.HouseUpdateListener
    {
        void OnHouseUpdate(THouse house);
    }

    public interface HouseUserUpdateListener<TUserData, THouse> : ListenerBaseInterface.HouseUserUpdateListener
    {
        void OnHouseUserUpdate(TUserData userData, THouse house);
    }

    public interface RuleListener<THouse, TRule> : ListenerBaseInterface.RuleListener
    {
        void OnRuleRun(THouse house, TRule rule);
    }

    public interface FailListener<TFail> : ListenerBaseInterface.FailListener
    {
        void OnFail(TFail fail);
    }

    /// <summary>Adds the listener for all events whose interfaces it implements.</summary>
    public void AddListener(ListenerBaseInterface.Listener listener)
    {
        foreach (var listeners in AllListeners) listeners.AddOnce(listener);
        if (FindRuleTypes(listener) is { } types) RuleListeners.AddUniqueTo(types, (ListenerBaseInterface.RuleListener)listener);
    }

    public void RemoveListener(ListenerBaseInterface.Listener listener)
    {
        foreach (var listeners in AllListeners) listeners.Remove(listener);
        if (FindRuleTypes(listener) is { } types) RuleListeners.RemoveFrom(types, (ListenerBaseInterface.RuleListener)listener);
    }

    /// <summary>Returns the type arguments of the <see cref="RuleListener{THouse, TRule}"/> that the object implements, or null if there is none.</summary>
    private static (Type House, Type Rule)? FindRuleTypes(object listener)
    {
        var ruleInterface = Array.Find(
            listener.GetType().GetInterfaces(), static type => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(RuleListener<,>));
        if (ruleInterface == null) return null;
        var types = ruleInterface.GetGenericArguments();
        return (House: types[0], Rule: types[1]);
    }
}
