using System.Collections.Concurrent;
using Microsoft.Data.Sqlite;
using Stagix;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>
/// The file behind the cloud. All that changes it is done by one thread of its own, since the database's asynchronous
/// calls keep their caller waiting all the same. Several games may share the file.
/// </summary>
/// <param name="path">The file, or null for a cloud that is forgotten at the end.</param>
/// <param name="isShared">See <see cref="CloudSession"/>.</param>
internal sealed class CloudDatabase(string? path, TimeProvider? clock = null, bool isShared = false, SqlDialect? dialect = null) : ICloudDatabase, IDisposable
{
    private const int WrongUse = 1, CorruptFile = 11, NoDatabase = 26, Busy = 5, Locked = 6, Full = 13;

    private const int Readers = 4;

    private static readonly TimeSpan WatchPeriod = TimeSpan.FromMilliseconds(50);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;
    private readonly SqlDialect _dialect = dialect ?? new SqliteDialect();
    private readonly BlockingCollection<Action> _work = [];
    private readonly Lock _lock = new();
    private readonly SemaphoreSlim _freeReaders = new(Readers);
    private readonly ConcurrentBag<SqliteConnection> _readers = [];
    private static int _unfinished;

    private SqliteConnection? _connection;
    private Thread? _thread;

    public event Action<IReadOnlyList<DocumentChange>>? OnChange;

    /// <summary>Looks for changes, also those that other games make; it is called on the database's thread. Null while nobody wants to know.</summary>
    public Action? Watch { private get; set; }

    /// <summary>How much is being done or waits to be, in all clouds of this program.</summary>
    public static int Unfinished => Volatile.Read(ref _unfinished);

    /// <inheritdoc/>
    /// <remarks>Nobody else can write meanwhile, so there is nothing to lock.</remarks>
    public Task<T> Run<T>(Func<CloudSession, T> work, IReadOnlyCollection<string>? locks = null)
    {
        var done = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        try
        {
            Start();
            Interlocked.Increment(ref _unfinished);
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
    /// <remarks>Only strangers would keep each other waiting, and what lies in memory has but one connection.</remarks>
    public async Task<T> Look<T>(Func<CloudSession, T> question)
    {
        if (!isShared || path == null || _connection == null || _work.IsAddingCompleted) return await Run(question);
        await _freeReaders.WaitAsync();
        try
        {
            return await Task.Run(() => LookNow(question));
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

    /// <summary>The same on the database's own thread.</summary>
    /// <param name="isReading">Whether the work only reads, and keeps nobody else from writing.</param>
    public T RunNow<T>(Func<CloudSession, T> work, bool isReading = false)
    {
        using var transaction = Begin(isReading);
        var session = OpenSession(_connection!);
        var result = work(session);
        transaction.Commit();
        if (session.Changes.Count > 0) OnChange?.Invoke(session.Changes);
        return result;
    }

    /// <summary>Finishes what was asked for and closes the file.</summary>
    public void Dispose()
    {
        lock (_lock)
        {
            if (_work.IsAddingCompleted) return;
            _work.CompleteAdding();
        }
        _thread?.Join();
        _connection?.Dispose();
        for (var i = 0; i < Readers; i++) _freeReaders.Wait();
        foreach (var reader in _readers) reader.Dispose();
    }

    private CloudSession OpenSession(SqliteConnection connection) =>
        new(connection, _dialect, Timestamp.From(_clock.GetUtcNow().UtcDateTime), isShared);

    private T LookNow<T>(Func<CloudSession, T> question)
    {
        if (!_readers.TryTake(out var reader)) reader = Connect("PRAGMA query_only = ON;");
        var isSound = true;
        try
        {
            using var transaction = reader.BeginTransaction(deferred: true);
            return question(OpenSession(reader));
        }
        catch (Exception exception) when (exception is not CloudException)
        {
            isSound = false;
            throw;
        }
        finally
        {
            if (isSound) _readers.Add(reader);
            else reader.Dispose();
        }
    }

    private SqliteTransaction Begin(bool isReading)
    {
        _connection ??= Open();
        try
        {
            return _connection.BeginTransaction(deferred: isReading);
        }
        catch (Exception exception) when (path != null && exception is InvalidOperationException or SqliteException { SqliteErrorCode: WrongUse })
        {
            // The last work ended in the middle and could not even be undone, as when the memory is full.
            _connection.Dispose();
            _connection = Open();
            return _connection.BeginTransaction(deferred: isReading);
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
            if (_work.TryTake(out var work, Watch == null ? Timeout.InfiniteTimeSpan : WatchPeriod)) work();
            Watch?.Invoke();
        }
    }

    private SqliteConnection Open()
    {
        try
        {
            return Create();
        }
        catch (SqliteException exception) when (exception.SqliteErrorCode is CorruptFile or NoDatabase && path != null)
        {
            // The saves on this machine fill a new one again. The old one's journals would spoil it.
            foreach (var file in (string[])[path, path + "-wal", path + "-shm"])
                if (File.Exists(file))
                    Log.Error($"[CloudDatabase] {Path.GetFileName(file)} is damaged and was kept as {Path.GetFileName(DataFolder.SetAside(file))}");
            return Create();
        }
    }

    private SqliteConnection Create()
    {
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
        // What was confirmed is on the disk, whatever happens next.
        return Connect("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;" + SqliteDialect.Schema, SqliteDialect.Complete);
    }

    private SqliteConnection Connect(string preparation, Action<SqliteCommand>? finish = null)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path ?? ":memory:", Pooling = false, DefaultTimeout = 5 }
            .ToString());
        try
        {
            connection.Open();
            using var command = connection.CreateCommand();
            command.CommandText = preparation;
            command.ExecuteNonQuery();
            finish?.Invoke(command);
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
        // Somebody makes room on it. Until then a move has only not been heard; as a refusal, it would be taken back.
        SqliteException { SqliteErrorCode: Full } => new(CloudError.Unavailable, "The cloud's disk is full", exception),
        _ => new(CloudError.Internal, $"The cloud failed: {exception.Message}", exception),
    };
}
