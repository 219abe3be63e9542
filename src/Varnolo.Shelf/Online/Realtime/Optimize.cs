namespace Varnolo.Online.Realtime;

/// <summary>
/// Shortens the field names of stored records, and finds the full names again. The fields of a class form a group, and there can be other groups, each with
/// its own short names.
/// </summary>
/// <param name="fieldInfoProvider">Lists the fields of a class. Not needed for groups.</param>
/// <param name="optimize">Whether to shorten names. If false, names stay as they are.</param>
internal sealed class Optimize(IFieldInfoProvider? fieldInfoProvider, bool optimize) : FieldNames(fieldInfoProvider!, optimize)
{
    /// <inheritdoc cref="Optimize(IFieldInfoProvider?, bool)" path="/param[@name='optimize']"/>
    public bool IsOn { get; set; } = optimize;

    private readonly Dictionary<string, OrderedDictionary<string, string>> _shortNamesByGroup = [];

    /// <summary>Creates short names for a group, and replaces those that it had.</summary>
    public void OptimizeGroup(string group, IEnumerable<string> keys) => _shortNamesByGroup[group] = ShortNames.Shorten(keys);

    public Group GetGroup(string group) => new(this, group);

    public Group GetGroup<T>() => new(this, GetGroupName(typeof(T)));

    /// <summary>Whether the group has short names.</summary>
    public bool IsOptimized(string group) => _shortNamesByGroup.ContainsKey(group);

    public override string GetStoredName(Type type, string field) => IsOn ? GetShortNames(type)[field] : field;

    /// <returns>Null if there is no such group.</returns>
    public string? GetStoredName(string group, string field) => IsOn ? _shortNamesByGroup.GetValueOrDefault(group)?[field] : field;

    public string GetFullName(Type type, string storedName) => IsOn ? FindFullName(GetShortNames(type), storedName) : storedName;

    /// <returns>Null if there is no such group.</returns>
    public string? GetFullName(string group, string storedName)
    {
        if (!IsOn) return storedName;
        return _shortNamesByGroup.TryGetValue(group, out var lookup) ? FindFullName(lookup, storedName) : null;
    }

    /// <summary>Returns the short names of a class's fields. They are created when they are first needed.</summary>
    private OrderedDictionary<string, string> GetShortNames(Type type)
    {
        var group = GetGroupName(type);
        if (!IsOptimized(group)) OptimizeGroup(group, FieldInfoProvider.GetFieldInfos(type).Select(static field => field.Name));
        return _shortNamesByGroup[group];
    }

    private static string GetGroupName(Type type) => $"class_{type.FullName}";

    private static string FindFullName(OrderedDictionary<string, string> lookup, string field)
    {
        foreach (var (name, shortName) in lookup)
            if (shortName == field) return name;
        throw new KeyNotFoundException($"Optimizer could not find field {field}");
    }

    /// <summary>The short names that belong to one group.</summary>
    public sealed class Group(Optimize owner, string name)
    {
        public string? GetStoredName(string field) => owner.GetStoredName(name, field);
        public string? GetFullName(string storedName) => owner.GetFullName(name, storedName);
    }
}

/// <summary>Accesses dictionary entries by the short field names that a group defines, or by their full names if the group is null.</summary>
internal static class Optimize_Extensions
{
    public static T Get<T>(this IDictionary<string, T> map, string key, Optimize.Group? group, T defaultValue) =>
        map.TryGetValue(Shorten(key, group), out var value) ? value : defaultValue;

    /// <summary>Returns the value for a key, cast to <typeparamref name="U"/>, or the default value if the key is missing.</summary>
    public static U Get<T, U>(this IDictionary<string, T> map, string key, Optimize.Group? group, U defaultValue) =>
        map.TryGetValue(Shorten(key, group), out var value) ? (U)(object?)value! : defaultValue;

    public static void Set<T>(this IDictionary<string, T> map, string key, Optimize.Group? group, T value) => map[Shorten(key, group)] = value;

    private static string Shorten(string key, Optimize.Group? group) => group == null ? key : group.GetStoredName(key)!;
}

/// <summary>Short names for records that serialise themselves, shared by the whole process.</summary>
internal abstract class OptimizerBase
{
    private static readonly Optimize Shared = new(new DefaultFieldInfoProvider(), optimize: true);

    /// <summary>Returns the short name of a field.</summary>
    public static string Lookup(Type type, string field) => Shared.GetStoredName(type, field);

    /// <summary>Returns the full name of a field from its short name.</summary>
    public static string DeLookup(Type type, string field) => Shared.GetFullName(type, field);
}
