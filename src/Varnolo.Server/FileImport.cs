using Microsoft.Data.Sqlite;
using Npgsql;
using SQLitePCL;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Server;

/// <summary>
/// Copies a server's file into PostgreSQL. Games would fill an empty database again, but it only accepts a limited number of trophies from each player, so the
/// best players would lose some.
/// </summary>
static class FileImport
{
    // PostgreSQL counts versions in a sequence, and servers don't use the table "tree".
    private static readonly string[] Tables =
    [
        "accounts", "players", "documents", "remote_values", "files", "cards", "generated_boards", "matches", "wins", "bot_duels", "rests", "idlers",
        "heartbeat",
    ];

    private static readonly PostgresDialect Dialect = new();

    /// <exception cref="InvalidOperationException">The database already has players, or a server is still using the file.</exception>
    public static async Task Run(string file, string connection)
    {
        // Throws if the file doesn't exist. SQLite would create it.
        File.OpenHandle(file).Dispose();
        ThrowIfInUse(file);
        using var source = new CloudDatabase(file, isShared: true);
        // Creates the tables.
        new PostgresDatabase(connection).Dispose();
        await using var target = new NpgsqlConnection(connection);
        await target.OpenAsync();
        await using var transaction = await target.BeginTransactionAsync();
        // Players who sign in before their account is copied would get a new card, with fewer trophies than in the file.
        Execute(target, "LOCK TABLE accounts IN SHARE ROW EXCLUSIVE MODE");
        if (Execute(target, "SELECT count(*) FROM accounts") is not 0L) throw new InvalidOperationException("The database already has players");
        await source.Run(session =>
        {
            foreach (var table in Tables) Copy(session, target, table);
            // Games remember the versions that they have seen, so new ones must be higher.
            return Execute(target, "SELECT setval('versions', greatest($0, nextval('versions')))", session.TakeVersion());
        });
        await transaction.CommitAsync();
    }

    /// <summary>Throws if a server is still using the file. The database would lack everything that its players do from now on.</summary>
    private static void ThrowIfInUse(string file)
    {
        using var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false, DefaultTimeout = 1 }.ToString());
        connection.Open();
        using var command = connection.CreateCommand();
        // SQLite can only change the journal's mode while no other connection is open.
        command.CommandText = "PRAGMA journal_mode = DELETE";
        try
        {
            command.ExecuteNonQuery();
        }
        catch (SqliteException exception) when (exception.SqliteErrorCode == raw.SQLITE_BUSY)
        {
            throw new InvalidOperationException("A server is still using the file. Close it first", exception);
        }
    }

    private static void Copy(CloudSession source, NpgsqlConnection target, string table) => source.Query($"SELECT * FROM {table}", row =>
    {
        var columns = Enumerable.Range(0, row.FieldCount);
        var names = string.Join(", ", columns.Select(row.GetName));
        var arguments = string.Join(", ", columns.Select(static i => $"${i}"));
        // If a server has already used the database, it contains a heartbeat and perhaps made-up players.
        return Execute(target, $"INSERT INTO {table} ({names}) VALUES ({arguments}) ON CONFLICT DO NOTHING", [.. columns.Select(row.GetValue)]);
    });

    private static object? Execute(NpgsqlConnection connection, string sql, params object[] arguments)
    {
        using var command = Dialect.Prepare(connection, sql, arguments);
        return command.ExecuteScalar();
    }
}
