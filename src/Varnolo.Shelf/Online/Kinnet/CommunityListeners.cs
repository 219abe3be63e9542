/*
 * Adds and removes community listeners one event at a time, by going directly to the community's
 * list for that event. Most pairs name a fixed list property, so the method called decides which
 * event is meant, whatever else the listener implements. Rule listeners differ: they share one
 * collection, which is divided by a key of two types. The class has no state of its own, and each
 * removal must use the same list, or the same key, as the addition.
 */
namespace Varnolo.Online.Kinnet;

/// <summary>
/// One pair of methods for each event, to add and remove a listener for this event only. <see cref="Community.AddListener"/> adds a listener for all events
/// whose interfaces it implements instead. "Retreived" in names means "retrieved".
/// </summary>
internal static class CommunityListeners
{
    extension(Community community)
    {
        // Both methods of a pair must name the same list. The compiler doesn't tie them together,
        // so check both when you copy a pair for a new event.
        public void AddInitializedListener(Community.InitializedListener listener) => community.InitializedListeners.AddOnce(listener);
        public void RemoveInitializedListener(Community.InitializedListener listener) => community.InitializedListeners.Remove(listener);

        public void AddSelfListener(ListenerBaseInterface.SelfListener listener) => community.SelfListeners.AddOnce(listener);
        public void RemoveSelfListener(ListenerBaseInterface.SelfListener listener) => community.SelfListeners.Remove(listener);

        public void AddUserRetreivedListener(ListenerBaseInterface.UserRetreivedListener listener) => community.UserRetreivedListeners.AddOnce(listener);
        public void RemoveUserRetreivedListener(ListenerBaseInterface.UserRetreivedListener listener) => community.UserRetreivedListeners.Remove(listener);

        public void AddHouseJoinedListener(ListenerBaseInterface.HouseJoinedListener listener) => community.HouseJoinedListeners.AddOnce(listener);
        public void RemoveHouseJoinedListener(ListenerBaseInterface.HouseJoinedListener listener) => community.HouseJoinedListeners.Remove(listener);

        public void AddHouseCreateListener(ListenerBaseInterface.HouseCreateListener listener) => community.HouseCreateListeners.AddOnce(listener);
        public void RemoveHouseCreateListener(ListenerBaseInterface.HouseCreateListener listener) => community.HouseCreateListeners.Remove(listener);

        public void AddHouseLeaveListener(ListenerBaseInterface.HouseLeaveListener listener) => community.HouseLeaveListeners.AddOnce(listener);
        public void RemoveHouseLeaveListener(ListenerBaseInterface.HouseLeaveListener listener) => community.HouseLeaveListeners.Remove(listener);

        // Concerns HouseRetrievedListeners; the plural pair below uses the separate
        // HousesRetrievedListeners, with its own interface.
        public void AddHouseRetrievedListener(ListenerBaseInterface.HouseRetrievedListener listener) => community.HouseRetrievedListeners.AddOnce(listener);
        public void RemoveHouseRetrievedListener(ListenerBaseInterface.HouseRetrievedListener listener) => community.HouseRetrievedListeners.Remove(listener);

        public void AddHousesRetrievedListener(ListenerBaseInterface.HousesRetrievedListener listener) => community.HousesRetrievedListeners.AddOnce(listener);
        public void RemoveHousesRetrievedListener(ListenerBaseInterface.HousesRetrievedListener listener) =>
            community.HousesRetrievedListeners.Remove(listener);

        public void AddHouseUpdateListener(ListenerBaseInterface.HouseUpdateListener listener) => community.HouseUpdateListeners.AddOnce(listener);
        public void RemoveHouseUpdateListener(ListenerBaseInterface.HouseUpdateListener listener) => community.HouseUpdateListeners.Remove(listener);

        public void AddHouseUserUpdateListener(ListenerBaseInterface.HouseUserUpdateListener listener) => community.HouseUserUpdateListeners.AddOnce(listener);
        public void RemoveHouseUserUpdateListener(ListenerBaseInterface.HouseUserUpdateListener listener) =>
            community.HouseUserUpdateListeners.Remove(listener);

        public void AddFailListener(ListenerBaseInterface.FailListener listener) => community.FailListeners.AddOnce(listener);
        public void RemoveFailListener(ListenerBaseInterface.FailListener listener) => community.FailListeners.Remove(listener);

        // The key is made of the type arguments, in order. For a RuleListener<A, int>, it is
        // (typeof(A), typeof(int)), which differs from the key for (A, long) or (int, A). A class
        // that implements this interface for several type pairs needs explicit type arguments, and
        // one call for each pair.
        public void AddRuleListener<T, V>(Community.RuleListener<T, V> listener) => community.RuleListeners.AddUniqueTo((typeof(T), typeof(V)), listener);
        // Builds the key anew from T and V. Type pairs compare by value, so it equals the key used
        // when adding, provided that both type arguments are the same as then.
        public void RemoveRuleListener<T, V>(Community.RuleListener<T, V> listener) => community.RuleListeners.RemoveFrom((typeof(T), typeof(V)), listener);
    }
}
