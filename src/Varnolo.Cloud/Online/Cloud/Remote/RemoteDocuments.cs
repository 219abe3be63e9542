using System.Collections.Concurrent;
using Varnolo.Core.Timing;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>The documents on a server, as seen by the signed-in user.</summary>
internal sealed class RemoteDocuments : DocumentStore
{
    private readonly ConcurrentDictionary<long, RemoteListener> _listeners = [];
    private readonly ServerConnection _connection;
    private long _lastNumber;

    public RemoteDocuments(ServerConnection connection)
    {
        _connection = connection;
        connection.OnChanges += (number, text) =>
        {
            if (_listeners.TryGetValue(number, out var listener)) listener.Take(CloudWire.ToDocuments(CloudWire.ReadResponse(text)), isChange: true);
        };
        connection.OnConnected += () =>
        {
            foreach (var (number, listener) in _listeners) _ = Register(number, listener);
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
        var number = listener.Number = Interlocked.Increment(ref _lastNumber);
        _listeners[number] = listener;
        _ = Register(number, listener);
        return listener;
    }

    /// <summary>Registers the listener with the server. While offline, does nothing: all listeners are registered after connecting.</summary>
    private async Task Register(long number, RemoteListener listener)
    {
        while (_connection.IsConnected && _listeners.ContainsKey(number))
        {
            try
            {
                listener.OnRegistering();
                listener.Take(CloudWire.ToDocuments(await _connection.Request(listener.Kind, new { number, path = $"{listener.Path}" }, default)),
                    isChange: false);
                return;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                // The server may have lost its connection to the database, for example. Try again soon.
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
        if (_listeners.TryRemove(number, out _) && _connection.IsConnected) Unregister(number).LogFailure("[RemoteDocuments] Could not unregister a listener");
    }

    private async Task Unregister(long number)
    {
        try
        {
            await _connection.Request(CloudRequest.End, new { number }, default);
        }
        catch (CloudException)
        {
            // Ignore the failure, because the server forgets the listener when the connection closes.
        }
    }
}

/// <summary>Reports each change once, although the server sends all documents again after each reconnect.</summary>
internal sealed class RemoteListener(
        CloudRequest kind, CloudPath path, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure, Action<CloudListener> onEnd)
    : CloudListener(onFailure, onEnd)
{
    private readonly Lock _lock = new();
    private readonly Dictionary<CloudPath, (long Version, bool Exists)> _reported = [];
    private bool _hasReported, _hasReceivedChanges;

    public CloudRequest Kind => kind;
    public CloudPath Path => path;
    public long Number { get; set; }

    public void OnRegistering()
    {
        lock (_lock) _hasReceivedChanges = false;
    }

    /// <param name="isChange">Whether the documents have just changed. Otherwise they are the response to the listener's registration.</param>
    public void Take(IReadOnlyList<CloudDocument> documents, bool isChange)
    {
        lock (_lock)
        {
            List<CloudDocument> newDocuments = [.. documents.Where(document => IsRequested(document.Path) && IsNew(document, isChange))];
            foreach (var document in newDocuments) _reported[document.Path] = (document.Version, document.Exists);
            _hasReceivedChanges |= isChange;
            // An empty collection is reported once.
            var isFirstReport = kind == CloudRequest.ListenAll && !_hasReported;
            if (newDocuments.Count == 0 && !isFirstReport) return;
            _hasReported = true;
            Notify(() => onChange([.. newDocuments.Select(static document => document.Exists ? document : document with { Version = 0 })]));
        }
    }

    public void End(CloudException failure) => Fail(failure);

    /// <summary>Whether the listener covers this document. Others are ignored, so that a friend's server can't fill the memory with them.</summary>
    private bool IsRequested(CloudPath documentPath) => (kind == CloudRequest.Listen ? documentPath : documentPath.Parent) == path;

    private bool IsNew(CloudDocument document, bool isChange)
    {
        if (!_reported.TryGetValue(document.Path, out var reported)) return true;
        if (document.Exists || isChange) return document.Version > reported.Version;
        // The server no longer knows the version of a deleted document. Its response may also be older than the changes that it has sent since.
        return reported.Exists && !_hasReceivedChanges;
    }
}
