using System.Reflection;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Converts users and houses to the dictionaries that the tree stores, and back. The community's own fields are at the top level of a dictionary. Each of the
/// other <see cref="RecordParts"/> is a dictionary of its own.
/// </summary>
/// <param name="useShortNames">Whether fields and parts are stored under short names, such as "uL" for "userLimit".</param>
internal sealed class RecordMapper(bool useShortNames)
{
    /// <summary>The keys of the parts of a record.</summary>
    private sealed record PartKeys(string PublicData, string InternalData, string Rules, string Members, string HouseReferences);

    private static readonly PartKeys ShortKeys = new(PublicData: "pD", InternalData: "iD", Rules: "hR", Members: "u", HouseReferences: "h");

    private static readonly PartKeys FullKeys = new(
        PublicData: "publicData", InternalData: "internalData", Rules: "houseRules", Members: "users", HouseReferences: "houses");

    /// <summary>The classes that declare the community's own fields. Classes derived from them belong to a game.</summary>
    private static readonly Type[] CommunityTypes = [typeof(User), typeof(House), typeof(House.UserData), typeof(House.Rule)];

    private readonly PartKeys _keys = useShortNames ? ShortKeys : FullKeys;

    // Each of the following serialisers reads and writes only some of a record's fields, depending on the class that declares them.

    /// <summary>The community's own fields, such as <see cref="House.userCount"/>. Stored rules have no others.</summary>
    private readonly Serializer _communityFields = SelectFields(BindingFlags.NonPublic, CommunityTypes.Contains, useShortNames);

    /// <summary>The fields that a game adds to its class of houses or users. Everyone can read them.</summary>
    private readonly Serializer _publicDataFields = SelectFields(
        BindingFlags.Public, static type => !type.IsAssignableTo(typeof(Extended)) && !CommunityTypes.Contains(type), useShortNames);

    /// <summary>The fields that a game adds to its class of extended houses or users. Only the house's members or the user themselves can read them.</summary>
    private readonly Serializer _internalDataFields = SelectFields(BindingFlags.Public, static type => type.IsAssignableTo(typeof(Extended)), useShortNames);

    /// <summary>All fields, for records that aren't divided into parts: members, and references to houses.</summary>
    private readonly Serializer _allFields = SelectFields(BindingFlags.Public | BindingFlags.NonPublic, static _ => true, useShortNames);

    /// <summary>The key under which the members of a house are stored.</summary>
    public string MembersKey => _keys.Members;

    /// <summary>
    /// Returns a value from the tree as a dictionary. A missing value becomes an empty one, and a list becomes one with indices as keys.
    /// </summary>
    public static IReadOnlyDictionary<string, object?> AsMap(object? value) => value switch
    {
        IReadOnlyDictionary<string, object?> map => map,
        IReadOnlyList<object?> list => Enumerable.Range(0, list.Count).ToDictionary(static index => $"{index}", index => list[index]),
        _ => new Dictionary<string, object?>(),
    };

    /// <summary>Returns the key of the field that says whether a house is full.</summary>
    public string GetIsFullKey<T>() where T : House => _communityFields.Names.GetStoredName(typeof(T), nameof(House.isFull));

    // Users

    public Dictionary<string, object?> SerializeExtendedUser(ExtendedUser user, RecordParts parts = RecordParts.All)
    {
        var map = SerializeFields(user, user.PublicUser, parts);
        if (parts.HasFlag(RecordParts.HouseReferences)) map[_keys.HouseReferences] = SerializeUserHouses(user);
        return map;
    }

    public Dictionary<string, object?> SerializeUserHouses(ExtendedUser user) =>
        user.Houses.ToDictionary(static house => house.Id!, object? (house) => _allFields.Serialize(house));

    /// <summary>Creates a user from their public data only.</summary>
    public T MakeUser<T>(string id, IReadOnlyDictionary<string, object?> map) where T : User, new()
    {
        var user = new T { Id = id };
        _publicDataFields.ParseUnto(user, GetPart(map, _keys.PublicData));
        _communityFields.ParseUnto(user, map);
        return user;
    }

    /// <returns>Null for an empty dictionary.</returns>
    public T? MakeExtendedUser<T>(string id, IReadOnlyDictionary<string, object?> map) where T : ExtendedUser, new()
    {
        if (map.Count == 0) return null;
        var user = new T { Id = id };
        ApplyExtendedUser(user, map);
        return user;
    }

    /// <summary>Updates a user with stored data. An empty dictionary changes nothing.</summary>
    public void ApplyExtendedUser(ExtendedUser user, IReadOnlyDictionary<string, object?> map)
    {
        if (map.Count == 0) return;
        _publicDataFields.ParseUnto(user.PublicUser, GetPart(map, _keys.PublicData));
        _communityFields.ParseUnto(user, map);
        _internalDataFields.ParseUnto(user, GetPart(map, _keys.InternalData));
        user.Houses = ParseUserHouses(GetPart(map, _keys.HouseReferences));
    }

