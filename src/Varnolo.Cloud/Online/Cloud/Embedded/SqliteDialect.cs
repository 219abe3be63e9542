/*
 * Supplies the table definitions, SQL fragments and commands for storing the cloud in SQLite.
 * Schema can be executed on each start, since it skips what exists, and has to come before
 * AddMissingColumns, which alters tables that must already be there. For queries, WritePlace
 * builds a JSON path, and the Get methods insert an SQL expression for such a path, for example
 * the parameter $0, into an expression on the fields column. Prepare then binds the arguments by
 * position.
 */
using System.Data.Common;
using Microsoft.Data.Sqlite;
using Newtonsoft.Json;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Embedded;

internal sealed class SqliteDialect : SqlDialect
{
    // Times are stored in ticks. If you add a column to an existing table, also add it to LaterColumns.
    public const string Schema = """
        CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, secret BLOB NOT NULL);
        CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY, account TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS documents (path TEXT PRIMARY KEY, collection TEXT NOT NULL, fields TEXT NOT NULL, version INTEGER NOT NULL);
        CREATE INDEX IF NOT EXISTS documents_by_collection ON documents (collection);
        CREATE TABLE IF NOT EXISTS versions (last INTEGER NOT NULL);
        INSERT INTO versions SELECT 0 WHERE NOT EXISTS (SELECT * FROM versions);
        CREATE TABLE IF NOT EXISTS tree (path TEXT PRIMARY KEY, value NOT NULL) WITHOUT ROWID;
        CREATE TABLE IF NOT EXISTS remote_values (key TEXT PRIMARY KEY, text TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS files (path TEXT PRIMARY KEY, content BLOB NOT NULL);
        CREATE TABLE IF NOT EXISTS cards (player TEXT PRIMARY KEY, card TEXT, country TEXT NOT NULL, trophies INTEGER NOT NULL, version INTEGER NOT NULL, is_person INTEGER NOT NULL DEFAULT 1);
        CREATE INDEX IF NOT EXISTS cards_by_trophies ON cards (trophies, player) WHERE card IS NOT NULL;
        CREATE INDEX IF NOT EXISTS cards_by_country ON cards (country, trophies, player) WHERE card IS NOT NULL;
        -- The last day on which a country's leaderboard was filled with made-up players.
        CREATE TABLE IF NOT EXISTS generated_boards (country TEXT PRIMARY KEY, day INTEGER NOT NULL);
        -- When each match is next checked for being abandoned or old.
        CREATE TABLE IF NOT EXISTS matches (id TEXT PRIMARY KEY, look_at INTEGER NOT NULL);
        CREATE INDEX IF NOT EXISTS matches_by_time ON matches (look_at);
        CREATE INDEX IF NOT EXISTS players_by_account ON players (account);
        -- How often an account has beaten another one on the last day on which it did.
        CREATE TABLE IF NOT EXISTS wins (winner TEXT NOT NULL, loser TEXT NOT NULL, day INTEGER NOT NULL, count INTEGER NOT NULL, PRIMARY KEY (winner, loser));
        -- Each player's last duel against a bot.
        CREATE TABLE IF NOT EXISTS bot_duels (player TEXT PRIMARY KEY, match TEXT NOT NULL, change INTEGER NOT NULL, at INTEGER NOT NULL);
        -- When an account's ban from matchmaking ends.
        CREATE TABLE IF NOT EXISTS rests (account TEXT PRIMARY KEY, until INTEGER NOT NULL);
        -- How often a ban was followed by another one within a day, and when the account was last banned or excused.
        CREATE TABLE IF NOT EXISTS idlers (account TEXT PRIMARY KEY, count INTEGER NOT NULL, at INTEGER NOT NULL);
        -- When the cloud was last known to be running, and since when it has been running without an outage.
        CREATE TABLE IF NOT EXISTS heartbeat (id INTEGER PRIMARY KEY, last INTEGER NOT NULL, since INTEGER NOT NULL);
        """;

    /// <summary>
    /// Columns that older files lack. They are in <see cref="Schema"/> too, but CREATE TABLE doesn't change existing tables. PostgreSQL has its own schema, in
    /// PostgresDialect.
    /// </summary>
    public static readonly (string Table, string Name, string Type)[] LaterColumns =
    [
        // Older versions only stored the cards of real players.
        ("cards", "is_person", "INTEGER NOT NULL DEFAULT 1"),
    ];

