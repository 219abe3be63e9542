/*
 * Maps old names for the cloud, the community, its houses and the stored field names to current
 * members. The retrieval names on Community return nothing, and its Add and Remove pairs manage
 * the listener lists of the same object. The remote operations on Syncer and HouseFinder.Options
 * instead return a Promise, which ToPromise makes from the current member's result. The vocabulary
 * has shifted: an old plain house is now a public house, and an old extended or internal house is
 * now simply a house. Check the target's name before replacing an old call by hand.
 */
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Kinnet;
using Varnolo.Online.Promises;
using Varnolo.Online.Realtime;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
public static partial class FormerNames
{
    extension(IFirebaseInitializer source)
    {
        public ICloud? FirebaseApp => source.AvailableCloud;
        // Null as long as no cloud is available. The cloud is looked up again on each read, so a
        // later read can succeed after an earlier null.
        public IDocumentStore? FirebaseFirestore => source.AvailableCloud?.Documents;
    }

    extension(Community community)
    {
        // Internal here means that the player is a member of the house. A null ID may be passed.
        public bool IsInternalHouse(string? houseId) => community.IsMember(houseId);
        // Fetches the public house. The current RetrieveHouse is the target of
        // RetreiveExtendedHouse instead, so correcting only the spelling of this name would call
        // something else.
        public void RetreiveHouse<T>(string houseId) where T : House, new() => community.RetrievePublicHouse<T>(houseId);
        public void RetreiveUserExtendedHouses<T>() where T : ExtendedHouse, new() => community.RetrieveAllHouses<T>();
        // Takes a house object that the caller already holds and reloads it, while the overload
        // below starts from an ID.
        public void RetreiveExtendedHouse<T>(T house) where T : ExtendedHouse => community.ReloadHouse(house);
        public void RetreiveExtendedHouse<T>(string houseId) where T : ExtendedHouse, new() => community.RetrieveHouse<T>(houseId);
        public void RetreiveExtendedHouses<T>(IEnumerable<string> houseIds) where T : ExtendedHouse, new() => community.RetrieveHouses<T>(houseIds);
        // Without a user, this asks for the houses of Self, which must be set by then: the
        // exclamation mark only quiets the compiler and checks nothing at run time.
        public void RetreiveExtendedHouses<T>(ExtendedUser? user = null) where T : ExtendedHouse, new() =>
            community.RetrieveHousesOf<T>(user ?? community.Self!);
        public void RunRules(ExtendedHouse house, House.Rule.Trigger trigger) => community.RunRule(house, trigger);
        public void CompleteInitialize() => community.GoLive();
        // From here on, Add names go through AddOnce and Remove names through Remove on the same
        // list. Pass the same listener to both.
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
        // Differs by one letter from the pair for several houses below. The listener types differ
        // too, so a mix-up with typed listeners doesn't compile.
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
        // Listeners are filed under the exact pair of type arguments. One added with ExtendedHouse
        // and House.Rule is under that key only, not under the keys of derived types.
        public void AddRuleListener<T, V>(Community.RuleListener<T, V> listener) => community.RuleListeners.AddUniqueTo((typeof(T), typeof(V)), listener);
        // Needs the same two type arguments as the Add call, in the same order, or it searches
        // under another key.
        public void RemoveRuleListener<T, V>(Community.RuleListener<T, V> listener) => community.RuleListeners.RemoveFrom((typeof(T), typeof(V)), listener);
    }

