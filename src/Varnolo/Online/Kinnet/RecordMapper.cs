using System.Reflection;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Kinnet;

/// <summary>
/// Converts users and houses to the maps that are stored in the tree, and back. The class that declares a field determines where it's
/// stored: the community's own fields at the top level, data for members in one part, and public data in another.
/// </summary>
internal sealed class RecordMapper
{
    private const string HouseGroup = "House", UserGroup = "User";

    private static readonly Type[] SourceTypes = [typeof(User), typeof(House), typeof(House.UserData), typeof(House.Rule)];
    private static readonly string[] HouseParts = [House.PublicData, House.HouseRules, House.InternalData, House.SourceData, House.Users];

    private readonly FirebaseSerializer _internal = Build(BindingFlags.Public, static owner => owner.IsAssignableTo(typeof(Extended)));
    private readonly FirebaseSerializer _public = Build(
        BindingFlags.Public, static owner => !owner.IsAssignableTo(typeof(Extended)) && !SourceTypes.Contains(owner));
    private readonly FirebaseSerializer _source = Build(BindingFlags.NonPublic, SourceTypes.Contains);
    private readonly FirebaseSerializer _simple = Build(BindingFlags.Public | BindingFlags.NonPublic, static _ => true);
    private readonly Optimize _groups = new(null, optimize: true);
    private readonly Optimize.Group _house, _user;

    public RecordMapper()
    {
        _groups.OptimizeGroup(HouseGroup, [House.HouseRules, House.InternalData, House.PublicData, House.Users]);
        _groups.OptimizeGroup(UserGroup, [User.Houses, User.InternalData, User.PublicData]);
        _house = _groups.GetGroup(HouseGroup);
        _user = _groups.GetGroup(UserGroup);
    }

    /// <summary>Must be switched off for configurations, which people write with full names.</summary>
    public void SetOptimize(bool isOn)
    {
        foreach (var optimizer in (Optimize[])[_internal.Optimize, _public.Optimize, _source.Optimize, _simple.Optimize, _groups]) optimizer.IsOn = isOn;
    }

    /// <summary>The key under which the members of a house are stored.</summary>
    public string MembersKey => _house.Optimize(House.Users)!;

    /// <summary>The key for finding houses with room.</summary>
    public string FullKey<T>() where T : House => _source.Optimize.Field<T>("isFull");

    /// <param name="parts">The parts to write, from the constants in <see cref="House"/>. If empty, all of them.</param>
    public Dictionary<string, object?> SerializeExtendedHouse(ExtendedHouse house, params IReadOnlyCollection<string> parts)
    {
        if (parts.Count == 0) parts = HouseParts;
        var map = parts.Contains(House.SourceData) ? _source.Serialize(house, []) : [];
        if (parts.Contains(House.InternalData)) map.Set(House.InternalData, _house, _internal.Serialize(house, []));
        if (parts.Contains(House.HouseRules))
            map.Set(House.HouseRules, _house, house.Rules.ToDictionary(static rule => rule.RuleId, object? (rule) => _source.Serialize(rule, [])));
        if (parts.Contains(House.PublicData)) map.Set(House.PublicData, _house, house.ExternalObject is { } external ? _public.Serialize(external, []) : null);
        if (parts.Contains(House.Users))
            map.Set(House.Users, _house, house.UsersObject.ToDictionary(static member => member.Id!, object? (member) => SerializeMember(member)));
        return map;
    }

    public Dictionary<string, object?> SerializeMember(House.UserData member) => _simple.Serialize(member, []);

    /// <param name="fields">The parts to write, from the constants in <see cref="User"/>. If empty, all of them.</param>
    public Dictionary<string, object?> SerializeExtendedUser(ExtendedUser user, params IReadOnlyCollection<string> fields)
    {
        var isWhole = fields.Count == 0 || fields.Contains(User.All);
        var map = isWhole || fields.Contains(User.SourceData) ? _source.Serialize(user, []) : [];
        if (isWhole || fields.Contains(User.PublicData)) map.Set(User.PublicData, _user, _public.Serialize(user.ExternalObject, []));
        if (isWhole || fields.Contains(User.InternalData)) map.Set(User.InternalData, _user, _internal.Serialize(user, []));
        if (isWhole || fields.Contains(User.Houses)) map.Set(User.Houses, _user, SerializeUserHouses(user));
        return map;
    }

