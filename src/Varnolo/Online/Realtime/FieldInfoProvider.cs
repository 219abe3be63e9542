using System.Reflection;

namespace Varnolo.Online.Realtime;

/// <summary>Determines which fields of a record are stored.</summary>
public interface IFieldInfoProvider
{
    IReadOnlyList<FieldInfo> GetFieldInfos(Type type);
}

/// <param name="isValid">Selects the fields. If null, all fields are included.</param>
internal sealed class DefaultFieldInfoProvider(
    BindingFlags bindingFlags = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, Func<Type, FieldInfo, bool>? isValid = null)
    : IFieldInfoProvider
{
    private readonly Dictionary<Type, FieldInfo[]> _fieldInfoDictionary = [];

    public IReadOnlyList<FieldInfo> GetFieldInfos(Type type)
    {
        if (_fieldInfoDictionary.TryGetValue(type, out var fields)) return fields;
        fields = type.GetFields(bindingFlags);
        if (isValid != null) fields = Array.FindAll(fields, field => isValid(type, field));
        _fieldInfoDictionary[type] = fields;
        return fields;
    }
}
