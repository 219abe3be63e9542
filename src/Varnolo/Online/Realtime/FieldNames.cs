namespace Varnolo.Online.Realtime;

/// <summary>Determines the names under which the fields of records are stored.</summary>
/// <param name="fieldInfoProvider">Lists the fields of a class.</param>
/// <param name="areShort">Whether to shorten the names, because every stored record repeats them.</param>
public class FieldNames(IFieldInfoProvider fieldInfoProvider, bool areShort)
{
    /// <summary>The short names of each class's fields, by their full names.</summary>
    private readonly Dictionary<Type, OrderedDictionary<string, string>> _shortNames = [];

    public IFieldInfoProvider FieldInfoProvider { get; } = fieldInfoProvider;

    public virtual string GetStoredName(Type type, string field)
    {
        if (!areShort) return field;
        if (!_shortNames.TryGetValue(type, out var names))
        {
            names = ShortNames.Shorten(FieldInfoProvider.GetFieldInfos(type).Select(static info => info.Name));
            _shortNames[type] = names;
        }
        return names[field];
    }
}
