namespace Varnolo.Online.Realtime;

/// <summary>Finds the types of self-serialising records by their names.</summary>
internal static class SelfSerializerExtensions
{
    extension(SelfSerializer record)
    {
        public string GetSerializedType() => record.GetType().FullName!;

        /// <summary>Finds a record type by its full name. Returns null for types that don't serialise themselves.</summary>
        public static Type? GetType(string typeName) =>
            typeof(SelfSerializer).Assembly.GetType(typeName) is { } type && type.IsAssignableTo(typeof(SelfSerializer)) ? type : null;

        public static object? CreateFrom(IReadOnlyDictionary<string, object?>? map, string typeName) =>
            SelfSerializer.GetType(typeName) is { } type ? SelfSerializer.CreateFrom(map, type) : null;
    }
}
