using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// More operations of <see cref="Syncer"/> that concern houses. They return promises instead of tasks. An "internal house" is a house with all its data, and
/// "house user data" is a member.
/// </summary>
internal static class SyncerHouses
{
    extension(Syncer syncer)
    {
        public Promise CreateHouseAndUpdateExtendedUser<T>(T house, ExtendedUser user) where T : ExtendedHouse => syncer.CreateHouse(house, user).ToPromise();

        public Promise<T> JoinHouseAndUpdateExtendedUser<T>(string houseId, House.UserData userData, ExtendedUser user) where T : ExtendedHouse, new() =>
            syncer.JoinHouse<T>(houseId, userData, user).ToPromise();

        public Promise LeaveHouseAndUpdateExtendedUser(string houseId, ExtendedUser user) => syncer.LeaveHouse(houseId, user).ToPromise();

        // The following four operations only do half of this: they change the house, or the user's list of their houses.

        public Promise CreateHouse<T>(T house) where T : ExtendedHouse => syncer.StoreNewHouse(house).ToPromise();

        public Promise<T> JoinHouse<T>(string houseId, House.UserData userData) where T : ExtendedHouse, new() =>
            syncer.AddMember<T>(houseId, userData).ToPromise();

        public Promise LeaveHouse(string houseId, string userId) => syncer.RemoveMember(houseId, userId).ToPromise();

        public Promise RemoveHouseReference(string houseId, ExtendedUser user) => syncer.RemoveReference(houseId, user).ToPromise();

        public Promise<T> GetInternalHouse<T>(string houseId) where T : ExtendedHouse, new() => syncer.ReadHouse<T>(houseId).ToPromise();

        /// <summary>Reads the public data of any house.</summary>
        public Promise<T> GetHouse<T>(string houseId) where T : House, new() => ReadPublicHouse<T>(syncer, houseId).ToPromise();

        /// <summary>Reads all data of a house into the existing object.</summary>
        public Promise RetreiveInternalHouseUnto<T>(T house) where T : ExtendedHouse => Reload(syncer, house).ToPromise();

        /// <param name="parts">The parts to write, for example <c>House.PublicData</c>. If empty, all of them.</param>
        public Promise UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) where T : ExtendedHouse =>
            syncer.WriteHouse(house, PartNames.Parse(parts)).ToPromise();

        /// <summary>Changes the stored house atomically, and then copies the result into <paramref name="house"/>.</summary>
        public Promise UpdateHouse<T>(T house, TryChange<T> tryChange) where T : ExtendedHouse, new() => ChangeHouse(syncer, house, tryChange).ToPromise();

        public Promise UpdateHouseUserData<T>(T userData) where T : House.UserData => syncer.WriteMember(userData).ToPromise();

        /// <summary>Changes the stored member atomically, and then copies the result into <paramref name="userData"/>.</summary>
        public Promise UpdateHouseUserData<T>(T userData, TryChange<T> tryChange) where T : House.UserData, new() =>
            ChangeMember(syncer, userData, tryChange).ToPromise();

        public Promise<bool> OperateRule<T, V>(T house, V rule, House.Rule.Trigger trigger) where T : ExtendedHouse where V : House.Rule =>
            syncer.RunRule(house, rule, trigger).ToPromise();

        /// <summary>Fills a new house with initial data that the cloud defines. Does nothing if there is no such configuration.</summary>
        public void ApplyConfiguration<T>(T house, string configurationId) where T : ExtendedHouse
        {
            if (!syncer.Configurations.TryGetValue(configurationId, out var configuration)) return;
            // Configurations are written by hand, so they have the full names of all fields.
            new RecordMapper(useShortNames: false).ApplyExtendedHouse(house, RecordMapper.AsMap(configuration));
        }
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
