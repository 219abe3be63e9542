using System.Collections.Concurrent;
using Newtonsoft.Json;

namespace Varnolo.Debug.Values;

/// <summary>
/// A type that is stored by name. Only basic value types and types of the game and the engine can be restored, so that stored data
/// can't instantiate any others.
/// </summary>
internal readonly record struct SerializedType
{
    private static readonly ConcurrentDictionary<SerializedType, Type?> TypeCache = new();

    private static readonly string[] OwnAssemblies = ["Varnolo", "Stagix"];

    [JsonProperty("typeName")] public string TypeName { get => field ?? ""; init; }
    [JsonProperty("assemblyName")] public string AssemblyName { get => field ?? ""; init; }
    [JsonProperty("isNull")] public bool IsNull { get; init; }

    public static SerializedType GetSerializedType(Type type)
    {
        var name = new SerializedType { TypeName = type.FullName ?? type.Name, AssemblyName = type.Assembly.GetName().Name ?? "" };
        TypeCache[name] = IsAllowed(type) ? type : null;
        return name;
    }

    public static SerializedType GetSerializedTypeOfObject(object? value) => value == null ? new() { IsNull = true } : GetSerializedType(value.GetType());

    /// <summary>Returns the type, or null if it doesn't exist or isn't allowed.</summary>
    public Type? GetUnSerializedType() => IsNull || TypeName == "" ? null : TypeCache.GetOrAdd(this, static name => name.LookUp());

    public bool Equals(SerializedType other)
    {
        if (IsNull || other.IsNull) return IsNull == other.IsNull;
        return TypeName == other.TypeName && AssemblyName == other.AssemblyName;
    }

    public override int GetHashCode() => IsNull ? 0 : HashCode.Combine(TypeName, AssemblyName);

    private static bool IsAllowed(Type type)
    {
        if (type.IsArray) return IsAllowed(type.GetElementType()!);
        if (type.IsGenericType) return type.GetGenericTypeDefinition() == typeof(List<>) && IsAllowed(type.GetGenericArguments()[0]);
        if (type.IsPrimitive || type == typeof(string) || type == typeof(decimal) || type.Namespace == "System.Numerics") return true;
        var assembly = type.Assembly.GetName().Name ?? "";
        return Array.Exists(OwnAssemblies, own => assembly == own || assembly.StartsWith($"{own}."));
    }

    /// <summary>Returns the type with this name if it's allowed, otherwise null. Only searches assemblies that are already loaded.</summary>
    private Type? LookUp()
    {
        // The lambda can't use the property itself, because this is a struct.
        var assemblyName = AssemblyName;
        var assembly = AppDomain.CurrentDomain.GetAssemblies().FirstOrDefault(assembly => assembly.GetName().Name == assemblyName);
        var type = assembly?.GetType(TypeName);
        return type != null && IsAllowed(type) ? type : null;
    }
}
