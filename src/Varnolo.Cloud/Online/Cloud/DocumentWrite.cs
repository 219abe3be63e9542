namespace Varnolo.Online.Cloud;

internal enum WriteKind { Set, Merge, Update, Delete }

/// <summary>A change to a single document. Its fields can be a map or a record.</summary>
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

    /// <summary>Creates the document, or replaces all of its fields.</summary>
    public static DocumentWrite Set(CloudPath path, object fields) => new(WriteKind.Set, path, fields);

    /// <summary>Sets these fields and keeps the others. Creates the document if it doesn't exist.</summary>
    public static DocumentWrite Merge(CloudPath path, object fields) => new(WriteKind.Merge, path, fields);

    /// <summary>Changes fields of a document that must exist. A name can be a path into a map, for example "multiplayerProfile.Name".</summary>
    public static DocumentWrite Update(CloudPath path, object fields) => new(WriteKind.Update, path, fields);

    /// <summary>Deletes the document, but not those below it.</summary>
    public static DocumentWrite Delete(CloudPath path) => new(WriteKind.Delete, path, null);
}
