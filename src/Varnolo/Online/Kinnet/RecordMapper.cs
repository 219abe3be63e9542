using System.Reflection;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Converts users and houses to the dictionaries stored in the tree, and back. Where a field is stored depends on the class that declares
/// it: the community's own fields are at the top level, and the members' data and the public data in separate parts.
/// </summary>
internal sealed class RecordMapper
{
    private const string HouseGroup = "House", UserGroup = "User";

    private static readonly Type[] SourceTypes = [typeof(User), typeof(House), typeof(House.UserData), typeof(House.Rule)];
    private static readonly string[] HouseParts = [House.PublicData, House.HouseRules, House.InternalData, House.SourceData, House.Users];
    private static readonly string[] UserParts = [User.SourceData, User.PublicData, User.InternalData, User.Houses];

    // Fields that games add to an extended house or user, which only its members or the player can read.
    private readonly FirebaseSerializer _internalGameFields = Build(BindingFlags.Public, static owner => owner.IsAssignableTo(typeof(Extended)));

    // Fields that games add to an ordinary house or user, which everyone can read.
    private readonly FirebaseSerializer _publicGameFields = Build(
        BindingFlags.Public, static owner => !owner.IsAssignableTo(typeof(Extended)) && !SourceTypes.Contains(owner));

    // The community's own fields, such as House.userCount.
    private readonly FirebaseSerializer _communityFields = Build(BindingFlags.NonPublic, SourceTypes.Contains);

    private readonly FirebaseSerializer _allFields = Build(BindingFlags.Public | BindingFlags.NonPublic, static _ => true);

    // The short names of the parts of a house and a user.
    private readonly Optimize _partNames = new(fieldInfoProvider: null, optimize: true);
    private readonly Optimize.Group _houseKeys, _userKeys;

    public RecordMapper()
    {
        _partNames.OptimizeGroup(HouseGroup, [House.HouseRules, House.InternalData, House.PublicData, House.Users]);
        _partNames.OptimizeGroup(UserGroup, [User.Houses, User.InternalData, User.PublicData]);
        _houseKeys = _partNames.GetGroup(HouseGroup);
        _userKeys = _partNames.GetGroup(UserGroup);
    }

    /// <summary>The key under which the members of a house are stored.</summary>
    public string MembersKey => _houseKeys.Optimize(House.Users)!;

    /// <summary>The key of the field that says whether a house is full.</summary>
    public string FullKey<T>() where T : House => _communityFields.Optimize.Field<T>(nameof(House.isFull));

    /// <param name="parts">The parts to write, from the constants in <see cref="House"/>. If empty, all of them.</param>
    public Dictionary<string, object?> SerializeExtendedHouse(ExtendedHouse house, params IReadOnlyCollection<string> parts)
    {
        if (parts.Count == 0) parts = HouseParts;
        var map = parts.Contains(House.SourceData) ? _communityFields.Serialize(house) : [];
        if (parts.Contains(House.InternalData)) map.Set(House.InternalData, _houseKeys, _internalGameFields.Serialize(house));
        if (parts.Contains(House.HouseRules)) map.Set(House.HouseRules, _houseKeys, SerializeRules(house));
        if (parts.Contains(House.PublicData)) map.Set(House.PublicData, _houseKeys, SerializePublicData(house));
        if (parts.Contains(House.Users)) map.Set(House.Users, _houseKeys, SerializeMembers(house));
        return map;
    }

    public Dictionary<string, object?> SerializeMember(House.UserData member) => _allFields.Serialize(member);

    /// <param name="fields">The parts to write, from the constants in <see cref="User"/>. If empty, all of them.</param>
    public Dictionary<string, object?> SerializeExtendedUser(ExtendedUser user, params IReadOnlyCollection<string> fields)
    {
        if (fields.Count == 0 || fields.Contains(User.All)) fields = UserParts;
        var map = fields.Contains(User.SourceData) ? _communityFields.Serialize(user) : [];
        if (fields.Contains(User.PublicData)) map.Set(User.PublicData, _userKeys, _publicGameFields.Serialize(user.ExternalObject));
        if (fields.Contains(User.InternalData)) map.Set(User.InternalData, _userKeys, _internalGameFields.Serialize(user));
        if (fields.Contains(User.Houses)) map.Set(User.Houses, _userKeys, SerializeUserHouses(user));
        return map;
    }

    public Dictionary<string, object?> SerializeUserHouses(ExtendedUser user) =>
        user.Houses.ToDictionary(static house => house.Id!, object? (house) => _allFields.Serialize(house));

    public T MakeExtendedHouse<T>(string id, IReadOnlyDictionary<string, object?> map) where T : ExtendedHouse, new()
    {
        var house = new T { Id = id };
        ApplyExtendedHouse(house, map);
        return house;
    }