    extension(Syncer syncer)
    {
        // The current CreateHouse, with a user, does what this long name says. The old
        // CreateHouse, without a user, is a different operation and leads to StoreNewHouse.
        public Promise CreateHouseAndUpdateExtendedUser<T>(T house, ExtendedUser user) where T : ExtendedHouse => syncer.CreateHouse(house, user).ToPromise();
        public Promise<T> JoinHouseAndUpdateExtendedUser<T>(string houseId, House.UserData userData, ExtendedUser user) where T : ExtendedHouse, new() =>
            syncer.JoinHouse<T>(houseId, userData, user).ToPromise();
        public Promise LeaveHouseAndUpdateExtendedUser(string houseId, ExtendedUser user) => syncer.LeaveHouse(houseId, user).ToPromise();
        public Promise CreateHouse<T>(T house) where T : ExtendedHouse => syncer.StoreNewHouse(house).ToPromise();
        // Reached only because the syncer's own JoinHouse takes a third argument, the user. C#
        // prefers a type's own method if it fits, so an own overload with these two parameters
        // would replace this one unnoticed.
        public Promise<T> JoinHouse<T>(string houseId, House.UserData userData) where T : ExtendedHouse, new() =>
            syncer.AddMember<T>(houseId, userData).ToPromise();
        // The second argument decides: LeaveHouse("h1", user) runs the syncer's own method, while
        // LeaveHouse("h1", "u1") comes here and only calls RemoveMember.
        public Promise LeaveHouse(string houseId, string userId) => syncer.RemoveMember(houseId, userId).ToPromise();
        public Promise RemoveHouseReference(string houseId, ExtendedUser user) => syncer.RemoveReference(houseId, user).ToPromise();
        public Promise<T> GetInternalHouse<T>(string houseId) where T : ExtendedHouse, new() => syncer.ReadHouse<T>(houseId).ToPromise();
        // Part names are converted by PartNames.Parse before the write. A call without names
        // passes an empty collection, not null.
        public Promise UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse =>
            syncer.WriteHouse(house, PartNames.Parse(parts)).ToPromise();
        public Promise UpdateHouseUserData<T>(T userData) where T : House.UserData => syncer.WriteMember(userData).ToPromise();
        public Promise<bool> OperateRule<T, V>(T house, V rule, House.Rule.Trigger trigger) where T : ExtendedHouse where V : House.Rule =>
            syncer.RunRule(house, rule, trigger).ToPromise();
        // Reads the public house; use GetInternalHouse for the members' version.
        public Promise<T> GetHouse<T>(string houseId) where T : House, new() => syncer.ReadPublicHouse<T>(houseId).ToPromise();
        // The promise carries no value, because the result goes into the house that was passed in.
        public Promise RetreiveInternalHouseUnto<T>(T house) where T : ExtendedHouse => syncer.ReloadHouse(house).ToPromise();
        // Chosen over the overload with part names when the second argument is a TryChange. The
        // change is handed to the syncer as a function, not applied here beforehand.
        public Promise UpdateHouse<T>(T house, TryChange<T> tryChange) where T : ExtendedHouse, new() => syncer.ChangeHouse(house, tryChange).ToPromise();
        public Promise UpdateHouseUserData<T>(T userData, TryChange<T> tryChange) where T : House.UserData, new() =>
            syncer.ChangeMember(userData, tryChange).ToPromise();
        public Promise UpdateExtendedUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new() => syncer.ChangeUser(user, tryChange).ToPromise();
        // The promise can deliver null, so check the user before using it.
        public Promise<T?> GetUser<T>(string userId) where T : User, new() => syncer.ReadUser<T>(userId).ToPromise();
        public bool HasInternalUser => syncer.StoredSelf != null;
        // Returns the stored user directly, without a promise, and may return null.
        public T? GetInternalUser<T>() where T : ExtendedUser, new() => syncer.GetSelf<T>();
    }

    extension(House source) { public int UserCount => source.userCount; }

    extension(ExtendedHouse house)
    {
        public House? ExternalObject { get => house.PublicHouse; set => house.PublicHouse = value; }
        // Setting this replaces the house's Members; it doesn't add to them.
        public IEnumerable<House.UserData> UsersObject { get => house.Members; set => house.Members = value; }
    }

    extension(HouseFinder.Options options)
    {
        // The search criteria are the receiver. The finder only leads to the community's syncer,
        // which does the search.
        public Promise<T> FindHouse<T>(HouseFinder finder, int attempts = 0) where T : House, new() =>
            finder.Community.Syncer.FindHouse<T>(options).ToPromise();
    }

    extension(Optimize names)
    {
        // Field turns a full name into the stored one, and DeOptimize does the reverse. The
        // overloads by type return a name, while those by group name can return null.
        internal string Field(Type type, string field) => names.GetStoredName(type, field);
        internal string Field<T>(string field) => names.GetStoredName(typeof(T), field);
        internal string? Field(string group, string field) => names.GetStoredName(group, field);
        internal string DeOptimize(Type type, string field) => names.GetFullName(type, field);
        internal string DeOptimize<T>(string field) => names.GetFullName(typeof(T), field);
        internal string? DeOptimize(string group, string field) => names.GetFullName(group, field);
    }

    extension(Optimize.Group group)
    {
        internal string? Optimize(string field) => group.GetStoredName(field);
        internal string? DeOptimize(string field) => group.GetFullName(field);
    }
}
