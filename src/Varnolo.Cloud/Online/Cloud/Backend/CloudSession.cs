using System.Data.Common;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>Gives access to the database during one transaction. Everything written in it gets the same timestamp.</summary>
/// <param name="isShared">Whether strangers share the cloud. They are trusted less than players on the same machine.</param>
internal sealed class CloudSession(DbConnection connection, SqlDialect dialect, Timestamp now, bool isShared = false)
{
    private long? _version;

    public bool IsShared { get; } = isShared;
    public Timestamp Now { get; } = now;
    public SqlDialect Dialect { get; } = dialect;

    /// <summary>When the caller's connection was established. The default value if the caller doesn't need a connection.</summary>
    public DateTime CallerConnectedSince { get; set; }

    /// <summary>The documents that this session has changed.</summary>
    public List<DocumentChange> Changes { get; } = [];

    /// <summary>The total length of the document texts that this session has written.</summary>
    public int WrittenLength { get; set; }

    /// <param name="sql">The statement. Its arguments are named $0, $1 and so on.</param>
    public int Execute(string sql, params ReadOnlySpan<object?> arguments)
    {
        using var command = Dialect.Prepare(connection, sql, arguments);
        return command.ExecuteNonQuery();
    }

    /// <summary>
    /// Takes a lock until the transaction ends, or returns false if another transaction has it. Never waits, because two transactions waiting for each other
    /// would block everyone else who needs their locks.
    /// </summary>
    public bool TryLock(string name) => Query(Dialect.TryLock, static _ => true, name).Count > 0;

    /// <inheritdoc cref="Execute"/>
    public List<T> Query<T>(string sql, Func<DbDataReader, T> read, params ReadOnlySpan<object?> arguments)
    {
        using var command = Dialect.Prepare(connection, sql, arguments);
        using var reader = command.ExecuteReader();
        var rows = new List<T>();
        while (reader.Read()) rows.Add(read(reader));
        return rows;
    }

    /// <summary>Runs a query for documents. Unreadable ones are skipped, so that the others can still be read.</summary>
    public List<T> Find<T>(string sql, Func<DbDataReader, T> read, params ReadOnlySpan<object?> arguments) where T : class =>
        [.. Query(sql, row => TryRead(read, row), arguments).OfType<T>()];

    /// <summary>Returns a version higher than all earlier ones. Everything that this session writes gets the same version.</summary>
    public long TakeVersion() => _version ??= Query(Dialect.NextVersion, static row => row.GetInt64(0))[0];

    private static T? TryRead<T>(Func<DbDataReader, T> read, DbDataReader row) where T : class
    {
        try
        {
            return read(row);
        }
        catch (Exception exception) when (exception is FormatException or CloudException)
        {
            Log.Warning($"[CloudSession] Skipped {row.GetString(0)}: {exception.Message}");
            return null;
        }
    }
}

/// <summary>A document's new state after a write.</summary>
/// <param name="Text">The fields as written by <see cref="StoredValue"/>. Null if the document was deleted, empty if the text is too long for a
/// message.</param>
internal sealed record DocumentChange(string Path, long Version, string? Text)
{
    public string Collection => Path[..Path.LastIndexOf('/')];
}
