using System.Data.Common;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>The documents in the database. Access isn't checked here.</summary>
internal sealed class DocumentTable(CloudSession session)
{
    private const string Columns = "path, fields, version";

    /// <summary>The maximum length of a document, ten times that of the largest save. Every change writes the whole document.</summary>
    public const int MaxDocumentLength = 1024 * 1024;

    private readonly SqlDialect _dialect = session.Dialect;

    public CloudDocument Read(CloudPath path) =>
        session.Query($"SELECT {Columns} FROM documents WHERE path = $0", Read, path.ToString()).FirstOrDefault() ?? CloudDocument.Missing(path);

    /// <summary>Returns one field, or null if it's missing or too long.</summary>
    public object? ReadField(CloudPath path, string field, int maxLength)
    {
        if (ReadFields(path)?.GetValueOrDefault(field) is not StoredText text) return null;
        return text.Letters.Length <= maxLength ? StoredValue.Read($"{text}") : null;
    }

    /// <summary>Returns the document's version, or 0 if the document doesn't exist.</summary>
    public long ReadVersion(CloudPath path) =>
        session.Query("SELECT version FROM documents WHERE path = $0", static row => row.GetInt64(0), path.ToString()).FirstOrDefault();

    /// <summary>Returns the documents in a collection that have been written since the given version, in order.</summary>
    public List<CloudDocument> ReadSince(CloudPath collection, long version) =>
        session.Find($"SELECT {Columns} FROM documents WHERE collection = $0 AND version > $1 ORDER BY version, path", Read, collection.ToString(), version);

    /// <summary>
    /// Returns the document, or all documents in the collection, in the form in which changes are reported. The text isn't parsed, because the parsed fields
    /// would need a hundred times as much memory.
    /// </summary>
    public List<DocumentChange> ReadTexts(CloudPath path, bool isCollection)
    {
        var texts = session.Query(
            $"SELECT {Columns} FROM documents WHERE {(isCollection ? "collection" : "path")} = $0 ORDER BY version, path",
            static row => new DocumentChange(row.GetString(0), row.GetInt64(2), row.GetString(1)),
            path.ToString());
        var isMissingDocument = !isCollection && texts.Count == 0;
        return isMissingDocument ? [new DocumentChange(path.ToString(), Version: 0, Text: null)] : texts;
    }

    /// <summary>Returns the current versions of the given documents, without those that don't exist.</summary>
    public List<(string Path, long Version)> ReadVersions(IEnumerable<string> paths) =>
        session.Query(
            $"SELECT path, version FROM documents WHERE {_dialect.IsAmong("path", "$0")}",
            static row => (row.GetString(0), row.GetInt64(1)),
            _dialect.WriteList(paths));

    /// <summary>Returns the total length of the given documents.</summary>
    public long Measure(IEnumerable<CloudPath> paths) =>
        session.Query(
            $"SELECT length(fields) FROM documents WHERE {_dialect.IsAmong("path", "$0")}",
            static row => row.GetInt64(0),
            _dialect.WriteList(paths.Select(static path => $"{path}"))).Sum();

    /// <summary>Returns the number of documents in each collection, and the highest version among them.</summary>
    public List<(string Collection, long Count, long Version)> ReadExtent(IEnumerable<string> collections) => session.Query(
        $"SELECT collection, count(*), max(version) FROM documents WHERE {_dialect.IsAmong("collection", "$0")} GROUP BY collection",
        static row => (row.GetString(0), row.GetInt64(1), row.GetInt64(2)), _dialect.WriteList(collections));

    public List<CloudDocument> Find(DocumentQuery query) => Find(query, static document => document);

    /// <param name="select">Returns the part of a document that the caller needs. The rest isn't kept in memory.</param>
    public List<T> Find<T>(DocumentQuery query, Func<CloudDocument, T> select) where T : class
    {
        var conditions = Filter(query);
        var direction = query.IsDescending ? "DESC" : "ASC";
        var order = "";
        if (query.Order != null)
        {
            var placeArgument = AddPlace(conditions, StoredValue.Split(query.Order));
            conditions.Add($"{_dialect.GetJson(placeArgument)} IS NOT NULL");
            order = $"{_dialect.GetOrder(placeArgument)} {direction}, ";
        }
        return session.Find(
            $"SELECT {Columns} FROM documents WHERE {conditions} ORDER BY {order}path {direction} LIMIT {query.Limit ?? int.MaxValue}",
            row => select(Read(row)), conditions.Arguments);
    }

    public int Count(DocumentQuery query)
    {
        var conditions = Filter(query);
        return (int)session.Query($"SELECT count(*) FROM documents WHERE {conditions}", static row => row.GetInt64(0), conditions.Arguments)[0];
    }

    /// <summary>Deletes documents without reporting the change. Only for documents that have no listeners.</summary>
    public int Forget(DocumentQuery query)
    {
        var conditions = Filter(query);
        return session.Execute($"DELETE FROM documents WHERE {conditions}", conditions.Arguments);
    }

