using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Stores houses. For each type of house there is also a list in which players can search. Its entries are copies of the houses' public parts.
/// </summary>
public partial class Syncer
{
    /// <summary>Stores a new house, and adds it to the user's list of their houses.</summary>
    public async Task CreateHouse(ExtendedHouse house, ExtendedUser user)
    {
        await StoreNewHouse(house);
        await AddReference(house, user);
    }

    /// <summary>Adds a member to a house, and the house to the user's list of their houses.</summary>
    /// <returns>The house as it is after joining.</returns>
    public async Task<T> JoinHouse<T>(string houseId, House.UserData newMember, ExtendedUser user) where T : ExtendedHouse, new()
    {
        var house = await AddMember<T>(houseId, newMember);
        await AddReference(house, user);
        return house;
    }

    /// <summary>Removes the user from a house, and the house from their list.</summary>
    public async Task LeaveHouse(string houseId, ExtendedUser user)
    {
        await RemoveMember(houseId, user.Id!);
        await RemoveReference(houseId, user);
    }

    /// <summary>Reads a house with all its data.</summary>
    public async Task<T> ReadHouse<T>(string houseId) where T : ExtendedHouse, new() => Mapper.MakeExtendedHouse<T>(houseId, await ReadHouseMap(houseId));

    /// <summary>Replaces the stored data of a house.</summary>
    public async Task WriteHouse(ExtendedHouse house, RecordParts parts)
    {
        await Update(GetHouseNode(house.Id), Mapper.SerializeExtendedHouse(house, parts));
        var listedParts = parts & RecordParts.Listed;
        if (listedParts != RecordParts.None) await Update(GetListEntryNode(house.Type, house.Id), Mapper.SerializeExtendedHouse(house, listedParts));
    }

    /// <summary>Replaces the stored data about a member of a house.</summary>
    public Task WriteMember(House.UserData member) => Set(GetMemberNode(member), Mapper.SerializeMember(member));

    /// <summary>Runs a rule on the stored house, and then updates the given house.</summary>
    /// <returns>False if the rule isn't ready or the house no longer exists.</returns>
    public async Task<bool> RunRule(ExtendedHouse house, House.Rule rule, House.Rule.Trigger trigger)
    {
        var change = await Change(GetHouseNode(house.Id), map =>
        {
            var storedHouse = (ExtendedHouse)Activator.CreateInstance(house.GetType())!;
            storedHouse.Id = house.Id;
            Mapper.ApplyExtendedHouse(storedHouse, map);
            if (!rule.ShouldRun(storedHouse, trigger)) return null;
            rule.Run(storedHouse, trigger);
            // The stored house has its own copy of the rule, which remembers that it has run.
            var storedRule = storedHouse.Rules.First(candidate => candidate.GetType() == rule.GetType());
            storedRule.complete = true;
            return new TreeChange(Mapper.SerializeExtendedHouse(storedHouse));
        });
        if (change.Outcome != ChangeOutcome.Changed) return false;
        Mapper.ApplyExtendedHouse(house, change.Map);
        return true;
    }

    /// <summary>Finds a house that isn't full. Reads only its public data.</summary>
    public async Task<T> FindHouse<T>(HouseFinder.Options options) where T : House, new()
    {
        const int MaxHouses = 100;
        var list = Nodes.HouseLookup.Child(House.TypeOf<T>()!);
        var entries = await list.Tree.Find(list.Path, child: Mapper.GetIsFullKey<T>(), value: false, MaxHouses);
        if (entries == null) throw new PromiseException(Error.HouseNotFound);
        var openHouses = entries.Select(entry => Mapper.MakeHouse<T>(entry.Key, RecordMapper.AsMap(entry.Value)));
        return (T?)options.Choose(openHouses) ?? throw new PromiseException(Error.HouseNotFound);
    }

    internal TreeNode GetHouseNode(string? houseId) => Nodes.Houses.Child(houseId!);

    internal TreeNode GetMemberNode(House.UserData member) => GetHouseNode(member.House!.Id).Child(Mapper.MembersKey).Child(member.Id!);

    internal TreeNode GetListEntryNode(string? type, string? houseId) => Nodes.HouseLookup.Child(type!).Child(houseId!);

