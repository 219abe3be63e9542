using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Stores houses. For each type of house there is also a list in which players can search. Its entries are copies of the houses' public parts.
/// Joining, leaving and changing a house are atomic.
/// </summary>
public sealed partial class FirebaseRealtimeDatabaseSyncer
{
    /// <summary>The parts of a house that are copied to its list entry.</summary>
    private static readonly string[] ListedParts = [House.SourceData, House.PublicData];

    public override void ApplyConfiguration<T>(T house, string configurationId)
    {
        if (_configurations.TryGetValue(configurationId, out var configuration))
            _configurationMapper.ApplyExtendedHouse(house, RecordMapper.AsMap(configuration));
    }

    // Callers expect promises. Each of these methods has a private counterpart below, which does the work as a task.

    public override Promise<T> GetHouse<T>(string houseId) => ReadPublicHouse<T>(houseId).ToPromise();

    public override Promise<T> GetInternalHouse<T>(string houseId) => ReadExtendedHouse<T>(houseId).ToPromise();

    public override Promise RetreiveInternalHouseUnto<T>(T house) => Reload(house).ToPromise();

    public override Promise<T> JoinHouse<T>(string houseId, House.UserData userData) => Join<T>(houseId, userData).ToPromise();

    public override Promise LeaveHouse(string houseId, string userId) => Leave(houseId, userId).ToPromise();

    public override Promise CreateHouse<T>(T house) => Create(house).ToPromise();

    public override Promise UpdateHouseUserData<T>(T userData) => WriteMember(userData).ToPromise();

    public override Promise UpdateHouseUserData<T>(T userData, TryChange<T> tryChange) => ChangeMember(userData, tryChange).ToPromise();

    public override Promise UpdateHouse<T>(T house, params IReadOnlyCollection<string> parts) => WriteHouse(house, parts).ToPromise();

    public override Promise UpdateHouse<T>(T house, TryChange<T> tryChange) => ChangeHouse(house, tryChange).ToPromise();

    public override Promise<bool> OperateRule<T, V>(T house, V rule, House.Rule.Trigger trigger) => RunRule(house, rule, trigger).ToPromise();

    private TreeNode GetHouseNode(string? houseId) => _nodes.Houses.Child(houseId!);

    private TreeNode GetMemberNode(House.UserData member) => GetHouseNode(member.House!.Id).Child(_mapper.MembersKey).Child(member.Id!);

    private TreeNode GetListEntryNode(string? type, string? houseId) => _nodes.HouseLookup.Child(type!).Child(houseId!);

    private async Task<T> ReadPublicHouse<T>(string houseId) where T : House, new() => _mapper.MakeHouse<T>(houseId, await ReadHouse(houseId));

    private async Task<T> ReadExtendedHouse<T>(string houseId) where T : ExtendedHouse, new() =>
        _mapper.MakeExtendedHouse<T>(houseId, await ReadHouse(houseId));

    private async Task Reload(ExtendedHouse house) => _mapper.ApplyExtendedHouse(house, await ReadHouse(house.Id!));

    private async Task<IReadOnlyDictionary<string, object?>> ReadHouse(string houseId)
    {
        var house = await Read(GetHouseNode(houseId));
        if (house.Value == null) throw new PromiseException(Error.HouseNotFound);
        return RecordMapper.AsMap(house.Value);
    }

    private async Task Create(ExtendedHouse house)
    {
        house.Id ??= _nodes.Houses.NewChild().Key;
        // Write the house before its list entry. A house without an entry just can't be found, but an entry without a house is invalid.
        await Set(GetHouseNode(house.Id), _mapper.SerializeExtendedHouse(house));
        await Set(GetListEntryNode(house.Type, house.Id), _mapper.SerializeExtendedHouse(house, ListedParts));
    }

