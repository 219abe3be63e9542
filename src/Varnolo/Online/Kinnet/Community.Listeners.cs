using System.Reflection;
using Varnolo.Core.Containers;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// The community's events and their listeners. With the type argument of its interface, a listener chooses the type of house or user that it is notified
/// about: a <c>HouseLeaveListener&lt;Club&gt;</c> only learns when the player leaves a club.
/// <para>
/// There is one list of listeners for each event. The interfaces in <see cref="ListenerBaseInterface"/> have the same names but no type arguments, so that
/// listeners for all types fit into that list.
/// </para>
/// </summary>
public sealed partial class Community
{
    internal Listeners<InitializedListener> InitializedListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.SelfListener> SelfListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.UserRetreivedListener> UserRetreivedListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.HouseCreateListener> HouseCreateListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.HouseJoinedListener> HouseJoinedListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.HouseLeaveListener> HouseLeaveListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.HouseRetrievedListener> HouseRetrievedListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.HousesRetrievedListener> HousesRetrievedListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.HouseUpdateListener> HouseUpdateListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.HouseUserUpdateListener> HouseUserUpdateListeners { get; } = new(nameof(Community));
    internal Listeners<ListenerBaseInterface.FailListener> FailListeners { get; } = new(nameof(Community));

    /// <summary>The listeners for rules, by the exact types of the house and the rule.</summary>
    internal MultiDictionary<(Type House, Type Rule), ListenerBaseInterface.RuleListener> RuleListeners { get; } = [];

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

    /// <summary>The lists of listeners for all events except rules.</summary>
    private Listeners[] AllListeners =>
    [
        InitializedListeners, SelfListeners, UserRetreivedListeners, HouseCreateListeners, HouseJoinedListeners, HouseLeaveListeners,
        HouseRetrievedListeners, HousesRetrievedListeners, HouseUpdateListeners, HouseUserUpdateListeners, FailListeners,
    ];

    /// <summary>Adds the listener to the lists of all events whose interfaces it implements.</summary>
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

    internal void NotifyHouseJoined<T>(T house) => HouseJoinedListeners.Notify<HouseJoinedListener<T>>(listener => listener.OnHouseJoined(house));

    internal void NotifyHouseRetrieved<T>(T house) =>
        HouseRetrievedListeners.Notify<HouseRetrievedListener<T>>(listener => listener.OnHouseRetrieved(house));

    internal void NotifyHouseUpdated<T>(T house) => HouseUpdateListeners.Notify<HouseUpdateListener<T>>(listener => listener.OnHouseUpdate(house));

    internal void ReportFail<T>(T fail) where T : Fail
    {
        if (!FailListeners.Has<FailListener<T>>()) Log.Error($"Fail {fail} was not handled");
        FailListeners.Notify<FailListener<T>>(listener => listener.OnFail(fail));
    }

    private void NotifyRuleRun(ExtendedHouse house, House.Rule rule)
    {
        var houseType = house.GetType();
        var ruleType = rule.GetType();
        if (!RuleListeners.ContainsKey((houseType, ruleType))) return;
        // The types are only known at run time, so the method has to be called by reflection.
        var onRuleRun = typeof(RuleListener<,>).MakeGenericType(houseType, ruleType).GetMethod(nameof(RuleListener<,>.OnRuleRun))!;
        foreach (var listener in RuleListeners[(houseType, ruleType)].ToArray())
            onRuleRun.Invoke(listener, BindingFlags.DoNotWrapExceptions, binder: null, [house, rule], culture: null);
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