    public Dictionary<string, object?> SerializeUserHouses(ExtendedUser user) =>
        user.Houses.ToDictionary(static house => house.Id!, object? (house) => _simple.Serialize(house, []));

    public T MakeExtendedHouse<T>(string id, IReadOnlyDictionary<string, object?> map) where T : ExtendedHouse, new()
    {
        var house = new T { Id = id };
        ApplyExtendedHouse(house, map);
        return house;
    }

    public void ApplyExtendedHouse(ExtendedHouse house, IReadOnlyDictionary<string, object?> map)
    {
        house.RenewExternal();
        _public.ParseUnto(house.ExternalObject!, Part(map, House.PublicData, _house), []);
        house.UsersObject = [.. Part(map, House.Users, _house).Select(member => ParseMember(house, member.Key, AsMap(member.Value)))];
        house.SetupRules();
        var rules = Part(map, House.HouseRules, _house);
        foreach (var rule in house.Rules)
            if (rules.TryGetValue(rule.RuleId, out var state)) _source.ParseUnto(rule, AsMap(state), []);
        _internal.ParseUnto(house, Part(map, House.InternalData, _house), []);
        _source.ParseUnto(house, map, []);
    }

    public void ApplyMember(House.UserData member, IReadOnlyDictionary<string, object?> map) => _simple.ParseUnto(member, map, []);

    /// <summary>A house that isn't extended is itself the record with the public data.</summary>
    public T MakeHouse<T>(string id, IReadOnlyDictionary<string, object?> map) where T : House, new()
    {
        var house = new T { Id = id };
        _public.ParseUnto(house, Part(map, House.PublicData, _house), []);
        _source.ParseUnto(house, map, []);
        return house;
    }

    /// <returns>Null for an empty map.</returns>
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
        _public.ParseUnto(user.ExternalObject, Part(map, User.PublicData, _user), []);
        _source.ParseUnto(user, map, []);
        _internal.ParseUnto(user, Part(map, User.InternalData, _user), []);
        user.Houses = ParseUserHouses(Part(map, User.Houses, _user));
    }

    public List<House.Reference> ParseUserHouses(IReadOnlyDictionary<string, object?> map) => [.. map.Select(house =>
    {
        var reference = _simple.Parse<House.Reference>(AsMap(house.Value), []);
        reference.Id = house.Key;
        return reference;
    })];

    public T MakeUser<T>(string id, IReadOnlyDictionary<string, object?> map) where T : User, new()
    {
        var user = new T { Id = id };
        _public.ParseUnto(user, Part(map, User.PublicData, _user), []);
        _source.ParseUnto(user, map, []);
        return user;
    }

    /// <summary>
    /// Returns a value from the tree as a map. A missing value becomes an empty map, and a list a map with its indices as keys.
    /// </summary>
    public static IReadOnlyDictionary<string, object?> AsMap(object? value) => value switch
    {
        IReadOnlyDictionary<string, object?> map => map,
        IReadOnlyList<object?> list => Enumerable.Range(0, list.Count).ToDictionary(static place => $"{place}", place => list[place]),
        _ => new Dictionary<string, object?>(),
    };

    private House.UserData ParseMember(ExtendedHouse house, string id, IReadOnlyDictionary<string, object?> map)
    {
        var member = (House.UserData)_simple.Parse(map, house.UserDataType, []);
        member.Id = id;
        member.House = house;
        return member;
    }

    private static IReadOnlyDictionary<string, object?> Part(IReadOnlyDictionary<string, object?> map, string part, Optimize.Group group) =>
        AsMap(map.GetValueOrDefault(group.Optimize(part)!));

    private static FirebaseSerializer Build(BindingFlags flags, Predicate<Type> isOwner) =>
        new(new DefaultFieldInfoProvider(flags | BindingFlags.Instance, (_, field) => isOwner(field.DeclaringType!)), optimize: true);
}
