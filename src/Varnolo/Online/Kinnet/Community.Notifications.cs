/*
 * Delivers the results of the community's requests to the listeners that were registered for them.
 * Most methods build the listener interface from their own type argument, so the compile-time type
 * at the call decides who is notified, and a house held in a variable of a base type reaches the
 * listeners for that base type. Rules differ: their caller only has base types, so the run-time
 * types of the house and the rule select the listeners. Requests call these methods once the
 * syncer has answered, and the house requests do so before they look for a rule to run.
 */
using System.Reflection;
using Varnolo.Core.Containers;

namespace Varnolo.Online.Kinnet;

/// <summary>Notifies the listeners. There is one list for each event, with the listeners for all types of houses or users.</summary>
public sealed partial class Community
{
    /// <summary>
    /// A list for a new event must also be added to AllListeners, because AddListener and
    /// RemoveListener only go through that array.
    /// </summary>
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

    /// <summary>The lists of listeners for all events except rules.</summary>
    private Listeners[] AllListeners =>
    [
        InitializedListeners, SelfListeners, UserRetreivedListeners, HouseCreateListeners, HouseJoinedListeners, HouseLeaveListeners,
        HouseRetrievedListeners, HousesRetrievedListeners, HouseUpdateListeners, HouseUserUpdateListeners, FailListeners,
    ];

    internal void ReportFail<T>(T fail) where T : Fail
    {
        // A failure that nobody listens for would otherwise go unnoticed, as the requests return
        // nothing to their callers.
        if (!FailListeners.Has<FailListener<T>>()) Log.Error($"Fail {fail} was not handled");
        FailListeners.Notify<FailListener<T>>(listener => listener.OnFail(fail));
    }

    /// <summary>
    /// SetSelf assigns Self first, so listeners already find the new user there. Storing a new
    /// player in Start doesn't come through here; that only leads to OnInitialized.
    /// </summary>
    internal void NotifySelfUpdated<T>(T user) => SelfListeners.Notify<SelfListener<T>>(listener => listener.OnSelfUpdated(user));

    internal void NotifyHouseJoined<T>(T house) => HouseJoinedListeners.Notify<HouseJoinedListener<T>>(listener => listener.OnHouseJoined(house));

    internal void NotifyHouseRetrieved<T>(T house) =>
        HouseRetrievedListeners.Notify<HouseRetrievedListener<T>>(listener => listener.OnHouseRetrieved(house));

    internal void NotifyHouseUpdated<T>(T house) => HouseUpdateListeners.Notify<HouseUpdateListener<T>>(listener => listener.OnHouseUpdate(house));

    /// <summary>
    /// GoLive sets IsLive before this call, so listeners can start requests from OnInitialized.
    /// </summary>
    private void NotifyInitialized() => InitializedListeners.Notify<InitializedListener>(static listener => listener.OnInitialized());

    private void NotifyHouseCreated<T>(T house) => HouseCreateListeners.Notify<HouseCreateListener<T>>(listener => listener.OnHouseCreate(house));

    private void NotifyHouseLeft<T>(T house) => HouseLeaveListeners.Notify<HouseLeaveListener<T>>(listener => listener.OnHouseLeave(house));

    /// <summary>
    /// All listeners receive the same list object, so a change that one makes to it is visible to
    /// the next.
    /// </summary>
    private void NotifyHousesRetrieved<T>(List<T> houses) =>
        HousesRetrievedListeners.Notify<HousesRetrievedListener<T>>(listener => listener.OnHousesRetrieved(houses));

    /// <summary>
    /// Both type arguments must match: a listener for the right house but another type of member
    /// data isn't notified.
    /// </summary>
    private void NotifyMemberUpdated<TUserData, THouse>(TUserData member, THouse house) =>
        HouseUserUpdateListeners.Notify<HouseUserUpdateListener<TUserData, THouse>>(listener => listener.OnHouseUserUpdate(member, house));

    private void NotifyRuleRun(ExtendedHouse house, House.Rule rule)
    {
        var houseType = house.GetType();
        var ruleType = rule.GetType();
        // The key must match exactly. For a Club, a listener registered with ExtendedHouse as its
        // house type isn't found, even though Club derives from it.
        if (!RuleListeners.ContainsKey((houseType, ruleType))) return;
        // The types are only known at run time, so the method has to be called by reflection.
        var onRuleRun = typeof(RuleListener<,>).MakeGenericType(houseType, ruleType).GetMethod(nameof(RuleListener<,>.OnRuleRun))!;
        // Loops over a copy, so that listeners can be added or removed during OnRuleRun. An
        // exception from a listener reaches the caller unwrapped and ends the loop, so the
        // remaining listeners aren't notified.
        foreach (var listener in RuleListeners[(houseType, ruleType)].ToArray())
            onRuleRun.Invoke(listener, BindingFlags.DoNotWrapExceptions, binder: null, [house, rule], culture: null);
    }
}