    public List<House.Reference> ParseUserHouses(IReadOnlyDictionary<string, object?> map)
    {
        var houses = new List<House.Reference>();
        foreach (var (id, fields) in map)
        {
            var house = (House.Reference)_allFields.Parse(AsMap(fields), typeof(House.Reference));
            house.Id = id;
            houses.Add(house);
        }
        return houses;
    }

    // Houses

    public Dictionary<string, object?> SerializeExtendedHouse(ExtendedHouse house, RecordParts parts = RecordParts.All)
    {
        var map = SerializeFields(house, house.PublicHouse, parts);
        if (parts.HasFlag(RecordParts.Rules)) map[_keys.Rules] = SerializeRules(house);
        if (parts.HasFlag(RecordParts.Members)) map[_keys.Members] = SerializeMembers(house);
        return map;
    }

    public Dictionary<string, object?> SerializeMember(House.UserData member) => _allFields.Serialize(member);

    /// <summary>Creates a house from its public data only.</summary>
    public T MakeHouse<T>(string id, IReadOnlyDictionary<string, object?> map) where T : House, new()
    {
        var house = new T { Id = id };
        _publicDataFields.ParseUnto(house, GetPart(map, _keys.PublicData));
        _communityFields.ParseUnto(house, map);
        return house;
    }

    public T MakeExtendedHouse<T>(string id, IReadOnlyDictionary<string, object?> map) where T : ExtendedHouse, new()
    {
        var house = new T { Id = id };
        ApplyExtendedHouse(house, map);
        return house;
    }

    /// <summary>Updates a house with stored data. The public data and the members are replaced.</summary>
    public void ApplyExtendedHouse(ExtendedHouse house, IReadOnlyDictionary<string, object?> map)
    {
        house.ClearPublicData();
        _publicDataFields.ParseUnto(house.PublicHouse!, GetPart(map, _keys.PublicData));
        house.Members = ParseMembers(house, GetPart(map, _keys.Members));
        ApplyRules(house, GetPart(map, _keys.Rules));
        _internalDataFields.ParseUnto(house, GetPart(map, _keys.InternalData));
        _communityFields.ParseUnto(house, map);
    }

    public void ApplyMember(House.UserData member, IReadOnlyDictionary<string, object?> map) => _allFields.ParseUnto(member, map);

    /// <summary>Serialises the parts that users and houses have in common.</summary>
    /// <param name="publicRecord">The public data of the user or house, which is a record of its own.</param>
    private Dictionary<string, object?> SerializeFields(object record, object? publicRecord, RecordParts parts)
    {
        var map = parts.HasFlag(RecordParts.CommunityFields) ? _communityFields.Serialize(record) : [];
        if (parts.HasFlag(RecordParts.PublicData)) map[_keys.PublicData] = publicRecord == null ? null : _publicDataFields.Serialize(publicRecord);
        if (parts.HasFlag(RecordParts.InternalData)) map[_keys.InternalData] = _internalDataFields.Serialize(record);
        return map;
    }

    private Dictionary<string, object?> SerializeRules(ExtendedHouse house) =>
        house.Rules.ToDictionary(static rule => rule.RuleId, object? (rule) => _communityFields.Serialize(rule));

    private Dictionary<string, object?> SerializeMembers(ExtendedHouse house) =>
        house.Members.ToDictionary(static member => member.Id!, object? (member) => SerializeMember(member));

    /// <summary>Updates the house's rules with their stored states. The house creates the rules themselves.</summary>
    private void ApplyRules(ExtendedHouse house, IReadOnlyDictionary<string, object?> states)
    {
        house.SetupRules();
        foreach (var rule in house.Rules)
            if (states.TryGetValue(rule.RuleId, out var state)) _communityFields.ParseUnto(rule, AsMap(state));
    }

    private List<House.UserData> ParseMembers(ExtendedHouse house, IReadOnlyDictionary<string, object?> map)
    {
        var members = new List<House.UserData>();
        foreach (var (id, fields) in map)
        {
            var member = (House.UserData)_allFields.Parse(AsMap(fields), house.MemberType);
            member.Id = id;
            member.House = house;
            members.Add(member);
        }
        return members;
    }

    /// <summary>Returns a part of a record, which is empty if it isn't stored.</summary>
    private static IReadOnlyDictionary<string, object?> GetPart(IReadOnlyDictionary<string, object?> map, string key) => AsMap(map.GetValueOrDefault(key));

    /// <summary>Creates a serialiser for the fields that are declared by certain classes.</summary>
    private static Serializer SelectFields(BindingFlags visibility, Predicate<Type> isDeclaredBy, bool useShortNames)
    {
        var fields = new DefaultFieldInfoProvider(visibility | BindingFlags.Instance, (_, field) => isDeclaredBy(field.DeclaringType!));
        return new(new FieldNames(fields, useShortNames));
    }
}
