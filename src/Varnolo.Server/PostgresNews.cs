using System.Collections.Concurrent;
using System.Text;
using Newtonsoft.Json;
using Npgsql;
using Varnolo.Online.Cloud.Backend;

namespace Varnolo.Server;

/// <summary>
/// Tells the other servers of a database what this one has written. The database carries three times as many writes if
/// their news travel together.
/// </summary>
sealed class PostgresNews : IDisposable
{
    private const string Channel = "varnolo_changes";
    private const int LargestMessage = 7900, LargestLine = 2000;

    private static readonly TimeSpan Bundle = TimeSpan.FromMilliseconds(5), Pause = TimeSpan.FromSeconds(1);

    /// <summary>So many wait for a connection. The database may have no room for one, for as long as it stands.</summary>
    private const int MostWaiting = 10_000;

    private readonly BlockingCollection<DocumentChange> _changes = new(MostWaiting);
    private readonly CancellationTokenSource _end = new();
    private readonly string _sender = $"{Guid.NewGuid():N}";
    private readonly NpgsqlDataSource _source;
    private readonly Action<IReadOnlyList<DocumentChange>> _onChange;
    private readonly Task _work;

    public PostgresNews(NpgsqlDataSource source, Action<IReadOnlyList<DocumentChange>> onChange)
    {
        _source = source;
        _onChange = onChange;
        _work = Task.WhenAll(Keep(SendAll), Keep(Listen));
    }

    public void Send(IReadOnlyList<DocumentChange> changes)
    {
        // What is too long anyway needs neither room nor work until its turn.
        foreach (var change in changes) _changes.TryAdd(change.Text?.Length > LargestLine ? change with { Text = "" } : change);
    }

    public void Dispose()
    {
        _end.Cancel();
        _work.Wait();
    }

    /// <summary>Does work that needs a connection, and gets it a new one when that is lost.</summary>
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
                    // What was lost is found when all servers compare versions.
                    Log.Warning($"[PostgresNews] {exception.Message}");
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
                    : throw new JsonException("That is no change"))]);
        };
        using (var command = new NpgsqlCommand($"LISTEN {Channel}", connection)) command.ExecuteNonQuery();
        while (true) connection.WaitAsync(_end.Token).GetAwaiter().GetResult();
    }
}
