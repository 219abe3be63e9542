/*
 * Stores documents as JSON rows in SQLite and turns document queries and writes into SQL. Both
 * lookups and searches build their results through the same row reader, while a write first merges
 * its fields with the stored ones and then replaces the whole row. Each stored document takes its
 * version from one counter shared by all documents, so a later write has a higher version.
 * Everything runs on the session passed in, whose transaction the caller owns.
 */
using Microsoft.Data.Sqlite;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>The documents as the database keeps them. Whoever comes here may do everything.</summary>
internal sealed class DocumentTable(CloudSession session)
{
    /// <summary>
    /// The row reader picks these by position, so their order must match its indexes.
    /// </summary>
    private const string Columns = "path, fields, version";

    public CloudDocument Read(CloudPath path) =>
        session.Query($"SELECT {Columns} FROM documents WHERE path = $0", Read, path.ToString()).FirstOrDefault() ?? new(path, null, 0);

    /// <summary>0 for a missing document.</summary>
    public long ReadVersion(CloudPath path) =>
        session.Query("SELECT version FROM documents WHERE path = $0", static row => row.GetInt64(0), path.ToString()).FirstOrDefault();

    public List<CloudDocument> Find(DocumentQuery query)
    {
        // Positions in this list become parameter names: the collection is $0 and the limit $1, so
        // filters start at $2. SQLite treats a limit of -1 as none.
        var arguments = new List<object?> { query.Collection.ToString(), query.Limit ?? -1 };
        var conditions = query.Filters.Select(filter => Compare(filter, arguments)).ToList();
        var direction = query.IsDescending ? "DESC" : "ASC";
        var order = "";
        if (query.Order != null)
        {
            var place = Add(arguments, StoredValue.Locate(query.Order, null));
            // Drops documents that lack the field. One that holds an explicit null stays, because
            // its JSON type is the text 'null'.
            conditions.Add($"json_type(fields, {place}) IS NOT NULL");
            order = $"json_extract(fields, {place}) {direction}, ";
        }
        var where = string.Concat(conditions.Select(static condition => $" AND {condition}"));
        // The path breaks ties, so that documents with equal values keep a fixed order and a limit
        // cuts at a definite place.
        return session.Query($"SELECT {Columns} FROM documents WHERE collection = $0{where} ORDER BY {order}path {direction} LIMIT $1", Read, [.. arguments]);
    }

    public void Write(DocumentWrite write)
    {
        // Names alternate between collection and document, so an odd count denotes a collection.
        if (write.Path.IsRoot || write.Path.Names.Length % 2 != 0) throw new CloudException(CloudError.InvalidArgument, $"{write.Path} is no document");
        if (write.Kind == WriteKind.Delete)
        {
            session.Execute("DELETE FROM documents WHERE path = $0", write.Path.ToString());
            return;
        }
        // If merging fails below, the exception also rolls back this increment, as long as it
        // leaves the session's work.
        var version = session.Query("UPDATE versions SET last = last + 1 RETURNING last", static row => row.GetInt64(0))[0];
        session.Execute("INSERT OR REPLACE INTO documents (path, collection, fields, version) VALUES ($0, $1, $2, $3)",
            write.Path.ToString(), write.Path.Parent.ToString(), StoredValue.Write(Combine(write), session.Now), version);
    }

    private IReadOnlyDictionary<string, object?> Combine(DocumentWrite write)
    {
        if (write.Kind == WriteKind.Set) return write.Fields;
        var before = Read(write.Path).Fields;
        if (write.Kind == WriteKind.Update && before == null) throw new CloudException(CloudError.NotFound, $"There is no document {write.Path}");
        // Update and the remaining kind both keep fields that aren't mentioned, but only an update
        // needs an existing document and reads dots as nesting.
        var fields = new Dictionary<string, object?>(before ?? new Dictionary<string, object?>());
        foreach (var (name, value) in write.Fields)
            Put(fields, write.Kind == WriteKind.Update ? name.Split('.') : [name], value);
        return fields;
    }

    private static void Put(Dictionary<string, object?> map, ReadOnlySpan<string> names, object? value)
    {
        if (names.Length > 1)
        {
            // Copies each level, so siblings survive: setting a.b to 3 in {a: {b: 1, c: 2}} gives
            // {a: {b: 3, c: 2}}. A value that isn't a map is replaced by one.
            var inner = new Dictionary<string, object?>(map.GetValueOrDefault(names[0]) as IReadOnlyDictionary<string, object?> ?? new Dictionary<string, object?>());
            Put(inner, names[1..], value);
            value = inner;
        }
        map[names[0]] = value;
    }

    /// <summary>A comparison in SQL that holds only for values of the same kind.</summary>
    private static string Compare(FieldFilter filter, List<object?> arguments)
    {
        var place = Add(arguments, StoredValue.Locate(filter.Field, filter.Value));
        var sign = filter.Comparison switch
        {
            Comparison.Less => "<",
            Comparison.Greater => ">",
            Comparison.GreaterOrEqual => ">=",
            _ => "=",
        };
        // Null and booleans only support equality; other signs reach the exception. Integers and
        // reals count as one kind, so 5 equals 5.0.
        return filter.Value switch
        {
            null when sign == "=" => $"json_type(fields, {place}) = 'null'",
            bool flag when sign == "=" => $"json_type(fields, {place}) = '{(flag ? "true" : "false")}'",
            long or double => $"json_type(fields, {place}) IN ('integer', 'real') AND json_extract(fields, {place}) {sign} {Add(arguments, filter.Value)}",
            string => $"json_type(fields, {place}) = 'text' AND json_extract(fields, {place}) {sign} {Add(arguments, filter.Value)}",
            Timestamp time => $"json_extract(fields, {place}) {sign} {Add(arguments, StoredValue.WriteTime(time))}",
            _ => throw new CloudException(CloudError.InvalidArgument, $"{filter.Field} cannot be compared like that"),
        };
    }

    private static string Add(List<object?> arguments, object? value)
    {
        // The session names parameters by index, so the new argument's number is the count before
        // adding it.
        arguments.Add(value);
        return $"${arguments.Count - 1}";
    }

    private static CloudDocument Read(SqliteDataReader row) =>
        new(CloudPath.Parse(row.GetString(0)), (IReadOnlyDictionary<string, object?>)StoredValue.Read(row.GetString(1))!, row.GetInt64(2));
}
