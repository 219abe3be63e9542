namespace Varnolo.Online.Cloud;

internal enum WriteKind { Set, Merge, Update, Delete }

/// <summary>One change to one document, as data. Fields come as a map or as a record.</summary>
public sealed record DocumentWrite
{
    internal DocumentWrite(WriteKind kind, CloudPath path, object? fields)
    {
        Kind = kind;
        Path = path;
        Fields = fields == null ? new Dictionary<string, object?>() : CloudValue.ToMap(fields);
    }

    public CloudPath Path { get; }

    internal WriteKind Kind { get; }
    internal IReadOnlyDictionary<string, object?> Fields { get; }

    /// <summary>The document has these fields afterwards and no others.</summary>
    public static DocumentWrite Set(CloudPath path, object fields) => new(WriteKind.Set, path, fields);

    /// <summary>Puts the fields in place and leaves the document's others; makes the document if need be.</summary>
    public static DocumentWrite Merge(CloudPath path, object fields) => new(WriteKind.Merge, path, fields);

    /// <summary>
    /// Changes fields of a document that must exist. A name may lead into maps, as "multiplayerProfile.Name".
    /// </summary>
    public static DocumentWrite Update(CloudPath path, object fields) => new(WriteKind.Update, path, fields);

    /// <summary>Documents below it stay.</summary>
    public static DocumentWrite Delete(CloudPath path) => new(WriteKind.Delete, path, null);
}
