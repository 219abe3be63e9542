/*
 * Registers a listener for one kind of community event at a time. The public methods hold no
 * logic: each passes its listener to the private Add or Remove, and the declared parameter type
 * becomes TKind, which selects the listener list through GetListeners. The lists belong to the
 * community, and this class stores nothing, so a listener has to be removed from the same
 * community, through the method that matches the one that added it.
 */
namespace Varnolo.Online.Kinnet;

/// <summary>
/// Adds and removes listeners for a single event of the community. <see cref="Community.AddListener"/> adds a listener to all events that it implements.
/// </summary>
internal static class CommunityEvents
{
    extension(Community community)
    {
        // The compiler infers TKind from the parameter's declared type, here
        // Community.InitializedListener, and not from the object's runtime class. Changing a
        // parameter type therefore changes which list is used.
        public void AddInitializedListener(Community.InitializedListener listener) => Add(community, listener);

        public void RemoveInitializedListener(Community.InitializedListener listener) => Remove(community, listener);

        public void AddSelfListener(ListenerBaseInterface.SelfListener listener) => Add(community, listener);

        public void RemoveSelfListener(ListenerBaseInterface.SelfListener listener) => Remove(community, listener);

        public void AddUserRetreivedListener(ListenerBaseInterface.UserRetreivedListener listener) => Add(community, listener);

        public void RemoveUserRetreivedListener(ListenerBaseInterface.UserRetreivedListener listener) => Remove(community, listener);

        public void AddHouseJoinedListener(ListenerBaseInterface.HouseJoinedListener listener) => Add(community, listener);

        public void RemoveHouseJoinedListener(ListenerBaseInterface.HouseJoinedListener listener) => Remove(community, listener);

        public void AddHouseCreateListener(ListenerBaseInterface.HouseCreateListener listener) => Add(community, listener);

        public void RemoveHouseCreateListener(ListenerBaseInterface.HouseCreateListener listener) => Remove(community, listener);

        public void AddHouseLeaveListener(ListenerBaseInterface.HouseLeaveListener listener) => Add(community, listener);

        public void RemoveHouseLeaveListener(ListenerBaseInterface.HouseLeaveListener listener) => Remove(community, listener);

        // Differs by one letter from the Houses pair below, which has another interface and so
        // another TKind.
        public void AddHouseRetrievedListener(ListenerBaseInterface.HouseRetrievedListener listener) => Add(community, listener);

        public void RemoveHouseRetrievedListener(ListenerBaseInterface.HouseRetrievedListener listener) => Remove(community, listener);

        public void AddHousesRetrievedListener(ListenerBaseInterface.HousesRetrievedListener listener) => Add(community, listener);

        public void RemoveHousesRetrievedListener(ListenerBaseInterface.HousesRetrievedListener listener) => Remove(community, listener);

        public void AddHouseUpdateListener(ListenerBaseInterface.HouseUpdateListener listener) => Add(community, listener);

        public void RemoveHouseUpdateListener(ListenerBaseInterface.HouseUpdateListener listener) => Remove(community, listener);

        public void AddHouseUserUpdateListener(ListenerBaseInterface.HouseUserUpdateListener listener) => Add(community, listener);

        public void RemoveHouseUserUpdateListener(ListenerBaseInterface.HouseUserUpdateListener listener) => Remove(community, listener);

        public void AddFailListener(ListenerBaseInterface.FailListener listener) => Add(community, listener);

        public void RemoveFailListener(ListenerBaseInterface.FailListener listener) => Remove(community, listener);
    }

    /// <summary>
    /// An object that implements both SelfListener and FailListener, passed to AddSelfListener, is
    /// added with TKind = SelfListener; it needs a second call for FailListener.
    /// </summary>
    private static void Add<TKind>(Community community, TKind listener) where TKind : class => community.GetListeners<TKind>().AddOnce(listener);

    /// <summary>
    /// Has to resolve the same TKind as Add did, or it looks in a different list.
    /// </summary>
    private static void Remove<TKind>(Community community, TKind listener) where TKind : class => community.GetListeners<TKind>().Remove(listener);
}
