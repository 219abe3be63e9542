using System.Data.Common;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>The database during one piece of work, with the one time at which all of it happens.</summary>
/// <param name="isShared">Whether strangers share the cloud, who trust each other less than those at one machine.</param>
internal sealed class CloudSession(DbConnection connection, SqlDialect dialect, Timestamp now, bool isShared = false)
{
    private long? _version;

    public bool IsShared { get; } = isShared;
    public Timestamp Now { get; } = now;
    public SqlDialect Dialect { get; } = dialect;

    /// <summary>Since when whoever asks for the work has been at the cloud without a break; for ever where there is no line that could break.</summary>
    public DateTime CallerSince { get; set; }

    /// <summary>The documents that the work has changed.</summary>
    public List<DocumentChange> Changes { get; } = [];

    /// <summary>How long the texts of all documents are that the work has written.</summary>
    public int Written { get; set; }

    /// <param name="sql">Its arguments are called $0, $1 and so on.</param>
    public int Execute(string sql, params ReadOnlySpan<object?> arguments)
    {
        using var command = Dialect.Prepare(connection, sql, arguments);
        return command.ExecuteNonQuery();
    }

    /// <summary>
    /// Makes sure until the end of the work that nobody else does the same. It never waits: two who did so for one another would keep
    /// everybody from what they have locked.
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

    /// <summary>The same for documents. One that cannot be read is left out, and never takes the others along.</summary>
    public List<T> Find<T>(string sql, Func<DbDataReader, T> read, params ReadOnlySpan<object?> arguments) where T : class =>
        [.. Query(sql, row => TryRead(read, row), arguments).OfType<T>()];

    /// <summary>Larger than all that others have written before; one for all that this work writes.</summary>
    public long TakeVersion() => _version ??= Query(Dialect.NextVersion, static row => row.GetInt64(0))[0];

    private static T? TryRead<T>(Func<DbDataReader, T> read, DbDataReader row) where T : class
    {
        try
        {
            return read(row);
        }
        catch (Exception exception) when (exception is FormatException or CloudException)
        {
            Log.Warning($"[CloudSession] {row.GetString(0)} is left out: {exception.Message}");
            return null;
        }
    }
}

/// <summary>One document after somebody has written it.</summary>
/// <param name="Text">Its fields as <see cref="StoredValue"/> writes them; null if it is gone, empty if they did not fit into the message.</param>
internal sealed record DocumentChange(string Path, long Version, string? Text)
{
    public string Collection => Path[..Path.LastIndexOf('/')];
}
