using System.Collections.Concurrent;
using System.Text;
using Newtonsoft.Json;
using Npgsql;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Server;

/// <summary>
/// Notifies the other servers of a database of what this one has written. The database can handle three times as many
/// writes if the notifications are sent in batches.
/// </summary>
sealed class PostgresNotifier : IDisposable
{
    private const string Channel = "varnolo_changes";
    private const int LargestMessage = 7900, LargestLine = 2000;

    private static readonly TimeSpan Bundle = TimeSpan.FromMilliseconds(5), Pause = TimeSpan.FromSeconds(1);

    /// <summary>How many changes may wait for a connection. The database may never accept one.</summary>
    private const int MaxWaiting = 10_000;

    private readonly BlockingCollection<DocumentChange> _changes = new(MaxWaiting);
    private readonly CancellationTokenSource _end = new();
    private readonly string _sender = $"{Guid.NewGuid():N}";
    private readonly NpgsqlDataSource _source;
    private readonly Action<IReadOnlyList<DocumentChange>> _onChange;
    private readonly Task _work;

    public PostgresNotifier(NpgsqlDataSource source, Action<IReadOnlyList<DocumentChange>> onChange)
    {
        _source = source;
        _onChange = onChange;
        _work = Task.WhenAll(Keep(SendAll), Keep(Listen));
    }

    public void Send(IReadOnlyList<DocumentChange> changes)
    {
        // A text that is too long to be sent needn't take up memory until its turn.
        foreach (var change in changes) _changes.TryAdd(change.Text?.Length > LargestLine ? change with { Text = "" } : change);
    }

    public void Dispose()
    {
        _end.Cancel();
        _work.Wait();
    }

    /// <summary>Runs work that needs a connection. If the connection is lost, the work starts again with a new one.</summary>
    private Task Keep(Action<NpgsqlConnection> work) => Task.Factory.StartNew(
        () =>
        {
            while (!_end.IsCancellationRequested)
            {
                try
                {
                    using var connection = _source.OpenConnection();
                    work(connection);
                }
                catch (OperationCanceledException) when (_end.IsCancellationRequested)
                {
                    return;
                }
                catch (Exception exception)
                {
                    // Lost notifications are noticed when the servers compare versions.
                    Log.Warning($"[PostgresNotifier] {exception.Message}");
                    _end.Token.WaitHandle.WaitOne(Pause);
                }
            }
        },
        TaskCreationOptions.LongRunning);

    private void SendAll(NpgsqlConnection connection)
    {
        var message = new StringBuilder();
        while (true)
        {
            var change = _changes.Take(_end.Token);
            _end.Token.WaitHandle.WaitOne(Bundle);
            do
            {
                var line = Write(change);
                if (line.Length > LargestLine) line = Write(change with { Text = "" });
                if (message.Length + line.Length > LargestMessage) Flush();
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
                Parameters = { new() { Value = Channel }, new() { Value = _sender + message } },
            };
            message.Clear();
            command.ExecuteNonQuery();
        }
    }

    private static string Write(DocumentChange change) =>
        JsonConvert.SerializeObject(
            (object?[])[change.Path, change.Version, change.Text], new JsonSerializerSettings { StringEscapeHandling = StringEscapeHandling.EscapeNonAscii });

    private void Listen(NpgsqlConnection connection)
    {
        connection.Notification += (_, news) =>
        {
            if (news.Payload.Split('\n') is [var sender, .. var lines] && sender != _sender)
                _onChange([.. lines.Select(static line => JsonConvert.DeserializeObject<object?[]>(line) is [string path, long version, var text]
                    ? new DocumentChange(path, version, text as string)
                    : throw new JsonException("Invalid change"))]);
        };
        using (var command = new NpgsqlCommand($"LISTEN {Channel}", connection)) command.ExecuteNonQuery();
        while (true) connection.WaitAsync(_end.Token).GetAwaiter().GetResult();
    }
}
