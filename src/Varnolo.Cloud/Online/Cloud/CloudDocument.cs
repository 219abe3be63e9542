namespace Varnolo.Online.Cloud;

/// <summary>A document as it was when the cloud answered.</summary>
/// <param name="Fields">Null where there is no such document.</param>
/// <param name="Version">Grows with every write; 0 where there is no such document.</param>
public sealed record CloudDocument(CloudPath Path, IReadOnlyDictionary<string, object?>? Fields, long Version)
{
    public string Id => Path.Name!;

    public bool Exists => Fields != null;

    /// <summary>Finds a value by the names that lead to it, as "multiplayerProfile.Trophies".</summary>
    /// <returns>False where the document lacks it; a stored null is there.</returns>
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

    /// <summary>The value if the document has one of this type there.</summary>
    public bool TryGet<T>(string field, out T value)
    {
        var isFound = TryGet(field, out var found) && found is T;
        value = isFound ? (T)found! : default!;
        return isFound;
    }

    /// <summary>The document as a record; see <see cref="CloudValue.To{T}"/>.</summary>
    public T ConvertTo<T>() => CloudValue.To<T>(Fields);
}