    /// <param name="maxLength">The maximum total length of the path and the text.</param>
    public void Write(DocumentWrite write, int maxLength = MaxDocumentLength)
    {
        if (write.Path.IsRoot || write.Path.Names.Length % 2 != 0)
            throw new CloudException(CloudError.InvalidArgument, $"{write.Path} is not the path of a document");
        // Deletions get a version too, so that they are noticed when looking for changes.
        var version = session.TakeVersion();
        var path = write.Path.ToString();
        var text = write.Kind == WriteKind.Delete ? null : StoredValue.Write(Combine(write), session.Now);
        var textLength = text?.Length ?? 0;
        session.WrittenLength += textLength;
        if (path.Length + textLength > maxLength) throw new CloudException(CloudError.InvalidArgument, $"{path} would be too large");

        var changedRows = text == null
            ? session.Execute("DELETE FROM documents WHERE path = $0", path)
            : session.Execute("""
                INSERT INTO documents (path, collection, fields, version) VALUES ($0, $1, $2, $3)
                ON CONFLICT (path) DO UPDATE SET fields = excluded.fields, version = excluded.version
                """,
                path, write.Path.Parent.ToString(), text, version);
        // Deleting a document that doesn't exist isn't a change.
        if (changedRows == 0) return;
        // Listeners only get the final state of a document.
        session.Changes.RemoveAll(change => change.Path == path);
        session.Changes.Add(new(path, version, text));
    }

    /// <summary>Deletes the oldest documents of a collection if there are more than the given number. Doesn't report the change to listeners.</summary>
    public void KeepNewest(CloudPath collection, int count) =>
        session.Execute("""
            DELETE FROM documents WHERE collection = $0
            AND path NOT IN (SELECT path FROM documents WHERE collection = $0 ORDER BY version DESC, path DESC LIMIT $1)
            """, collection.ToString(), count);

    /// <summary>Returns all fields of the document after the write.</summary>
    private IReadOnlyDictionary<string, object?> Combine(DocumentWrite write)
    {
        if (write.Kind == WriteKind.Set) return write.Fields;
        var fields = ReadFields(write.Path);
        if (write.Kind == WriteKind.Update && fields == null) throw new CloudException(CloudError.NotFound, $"There is no document {write.Path}");
        fields ??= [];
        // The fields were just read, so they can be changed here. Maps among the new values belong to the caller, so each is copied before its first change.
        var ownMaps = new HashSet<object>();
        foreach (var (name, value) in write.Fields)
        {
            // Only an update can change a value inside a map.
            string[] names = write.Kind == WriteKind.Update ? NestingLimit.Split(name, '.') : [name];
            var map = fields;
            foreach (var mapName in names[..^1]) map = OpenMap(map, mapName, ownMaps);
            map[names[^1]] = value;
        }
        return fields;
    }

    private Dictionary<string, object?>? ReadFields(CloudPath path) =>
        ReadTexts(path, isCollection: false)[0].Text is { } text ? new StoredText(text.AsMemory()).TakeApart() : null;

    /// <summary>Returns a map inside the fields, which the caller can change. If the field isn't a map, an empty one replaces it.</summary>
    /// <param name="ownMaps">The maps that this write has copied or created. Others are replaced by a copy.</param>
    private static Dictionary<string, object?> OpenMap(Dictionary<string, object?> fields, string name, HashSet<object> ownMaps)
    {
        var value = fields.GetValueOrDefault(name);
        if (value is Dictionary<string, object?> map && ownMaps.Contains(map)) return map;
        var copy = CopyMap(value);
        ownMaps.Add(copy);
        fields[name] = copy;
        return copy;
    }

    /// <summary>Returns a copy of a map, or an empty map if the value isn't one.</summary>
    private static Dictionary<string, object?> CopyMap(object? value) => value switch
    {
        StoredText text => text.TakeApart() ?? [],
        IReadOnlyDictionary<string, object?> map => new(map),
        _ => [],
    };

    private SqlConditions Filter(DocumentQuery query)
    {
        var conditions = new SqlConditions();
        conditions.Add($"collection = {conditions.AddArgument(query.Collection.ToString())}");
        foreach (var filter in query.Filters) conditions.Add(Compare(filter, conditions));
        return conditions;
    }

    /// <summary>Returns an SQL comparison that only matches values of the same type.</summary>
    /// <param name="conditions">Gets the comparison's arguments.</param>
    private string Compare(FieldFilter filter, SqlConditions conditions)
    {
        var names = StoredValue.Split(filter.Field);
        // Times are stored as an object that contains the string to compare.
        if (filter.Value is Timestamp) names = names.Append(StoredValue.Time);
        var placeArgument = AddPlace(conditions, names);
        var sqlOperator = ToSql(filter.Comparison);
        return filter.Value switch
        {
            null when sqlOperator == "=" => $"{_dialect.GetJson(placeArgument)} = 'null'",
            bool flag when sqlOperator == "=" => $"{_dialect.GetJson(placeArgument)} = '{(flag ? "true" : "false")}'",
            long or double => $"{_dialect.GetNumber(placeArgument)} {sqlOperator} {conditions.AddArgument(filter.Value)}",
            string => $"{_dialect.GetText(placeArgument)} {sqlOperator} {conditions.AddArgument(filter.Value)}",
            Timestamp time => $"{_dialect.GetText(placeArgument)} {sqlOperator} {conditions.AddArgument(StoredValue.WriteTime(time))}",
            _ => throw new CloudException(CloudError.InvalidArgument, $"{filter.Field} does not support this comparison"),
        };
    }

    /// <summary>Adds the place of a value in the document as an argument, and returns the argument's name in the SQL.</summary>
    /// <param name="names">The field names that lead to the value.</param>
    private string AddPlace(SqlConditions conditions, IEnumerable<string> names) => conditions.AddArgument(_dialect.WritePlace(names));

    internal static string ToSql(Comparison comparison) => comparison switch
    {
        Comparison.Less => "<",
        Comparison.Greater => ">",
        Comparison.GreaterOrEqual => ">=",
        _ => "=",
    };

    private static CloudDocument Read(DbDataReader row) =>
        new(CloudPath.Parse(row.GetString(0)), (IReadOnlyDictionary<string, object?>)StoredValue.Read(row.GetString(1))!, row.GetInt64(2));
}
