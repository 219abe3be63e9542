namespace Varnolo.Online.Cloud;

/// <summary>A document as it was when the cloud returned it.</summary>
/// <param name="Fields">Null if the document doesn't exist.</param>
/// <param name="Version">Increases with every write. 0 if the document doesn't exist.</param>
public sealed record CloudDocument(CloudPath Path, IReadOnlyDictionary<string, object?>? Fields, long Version)
{
    public string Id => Path.Name!;

    public bool Exists => Fields != null;

    /// <summary>Finds a value by the names that lead to it, for example "multiplayerProfile.Trophies".</summary>
    /// <returns>False if the document doesn't have the field. True for a stored null.</returns>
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

    /// <summary>Gets the value of a field if it has this type.</summary>
    public bool TryGet<T>(string field, out T value)
    {
        var isFound = TryGet(field, out var found) && found is T;
        value = isFound ? (T)found! : default!;
        return isFound;
    }

    /// <summary>Converts the document to a record; see <see cref="CloudValue.To{T}"/>.</summary>
    public T ConvertTo<T>() => CloudValue.To<T>(Fields);
}
