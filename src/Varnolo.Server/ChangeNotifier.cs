using System.Collections.Concurrent;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// Notifies games of changes to the documents that they listen to. The database reports its changes. Because a process may die between a change and its report,
/// the server also checks these documents every two seconds.
/// </summary>
sealed class ChangeNotifier
{
    public static readonly TimeSpan Period = TimeSpan.FromSeconds(2);

    /// <summary>The maximum length of a path, in characters. All paths are compared every two seconds, and games need less than half of this.</summary>
    private const int MaxPathLength = 300;

    private readonly TopicTable _documents = new(areCollections: false), _collections = new(areCollections: true);

    /// <summary>For each connection, its listeners by the numbers that the game has given them.</summary>
    private readonly ConcurrentDictionary<string, ConcurrentDictionary<long, (Topic Topic, Listener Listener)>> _listeners = [];

    private readonly ICloudDatabase _database;
    private readonly IHubContext<CloudHub> _hub;
    private readonly Limits _limits;
    private readonly RequestQueues _queues;

    public ChangeNotifier(ICloudDatabase database, IHubContext<CloudHub> hub, Limits limits, RequestQueues queues)
    {
        _database = database;
        _hub = hub;
        _limits = limits;
        _queues = queues;
        database.OnChange += NotifyAll;
    }

    /// <summary>Returns the current state. All later changes are sent to the game.</summary>
    /// <param name="disconnect">Closes the connection.</param>
    public async Task<IReadOnlyList<DocumentChange>> Listen(
        string connection, long number, string account, CloudPath path, bool isCollection, Action? disconnect = null)
    {
        if ($"{path}".Length > MaxPathLength) throw new CloudException(CloudError.InvalidArgument, "The path is too long");
        var listener = new Listener(connection, number, account, _limits.ReserveListener(account), disconnect);
        var topic = GetTable(isCollection).AddListener(path, listener);
        var listeners = _listeners.GetOrAdd(connection, static _ => []);
        // A game may repeat a request before it has received the first response. The new listener then replaces the one with the same number.
        while (!listeners.TryAdd(number, (topic, listener))) RemoveListener(listeners, number);
        try
        {
            // If the game is disconnecting, its listeners may have been removed before this one was added.
            var wereListenersRemoved = _listeners.GetValueOrDefault(connection) != listeners;
            if (wereListenersRemoved) throw new CloudException(CloudError.Unavailable, "The connection is closed");
            return await ReadAndBegin(topic, listener);
        }
        catch
        {
            RemoveListener(listeners, number);
            throw;
        }
    }

    public void End(string connection, long number)
    {
        if (_listeners.TryGetValue(connection, out var listeners)) RemoveListener(listeners, number);
    }

    public void EndAll(string connection)
    {
        if (!_listeners.TryRemove(connection, out var listeners)) return;
        foreach (var number in listeners.Keys) RemoveListener(listeners, number);
    }

    /// <summary>Finds changes whose reports were lost, and notifies the games of them.</summary>
    public async Task FindMissedChanges()
    {
        var documents = _documents.GetAll();
        var collections = _collections.GetAll();
        if (documents.Count + collections.Count == 0) return;
        var (versions, collectionStates) = await _database.Query(session =>
        {
            var table = new DocumentTable(session);
            return (
                table.ReadVersions(documents.Select(static topic => $"{topic.Path}")).ToDictionary(),
                table.ReadExtent(collections.Select(static topic => $"{topic.Path}")));
        });
        var outdated = documents.Where(topic => topic.IsBehind(versions.GetValueOrDefault($"{topic.Path}"))).ToList();
        foreach (var (path, count, version) in collectionStates)
            if (_collections.Find(path) is { } topic && topic.IsBehind(version, count)) outdated.Add(topic);
        foreach (var topic in outdated) await Refresh(topic);
    }

    /// <summary>Returns the current documents of a topic. From then on, the listener is notified of changes.</summary>
    private async Task<IReadOnlyList<DocumentChange>> ReadAndBegin(Topic topic, Listener listener)
    {
        while (true)
        {
            var changeCount = topic.ChangeCount;
            var (documents, isOwn) = await _database.Query(session =>
            {
                var access = new Access(session, listener.Account);
                return (access.ReadTexts(topic.Path, topic.IsCollection), access.IsOwn(topic.Path, topic.IsCollection));
            });
            // If something has changed in the meantime, read the documents again.
            if (topic.TryBegin(listener, isOwn ? Delivery.Change : Delivery.AllowedData, documents, changeCount)) return documents;
        }
    }

    private void RemoveListener(ConcurrentDictionary<long, (Topic Topic, Listener Listener)> listeners, long number)
    {
        if (!listeners.TryRemove(number, out var removed)) return;
        var (topic, listener) = removed;
        listener.Dispose();
        GetTable(topic.IsCollection).RemoveListener(topic, listener);
    }

    private TopicTable GetTable(bool areCollections) => areCollections ? _collections : _documents;

    private void NotifyAll(IReadOnlyList<DocumentChange> changes)
    {
        foreach (var change in changes)
        {
            if (_documents.Find(change.Path) is { } document) Notify(document, change);
            if (_collections.Find(change.Collection) is { } collection) Notify(collection, change);
        }
    }

    private void Notify(Topic topic, DocumentChange change)
    {
        var isTextMissing = change.Text is { Length: 0 };
        if (isTextMissing)
        {
            // Another server has changed the document, and its text was too long for the notification.
            _ = Refresh(topic);
            return;
        }
        var listeners = topic.Record(change);
        if (listeners.Count == 0) return;
        var text = CloudWire.WriteChangesResponse([change]);
        foreach (var listener in listeners.FindAll(static listener => listener.Delivery == Delivery.Change)) _ = Send(listener, text);
        var otherListeners = listeners.FindAll(static listener => listener.Delivery == Delivery.AllowedData);
        foreach (var accountListeners in otherListeners.GroupBy(static listener => listener.Account))
            _ = ReadAndSend(topic, accountListeners.Key, [.. accountListeners]);
    }

    private async Task Refresh(Topic topic)
    {
        try
        {
            foreach (var change in await _database.Query(session => new DocumentTable(session).ReadTexts(topic.Path, topic.IsCollection)))
                Notify(topic, change);
        }
        catch (CloudException exception)
        {
            Log.Warning($"[ChangeNotifier] Could not notify players of changes to {topic.Path}: {exception.Message}");
        }
    }

    /// <summary>
    /// Reads the data once for each account, in the account's own queue, so that a crowd of listeners can't keep others from reading. Accounts that have been
    /// sent too much are disconnected. Otherwise friends who keep changing their data could make the server send endlessly.
    /// </summary>
    private async Task ReadAndSend(Topic topic, string account, List<Listener> listeners)
    {
        if (_limits.WasSentTooMuch(account))
        {
            foreach (var listener in listeners) listener.Disconnect?.Invoke();
            return;
        }
        try
        {
            using var turn = await _queues.WaitForTurn(account, isWriting: false, default);
            var text = CloudWire.WriteChangesResponse(
                await _database.Query(session => _limits.Measure(account, () => new Access(session, account).ReadTexts(topic.Path, topic.IsCollection))));
            foreach (var listener in listeners) _ = Send(listener, text);
        }
        catch (CloudException)
        {
            // Ignore the exception. Either the player has no access, or the read failed and the next change will send the data.
        }
    }

    private async Task Send(Listener listener, string text)
    {
        using var sent = _limits.CountSent(listener.Account, text.Length, listener.Disconnect);
        await listener.Send(_hub.Clients.Client(listener.Connection), text);
    }
}
