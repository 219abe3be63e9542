namespace Varnolo.Online.Realtime;

/// <summary>Short names for the fields of stored records: for groups of names, and for classes by their fields.</summary>
/// <param name="fieldInfoProvider">Tells the fields of a class; groups do without.</param>
/// <param name="optimize">Switched off, every name is its own short name.</param>
internal sealed class Optimize(IFieldInfoProvider? fieldInfoProvider, bool optimize)
{
    /// <inheritdoc cref="Optimize(IFieldInfoProvider?, bool)" path="/param[@name='optimize']"/>
    public bool IsOn { get; set; } = optimize;

    private readonly Dictionary<string, OrderedDictionary<string, string>> _optimizationGroupLookup = [];

    public IFieldInfoProvider? FieldInfoProvider { get; } = fieldInfoProvider;

    /// <summary>Makes a group, or makes it anew.</summary>
    public void OptimizeGroup(string group, IEnumerable<string> keys) => _optimizationGroupLookup[group] = ShortNames.Shorten(keys);

    public Group GetGroup(string group) => new(this, group);

    public Group GetGroup<T>() => new(this, GetGroupName(typeof(T)));

    public bool IsOptimized(string group) => _optimizationGroupLookup.ContainsKey(group);

    public string Field(Type type, string field) => IsOn ? GetClass(type)[field] : field;

    public string Field<T>(string field) => Field(typeof(T), field);

    /// <returns>Null without such a group.</returns>
    public string? Field(string group, string field) => IsOn ? _optimizationGroupLookup.GetValueOrDefault(group)?[field] : field;

    /// <summary>The full name behind a short one.</summary>
    public string DeOptimize(Type type, string field) => IsOn ? DeLookup(GetClass(type), field) : field;

    /// <inheritdoc cref="DeOptimize(Type, string)"/>
    public string DeOptimize<T>(string field) => DeOptimize(typeof(T), field);

    /// <inheritdoc cref="DeOptimize(Type, string)"/>
    /// <returns>Null without such a group.</returns>
    public string? DeOptimize(string group, string field) =>
        !IsOn ? field : _optimizationGroupLookup.TryGetValue(group, out var lookup) ? DeLookup(lookup, field) : null;

    private OrderedDictionary<string, string> GetClass(Type type)
    {
        var group = GetGroupName(type);
        if (!IsOptimized(group)) OptimizeGroup(group, FieldInfoProvider!.GetFieldInfos(type).Select(static field => field.Name));
        return _optimizationGroupLookup[group];
    }

    private static string GetGroupName(Type type) => $"class_{type.FullName}";

    private static string DeLookup(OrderedDictionary<string, string> lookup, string field)
    {
        foreach (var (name, shortName) in lookup)
            if (shortName == field) return name;
        throw new KeyNotFoundException($"Optimizer could not find field {field}");
    }

    /// <summary>One group of names, by itself.</summary>
    public sealed class Group(Optimize owner, string name)
    {
        public string? Optimize(string field) => owner.Field(name, field);

        public string? DeOptimize(string field) => owner.DeOptimize(name, field);
    }
}

/// <summary>Reads and writes maps under the short names of a group, or under plain ones without a group.</summary>
internal static class Optimize_Extensions
{
    public static T Get<T>(this IDictionary<string, T> map, string key, Optimize.Group? group, T defaultValue) =>
        map.TryGetValue(Shorten(key, group), out var value) ? value : defaultValue;

    /// <summary>The same for a value that must be a U.</summary>
    public static U Get<T, U>(this IDictionary<string, T> map, string key, Optimize.Group? group, U defaultValue) =>
        map.TryGetValue(Shorten(key, group), out var value) ? (U)(object?)value! : defaultValue;

    public static void Set<T>(this IDictionary<string, T> map, string key, Optimize.Group? group, T value) => map[Shorten(key, group)] = value;

    private static string Shorten(string key, Optimize.Group? group) => group == null ? key : group.Optimize(key)!;
}

/// <summary>Short names for records that store themselves, the same for the whole process.</summary>
internal abstract class OptimizerBase
{
    private static readonly Optimize Shared = new(new DefaultFieldInfoProvider(), optimize: true);

    public static string Lookup(Type type, string field) => Shared.Field(type, field);

    public static string DeLookup(Type type, string field) => Shared.DeOptimize(type, field);
}
