using System.Buffers.Binary;
using System.Data;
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
    /// <summary>
    /// Connections that were opened one after another without any of them being lost. If one is lost, the others probably are too, so all of them are replaced.
    /// </summary>
    private sealed class ConnectionGroup
    {
        private int _count;

        public bool HasConnections => Volatile.Read(ref _count) > 0;

        public void Add() => Interlocked.Increment(ref _count);
    }

    private const int ConnectionCount = 24, MaxAttempts = 5, SchemaLockId = 517;

    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(1);

    /// <summary>
    /// How long a transaction may be idle before the database aborts it. Without this limit, a server that is asleep or offline would
    /// hold its locks for hours, and players on other servers couldn't search for matches.
    /// </summary>
    private static readonly TimeSpan IdleTransactionTimeout = TimeSpan.FromSeconds(5);

    /// <summary>
    /// How long a transaction may wait for data that an unfinished one has changed. It keeps its named locks while it waits. If it holds the lock of the
    /// matchmaking queue, all searching players have to wait too.
    /// </summary>
    private static readonly TimeSpan LockTimeout = TimeSpan.FromSeconds(.5);

    /// <summary>The database's error code for a server that has exceeded <see cref="IdleTransactionTimeout"/>.</summary>
    private const string IdleTransactionError = "25P03";

    private readonly SqlDialect _dialect;
    private readonly NpgsqlDataSource _dataSource;
    private readonly WorkQueue<Action<NpgsqlConnection?>> _workQueue = new();
    private readonly KeyedLock<string> _lockQueues = new();
    private readonly PostgresNotifier _notifier;
    private readonly Thread[] _workers;
    private string? _lastError;

    /// <summary>The connections that may be used. Those of earlier groups are closed by their threads.</summary>
    private volatile ConnectionGroup _currentGroup = new();

    /// <exception cref="CloudException">The database is unavailable. Other exceptions mean that the operator has to change something.</exception>
    public PostgresDatabase(string connection, SqlDialect? dialect = null)
    {
        _dialect = dialect ?? new PostgresDialect();
        var settings = new NpgsqlConnectionStringBuilder(connection)
        {
            // Each thread keeps its own connection. After closing a broken connection, it could get the same one again from a pool.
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
        _workers = [.. Enumerable.Range(0, ConnectionCount).Select(number => new Thread(Work) { IsBackground = true, Name = $"Database {number}" })];
        foreach (var worker in _workers) worker.Start();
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
        _workQueue.Close();
        foreach (var worker in _workers) worker.Join();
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
        if (command.ExecuteScalar() as string != schemaHash)
        {
            command.CommandText = $"{PostgresDialect.Schema} COMMENT ON SEQUENCE versions IS '{schemaHash}'";
            command.ExecuteNonQuery();
        }
        transaction.Commit();
    }

    private Task<T> Enqueue<T>(Func<NpgsqlConnection, T> work)
    {
        var result = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        var isQueued = _workQueue.TryAdd(connection =>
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

    /// <summary>Runs on each worker thread, which has a connection of its own.</summary>
    private void Work()
    {
        NpgsqlConnection? connection = null;
        var group = _currentGroup;
        while (_workQueue.TryTake(out var work))
        {
            var mustReconnect = connection == null || group != _currentGroup;
            if (mustReconnect)
            {
                connection?.Dispose();
                group = _currentGroup;
                connection = TryOpen();
                if (connection != null) group.Add();
            }
            if (connection == null && TryLeaveToOthers(work)) continue;
            // Without a connection, the work reports that the database is unavailable.
            work(connection);
            var wasLost = connection is { State: not ConnectionState.Open };
            if (wasLost) ReplaceAllConnections();
        }
        connection?.Dispose();
    }

    /// <summary>Makes every thread open a new connection before its next work.</summary>
    private void ReplaceAllConnections() => _currentGroup = new ConnectionGroup();

    private NpgsqlConnection? TryOpen()
    {
        NpgsqlConnection? connection = null;
        try
        {
            connection = _dataSource.OpenConnection();
            // Until the database vacuums, a bitmap scan reads everything that has ever been in the matchmaking queue. An index scan
            // remembers what has been deleted.
            using var command = new NpgsqlCommand(
                $"SET idle_in_transaction_session_timeout = {IdleTransactionTimeout.TotalMilliseconds}; SET enable_bitmapscan = off", connection);
            command.ExecuteNonQuery();
            // A standby server is read-only until it has taken over.
            command.CommandText = "SHOW transaction_read_only";
            if (command.ExecuteScalar() is not "off") throw new InvalidOperationException("The database is read-only");
            var hadError = Interlocked.Exchange(ref _lastError, null) != null;
            // If other threads are connected, the database was available all the time, and was only unable to accept another connection.
            var areOthersConnected = _currentGroup.HasConnections;
            if (hadError && !areOthersConnected) Log.Warning("[PostgresDatabase] The database is available again");
            return connection;
        }
        catch (Exception exception)
        {
            // Catch any exception, because the machine itself may have no resources for another connection.
            var error = PostgresFailures.Describe(exception);
            if (Interlocked.Exchange(ref _lastError, error) != error) Log.Warning($"[PostgresDatabase] Could not connect to the database: {error}");
        }
        connection?.Dispose();
        return null;
    }

    /// <summary>
    /// Puts work back into the queue if other threads are connected and can do it. When many servers share a database, it may not accept a connection for each
    /// thread.
    /// </summary>
    private bool TryLeaveToOthers(Action<NpgsqlConnection?> work)
    {
        if (!_currentGroup.HasConnections) return false;
        // Once the cloud is closing, the queue accepts no more work.
        if (!_workQueue.TryAdd(work)) return false;
        // Don't take the work back immediately. This thread has no connection for it.
        Thread.Sleep(RetryDelay);
        return true;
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
        var keys = names.Select(static name => BinaryPrimitives.ReadInt64LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes(name))))
            .Distinct()
            .Order()
            .ToList();
        // The database evaluates the columns in this order.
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
