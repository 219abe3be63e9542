using System.Data;
using Npgsql;

namespace Varnolo.Server;

/// <summary>The threads that work in the database. Each has a connection of its own, and replaces it if it was lost.</summary>
sealed class PostgresWorkers : IDisposable
{
    /// <summary>
    /// The connections that were opened since one was last lost. If one of these is lost, the others probably are too, so a new group replaces them all.
    /// </summary>
    private sealed class ConnectionGroup
    {
        private int _connectionCount;

        public bool HasConnections => Volatile.Read(ref _connectionCount) > 0;

        public void CountConnection() => Interlocked.Increment(ref _connectionCount);
    }

    private const int ConnectionCount = 24;

    /// <summary>
    /// How long a transaction may be idle before the database aborts it. Without this limit, a server that is asleep or offline would
    /// hold its locks for hours, and players on other servers couldn't search for matches.
    /// </summary>
    public static readonly TimeSpan IdleTransactionTimeout = TimeSpan.FromSeconds(5);

    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(1);

    private readonly NpgsqlDataSource _dataSource;
    private readonly WorkQueue<Action<NpgsqlConnection?>> _workQueue = new();
    private readonly Thread[] _threads;
    private string? _lastError;

    /// <summary>The connections that may be used. Those of earlier groups are closed by their threads.</summary>
    private volatile ConnectionGroup _currentGroup = new();

    public PostgresWorkers(NpgsqlDataSource dataSource)
    {
        _dataSource = dataSource;
        _threads = [.. Enumerable.Range(0, ConnectionCount).Select(number => new Thread(Work) { IsBackground = true, Name = $"Database {number}" })];
        foreach (var thread in _threads) thread.Start();
    }

    /// <param name="work">Gets a connection, or null if the database is unavailable.</param>
    /// <returns>False once this object is disposed.</returns>
    public bool TryAdd(Action<NpgsqlConnection?> work) => _workQueue.TryAdd(work);

    /// <summary>Finishes all queued work.</summary>
    public void Dispose()
    {
        _workQueue.Close();
        foreach (var thread in _threads) thread.Join();
    }

    /// <summary>Runs on each thread.</summary>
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
                if (connection != null) group.CountConnection();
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
            if (hadError && !areOthersConnected) Log.Warning("[PostgresWorkers] The database is available again");
            return connection;
        }
        catch (Exception exception)
        {
            // Catch any exception, because the machine itself may have no resources for another connection.
            var error = PostgresFailures.Describe(exception);
            if (Interlocked.Exchange(ref _lastError, error) != error) Log.Warning($"[PostgresWorkers] Could not connect to the database: {error}");
            connection?.Dispose();
            return null;
        }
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
}
