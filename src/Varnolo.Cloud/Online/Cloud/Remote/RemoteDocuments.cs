/*
 * Forwards document reads, queries, counts and writes to a server as requests over one shared
 * connection, and keeps listeners registered there. Each listener gets a number that the server
 * sends back with its changes, which is how a change finds its listener. The table of listeners
 * outlives a broken connection: whenever the connection is made again, every listener still in it
 * is registered anew under its old number. Disposal depends on the listener calling back to be
 * removed from that table.
 */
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
        // A number that is no longer in the table is ignored, since a change can still arrive
        // after its listener was removed.
        connection.OnChanges += (number, text) =>
        {
            if (_listeners.TryGetValue(number, out var listener)) listener.OnChanges(CloudWire.ToDocuments(CloudWire.ReadResponse(text)));
        };
        connection.OnConnected += () =>
        {
            foreach (var listener in _listeners.Values) _ = Register(listener);
        };
    }

    public override async Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) =>
        CloudWire.ToDocument(await _connection.Request(CloudRequest.Read, new { path = $"{path}" }, cancellation));

    public override async Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) =>
        CloudWire.ToDocuments(await _connection.Request(CloudRequest.Find, CloudWire.From(query), cancellation));

    /// <summary>
    /// Whole numbers travel as long, so the count is read as long and then narrowed.
    /// </summary>
    public override async Task<int> Count(DocumentQuery query, CancellationToken cancellation = default) =>
        (int)CloudWire.Get<long>(await _connection.Request(CloudRequest.Count, CloudWire.From(query), cancellation));

    /// <summary>
    /// Passes on only the last document of the list, so the list must not be empty.
    /// </summary>
    public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null) =>
        Add(new(CloudRequest.Listen, path, documents => onChange(documents[^1]), onFailure, Remove));

    public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null) =>
        Add(new(CloudRequest.ListenAll, collection, onChange, onFailure, Remove));

    /// <summary>
    /// Sends each read as a pair of path and version. An answer that isn't a bool throws instead of
    /// counting as false.
    /// </summary>
    protected internal override async Task<bool> TryWrite(
        IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation) =>
        CloudWire.Get<bool>(await _connection.Request(
            CloudRequest.Write,
            new { reads = reads.Select(static read => (object[])[$"{read.Path}", read.Version]), writes = writes.Select(CloudWire.From) },
            cancellation));

    private RemoteListener Add(RemoteListener listener)
    {
        listener.Number = Interlocked.Increment(ref _lastNumber);
        // Must come before registering, because Register gives up at once on a number that isn't
        // in the table.
        _listeners[listener.Number] = listener;
        _ = Register(listener);
        return listener;
    }

    /// <summary>Registers the listener with the server. While offline, does nothing: all listeners are registered after connecting.</summary>
    private async Task Register(RemoteListener listener)
    {
        var number = listener.Number;
        // Checked again after each pause, so retrying stops once the listener is removed or the
        // connection is lost.
        while (_connection.IsConnected && _listeners.ContainsKey(number))
        {
            try
            {
                listener.OnRegistering();
                var response = await _connection.Request(listener.Kind, new { number, path = $"{listener.Path}" }, default);
                listener.OnRegistered(CloudWire.ToDocuments(response));
                return;
            }
            catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
            {
                // The server may have lost its connection to the database, for example. Try again soon.
                await Task.Delay(ServerConnection.RetryPause);
            }
            catch (CloudException exception)
            {
                // Any other error, such as PermissionDenied, is final for this listener and isn't
                // retried.
                listener.End(exception);
                return;
            }
        }
    }

    private void Remove(CloudListener listener)
    {
        var number = ((RemoteListener)listener).Number;
        // A second removal does nothing. While offline, leaving the table is enough, because
        // reconnecting registers only what is still in it.
        if (!_listeners.TryRemove(number, out _) || !_connection.IsConnected) return;
        Unregister(number).LogFailure("[RemoteDocuments] Could not unregister a listener");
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