    /// <summary>
    /// Expects an open connection on the command and replaces the command's text and transaction.
    /// If a statement fails, leaving the method disposes the uncommitted transaction, which rolls
    /// back the columns added so far.
    /// </summary>
    public static void AddMissingColumns(SqliteCommand command)
    {
        // Use a transaction, because another game that shares the file may be doing the same.
        using var transaction = command.Connection!.BeginTransaction();
        // Microsoft.Data.Sqlite refuses to execute a command that lacks its connection's pending
        // transaction.
        command.Transaction = transaction;
        foreach (var (table, name, type) in LaterColumns)
        {
            command.CommandText = $"SELECT count(*) FROM pragma_table_info('{table}') WHERE name = '{name}'";
            // SQLite returns the count as a long, so the pattern needs 0L: a plain 0 would never
            // match and no column would be added.
            if (command.ExecuteScalar() is not 0L) continue;
            // Existing rows receive the default. SQLite rejects a new NOT NULL column without a
            // default that isn't null, so entries in LaterColumns need one.
            command.CommandText = $"ALTER TABLE {table} ADD COLUMN {name} {type}";
            command.ExecuteNonQuery();
        }
        transaction.Commit();
    }

    /// <summary>
    /// Increments and reads in a single statement. Schema starts the only row at 0, so the first
    /// version handed out is 1.
    /// </summary>
    public override string NextVersion => "UPDATE versions SET last = last + 1 RETURNING last";

    // Always succeeds, because a transaction that can write already locks the whole database.
    public override string TryLock => "SELECT 1";

    /// <summary>
    /// The SQL refers to the arguments as $0, $1 and so on, in the order of the span. The caller
    /// has to dispose the returned command.
    /// </summary>
    public override DbCommand Prepare(DbConnection connection, string sql, ReadOnlySpan<object?> arguments)
    {
        var command = connection.CreateCommand();
        command.CommandText = sql;
        for (var i = 0; i < arguments.Length; i++)
        {
            var parameter = command.CreateParameter();
            parameter.ParameterName = $"${i}";
            // A parameter whose value is a plain null counts as unset and makes execution fail, so
            // null becomes DBNull.
            parameter.Value = arguments[i] ?? DBNull.Value;
            command.Parameters.Add(parameter);
        }
        return command;
    }

    // Returns a JSON path, such as $."match"."players".
    public override string WritePlace(IEnumerable<string> names) => "$" + string.Concat(names.Select(static name => $".\"{name}\""));

    /// <summary>
    /// The arrow operator returns JSON, not a plain value: the text abc comes back with its quotes.
    /// A missing field gives SQL NULL, but a stored null gives the JSON text null.
    /// </summary>
    public override string GetJson(string placeArgument) => $"fields -> {placeArgument}";

    /// <summary>
    /// Without the type check, true would be extracted as 1, and a text would count as greater than
    /// any number. Here 5 gives 5, while "5", true and a missing field give NULL, which no
    /// comparison matches.
    /// </summary>
    public override string GetNumber(string placeArgument) =>
        $"CASE WHEN json_type(fields, {placeArgument}) IN ('integer', 'real') THEN json_extract(fields, {placeArgument}) END";

    /// <summary>
    /// The type check keeps out maps and lists, which json_extract would return as their JSON text
    /// and which could then equal a string with the same characters.
    /// </summary>
    public override string GetText(string placeArgument) =>
        $"CASE json_type(fields, {placeArgument}) WHEN 'text' THEN json_extract(fields, {placeArgument}) END";

    /// <summary>
    /// Expects the list as one JSON array, as WriteList creates it, so the SQL stays the same for
    /// any number of texts. An empty array matches no row.
    /// </summary>
    public override string IsAmong(string column, string list) => $"{column} IN (SELECT value FROM json_each({list}))";

    public override object WriteList(IEnumerable<string> texts) => JsonConvert.SerializeObject(texts);

    /// <summary>
    /// Without a type check, values of different types are sorted the way SQLite does it: NULL
    /// first, then numbers, then texts. Booleans sort as 0 and 1.
    /// </summary>
    public override string GetOrder(string placeArgument) => $"json_extract(fields, {placeArgument})";
}
