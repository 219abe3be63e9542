using System.Collections.Concurrent;
using System.Text;
using Newtonsoft.Json;
using Npgsql;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Server;

/// <summary>
/// Notifies other servers with the same database of this server's writes. Sending the notifications in batches lets the database handle three times as many
/// writes.
/// </summary>
sealed class PostgresNotifier : IDisposable
{
    private const string Channel = "varnolo_changes";

    /// <summary>
    /// PostgreSQL accepts notifications of up to 8000 bytes. If the line for a change is too long, the document's text is left out, and other servers read it
    /// from the database.
    /// </summary>
    private const int MaxMessageLength = 7900, MaxLineLength = 2000;

    private static readonly TimeSpan BatchDelay = TimeSpan.FromMilliseconds(5), RetryDelay = TimeSpan.FromSeconds(1);

    /// <summary>How many changes may wait for a connection. The database may never accept one.</summary>
    private const int MaxQueuedChanges = 10_000;

    private readonly BlockingCollection<DocumentChange> _changes = new(MaxQueuedChanges);
    private readonly CancellationTokenSource _shutdown = new();
    private readonly string _serverId = $"{Guid.NewGuid():N}";
    private readonly NpgsqlDataSource _dataSource;
    private readonly Action<IReadOnlyList<DocumentChange>> _onChange;
    private readonly Task _tasks;

    public PostgresNotifier(NpgsqlDataSource dataSource, Action<IReadOnlyList<DocumentChange>> onChange)
    {
        _dataSource = dataSource;
        _onChange = onChange;
        _tasks = Task.WhenAll(RunWithConnection(SendAll), RunWithConnection(Listen));
    }

    public void Send(IReadOnlyList<DocumentChange> changes)
    {
        // Text over the limit can't be sent, so don't keep it in the queue.
        foreach (var change in changes) _changes.TryAdd(change.Text?.Length > MaxLineLength ? change with { Text = "" } : change);
    }

    public void Dispose()
    {
        _shutdown.Cancel();
        _tasks.Wait();
    }

    /// <summary>Runs work that needs a connection. If the connection is lost, the work starts again with a new one.</summary>
    private Task RunWithConnection(Action<NpgsqlConnection> work) => Task.Factory.StartNew(
        () =>
        {
            while (!_shutdown.IsCancellationRequested)
            {
                try
                {
                    using var connection = _dataSource.OpenConnection();
                    work(connection);
                }
                catch (OperationCanceledException) when (_shutdown.IsCancellationRequested)
                {
                    return;
                }
                catch (Exception exception)
                {
                    // The servers notice missed changes when they compare versions.
                    var reason = PostgresFailures.Describe(exception);
                    Log.Warning($"[PostgresNotifier] Players may see changes from other servers late, because the notifications failed: {reason}");
                    _shutdown.Token.WaitHandle.WaitOne(RetryDelay);
                }
            }
        },
        TaskCreationOptions.LongRunning);

    private void SendAll(NpgsqlConnection connection)
    {
        var message = new StringBuilder();
        while (true)
        {
            var change = _changes.Take(_shutdown.Token);
            _shutdown.Token.WaitHandle.WaitOne(BatchDelay);
            do
            {
                var line = Write(change);
                if (line.Length > MaxLineLength) line = Write(change with { Text = "" });
                if (message.Length + line.Length > MaxMessageLength) Flush();
                message.Append('\n').Append(line);
            }
            while (_changes.TryTake(out change!));
            Flush();
        }

        void Flush()
        {
            if (message.Length == 0) return;
            using var command = new NpgsqlCommand("SELECT pg_notify($1, $2)", connection)
            {
                Parameters = { new() { Value = Channel }, new() { Value = _serverId + message } },
            };
            message.Clear();
            command.ExecuteNonQuery();
        }
    }

    private static string Write(DocumentChange change) =>
        JsonConvert.SerializeObject(
            (object?[])[change.Path, change.Version, change.Text], new JsonSerializerSettings { StringEscapeHandling = StringEscapeHandling.EscapeNonAscii });

    private static DocumentChange Read(string line)
    {
        if (JsonConvert.DeserializeObject<object?[]>(line) is not [string path, long version, var text])
            throw new JsonException("Invalid change notification: expected a path, a version and a text");
        return new(path, version, text as string);
    }

    private void Listen(NpgsqlConnection connection)
    {
        connection.Notification += (_, notification) =>
        {
            // The first line names the server that has sent the changes.
            var lines = notification.Payload.Split('\n');
            if (lines[0] != _serverId) _onChange(Array.ConvertAll(lines[1..], Read));
        };
        using (var command = new NpgsqlCommand($"LISTEN {Channel}", connection)) command.ExecuteNonQuery();
        while (true) connection.WaitAsync(_shutdown.Token).GetAwaiter().GetResult();
    }
}
