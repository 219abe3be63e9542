using System.Collections.Concurrent;
using Varnolo.Core.Timing;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>The documents on a server, as seen by the signed-in user.</summary>
internal sealed class RemoteDocuments : DocumentStore
{
    private readonly ConcurrentDictionary<long, RemoteListener> _listeners = [];
    private readonly ServerConnection _connection;
    private long _lastListener;

    public RemoteDocuments(ServerConnection connection)
    {
        _connection = connection;
        connection.OnChanges += (number, text) =>
        {
            if (_listeners.TryGetValue(number, out var listener)) listener.Take(CloudWire.ToDocuments(CloudWire.ReadResponse(text)), isNews: true);
        };
        connection.OnConnected += () =>
        {
            foreach (var (number, listener) in _listeners) _ = Begin(number, listener);
        };
    }

    public override async Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) =>
        CloudWire.ToDocument(await _connection.Request(CloudRequest.Read, new { path = $"{path}" }, cancellation));

    public override async Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) =>
        CloudWire.ToDocuments(await _connection.Request(CloudRequest.Find, CloudWire.From(query), cancellation));

    public override async Task<int> Count(DocumentQuery query, CancellationToken cancellation = default) =>
        (int)CloudWire.Get<long>(await _connection.Request(CloudRequest.Count, CloudWire.From(query), cancellation));

    public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null) =>
        Add(new(CloudRequest.Listen, path, documents => onChange(documents[^1]), onFailure, Remove));

    public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null) =>
        Add(new(CloudRequest.ListenAll, collection, onChange, onFailure, Remove));

    protected internal override async Task<bool> TryWrite(
        IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation) =>
        CloudWire.Get<bool>(await _connection.Request(
            CloudRequest.Write,
            new { reads = reads.Select(static read => (object[])[$"{read.Path}", read.Version]), writes = writes.Select(CloudWire.From) },
            cancellation));

    private RemoteListener Add(RemoteListener listener)
    {
        var number = listener.Number = Interlocked.Increment(ref _lastListener);
        _listeners[number] = listener;
        _ = Begin(number, listener);
        return listener;
    }

    /// <summary>Registers the listener with the server. Without a connection, this is done as soon as there is a new one.</summary>
    private async Task Begin(long number, RemoteListener listener)
    {
        while (_connection.IsConnected && _listeners.ContainsKey(number))
        {
            try
            {
                listener.OnAsked();
                listener.Take(CloudWire.ToDocuments(await _connection.Request(listener.Kind, new { number, path = $"{listener.Path}" }, default)),
                    isNews: false);
                return;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                // The connection works, but something behind it doesn't.
                await Task.Delay(ServerConnection.Pause);
            }
            catch (CloudException exception)
            {
                listener.End(exception);
                return;
            }
        }
    }

    private void Remove(CloudListener listener)
    {
        var number = ((RemoteListener)listener).Number;
        if (_listeners.TryRemove(number, out _) && _connection.IsConnected) End(number).LogFailure("[RemoteDocuments] The server goes on telling");
    }

    private async Task End(long number)
    {
        try
        {
            await _connection.Request(CloudRequest.End, new { number }, default);
        }
        catch (CloudException)
        {
            // The server forgets the listener when the connection closes.
        }
    }
}

/// <summary>Reports each change once, however often the server sends it. Every new connection starts with all documents.</summary>
internal sealed class RemoteListener(
        CloudRequest kind, CloudPath path, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure, Action<CloudListener> end)
    : CloudListener(onFailure, end)
{
    private readonly Lock _lock = new();
    private readonly Dictionary<CloudPath, (long Version, bool Exists)> _told = [];
    private bool _hasBegun, _hasNews;

    public CloudRequest Kind => kind;
    public CloudPath Path => path;
    public long Number { get; set; }

    public void OnAsked()
    {
        lock (_lock) _hasNews = false;
    }

    /// <param name="isNews">Whether the documents have just changed. Otherwise they are what the server found at first.</param>
    public void Take(IReadOnlyList<CloudDocument> documents, bool isNews)
    {
        lock (_lock)
        {
            List<CloudDocument> fresh = [.. documents.Where(document => IsAskedFor(document.Path) && IsFresh(document, isNews))];
            foreach (var document in fresh) _told[document.Path] = (document.Version, document.Exists);
            _hasNews |= isNews;
            if (fresh.Count == 0 && (_hasBegun || kind == CloudRequest.Listen)) return;
            _hasBegun = true;
            Tell(() => onChange([.. fresh.Select(static document => document.Exists ? document : document with { Version = 0 })]));
        }
    }

    public void End(CloudException failure) => Fail(failure);

    /// <summary>Documents are remembered, so only requested ones are accepted. A friend's server could send anything.</summary>
    private bool IsAskedFor(CloudPath told) => (kind == CloudRequest.Listen ? told : told.Parent) == path;

    private bool IsFresh(CloudDocument document, bool isNews)
    {
        if (!_told.TryGetValue(document.Path, out var told)) return true;
        // What the server has looked up can be older than the changes that it has sent since.
        return document.Exists || isNews ? document.Version > told.Version : told.Exists && !_hasNews;
    }
}