    internal async Task<IReadOnlyDictionary<string, object?>> ReadHouseMap(string houseId)
    {
        var house = await Read(GetHouseNode(houseId));
        if (house.Value == null) throw new PromiseException(Error.HouseNotFound);
        return RecordMapper.AsMap(house.Value);
    }

    internal async Task StoreNewHouse(ExtendedHouse house)
    {
        house.Id ??= Nodes.Houses.NewChild().Key;
        // Write the house before its list entry. A house without an entry just can't be found, but an entry without a house is invalid.
        await Set(GetHouseNode(house.Id), Mapper.SerializeExtendedHouse(house));
        await Set(GetListEntryNode(house.Type, house.Id), Mapper.SerializeExtendedHouse(house, RecordParts.Listed));
    }

    internal async Task<T> AddMember<T>(string houseId, House.UserData newMember) where T : ExtendedHouse, new()
    {
        if (!new T().MemberType.IsInstanceOfType(newMember)) throw new PromiseException(Error.WrongUserDataType);
        var change = await Change(GetHouseNode(houseId), map =>
        {
            var storedHouse = Mapper.MakeExtendedHouse<T>(houseId, map);
            AddMemberTo(storedHouse, newMember);
            return new TreeChange(Mapper.SerializeExtendedHouse(storedHouse));
        });
        if (change.Outcome == ChangeOutcome.Unchanged) throw new PromiseException($"Could not join house {houseId}");
        if (change.Outcome == ChangeOutcome.MissingOrDeleted)
        {
            // Remove the house from the list too, so that other players don't find it.
            await Set(GetListEntryNode(House.TypeOf<T>(), houseId), null);
            throw new PromiseException(Error.HouseNotFound);
        }
        var house = Mapper.MakeExtendedHouse<T>(houseId, change.Map);
        CopySizeToPublicData(house);
        await Update(GetListEntryNode(house.Type, houseId), Mapper.SerializeExtendedHouse(house, RecordParts.Listed));
        return house;
    }

    /// <summary>Removes a member from a house. Deletes the house if they were the last one.</summary>
    internal Task RemoveMember(string houseId, string userId) => Change(GetHouseNode(houseId), map =>
    {
        var members = RecordMapper.AsMap(map.GetValueOrDefault(Mapper.MembersKey)).ToDictionary();
        members.Remove(userId);
        if (members.Count == 0) return TreeChange.Delete;
        return new TreeChange(new Dictionary<string, object?>(map) { [Mapper.MembersKey] = members });
    });

    internal async Task RemoveReference(string houseId, ExtendedUser user)
    {
        user.Houses.RemoveAll(house => house.Id == houseId);
        await WriteSelf(user, RecordParts.HouseReferences);
    }

    private async Task AddReference(House house, ExtendedUser user)
    {
        if (user.Houses.Exists(reference => reference.Id == house.Id)) return;
        user.Houses.Add(new(house.Type, house.Id));
        await WriteSelf(user, RecordParts.HouseReferences);
    }

    /// <summary>
    /// Adds a member, unless the house is full. Players who already belong to it can join again, but their stored data stays the same. In both cases, the
    /// caller's record of the member gets the right <see cref="House.UserData.joinOrder"/>.
    /// </summary>
    private static void AddMemberTo(ExtendedHouse house, House.UserData newMember)
    {
        var members = house.Members.ToList();
        var existingMember = members.Find(member => member.Id == newMember.Id);
        if (existingMember != null)
        {
            newMember.joinOrder = existingMember.joinOrder;
        }
        else
        {
            if (members.Count >= house.userLimit) throw new PromiseException(Error.HouseFull);
            newMember.joinOrder = members.Count;
            members.Add(newMember);
        }
        house.Members = members;
        house.userCount = members.Count;
    }

    /// <summary>The public data is a record of its own, which has the same fields for the size of the house.</summary>
    private static void CopySizeToPublicData(ExtendedHouse house)
    {
        if (house.PublicHouse is not { } publicData) return;
        publicData.userCount = house.userCount;
        publicData.isFull = house.isFull;
    }
}
