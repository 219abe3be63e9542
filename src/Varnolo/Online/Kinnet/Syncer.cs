using Varnolo.Core.Services;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Changes a record that was just read from the store. It may run several times, with newer data each time, if others change the record at the same time.
/// </summary>
/// <returns>False if the stored record should stay as it is.</returns>
public delegate bool TryChange<in T>(T record);

/// <summary>
/// Stores the community. Results are returned as promises, whose callbacks run on the main thread. When an operation fails, its promise
/// fails with one of the conditions in <see cref="Error"/> or with the cloud's own message.
/// <para>
/// "Internal" and "extended" mean the same here: a user or a house with all its data, some of which only the player or the members can read.
/// Without these words, a name stands for the public data only. A <see cref="House.UserData"/> is what a house stores about one of its members.
/// </para>
/// </summary>
public abstract class Syncer
{
    private readonly ListenerList<InitializeListener> _initializeListeners = new(nameof(Syncer));

    public interface InitializeListener
    {
        void OnInitialize();
    }

    public bool IsInitialized { get; private set; }

    public void AddInitializeListener(InitializeListener listener) => _initializeListeners.AddOnce(listener);

    public void RemoveInitializeListener(InitializeListener listener) => _initializeListeners.Remove(listener);

    public void TriggerInitializeListeners() => _initializeListeners.Notify(static listener => listener.OnInitialize());

    /// <summary>Loads the community. It stays uninitialised if the cloud is unavailable or this version of the game isn't supported.</summary>
    public void Initialize() => OnInitialize().Then(() =>
    {
        IsInitialized = true;
        TriggerInitializeListeners();
    });

    /// <summary>Loads the community. The promise is never fulfilled if this version of the game isn't supported.</summary>
    public abstract Promise OnInitialize();

    // Users

    /// <summary>Whether the local player already has a record in the community.</summary>
    public abstract bool HasInternalUser { get; }

    /// <summary>Returns the local player's own record as it was last loaded or written. Null if there is none.</summary>
    public abstract T? GetInternalUser<T>() where T : ExtendedUser, new();

    /// <summary>Writes the local player's own record.</summary>
    /// <param name="parts">The parts to write, from the constants in <see cref="User"/>. If empty, all of them.</param>
    public abstract Promise UpdateInternalUser(ExtendedUser user, params IReadOnlyCollection<string> parts);

    /// <summary>Changes the stored record atomically, and then copies the result into <paramref name="user"/>.</summary>
    public abstract Promise UpdateExtendedUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new();

    /// <summary>Reads the public data of any user. The value is null if the user doesn't exist.</summary>
    public abstract Promise<T?> GetUser<T>(string userId) where T : User, new();

    // Houses

    /// <summary>Fills a new house with initial data that the cloud defines. Does nothing if there is no such configuration.</summary>
    public abstract void ApplyConfiguration<T>(T house, string configurationId) where T : ExtendedHouse;

    /// <summary>Reads the public data of any house.</summary>
    public abstract Promise<T> GetHouse<T>(string houseId) where T : House, new();

    /// <summary>Reads all data of a house.</summary>
    public abstract Promise<T> GetInternalHouse<T>(string houseId) where T : ExtendedHouse, new();

    /// <summary>Reads all data of a house into the existing object.</summary>
    public abstract Promise RetreiveInternalHouseUnto<T>(T house) where T : ExtendedHouse;

    /// <param name="userData">The new member.</param>
    /// <returns>A promise of the house as it is after joining.</returns>
    public abstract Promise<T> JoinHouse<T>(string houseId, House.UserData userData) where T : ExtendedHouse, new();

    /// <summary>Removes a member from a house. If they were the last one, the house is deleted.</summary>
    public abstract Promise LeaveHouse(string houseId, string userId);

    public abstract Promise CreateHouse<T>(T house) where T : ExtendedHouse;

    /// <summary>Replaces the stored data about a member.</summary>
    public abstract Promise UpdateHouseUserData<T>(T userData) where T : House.UserData;

    /// <summary>Changes the stored record atomically, and then copies the result into <paramref name="userData"/>.</summary>
    public abstract Promise UpdateHouseUserData<T>(T userData, TryChange<T> tryChange) where T : House.UserData, new();

    /// <summary>Replaces the stored data of a house.</summary>
    /// <param name="parts">The parts to write, from the constants in <see cref="House"/>. If empty, all of them.</param>
    public abstract Promise UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse;

    /// <summary>Changes the stored record atomically, and then copies the result into <paramref name="house"/>.</summary>
    public abstract Promise UpdateHouse<T>(T house, TryChange<T> tryChange) where T : ExtendedHouse, new();

    /// <summary>Runs a rule on the stored house and saves the result, if the rule still applies there.</summary>
    /// <returns>Whether the rule ran.</returns>
    public abstract Promise<bool> OperateRule<T, V>(T house, V rule, House.Rule.Trigger trigger) where T : ExtendedHouse where V : House.Rule;

    /// <summary>Finds a house that isn't full.</summary>
    public abstract Promise<T> FindHouse<T>(HouseFinder.Options options) where T : House, new();

    // Each of the following operations first changes a house, and then the user's list of their houses. If either step fails, so does the promise.

    public Promise<T> JoinHouseAndUpdateExtendedUser<T>(string houseId, House.UserData userData, ExtendedUser user) where T : ExtendedHouse, new() =>
        JoinHouse<T>(houseId, userData).FollowedBy(house => AddHouseReference(house, user));

    public Promise CreateHouseAndUpdateExtendedUser<T>(T house, ExtendedUser user) where T : ExtendedHouse =>
        CreateHouse(house).FollowedBy(() => AddHouseReference(house, user));

    public Promise LeaveHouseAndUpdateExtendedUser(string houseId, ExtendedUser user) =>
        LeaveHouse(houseId, user.Id!).FollowedBy(() => RemoveHouseReference(houseId, user));

    public Promise RemoveHouseReference(string houseId, ExtendedUser user)
    {
        user.Houses.RemoveAll(house => house.Id == houseId);
        return UpdateInternalUser(user, User.Houses);
    }

    private Promise AddHouseReference(House house, ExtendedUser user)
    {
        if (user.Houses.Exists(reference => reference.Id == house.Id)) return Promise.Instant();
        user.Houses.Add(new(house.Type, house.Id));
        return UpdateInternalUser(user, User.Houses);
    }

    /// <summary>Finds houses for one type of <see cref="HouseFinder.Options"/>. A syncer has a handler for each type.</summary>
    public abstract class HouseFinderOptionsHandler
    {
        public abstract bool CanHandle(HouseFinder.Options options);

        public abstract Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) where T : House, new();
    }

    /// <summary>The base class of handlers, which converts the options to their exact type.</summary>
    public abstract class HouseFinderOptionsHandler<TOptions> : HouseFinderOptionsHandler where TOptions : HouseFinder.Options
    {
        public sealed override bool CanHandle(HouseFinder.Options options) => options is TOptions;

        public sealed override Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) => OnHandle<T>((TOptions)options, syncer);

        protected abstract Promise<T> OnHandle<T>(TOptions options, Syncer syncer) where T : House, new();
    }
}
