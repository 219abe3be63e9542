using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Stores houses, and a searchable list of houses for each type. Joining, leaving and changing a house are atomic.
/// </summary>
public sealed partial class FirebaseRealtimeDatabaseSyncer
{
    private static readonly string[] PublicParts = [House.SourceData, House.PublicData];

    public override void ApplyConfiguration<T>(T house, string configurationId)
    {
        if (_configurations.TryGetValue(configurationId, out var configuration)) _mapper.ApplyConfiguration(house, RecordMapper.AsMap(configuration));
    }

    // The callers of a syncer expect promises. The private methods below do the work as tasks.

    public override Promise<T> GetHouse<T>(string houseId) => ReadHouse(houseId, _mapper.MakeHouse<T>).ToPromise();

    public override Promise<T> GetInternalHouse<T>(string houseId) => ReadHouse(houseId, _mapper.MakeExtendedHouse<T>).ToPromise();

    public override Promise RetreiveInternalHouseUnto<T>(T house) => Reload(house).ToPromise();

    public override Promise<T> JoinHouse<T>(string houseId, House.UserData userData) => Join<T>(houseId, userData).ToPromise();

    public override Promise LeaveHouse(string houseId, string userId) => Leave(houseId, userId).ToPromise();

    public override Promise CreateHouse<T>(T house) => Create(house).ToPromise();

    public override Promise UpdateHouseUserData<T>(T userData) => Set(GetMemberNode(userData), _mapper.SerializeMember(userData)).ToPromise();

    public override Promise UpdateHouseUserData<T>(T userData, Predicate<T> tryChange) => ChangeMember(userData, tryChange).ToPromise();

    public override Promise UpdateHouse<T>(T house, params IReadOnlyCollection<string> fields) => Write(house, fields).ToPromise();

    public override Promise UpdateHouse<T>(T house, Predicate<T> tryChange) => ChangeHouse(house, tryChange).ToPromise();

    public override Promise<bool> OperateRule<T, V>(T house, V rule, House.Rule.Trigger trigger) => RunRule(house, rule, trigger).ToPromise();

    private TreeNode GetListNode(string? type, string? houseId) => _nodes.HouseLookup.Child(type!).Child(houseId!);

    private TreeNode GetMemberNode(House.UserData member) => _nodes.Houses.Child(member.House!.Id!).Child(_mapper.MembersKey).Child(member.Id!);

    private async Task<T> ReadHouse<T>(string houseId, Func<string, IReadOnlyDictionary<string, object?>, T> make)
    {
        var house = await Read(_nodes.Houses.Child(houseId));
        if (house.Value == null) throw new PromiseException(Error.HouseNotFound);
        return make(houseId, RecordMapper.AsMap(house.Value));
    }

    private async Task Reload(ExtendedHouse house) => _mapper.ApplyExtendedHouse(house, await ReadHouse(house.Id!, static (_, map) => map));

    private async Task Create(ExtendedHouse house)
    {
        house.Id ??= _nodes.Houses.NewChild().Key;
        // Write the house before its list entry. A house without an entry just can't be found, but an entry without a house is invalid.
        await Set(_nodes.Houses.Child(house.Id!), _mapper.SerializeExtendedHouse(house));
        await Set(GetListNode(house.Type, house.Id), _mapper.SerializeExtendedHouse(house, PublicParts));
    }

    private async Task<T> Join<T>(string houseId, House.UserData userData) where T : ExtendedHouse, new()
    {
        if (!new T().UserDataType.IsInstanceOfType(userData)) throw new PromiseException(Error.WrongUserDataType);
        var isFull = false;
        var after = await Change(_nodes.Houses.Child(houseId), map =>
        {
            var house = _mapper.MakeExtendedHouse<T>(houseId, map);
            isFull = !TryAddMember(house, userData);
            return isFull ? NoChange : new(_mapper.SerializeExtendedHouse(house));
        });
        if (isFull) throw new PromiseException(Error.HouseFull);
        if (after == null) throw new PromiseException($"Could not join house {houseId}");
        if (!after.Exists)
        {
            // Remove the house from the list too, so that nobody else finds it.
            await Set(GetListNode(new T().Type, houseId), null);
            throw new PromiseException(Error.HouseNotFound);
        }
        var joined = _mapper.MakeExtendedHouse<T>(houseId, after.Map);
        // The public data is a separate record with the same fields.
        if (joined.ExternalObject is { } external)
        {
            external.userCount = joined.userCount;
            external.isFull = joined.isFull;
        }
        await Update(GetListNode(joined.Type, houseId), _mapper.SerializeExtendedHouse(joined, PublicParts));
        return joined;
    }

    /// <summary>Adds a member, unless the house is full. Existing members can rejoin a full house, and keep their place in the order of joining.</summary>
    private static bool TryAddMember(ExtendedHouse house, House.UserData userData)
    {
        var members = house.UsersObject.ToList();
        var existingMember = members.Find(member => member.Id == userData.Id);
        if (existingMember == null && members.Count >= house.userLimit) return false;
        userData.joinOrder = existingMember?.joinOrder ?? members.Count;
        if (existingMember == null) members.Add(userData);
        house.UsersObject = members;
        house.userCount = members.Count;
        return true;
    }

