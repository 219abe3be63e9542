using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;
using SQLitePCL;
using Stagix;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>
/// The database file of a cloud, which several games can share. All changes are made on a dedicated thread, because the database's asynchronous methods would
/// block the caller.
/// </summary>
/// <param name="path">The file, or null for an in-memory cloud.</param>
/// <param name="isShared">See <see cref="CloudSession"/>. A damaged shared file isn't replaced.</param>
internal sealed class CloudDatabase(string? path, TimeProvider? clock = null, bool isShared = false, SqlDialect? dialect = null) : ICloudDatabase, IDisposable
{
    // SQLite's error codes.
    private const int GenericError = 1, CorruptFile = 11, NotADatabase = 26, Busy = 5, Locked = 6, ReadOnly = 8, Full = 13;

    private const int MaxReaders = 4;

    private static readonly TimeSpan WatchPeriod = TimeSpan.FromMilliseconds(50);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly SqlDialect _dialect = dialect ?? new SqliteDialect();
    private readonly BlockingCollection<Action> _work = [];
    private readonly Lock _lock = new();
    private readonly SemaphoreSlim _freeReaders = new(MaxReaders);
    private readonly ConcurrentBag<SqliteConnection> _readers = [];
    private static int _unfinished;

    private SqliteConnection? _connection;
    private Thread? _thread;

    public event Action<IReadOnlyList<DocumentChange>>? OnChange;

    /// <summary>Checks for changes, including those made by other running games. Called on the database's thread. Null if there are no listeners.</summary>
    public Action? Watch { private get; set; }

    /// <summary>How many operations are running or queued, in all clouds of this process.</summary>
    public static int Unfinished => Volatile.Read(ref _unfinished);

    /// <inheritdoc/>
    /// <remarks>Ignores the locks, because only one transaction can write at a time.</remarks>
    public Task<T> Run<T>(Func<CloudSession, T> work, IReadOnlyCollection<string>? locks = null)
    {
        var done = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        Start();
        Interlocked.Increment(ref _unfinished);
        try
        {
            _work.Add(() =>
            {
                try
                {
                    done.SetResult(RunNow(work));
                }
                catch (Exception exception)
                {
                    done.SetException(Translate(exception));
                }
                Interlocked.Decrement(ref _unfinished);
            });
        }
        catch (Exception exception) when (exception is InvalidOperationException or ObjectDisposedException)
        {
            Interlocked.Decrement(ref _unfinished);
            done.SetException(new CloudException(CloudError.Unavailable, "The cloud is closed"));
        }
        return done.Task;
    }

    /// <inheritdoc/>
    /// <remarks>A shared cloud uses separate connections for reading, so that players don't wait for each other.</remarks>
    public async Task<T> Query<T>(Func<CloudSession, T> query)
    {
        var isInMemory = path == null;
        // The first operation creates the file and its tables.
        var isFileReady = _connection != null;
        var isClosed = _work.IsAddingCompleted;
        var canReadSeparately = isShared && !isInMemory && isFileReady && !isClosed;
        if (!canReadSeparately) return await Run(query);
        await _freeReaders.WaitAsync();
        try
        {
            return await Task.Run(() => QueryNow(query));
        }
        catch (Exception exception)
        {
            throw Translate(exception);
        }
        finally
        {
            _freeReaders.Release();
        }
    }

    /// <summary>Like <see cref="Run"/>, for code that is already on the database's thread.</summary>
    /// <param name="isReadOnly">Whether the work only reads. It then doesn't prevent others from writing.</param>
    public T RunNow<T>(Func<CloudSession, T> work, bool isReadOnly = false)
    {
        using var transaction = Begin(isReadOnly);
        var session = OpenSession(_connection!);
        var result = work(session);
        transaction.Commit();
        if (session.Changes.Count > 0) OnChange?.Invoke(session.Changes);
        return result;
    }

    /// <summary>Finishes all queued work and closes the file.</summary>
    public void Dispose()
    {
        lock (_lock)
        {
            if (_work.IsAddingCompleted) return;
            _work.CompleteAdding();
        }
        _thread?.Join();
        _connection?.Dispose();
        WaitForQueries();
        foreach (var reader in _readers) reader.Dispose();
    }

    /// <summary>Waits until no query is running, and prevents new ones.</summary>
    private void WaitForQueries()
    {
        for (var i = 0; i < MaxReaders; i++) _freeReaders.Wait();
    }

    private CloudSession OpenSession(SqliteConnection connection) =>
        new(connection, _dialect, Timestamp.From(_clock.GetUtcNow().UtcDateTime), isShared);

    private T QueryNow<T>(Func<CloudSession, T> query)
    {
        if (!_readers.TryTake(out var reader)) reader = Connect("PRAGMA query_only = ON;");
        var isUsable = true;
        try
        {
            using var transaction = reader.BeginTransaction(deferred: true);
            return query(OpenSession(reader));
        }
        catch (Exception exception) when (exception is not CloudException)
        {
            isUsable = false;
            throw;
        }
        finally
        {
            if (isUsable) _readers.Add(reader);
            else reader.Dispose();
        }
    }

