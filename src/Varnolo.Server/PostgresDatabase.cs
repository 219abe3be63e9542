using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using Npgsql;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Server;

/// <summary>
/// The cloud in PostgreSQL, which several servers can share. Reading doesn't lock anything in PostgreSQL, so every transaction first takes named locks for what
/// it will read and write.
/// </summary>
sealed class PostgresDatabase : ICloudDatabase, IDisposable
{
    private const int MaxAttempts = 5, SchemaLockId = 517;

    /// <summary>
    /// How long a transaction may wait for data that an unfinished one has changed. It keeps its named locks while it waits. If it holds the lock of the
    /// matchmaking queue, all searching players have to wait too.
    /// </summary>
    private static readonly TimeSpan LockTimeout = TimeSpan.FromSeconds(.5);

    /// <summary>The database's error code for a server that has exceeded <see cref="PostgresWorkers.IdleTransactionTimeout"/>.</summary>
    private const string IdleTransactionError = "25P03";

    private readonly SqlDialect _dialect;
    private readonly NpgsqlDataSource _dataSource;
    private readonly KeyedLock<string> _lockQueues = new();
    private readonly PostgresNotifier _notifier;
    private readonly PostgresWorkers _workers;

    /// <exception cref="CloudException">The database is unavailable. Other exceptions mean that the operator has to change something.</exception>
    public PostgresDatabase(string connection, SqlDialect? dialect = null)
    {
        _dialect = dialect ?? new PostgresDialect();
        var settings = new NpgsqlConnectionStringBuilder(connection)
        {
            // Each worker keeps its own connection. After closing a broken connection, it could get the same one again from a pool.
            Pooling = false,
            MaxAutoPrepare = 200,
            Timeout = 5,
            CommandTimeout = 10,
            // Some networks drop connections that are silent for minutes, and a thread that only listens would never notice.
            KeepAlive = 30,
            // Always try all hosts, if there are several. By default, the library ignores a host for ten seconds after a connection to it was lost.
            HostRecheckSeconds = 0,
        };
        _dataSource = NpgsqlDataSource.Create(settings);
        try
        {
            ApplySchema();
        }
        catch (Exception exception)
        {
            _dataSource.Dispose();
            if (PostgresFailures.FindMistake(exception) is { } mistake) throw mistake;
            var reason = PostgresFailures.Describe(exception);
            throw new CloudException(CloudError.Unavailable, $"The database on {settings.Host} is unavailable: {reason}", exception);
        }
        _notifier = new(_dataSource, changes => OnChange?.Invoke(changes));
        _workers = new(_dataSource);
    }

    public event Action<IReadOnlyList<DocumentChange>>? OnChange;

    public async Task<T> Run<T>(Func<CloudSession, T> work, IReadOnlyCollection<string>? locks = null)
    {
        // Only one caller at a time waits for each lock in the database. Otherwise the waiting callers would occupy all its connections.
        var turns = new List<IDisposable>();
        try
        {
            foreach (var name in (locks ?? []).Distinct().Order(StringComparer.Ordinal)) turns.Add(await _lockQueues.Wait(name));
            return await Enqueue(connection => RunNow(connection, work, locks ?? []));
        }
        finally
        {
            foreach (var turn in turns) turn.Dispose();
        }
    }

    /// <summary>
    /// Queries without a transaction, because reads see the current state even without one. After an outage, thousands of games request everything that they
    /// have missed, and every message to the database counts.
    /// </summary>
    public Task<T> Query<T>(Func<CloudSession, T> query) => Enqueue(connection => QueryNow(connection, query));

    public void Dispose()
    {
        _workers.Dispose();
        _notifier.Dispose();
        _dataSource.Dispose();
    }