    /// <summary>Removes a member from the house. Deletes the house if they were the last one.</summary>
    private Task Leave(string houseId, string userId) => Change(_nodes.Houses.Child(houseId), map =>
    {
        var members = RecordMapper.AsMap(map.GetValueOrDefault(_mapper.MembersKey)).Where(member => member.Key != userId).ToDictionary();
        if (members.Count == 0) return TreeChange.Delete;
        return new(new Dictionary<string, object?>(map) { [_mapper.MembersKey] = members });
    });

    private async Task Write(ExtendedHouse house, IReadOnlyCollection<string> fields)
    {
        string[] publicParts = [.. PublicParts.Where(part => fields.Count == 0 || fields.Contains(part))];
        await Update(_nodes.Houses.Child(house.Id!), _mapper.SerializeExtendedHouse(house, fields));
        if (publicParts.Length > 0) await Update(GetListNode(house.Type, house.Id), _mapper.SerializeExtendedHouse(house, publicParts));
    }

    private async Task ChangeHouse<T>(T house, Predicate<T> tryChange) where T : ExtendedHouse, new()
    {
        var after = await Change(_nodes.Houses.Child(house.Id!), map =>
        {
            var current = _mapper.MakeExtendedHouse<T>(house.Id!, map);
            if (!tryChange(current)) return NoChange;
            return current.IsDeleted ? TreeChange.Delete : new(_mapper.SerializeExtendedHouse(current));
        }) ?? throw new PromiseException("The house was not changed");
        if (after.Exists) _mapper.ApplyExtendedHouse(house, after.Map);
        await Set(GetListNode(house.Type, house.Id), after.Exists ? _mapper.SerializeExtendedHouse(house, PublicParts) : null);
    }

    private async Task ChangeMember<T>(T member, Predicate<T> tryChange) where T : House.UserData, new()
    {
        var after = await Change(GetMemberNode(member), map =>
        {
            var current = new T { Id = member.Id, House = member.House };
            _mapper.ApplyMember(current, map);
            return tryChange(current) ? new(_mapper.SerializeMember(current)) : NoChange;
        }) ?? throw new PromiseException("The member was not changed");
        _mapper.ApplyMember(member, after.Map);
    }

    private async Task<bool> RunRule<T>(T house, House.Rule rule, House.Rule.Trigger trigger) where T : ExtendedHouse
    {
        var after = await Change(_nodes.Houses.Child(house.Id!), map =>
        {
            var current = (ExtendedHouse)Activator.CreateInstance(house.GetType())!;
            current.Id = house.Id;
            _mapper.ApplyExtendedHouse(current, map);
            if (!rule.ShouldRun(current, trigger)) return NoChange;
            rule.Run(current, trigger);
            // The current house has its own copy of each rule. Only that one is stored.
            current.Rules.First(candidate => candidate.GetType() == rule.GetType()).complete = true;
            return new(_mapper.SerializeExtendedHouse(current));
        });
        // The rule doesn't run if it isn't ready or the house no longer exists.
        if (after is not { Exists: true }) return false;
        _mapper.ApplyExtendedHouse(house, after.Map);
        return true;
    }

    private async Task<IReadOnlyDictionary<string, object?>> FindOpenHouses<T>() where T : House, new()
    {
        const int MaxHouses = 100;
        var list = _nodes.HouseLookup.Child(new T().Type!);
        return await list.Tree.Find(list.Path, child: _mapper.FullKey<T>(), value: false, MaxHouses) ?? throw new PromiseException(Error.HouseNotFound);
    }

    /// <summary>Chooses the first house that isn't full.</summary>
    private sealed class AnyHouseHandler : HouseFinderOptionsHandler<HouseFinder.Options.AnyHouse>
    {
        protected override Promise<T> OnHandle<T>(HouseFinder.Options.AnyHouse options, Syncer syncer) =>
            Find<T>((FirebaseRealtimeDatabaseSyncer)syncer).ToPromise();

        private static async Task<T> Find<T>(FirebaseRealtimeDatabaseSyncer syncer) where T : House, new()
        {
            var (id, entry) = (await syncer.FindOpenHouses<T>()).First();
            return syncer._mapper.MakeHouse<T>(id, RecordMapper.AsMap(entry));
        }
    }

    /// <summary>Chooses the house with the highest value among those that aren't full. In a tie, the last one wins.</summary>
    private sealed class HighestValueHandler : HouseFinderOptionsHandler<HouseFinder.Options.HighestValue>
    {
        protected override Promise<T> OnHandle<T>(HouseFinder.Options.HighestValue options, Syncer syncer) =>
            Find((Func<T, float?>)options.ConditionObject, (FirebaseRealtimeDatabaseSyncer)syncer).ToPromise();

        private static async Task<T> Find<T>(Func<T, float?> condition, FirebaseRealtimeDatabaseSyncer syncer) where T : House, new()
        {
            var entries = await syncer.FindOpenHouses<T>();
            var houses = entries.Select(entry => syncer._mapper.MakeHouse<T>(entry.Key, RecordMapper.AsMap(entry.Value)));
            var ratedHouses = houses.Select(house => (House: house, Value: condition(house))).Where(static rated => rated.Value != null);
            return ratedHouses.OrderBy(static rated => rated.Value).LastOrDefault().House ?? throw new PromiseException(Error.HouseNotFound);
        }
    }
}
