using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>Members of <see cref="Syncer"/> that the game doesn't use.</summary>
internal static class SyncerExtensions
{
    extension(Syncer syncer)
    {
        public void AddInitializeListener(Syncer.InitializeListener listener) => syncer.InitializeListeners.AddOnce(listener);

        public void RemoveInitializeListener(Syncer.InitializeListener listener) => syncer.InitializeListeners.Remove(listener);

        public void TriggerInitializeListeners() => syncer.InitializeListeners.Notify(static listener => listener.OnInitialize());

        /// <summary>Sets whether fields are stored under short names, which is the default.</summary>
        public void SetOptimize(bool isOn) => syncer.Mapper = new(useShortNames: isOn);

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

        /// <summary>Reads the public data of any user. Returns null if the user doesn't exist.</summary>
        public async Task<T?> ReadUser<T>(string userId) where T : User, new()
        {
            var user = await Syncer.Read(syncer.Nodes.Users.Child(userId));
            return user.Value == null ? null : syncer.Mapper.MakeUser<T>(userId, RecordMapper.AsMap(user.Value));
        }

        /// <summary>Changes the stored user atomically, and then copies the result into <paramref name="user"/>.</summary>
        public async Task ChangeUser<T>(T user, TryChange<T> tryChange) where T : ExtendedUser, new()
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

        /// <summary>Reads the public data of any house.</summary>
        public async Task<T> ReadPublicHouse<T>(string houseId) where T : House, new() =>
            syncer.Mapper.MakeHouse<T>(houseId, await syncer.ReadHouseMap(houseId));

        /// <summary>Reads all data of a house into the existing object.</summary>
        public async Task ReloadHouse(ExtendedHouse house) => syncer.Mapper.ApplyExtendedHouse(house, await syncer.ReadHouseMap(house.Id!));

        /// <summary>Changes the stored house atomically, and then copies the result into <paramref name="house"/>.</summary>
        public async Task ChangeHouse<T>(T house, TryChange<T> tryChange) where T : ExtendedHouse, new()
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
                case Syncer.ChangeOutcome.MissingOrDeleted:
                    await Syncer.Set(syncer.GetListEntryNode(house.Type, house.Id), null);
                    break;
                case Syncer.ChangeOutcome.Unchanged:
                    throw new PromiseException("The house was not changed");
            }
        }

        /// <summary>Changes the stored member atomically, and then copies the result into <paramref name="member"/>.</summary>
        public async Task ChangeMember<T>(T member, TryChange<T> tryChange) where T : House.UserData, new()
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

        /// <summary>Fills a new house with initial data that the cloud defines. Does nothing if there is no such configuration.</summary>
        public void ApplyConfiguration<T>(T house, string configurationId) where T : ExtendedHouse
        {
            if (!syncer.Configurations.TryGetValue(configurationId, out var configuration)) return;
            // Configurations are written by hand, so they have the full names of all fields.
            new RecordMapper(useShortNames: false).ApplyExtendedHouse(house, RecordMapper.AsMap(configuration));
        }
    }
}
