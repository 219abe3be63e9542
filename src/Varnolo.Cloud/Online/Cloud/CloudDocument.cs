namespace Varnolo.Online.Cloud;

/// <summary>A document as it was when it was read.</summary>
/// <param name="Fields">Null if the document doesn't exist.</param>
/// <param name="Version">Increases with every write. 0 if the document doesn't exist.</param>
public sealed record CloudDocument(CloudPath Path, IReadOnlyDictionary<string, object?>? Fields, long Version)
{
    /// <summary>Stands for a document that doesn't exist.</summary>
    public static CloudDocument Missing(CloudPath path) => new(path, Fields: null, Version: 0);

    public string Id => Path.Name!;

    public bool Exists => Fields != null;

    /// <summary>Finds a value by its path, for example "multiplayerProfile.Trophies".</summary>
    /// <returns>Whether the document has the field. Its value can be null.</returns>
    public bool TryGet(string field, out object? value)
    {
        value = Fields;
        foreach (var name in field.Split('.'))
            if (value is not IReadOnlyDictionary<string, object?> map || !map.TryGetValue(name, out value))
            {
                value = null;
                return false;
            }
        return Exists;
    }

    /// <summary>Gets the value of a field. Returns false if it's missing or has another type.</summary>
    public bool TryGet<T>(string field, out T value)
    {
        var isFound = TryGet(field, out var found) && found is T;
        value = isFound ? (T)found! : default!;
        return isFound;
    }

    /// <summary>Converts the document to a record; see <see cref="CloudValue.To{T}"/>.</summary>
    public T ConvertTo<T>() => CloudValue.To<T>(Fields);
}
