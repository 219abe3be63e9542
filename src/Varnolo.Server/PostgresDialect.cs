using System.Collections.Concurrent;
using System.Data.Common;
using System.Text.RegularExpressions;
using Npgsql;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Server;

sealed partial class PostgresDialect : SqlDialect
{
    // Strings are compared as bytes, as in SQLite. Documents are stored as text, because the JSON type doesn't preserve the types of numbers.
    // Ranks on leaderboards are counted with the index alone, which only works for rows that have been vacuumed since their last change. So
    // tables are vacuumed early.
    //
    // CREATE TABLE doesn't change existing tables. To add a column, write ALTER TABLE … ADD COLUMN IF NOT EXISTS … below it, and add the column to
    // SqliteDialect too. Servers apply this schema again whenever it has changed.
    //
    // Some names of tables don't say what they contain:
    // - cards: what other players may see of a player, and the number of trophies by which leaderboards are sorted
    // - generated_boards: the last day on which a country's leaderboard was filled with made-up players
    // - matches: when each match is next checked for being abandoned or old
    // - rests: until when an account can't be matched with strangers
    // - idlers: how often an account has been banned again within a day
    // - heartbeat: when the cloud was last known to be running, and since when
    public const string Schema = """
        CREATE TABLE IF NOT EXISTS accounts (id TEXT PRIMARY KEY, secret BYTEA NOT NULL);
        CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY, account TEXT NOT NULL, rowid BIGSERIAL);
        CREATE INDEX IF NOT EXISTS players_by_account ON players (account);
        CREATE TABLE IF NOT EXISTS documents (path TEXT COLLATE "C" PRIMARY KEY, collection TEXT COLLATE "C" NOT NULL, fields TEXT NOT NULL, version BIGINT NOT NULL);
        CREATE INDEX IF NOT EXISTS documents_by_collection ON documents (collection, version);
        CREATE SEQUENCE IF NOT EXISTS versions;
        CREATE TABLE IF NOT EXISTS remote_values (key TEXT PRIMARY KEY, text TEXT NOT NULL);
        CREATE TABLE IF NOT EXISTS files (path TEXT PRIMARY KEY, content BYTEA NOT NULL);
        CREATE TABLE IF NOT EXISTS cards (player TEXT COLLATE "C" PRIMARY KEY, card TEXT, country TEXT COLLATE "C" NOT NULL, trophies INTEGER NOT NULL, version BIGINT NOT NULL, is_person INTEGER NOT NULL DEFAULT 1);
        CREATE INDEX IF NOT EXISTS cards_by_trophies ON cards (trophies, player) WHERE card IS NOT NULL;
        CREATE INDEX IF NOT EXISTS cards_by_country ON cards (country, trophies, player) WHERE card IS NOT NULL;
        ALTER TABLE cards SET (autovacuum_vacuum_scale_factor = 0.01);
        ALTER TABLE documents SET (autovacuum_vacuum_scale_factor = 0.01);
        CREATE TABLE IF NOT EXISTS generated_boards (country TEXT PRIMARY KEY, day BIGINT NOT NULL);
        CREATE TABLE IF NOT EXISTS matches (id TEXT PRIMARY KEY, look_at BIGINT NOT NULL);
        CREATE INDEX IF NOT EXISTS matches_by_time ON matches (look_at);
        CREATE TABLE IF NOT EXISTS wins (winner TEXT NOT NULL, loser TEXT NOT NULL, day BIGINT NOT NULL, count INTEGER NOT NULL, PRIMARY KEY (winner, loser));
        CREATE TABLE IF NOT EXISTS bot_duels (player TEXT PRIMARY KEY, match TEXT NOT NULL, change INTEGER NOT NULL, at BIGINT NOT NULL);
        CREATE TABLE IF NOT EXISTS rests (account TEXT PRIMARY KEY, until BIGINT NOT NULL);
        CREATE TABLE IF NOT EXISTS idlers (account TEXT PRIMARY KEY, count INTEGER NOT NULL, at BIGINT NOT NULL);
        CREATE TABLE IF NOT EXISTS heartbeat (id INTEGER PRIMARY KEY, last BIGINT NOT NULL, since BIGINT NOT NULL);
        """;

    /// <summary>The maximum number of cached statements. There are far fewer, except for searches, which players can vary endlessly.</summary>
    private const int MaxCachedTranslations = 500;

    /// <summary>SQL for two numbers from the hash of a lock's name. Each consists of eight hexadecimal digits.</summary>
    private const string FirstHashNumber = "('x' || substr(md5($0), 1, 8))::bit(32)::integer",
        SecondHashNumber = "('x' || substr(md5($0), 9, 8))::bit(32)::integer";

    private readonly ConcurrentDictionary<string, string> _translations = [];

    public override string NextVersion => "SELECT nextval('versions')";

    // The key consists of two numbers, so it never clashes with the named locks, whose keys are single numbers. It's long enough that nobody can find another
    // name with the same key.
    public override string TryLock => $"SELECT 1 WHERE pg_try_advisory_xact_lock({FirstHashNumber}, {SecondHashNumber})";

    public override DbCommand Prepare(DbConnection connection, string sql, ReadOnlySpan<object?> arguments)
    {
        if (!_translations.TryGetValue(sql, out var text))
        {
            // PostgreSQL numbers the arguments from 1 instead of 0.
            text = Argument().Replace(sql, static argument => $"${int.Parse(argument.ValueSpan[1..]) + 1}");
            if (_translations.Count < MaxCachedTranslations) _translations[sql] = text;
        }
        var command = new NpgsqlCommand(text, (NpgsqlConnection)connection);
        foreach (var argument in arguments) command.Parameters.Add(new() { Value = argument ?? DBNull.Value });
        return command;
    }

    // Returns an array of field names, such as {"match","players"}.
    public override string WritePlace(IEnumerable<string> names) => "{" + string.Join(',', names.Select(static name => $"\"{name}\"")) + "}";

    public override string GetJson(string placeArgument) => $"({GetValue(placeArgument)})::text";

    public override string GetNumber(string placeArgument)
    {
        var value = GetValue(placeArgument);
        return $"CASE jsonb_typeof({value}) WHEN 'number' THEN ({value})::numeric END";
    }

    public override string GetText(string placeArgument)
    {
        var value = GetValue(placeArgument);
        // In JSON, a string has quotes. This operator removes them.
        const string withoutQuotes = "#>> '{}'";
        // The collation "C" compares texts as bytes.
        return $"""(CASE jsonb_typeof({value}) WHEN 'string' THEN ({value}) {withoutQuotes} END) COLLATE "C" """;
    }

    public override string IsAmong(string column, string list) => $"{column} = ANY({list})";

    public override object WriteList(IEnumerable<string> texts) => texts.ToArray();

    public override string GetOrder(string placeArgument) => GetValue(placeArgument);

    /// <summary>Returns SQL for the value at a place, as JSON.</summary>
    private static string GetValue(string placeArgument) => $"fields::jsonb #> {placeArgument}::text[]";

    [GeneratedRegex(@"\$\d+")]
    private static partial Regex Argument();
}
