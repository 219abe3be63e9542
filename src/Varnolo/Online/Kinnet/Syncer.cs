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
/// <para>"Internal" users and houses are complete, with the data that only the player or the members can read. Others only have public data.</para>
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

    public abstract Promise OnInitialize();

    /// <summary>Whether the signed-in account is a user of the community.</summary>
    public abstract bool HasInternalUser { get; }

    public abstract T? GetInternalUser<T>() where T : ExtendedUser, new();

    /// <param name="parts">The parts to write, from the constants in <see cref="User"/>. If empty, all of them.</param>
    public abstract Promise UpdateInternalUser(ExtendedUser user, params IReadOnlyCollection<string> parts);

    /// <summary>Changes the stored record atomically, and then copies the result into <paramref name="user"/>.</summary>
    public abstract Promise UpdateExtendedUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new();

    /// <summary>Returns the public data of a user, or null if the user doesn't exist.</summary>
    public abstract Promise<T?> GetUser<T>(string userId) where T : User, new();

    public abstract void ApplyConfiguration<T>(T house, string configurationId) where T : ExtendedHouse;

    public abstract Promise<T> GetHouse<T>(string houseId) where T : House, new();

    public abstract Promise<T> GetInternalHouse<T>(string houseId) where T : ExtendedHouse, new();

    /// <summary>Reads the house's current data into the existing object.</summary>
    public abstract Promise RetreiveInternalHouseUnto<T>(T house) where T : ExtendedHouse;

    public abstract Promise<T> JoinHouse<T>(string houseId, House.UserData userData) where T : ExtendedHouse, new();

    public abstract Promise LeaveHouse(string houseId, string userId);

    public abstract Promise CreateHouse<T>(T house) where T : ExtendedHouse;

    public abstract Promise UpdateHouseUserData<T>(T userData) where T : House.UserData;

    /// <summary>Changes the stored record atomically, and then copies the result into <paramref name="userData"/>.</summary>
    public abstract Promise UpdateHouseUserData<T>(T userData, TryChange<T> tryChange) where T : House.UserData, new();

    /// <param name="parts">The parts to write, from the constants in <see cref="House"/>. If empty, all of them.</param>
    public abstract Promise UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse;

    /// <summary>Changes the stored record atomically, and then copies the result into <paramref name="house"/>.</summary>
    public abstract Promise UpdateHouse<T>(T house, TryChange<T> tryChange) where T : ExtendedHouse, new();

    /// <summary>Runs a rule on the current state of the house, if it still applies.</summary>
    /// <returns>Whether the rule ran.</returns>
    public abstract Promise<bool> OperateRule<T, V>(T house, V rule, House.Rule.Trigger trigger) where T : ExtendedHouse where V : House.Rule;

    public abstract Promise<T> FindHouse<T>(HouseFinder.Options options) where T : House, new();

    // The following operations change a house first, and then the user's list of references to their houses. If one of the steps fails, so does the promise.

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

    /// <summary>Finds houses for one type of options.</summary>
    public abstract class HouseFinderOptionsHandler
    {
        public abstract bool CanHandle(HouseFinder.Options options);

        public abstract Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) where T : House, new();
    }

    public abstract class HouseFinderOptionsHandler<TOptions> : HouseFinderOptionsHandler where TOptions : HouseFinder.Options
    {
        public sealed override bool CanHandle(HouseFinder.Options options) => options is TOptions;

        public sealed override Promise<T> Handle<T>(HouseFinder.Options options, Syncer syncer) => OnHandle<T>((TOptions)options, syncer);

        protected abstract Promise<T> OnHandle<T>(TOptions options, Syncer syncer) where T : House, new();
    }
}