    private async Task<T> Join<T>(string houseId, House.UserData newMember) where T : ExtendedHouse, new()
    {
        if (!new T().UserDataType.IsInstanceOfType(newMember)) throw new PromiseException(Error.WrongUserDataType);
        var isFull = false;
        var after = await Change(GetHouseNode(houseId), map =>
        {
            var house = _mapper.MakeExtendedHouse<T>(houseId, map);
            isFull = !TryAddMember(house, newMember);
            return isFull ? NoChange : new TreeChange(_mapper.SerializeExtendedHouse(house));
        });
        if (isFull) throw new PromiseException(Error.HouseFull);
        if (after == null) throw new PromiseException($"Could not join house {houseId}");
        if (!after.Exists)
        {
            // Remove the house from the list too, so that nobody else finds it.
            await Set(GetListEntryNode(new T().Type, houseId), null);
            throw new PromiseException(Error.HouseNotFound);
        }
        var joined = _mapper.MakeExtendedHouse<T>(houseId, after.Map);
        CopySizeToPublicData(joined);
        await Update(GetListEntryNode(joined.Type, houseId), _mapper.SerializeExtendedHouse(joined, ListedParts));
        return joined;
    }

    /// <summary>Adds a member, unless the house is full. Existing members can rejoin a full house, and keep their place in the order of joining.</summary>
    private static bool TryAddMember(ExtendedHouse house, House.UserData newMember)
    {
        var members = house.UsersObject.ToList();
        var existingMember = members.Find(member => member.Id == newMember.Id);
        if (existingMember != null)
        {
            newMember.joinOrder = existingMember.joinOrder;
        }
        else
        {
            if (members.Count >= house.userLimit) return false;
            newMember.joinOrder = members.Count;
            members.Add(newMember);
        }
        house.UsersObject = members;
        house.userCount = members.Count;
        return true;
    }

    /// <summary>The public data is a record of its own, which has the same fields for the size of the house.</summary>
    private static void CopySizeToPublicData(ExtendedHouse house)
    {
        if (house.ExternalObject is not { } publicData) return;
        publicData.userCount = house.userCount;
        publicData.isFull = house.isFull;
    }

    /// <summary>Removes a member from the house. Deletes the house if they were the last one.</summary>
    private Task Leave(string houseId, string userId) => Change(GetHouseNode(houseId), map =>
    {
        var members = RecordMapper.AsMap(map.GetValueOrDefault(_mapper.MembersKey)).ToDictionary();
        members.Remove(userId);
        if (members.Count == 0) return TreeChange.Delete;
        return new TreeChange(new Dictionary<string, object?>(map) { [_mapper.MembersKey] = members });
    });

    /// <param name="parts">The parts to write. If empty, all of them.</param>
    private async Task WriteHouse(ExtendedHouse house, IReadOnlyCollection<string> parts)
    {
        string[] changedListedParts = parts.Count == 0 ? ListedParts : [.. ListedParts.Where(parts.Contains)];
        await Update(GetHouseNode(house.Id), _mapper.SerializeExtendedHouse(house, parts));
        if (changedListedParts.Length > 0)
            await Update(GetListEntryNode(house.Type, house.Id), _mapper.SerializeExtendedHouse(house, changedListedParts));
    }

    private async Task ChangeHouse<T>(T house, TryChange<T> tryChange) where T : ExtendedHouse, new()
    {
        var after = await Change(GetHouseNode(house.Id), map =>
        {
            var current = _mapper.MakeExtendedHouse<T>(house.Id!, map);
            if (!tryChange(current)) return NoChange;
            return current.IsDeleted ? TreeChange.Delete : new TreeChange(_mapper.SerializeExtendedHouse(current));
        });
        if (after == null) throw new PromiseException("The house was not changed");
        if (after.Exists)
        {
            _mapper.ApplyExtendedHouse(house, after.Map);
            await Set(GetListEntryNode(house.Type, house.Id), _mapper.SerializeExtendedHouse(house, ListedParts));
        }
        else
        {
            await Set(GetListEntryNode(house.Type, house.Id), null);
        }
    }

    private Task WriteMember(House.UserData member) => Set(GetMemberNode(member), _mapper.SerializeMember(member));