    private SqliteTransaction Begin(bool isReadOnly)
    {
        _connection ??= Open();
        try
        {
            return _connection.BeginTransaction(deferred: isReadOnly);
        }
        catch (Exception exception) when (path != null && exception is InvalidOperationException or SqliteException { SqliteErrorCode: GenericError })
        {
            // Reopen the database. The last transaction failed and couldn't even be rolled back, for example because there was no memory left.
            _connection.Dispose();
            _connection = Open();
            return _connection.BeginTransaction(deferred: isReadOnly);
        }
    }

    private void Start()
    {
        if (_thread != null) return;
        lock (_lock)
        {
            if (_thread != null || _work.IsAddingCompleted) return;
            _thread = new(Work) { IsBackground = true, Name = "Cloud" };
            _thread.Start();
        }
    }

    private void Work()
    {
        while (!_work.IsCompleted)
        {
            var timeout = Watch == null ? Timeout.InfiniteTimeSpan : WatchPeriod;
            if (_work.TryTake(out var work, timeout)) work();
            Watch?.Invoke();
        }
    }

    private SqliteConnection Open()
    {
        try
        {
            return Create();
        }
        catch (SqliteException exception) when (exception.SqliteErrorCode is CorruptFile or NotADatabase && path != null && !isShared)
        {
            // Start with a new database, which the saves on this machine will fill again. Rename the journals too, because they would corrupt it.
            // On a server, the operator has to restore a backup instead.
            string[] files = [path, path + "-wal", path + "-shm"];
            string? damagedPath = null;
            foreach (var file in files.Where(File.Exists))
            {
                var newPath = DataFolder.SetAside(file);
                damagedPath ??= newPath;
                Log.Error($"[CloudDatabase] {Path.GetFileName(file)} is damaged and was renamed to {Path.GetFileName(newPath)}");
            }
            var connection = Create();
            if (damagedPath != null) CopySaves(damagedPath);
            return connection;
        }
    }

    /// <summary>
    /// Copies the players' saves and gifts from a damaged database, if they are still readable. The saves in the data folder may have been damaged too.
    /// </summary>
    private void CopySaves(string damagedPath)
    {
        try
        {
            Connect($"""
                ATTACH '{damagedPath.Replace("'", "''")}' AS damaged;
                UPDATE versions SET last = last + 1;
                INSERT OR IGNORE INTO documents SELECT path, collection, fields, (SELECT last FROM versions) FROM damaged.documents
                WHERE collection IN ('user_saves', 'player_rewards') AND json_valid(fields);
                """).Dispose();
        }
        catch (SqliteException exception)
        {
            Log.Warning($"[CloudDatabase] Could not copy the saves from {Path.GetFileName(damagedPath)}: {exception.Message}");
        }
    }

    private SqliteConnection Create()
    {
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
        // Confirmed writes must survive a power failure.
        return Connect("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;" + SqliteDialect.Schema, command =>
        {
            // A server can go on with a damaged part, and its players shouldn't have to wait until the operator has restored a backup.
            if (!isShared) ThrowIfDamaged(command);
            SqliteDialect.AddMissingColumns(command);
        });
    }

    /// <summary>Finds damaged parts that would otherwise only cause errors later, whenever they are used.</summary>
    private static void ThrowIfDamaged(SqliteCommand command)
    {
        command.CommandText = "PRAGMA integrity_check(1)";
        if (command.ExecuteScalar() is not "ok") throw new SqliteException("A part of the database is damaged", CorruptFile);
    }

    private SqliteConnection Connect(string setupSql, Action<SqliteCommand>? upgrade = null)
    {
        var settings = new SqliteConnectionStringBuilder { DataSource = path ?? ":memory:", Pooling = false, DefaultTimeout = 5 };
        var connection = new SqliteConnection(settings.ToString());
        try
        {
            connection.Open();
            // While another program, such as a backup, locks the file on Windows, SQLite may open it for reading only. Don't keep that connection.
            // A server needs to write in any case.
            var isReadOnly = raw.sqlite3_db_readonly(connection.Handle, "main") == 1;
            if (isReadOnly && (isShared || OperatingSystem.IsWindows())) throw new SqliteException("The file is locked or read-only", ReadOnly);
            using var command = connection.CreateCommand();
            command.CommandText = setupSql;
            command.ExecuteNonQuery();
            upgrade?.Invoke(command);
            return connection;
        }
        catch
        {
            connection.Dispose();
            throw;
        }
    }

    private static CloudException Translate(Exception exception) => exception switch
    {
        CloudException failure => failure,
        SqliteException { SqliteErrorCode: Busy or Locked } => new(CloudError.Unavailable, "The cloud is busy", exception),
        // Report a full disk as unavailable. Games then resend their moves until the operator has freed up space, whereas they would take back rejected moves.
        SqliteException { SqliteErrorCode: Full } => new(CloudError.Unavailable, "The cloud's disk is full", exception),
        _ => new(CloudError.Internal, $"The cloud failed: {exception.Message}", exception),
    };
}
