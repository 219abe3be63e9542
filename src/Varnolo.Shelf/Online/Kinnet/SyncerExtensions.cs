using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>Members of <see cref="Syncer"/> that the game doesn't use. They return promises instead of tasks.</summary>
internal static class SyncerExtensions
{
    extension(Syncer syncer)
    {
        public void AddInitializeListener(Syncer.InitializeListener listener) => syncer.InitializeListeners.AddOnce(listener);

        public void RemoveInitializeListener(Syncer.InitializeListener listener) => syncer.InitializeListeners.Remove(listener);

        public void TriggerInitializeListeners() => syncer.InitializeListeners.Notify(static listener => listener.OnInitialize());

        /// <summary>Loads the community. The promise is never fulfilled if this version of the game isn't supported.</summary>
        public Promise OnInitialize()
        {
            var promise = new Promise();
            syncer.Load()
                .Then(isSupported =>
                {
                    if (isSupported) promise.Call();
                })
                .CatchAndPass(promise);
            return promise;
        }

        /// <param name="parts">The parts to write, for example <c>User.PublicData</c>. If empty, all of them.</param>
        public Promise UpdateInternalUser(ExtendedUser user, params IReadOnlyCollection<string> parts)
        {
            var selectedParts = parts.Contains(User.All) ? RecordParts.All : PartNames.Parse(parts);
            return syncer.WriteSelf(user, selectedParts).ToPromise();
        }

        /// <summary>Changes the stored user atomically, and then copies the result into <paramref name="user"/>.</summary>
        public Promise UpdateExtendedUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new() => ChangeUser(syncer, user, tryChange).ToPromise();

        /// <summary>Reads the public data of any user. The value is null if the user doesn't exist.</summary>
        public Promise<T?> GetUser<T>(string userId) where T : User, new() => ReadUser<T>(syncer, userId).ToPromise();

        /// <summary>Reads the public data of any house.</summary>
        public Promise<T> GetHouse<T>(string houseId) where T : House, new() => ReadPublicHouse<T>(syncer, houseId).ToPromise();

        /// <summary>Reads all data of a house into the existing object.</summary>
        public Promise RetreiveInternalHouseUnto<T>(T house) where T : ExtendedHouse => Reload(syncer, house).ToPromise();

        /// <summary>Changes the stored house atomically, and then copies the result into <paramref name="house"/>.</summary>
        public Promise UpdateHouse<T>(T house, TryChange<T> tryChange) where T : ExtendedHouse, new() => ChangeHouse(syncer, house, tryChange).ToPromise();

        /// <summary>Changes the stored member atomically, and then copies the result into <paramref name="userData"/>.</summary>
        public Promise UpdateHouseUserData<T>(T userData, TryChange<T> tryChange) where T : House.UserData, new() =>
            ChangeMember(syncer, userData, tryChange).ToPromise();

        /// <summary>Fills a new house with initial data that the cloud defines. Does nothing if there is no such configuration.</summary>
        public void ApplyConfiguration<T>(T house, string configurationId) where T : ExtendedHouse
        {
            if (!syncer.Configurations.TryGetValue(configurationId, out var configuration)) return;
            // Configurations are written by hand, so they have the full names of all fields.
            new RecordMapper(useShortNames: false).ApplyExtendedHouse(house, RecordMapper.AsMap(configuration));
        }
    }

    private static async Task ChangeUser<T>(Syncer syncer, T user, TryChange<T> tryChange) where T : ExtendedUser, new()
    {
        var change = await Syncer.Change(syncer.Nodes.Users.Child(user.Id!), map =>
        {
            var storedUser = syncer.Mapper.MakeExtendedUser<T>(user.Id!, map)!;
            return tryChange(storedUser) ? new TreeChange(syncer.Mapper.SerializeExtendedUser(storedUser)) : null;
        });
        if (change.Outcome == Syncer.ChangeOutcome.Unchanged) throw new PromiseException("The user was not changed");
        syncer.StoredSelf = change.Outcome == Syncer.ChangeOutcome.Changed ? new(change.Map) : null;
        syncer.Mapper.ApplyExtendedUser(user, change.Map);
    }

    private static async Task<T?> ReadUser<T>(Syncer syncer, string userId) where T : User, new()
    {
        var user = await Syncer.Read(syncer.Nodes.Users.Child(userId));
        return user.Value == null ? null : syncer.Mapper.MakeUser<T>(userId, RecordMapper.AsMap(user.Value));
    }

    private static async Task<T> ReadPublicHouse<T>(Syncer syncer, string houseId) where T : House, new() =>
        syncer.Mapper.MakeHouse<T>(houseId, await syncer.ReadHouseMap(houseId));

    private static async Task Reload(Syncer syncer, ExtendedHouse house) => syncer.Mapper.ApplyExtendedHouse(house, await syncer.ReadHouseMap(house.Id!));

    private static async Task ChangeHouse<T>(Syncer syncer, T house, TryChange<T> tryChange) where T : ExtendedHouse, new()
    {
        var change = await Syncer.Change(syncer.GetHouseNode(house.Id), map =>
        {
            var storedHouse = syncer.Mapper.MakeExtendedHouse<T>(house.Id!, map);
            if (!tryChange(storedHouse)) return null;
            return storedHouse.IsDeleted ? TreeChange.Delete : new TreeChange(syncer.Mapper.SerializeExtendedHouse(storedHouse));
        });
        switch (change.Outcome)
        {
            case Syncer.ChangeOutcome.Changed:
                syncer.Mapper.ApplyExtendedHouse(house, change.Map);
                await Syncer.Set(syncer.GetListEntryNode(house.Type, house.Id), syncer.Mapper.SerializeExtendedHouse(house, RecordParts.Listed));
                break;
            case Syncer.ChangeOutcome.Missing:
                await Syncer.Set(syncer.GetListEntryNode(house.Type, house.Id), null);
                break;
            case Syncer.ChangeOutcome.Unchanged:
                throw new PromiseException("The house was not changed");
        }
    }

    private static async Task ChangeMember<T>(Syncer syncer, T member, TryChange<T> tryChange) where T : House.UserData, new()
    {
        var change = await Syncer.Change(syncer.GetMemberNode(member), map =>
        {
            var storedMember = new T { Id = member.Id, House = member.House };
            syncer.Mapper.ApplyMember(storedMember, map);
            return tryChange(storedMember) ? new TreeChange(syncer.Mapper.SerializeMember(storedMember)) : null;
        });
        if (change.Outcome == Syncer.ChangeOutcome.Unchanged) throw new PromiseException("The member was not changed");
        syncer.Mapper.ApplyMember(member, change.Map);
    }
}
