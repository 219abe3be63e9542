using Microsoft.Data.Sqlite;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>The database during one piece of work, with the one time at which all of it happens.</summary>
internal sealed class CloudSession(SqliteConnection connection)
{
    public Timestamp Now { get; } = Timestamp.From(GameClock.UtcNow);

    /// <param name="sql">Its arguments are called $0, $1 and so on.</param>
    public int Execute(string sql, params ReadOnlySpan<object?> arguments)
    {
        using var command = Prepare(sql, arguments);
        return command.ExecuteNonQuery();
    }

    /// <inheritdoc cref="Execute"/>
    public List<T> Query<T>(string sql, Func<SqliteDataReader, T> read, params ReadOnlySpan<object?> arguments)
    {
        using var command = Prepare(sql, arguments);
        using var reader = command.ExecuteReader();
        var rows = new List<T>();
        while (reader.Read()) rows.Add(read(reader));
        return rows;
    }

    private SqliteCommand Prepare(string sql, ReadOnlySpan<object?> arguments)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        for (var i = 0; i < arguments.Length; i++) command.Parameters.AddWithValue($"${i}", arguments[i] ?? DBNull.Value);
        return command;
    }
}