    private async Task ChangeMember<T>(T member, TryChange<T> tryChange) where T : House.UserData, new()
    {
        var after = await Change(GetMemberNode(member), map =>
        {
            var current = new T { Id = member.Id, House = member.House };
            _mapper.ApplyMember(current, map);
            return tryChange(current) ? new TreeChange(_mapper.SerializeMember(current)) : NoChange;
        });
        if (after == null) throw new PromiseException("The member was not changed");
        _mapper.ApplyMember(member, after.Map);
    }

    /// <summary>Runs the rule on the stored house. Returns false if the rule isn't ready or the house no longer exists.</summary>
    private async Task<bool> RunRule<T>(T house, House.Rule rule, House.Rule.Trigger trigger) where T : ExtendedHouse
    {
        var after = await Change(GetHouseNode(house.Id), map =>
        {
            var storedHouse = (ExtendedHouse)Activator.CreateInstance(house.GetType())!;
            storedHouse.Id = house.Id;
            _mapper.ApplyExtendedHouse(storedHouse, map);
            if (!rule.ShouldRun(storedHouse, trigger)) return NoChange;
            rule.Run(storedHouse, trigger);
            // The stored house has its own copy of the rule, which remembers that it has run.
            var storedRule = storedHouse.Rules.First(candidate => candidate.GetType() == rule.GetType());
            storedRule.complete = true;
            return new TreeChange(_mapper.SerializeExtendedHouse(storedHouse));
        });
        if (after is not { Exists: true }) return false;
        _mapper.ApplyExtendedHouse(house, after.Map);
        return true;
    }

    /// <summary>Returns the list entries of houses that aren't full, by the ids of the houses. Throws if there are none.</summary>
    private async Task<IReadOnlyDictionary<string, object?>> FindOpenHouses<T>() where T : House, new()
    {
        const int MaxHouses = 100;
        var list = _nodes.HouseLookup.Child(new T().Type!);
        var openHouses = await list.Tree.Find(list.Path, child: _mapper.GetIsFullKey<T>(), value: false, MaxHouses);
        return openHouses ?? throw new PromiseException(Error.HouseNotFound);
    }

    /// <summary>Chooses the first house that isn't full.</summary>
    private sealed class AnyHouseHandler : HouseFinderOptionsHandler<HouseFinder.Options.AnyHouse>
    {
        protected override Promise<T> OnHandle<T>(HouseFinder.Options.AnyHouse options, Syncer syncer) =>
            Find<T>((FirebaseRealtimeDatabaseSyncer)syncer).ToPromise();

        private static async Task<T> Find<T>(FirebaseRealtimeDatabaseSyncer syncer) where T : House, new()
        {
            var openHouses = await syncer.FindOpenHouses<T>();
            var (id, entry) = openHouses.First();
            return syncer._mapper.MakeHouse<T>(id, RecordMapper.AsMap(entry));
        }
    }

    /// <summary>Chooses the house with the highest value among those that aren't full. In a tie, the last one wins.</summary>
    private sealed class HighestValueHandler : HouseFinderOptionsHandler<HouseFinder.Options.HighestValue>
    {
        protected override Promise<T> OnHandle<T>(HouseFinder.Options.HighestValue options, Syncer syncer)
        {
            // The caller has created the options for the type of house that they are looking for.
            var getValue = (Func<T, float?>)options.ConditionObject;
            return Find(getValue, (FirebaseRealtimeDatabaseSyncer)syncer).ToPromise();
        }

        /// <param name="getValue">Returns the value of a house, or null to exclude it.</param>
        private static async Task<T> Find<T>(Func<T, float?> getValue, FirebaseRealtimeDatabaseSyncer syncer) where T : House, new()
        {
            var openHouses = await syncer.FindOpenHouses<T>();
            var houses = openHouses.Select(entry => syncer._mapper.MakeHouse<T>(entry.Key, RecordMapper.AsMap(entry.Value)));
            var ratedHouses = houses.Select(house => (House: house, Value: getValue(house))).Where(static rated => rated.Value != null);
            var best = ratedHouses.OrderBy(static rated => rated.Value).LastOrDefault().House;
            return best ?? throw new PromiseException(Error.HouseNotFound);
        }
    }
}