    public void ApplyExtendedHouse(ExtendedHouse house, IReadOnlyDictionary<string, object?> map)
    {
        house.RenewExternal();
        _publicGameFields.ParseUnto(house.ExternalObject!, Part(map, House.PublicData, _houseKeys));
        house.UsersObject = [.. Part(map, House.Users, _houseKeys).Select(member => ParseMember(house, member.Key, AsMap(member.Value)))];
        // Create the rules first, so that their stored states can be applied to them.
        house.SetupRules();
        var rules = Part(map, House.HouseRules, _houseKeys);
        foreach (var rule in house.Rules)
            if (rules.TryGetValue(rule.RuleId, out var state)) _communityFields.ParseUnto(rule, AsMap(state));
        _internalGameFields.ParseUnto(house, Part(map, House.InternalData, _houseKeys));
        _communityFields.ParseUnto(house, map);
    }

    /// <summary>Applies a configuration, which is written by hand and therefore has the full names of all fields.</summary>
    public void ApplyConfiguration(ExtendedHouse house, IReadOnlyDictionary<string, object?> configuration)
    {
        UseShortNames(false);
        try
        {
            ApplyExtendedHouse(house, configuration);
        }
        finally
        {
            UseShortNames(true);
        }
    }

    public void ApplyMember(House.UserData member, IReadOnlyDictionary<string, object?> map) => _allFields.ParseUnto(member, map);

    /// <summary>Creates a house from its public data only.</summary>
    public T MakeHouse<T>(string id, IReadOnlyDictionary<string, object?> map) where T : House, new()
    {
        var house = new T { Id = id };
        _publicGameFields.ParseUnto(house, Part(map, House.PublicData, _houseKeys));
        _communityFields.ParseUnto(house, map);
        return house;
    }

    /// <returns>Null for an empty dictionary.</returns>
    public T? MakeExtendedUser<T>(string id, IReadOnlyDictionary<string, object?> map) where T : ExtendedUser, new()
    {
        if (map.Count == 0) return null;
        var user = new T { Id = id };
        ApplyExtendedUser(user, map);
        return user;
    }

    public void ApplyExtendedUser(ExtendedUser user, IReadOnlyDictionary<string, object?> map)
    {
        if (map.Count == 0) return;
        _publicGameFields.ParseUnto(user.ExternalObject, Part(map, User.PublicData, _userKeys));
        _communityFields.ParseUnto(user, map);
        _internalGameFields.ParseUnto(user, Part(map, User.InternalData, _userKeys));
        user.Houses = ParseUserHouses(Part(map, User.Houses, _userKeys));
    }

    public List<House.Reference> ParseUserHouses(IReadOnlyDictionary<string, object?> map) => [.. map.Select(house =>
    {
        var reference = _allFields.Parse<House.Reference>(AsMap(house.Value));
        reference.Id = house.Key;
        return reference;
    })];

    public T MakeUser<T>(string id, IReadOnlyDictionary<string, object?> map) where T : User, new()
    {
        var user = new T { Id = id };
        _publicGameFields.ParseUnto(user, Part(map, User.PublicData, _userKeys));
        _communityFields.ParseUnto(user, map);
        return user;
    }

    /// <summary>
    /// Returns a value from the tree as a dictionary. A missing value becomes an empty one, and a list becomes one with indices as keys.
    /// </summary>
    public static IReadOnlyDictionary<string, object?> AsMap(object? value) => value switch
    {
        IReadOnlyDictionary<string, object?> map => map,
        IReadOnlyList<object?> list => Enumerable.Range(0, list.Count).ToDictionary(static index => $"{index}", index => list[index]),
        _ => new Dictionary<string, object?>(),
    };

    private void UseShortNames(bool isOn)
    {
        Optimize[] all = [_internalGameFields.Optimize, _publicGameFields.Optimize, _communityFields.Optimize, _allFields.Optimize, _partNames];
        foreach (var names in all) names.IsOn = isOn;
    }

    private Dictionary<string, object?> SerializeRules(ExtendedHouse house) =>
        house.Rules.ToDictionary(static rule => rule.RuleId, object? (rule) => _communityFields.Serialize(rule));

    private Dictionary<string, object?>? SerializePublicData(ExtendedHouse house) =>
        house.ExternalObject is { } publicHouse ? _publicGameFields.Serialize(publicHouse) : null;

    private Dictionary<string, object?> SerializeMembers(ExtendedHouse house) =>
        house.UsersObject.ToDictionary(static member => member.Id!, object? (member) => SerializeMember(member));

    private House.UserData ParseMember(ExtendedHouse house, string id, IReadOnlyDictionary<string, object?> map)
    {
        var member = (House.UserData)_allFields.Parse(map, house.UserDataType, helpers: []);
        member.Id = id;
        member.House = house;
        return member;
    }

    private static IReadOnlyDictionary<string, object?> Part(IReadOnlyDictionary<string, object?> map, string part, Optimize.Group group) =>
        AsMap(map.GetValueOrDefault(group.Optimize(part)!));

    private static FirebaseSerializer Build(BindingFlags flags, Predicate<Type> isOwner) =>
        new(new DefaultFieldInfoProvider(flags | BindingFlags.Instance, (_, field) => isOwner(field.DeclaringType!)), optimize: true);
}