    private void ApplySchema()
    {
        using var connection = _dataSource.OpenConnection();
        using var transaction = connection.BeginTransaction();
        using var command = new NpgsqlCommand($"SELECT pg_advisory_xact_lock({SchemaLockId})", connection, transaction);
        // Servers that start at the same time take turns here, because they can't see the first one's tables until it is done.
        command.ExecuteNonQuery();
        // Creating an index has to wait while the database is vacuuming, even if the index exists already, and blocks all writes
        // from other servers. So the schema is only applied if it has changed.
        var schemaHash = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(PostgresDialect.Schema)));
        command.CommandText = "SELECT obj_description(to_regclass('versions'), 'pg_class')";
        var appliedSchemaHash = command.ExecuteScalar() as string;
        if (appliedSchemaHash != schemaHash)
        {
            // Creating an index in a large database takes longer than a request may. If it were cancelled, every attempt to start would fail in the same way.
            command.CommandTimeout = 0;
            command.CommandText = $"{PostgresDialect.Schema} COMMENT ON SEQUENCE versions IS '{schemaHash}'";
            command.ExecuteNonQuery();
        }
        transaction.Commit();
    }

    private Task<T> Enqueue<T>(Func<NpgsqlConnection, T> work)
    {
        var result = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        var isQueued = _workers.TryAdd(connection =>
        {
            try
            {
                if (connection == null) throw new CloudException(CloudError.Unavailable, "The database is unavailable");
                result.SetResult(work(connection));
            }
            catch (Exception exception)
            {
                result.SetException(Translate(exception));
            }
        });
        if (!isQueued) result.SetException(new CloudException(CloudError.Unavailable, "The cloud is closed"));
        return result.Task;
    }

    private T RunNow<T>(NpgsqlConnection connection, Func<CloudSession, T> work, IReadOnlyCollection<string> locks)
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                using var transaction = Begin(connection);
                var session = new CloudSession(connection, _dialect, Lock(connection, locks), isShared: true);
                var result = work(session);
                transaction.Commit();
                if (session.Changes.Count > 0)
                {
                    OnChange?.Invoke(session.Changes);
                    _notifier.Send(session.Changes);
                }
                return result;
            }
            catch (PostgresException exception) when (attempt < MaxAttempts && IsConflict(exception))
            {
                // Another transaction was faster. Try again, now that its changes are visible.
            }
            catch (PostgresException exception) when (exception.SqlState == PostgresErrorCodes.ReadOnlySqlTransaction)
            {
                // The server has become a standby. A new connection finds the one that has taken over.
                connection.Close();
                throw;
            }
        }
    }

    /// <summary>Whether the transaction failed only because another one changed the same data.</summary>
    private static bool IsConflict(PostgresException exception) =>
        exception.SqlState is PostgresErrorCodes.SerializationFailure or PostgresErrorCodes.DeadlockDetected or PostgresErrorCodes.UniqueViolation;

    private T QueryNow<T>(NpgsqlConnection connection, Func<CloudSession, T> query)
    {
        try
        {
            return query(new(connection, _dialect, Timestamp.From(DateTime.UtcNow), isShared: true));
        }
        catch (PostgresException exception) when (exception.SqlState == PostgresErrorCodes.InFailedSqlTransaction)
        {
            throw CloseBroken(connection, exception);
        }
    }

    private static NpgsqlTransaction Begin(NpgsqlConnection connection)
    {
        try
        {
            return connection.BeginTransaction();
        }
        catch (Exception exception)
        {
            throw CloseBroken(connection, exception);
        }
    }

    /// <summary>
    /// Closes a connection whose last transaction was interrupted and couldn't even be rolled back, for example because the memory
    /// was full. A new connection isn't affected by that.
    /// </summary>
    private static CloudException CloseBroken(NpgsqlConnection connection, Exception exception)
    {
        connection.Close();
        return new(CloudError.Unavailable, "The database is unavailable", exception);
    }

    /// <summary>
    /// Takes the locks, always in the same order, and returns the database's time once all are held. From then on, no wait is
    /// longer than <see cref="LockTimeout"/>.
    /// </summary>
    private static Timestamp Lock(NpgsqlConnection connection, IReadOnlyCollection<string> names)
    {
        var keys = names.Select(GetLockKey).Distinct().Order().ToList();
        // A single query, to save time. The database evaluates its columns in this order.
        string[] columns =
        [
            .. keys.Select(static (_, i) => $"pg_advisory_xact_lock(${i + 1})"),
            $"set_config('lock_timeout', '{LockTimeout.TotalMilliseconds}', true)",
            "clock_timestamp()",
        ];
        using var command = new NpgsqlCommand($"SELECT {string.Join(", ", columns)}", connection);
        foreach (var key in keys) command.Parameters.Add(new NpgsqlParameter<long> { TypedValue = key });
        using var reader = command.ExecuteReader();
        reader.Read();
        var timeColumn = columns.Length - 1;
        return Timestamp.From(reader.GetDateTime(timeColumn));
    }

    /// <summary>Returns the number by which the database knows a lock.</summary>
    private static long GetLockKey(string name) => BinaryPrimitives.ReadInt64LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(name)));

    private static CloudException Translate(Exception exception) => exception switch
    {
        CloudException failure => failure,
        // Include the reason, because the operator has to solve the problem.
        PostgresException { SqlState: PostgresErrorCodes.DiskFull or PostgresErrorCodes.OutOfMemory } failure =>
            new(CloudError.Unavailable, $"The database is out of disk space or memory: {failure.MessageText}", failure),
        PostgresException failure when !IsTemporary(failure) => new(CloudError.Internal, $"The database reported an error: {failure.MessageText}", failure),
        NpgsqlException or TimeoutException => new(CloudError.Unavailable, "The database is unavailable", exception),
        _ => new(CloudError.Internal, $"The cloud failed: {exception.Message}", exception),
    };

    private static bool IsTemporary(PostgresException exception) => exception.SqlState
        is PostgresErrorCodes.AdminShutdown
        or PostgresErrorCodes.CrashShutdown
        or PostgresErrorCodes.CannotConnectNow
        or PostgresErrorCodes.ReadOnlySqlTransaction
        or PostgresErrorCodes.LockNotAvailable
        or PostgresErrorCodes.QueryCanceled
        or PostgresErrorCodes.DeadlockDetected
        or IdleTransactionError;
}
