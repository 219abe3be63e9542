using System.Reflection;
using Varnolo.Core.Containers;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// The community's events and their listeners. Each event has a generic interface, so that a listener can ask for one type of house or user. The interface's
/// base without type arguments tells which event it belongs to.
/// </summary>
public sealed partial class Community
{
    private readonly Listeners<InitializedListener> _initialized = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.SelfListener> _self = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.UserRetreivedListener> _userRetreived = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.HouseJoinedListener> _houseJoined = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.HouseCreateListener> _houseCreate = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.HouseLeaveListener> _houseLeave = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.HouseRetrievedListener> _houseRetrieved = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.HousesRetrievedListener> _housesRetrieved = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.HouseUpdateListener> _houseUpdate = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.HouseUserUpdateListener> _houseUserUpdate = new(nameof(Community));
    private readonly Listeners<ListenerBaseInterface.FailListener> _fail = new(nameof(Community));

    /// <summary>The rule listeners, by the exact types of the house and the rule.</summary>
    private readonly MultiDictionary<(Type House, Type Rule), ListenerBaseInterface.RuleListener> _rules = [];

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
        [_initialized, _self, _userRetreived, _houseCreate, _houseJoined, _houseLeave, _houseRetrieved, _housesRetrieved, _houseUpdate, _houseUserUpdate, _fail];

    /// <summary>Adds the listener to all events that it implements.</summary>
    public void AddListener(ListenerBaseInterface.Listener listener)
    {
        foreach (var listeners in AllListeners) listeners.AddOnce(listener);
        if (FindRuleInterface(listener)?.GetGenericArguments() is [var houseType, var ruleType])
            _rules.AddUniqueTo((houseType, ruleType), (ListenerBaseInterface.RuleListener)listener);
    }

    public void RemoveListener(ListenerBaseInterface.Listener listener)
    {
        foreach (var listeners in AllListeners) listeners.Remove(listener);
        if (FindRuleInterface(listener)?.GetGenericArguments() is [var houseType, var ruleType])
            _rules.RemoveFrom((houseType, ruleType), (ListenerBaseInterface.RuleListener)listener);
    }

    /// <summary>Returns the listeners for one event, for callers that don't want a listener to be notified about all events that it implements.</summary>
    internal Listeners<TKind> GetListeners<TKind>() where TKind : class => AllListeners.OfType<Listeners<TKind>>().Single();

    public void AddRuleListener<T, V>(RuleListener<T, V> listener) => _rules.AddUniqueTo((typeof(T), typeof(V)), listener);

    public void RemoveRuleListener<T, V>(RuleListener<T, V> listener) => _rules.RemoveFrom((typeof(T), typeof(V)), listener);

    internal void TriggerHouseJoined<T>(T house) =>
        _houseJoined.Notify<HouseJoinedListener<T>>(listener => listener.OnHouseJoined(house));

    internal void TriggerFail<T>(T fail) where T : Fail
    {
        if (!_fail.Has<FailListener<T>>()) Log.Error($"Fail {fail} was not handled");
        _fail.Notify<FailListener<T>>(listener => listener.OnFail(fail));
    }

    private void TriggerHouseUserUpdate<TUserData, THouse>(TUserData userData, THouse house) =>
        _houseUserUpdate.Notify<HouseUserUpdateListener<TUserData, THouse>>(listener => listener.OnHouseUserUpdate(userData, house));

    private void TriggerHouseUpdate<T>(T house) =>
        _houseUpdate.Notify<HouseUpdateListener<T>>(listener => listener.OnHouseUpdate(house));

    private void TriggerHouseRetrieved<T>(T house) =>
        _houseRetrieved.Notify<HouseRetrievedListener<T>>(listener => listener.OnHouseRetrieved(house));

    private void TriggerSelf<T>(T user) => _self.Notify<SelfListener<T>>(listener => listener.OnSelfUpdated(user));

    private void TriggerRuleRun(ExtendedHouse house, House.Rule rule)
    {
        var houseType = house.GetType();
        var ruleType = rule.GetType();
        // The types are only known at run time, so the method has to be called by reflection.
        var onRuleRun = typeof(RuleListener<,>).MakeGenericType(houseType, ruleType).GetMethod(nameof(RuleListener<,>.OnRuleRun))!;
        foreach (var listener in _rules[(houseType, ruleType)].ToArray())
            onRuleRun.Invoke(listener, BindingFlags.DoNotWrapExceptions, binder: null, [house, rule], culture: null);
    }

    private static Type? FindRuleInterface(object listener) =>
        Array.Find(listener.GetType().GetInterfaces(), static kind => kind.IsGenericType && kind.GetGenericTypeDefinition() == typeof(RuleListener<,>));
}
