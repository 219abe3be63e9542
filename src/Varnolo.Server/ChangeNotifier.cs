using System.Collections.Concurrent;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>
/// Notifies games of changes to the documents that they listen to. The database reports its changes. Because a process may die between a change and its report,
/// the server also checks these documents every two seconds.
/// </summary>
sealed class ChangeNotifier
{
    public static readonly TimeSpan Period = TimeSpan.FromSeconds(2);

    /// <summary>
    /// The maximum total length of the document names that are remembered for a collection, in characters. The longest duel and all sessions of a player
    /// need slightly less, so only the names of deleted documents are dropped.
    /// </summary>
    private const int MaxVersionsLength = 64 * DuelDocument.MaxRecordLength;

    /// <summary>The maximum length of a path, in characters. All paths are compared every two seconds, and games need less than half of this.</summary>
    private const int MaxPathLength = 300;

    /// <summary>
    /// How many characters may wait for a game to receive them. Otherwise a client that stays connected but receives nothing would fill the memory.
    /// </summary>
    private const int MaxUnreceivedLength = 1024 * 1024;

    /// <param name="Reservation">Counts towards the player's listeners until it is disposed.</param>
    /// <param name="Disconnect">Closes the connection. The game reconnects, and then gets the current state.</param>
    private sealed record Listener(string Connection, long Number, string Account, IDisposable Reservation, Action? Disconnect)
    {
        private int _unreceivedLength;

        /// <summary>Whether the initial state has been read. From then on, the game is notified of changes.</summary>
        public bool HasInitialState { get; set; }

        /// <summary>Whether the player will always be allowed to read this path. Otherwise access is checked for every change.</summary>
        public bool CanAlwaysRead { get; set; }

        public async Task Send(IClientProxy client, string text)
        {
            if (_unreceivedLength > MaxUnreceivedLength)
            {
                Disconnect?.Invoke();
                return;
            }
            Interlocked.Add(ref _unreceivedLength, text.Length);
            await client.SendAsync(CloudWire.Tell, Number, text);
            Interlocked.Add(ref _unreceivedLength, -text.Length);
        }
    }

    /// <summary>A document or collection that games listen to.</summary>
    private sealed class Topic(CloudPath path, bool isCollection)
    {
        public CloudPath Path => path;
        public bool IsCollection => isCollection;
        public List<Listener> Listeners { get; } = [];

        /// <summary>The number of changes reported so far.</summary>
        public int ChangeCount { get; set; }

        /// <summary>The latest version of each document, including deleted ones.</summary>
        public Dictionary<string, long> Versions { get; } = [];
    }

    private readonly ConcurrentDictionary<string, Topic> _documents = [], _collections = [];
    private readonly ConcurrentDictionary<string, ConcurrentDictionary<long, (Topic Topic, Listener Listener)>> _listeners = [];
    private readonly ICloudDatabase _database;
    private readonly IHubContext<CloudHub> _hub;
    private readonly Limits _limits;

    public ChangeNotifier(ICloudDatabase database, IHubContext<CloudHub> hub, Limits limits)
    {
        _database = database;
        _hub = hub;
        _limits = limits;
        database.OnChange += NotifyAll;
    }

    /// <summary>Returns the current state. All later changes are sent to the game.</summary>
    /// <param name="disconnect">Closes the connection.</param>
    public async Task<IReadOnlyList<DocumentChange>> Listen(
        string connection, long number, string account, CloudPath path, bool isCollection, Action? disconnect = null)
    {
        if ($"{path}".Length > MaxPathLength) throw new CloudException(CloudError.InvalidArgument, "The path is too long");
        var listener = new Listener(connection, number, account, _limits.ReserveListener(account), disconnect);
        var topic = AddListener(path, isCollection, listener);
        var listeners = _listeners.GetOrAdd(connection, static _ => []);
        // A game may repeat a request before it has received the first response. In that case, replace the listener with the same number.
        while (!listeners.TryAdd(number, (topic, listener))) RemoveListener(listeners, number);
        try
        {
            // If the game is disconnecting, its listeners may have been removed before this one was added.
            if (_listeners.GetValueOrDefault(connection) != listeners) throw new CloudException(CloudError.Unavailable, "The connection is closed");
            while (true)
            {
                int changeCount;
                lock (topic) changeCount = topic.ChangeCount;
                var (documents, canAlwaysRead) = await _database.Query(session =>
                {
                    var access = new Access(session, account);
                    return (access.ReadTexts(path, isCollection), isCollection || access.CanAlwaysRead(path));
                });
                lock (topic)
                {
                    // Changes during the query weren't sent to this listener and may be missing from the documents, so query them again.
                    if (topic.ChangeCount != changeCount) continue;
                    listener.HasInitialState = true;
                    listener.CanAlwaysRead = canAlwaysRead;
                    // Other listeners may not have been notified of these versions yet. Don't record them, or the notification would be skipped as old.
                    if (topic.Listeners.Count > 1) return documents;
                    foreach (var document in documents) RecordVersion(topic, document.Path, document.Version);
                }
                return documents;
            }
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
        var documents = _documents.Values.ToList();
        var collections = _collections.Values.ToList();
        if (documents.Count + collections.Count == 0) return;
        var (versions, collectionStates) = await _database.Query(session =>
        {
            var table = new DocumentTable(session);
            return (
                table.ReadVersions(documents.Select(static topic => $"{topic.Path}")).ToDictionary(),
                table.ReadExtent(collections.Select(static topic => $"{topic.Path}")));
        });
        var outdated = documents.Where(topic => IsBehind(topic, versions.GetValueOrDefault($"{topic.Path}"))).ToList();
        foreach (var (path, count, version) in collectionStates)
            if (_collections.TryGetValue(path, out var topic) && IsBehind(topic, version, count)) outdated.Add(topic);
        foreach (var topic in outdated) await Refresh(topic);
    }

    private void RemoveListener(ConcurrentDictionary<long, (Topic Topic, Listener Listener)> listeners, long number)
    {
        if (!listeners.TryRemove(number, out var removed)) return;
        var (topic, removedListener) = removed;
        removedListener.Reservation.Dispose();
        lock (topic)
        {
            topic.Listeners.RemoveAll(listener => ReferenceEquals(listener, removedListener));
            if (topic.Listeners.Count == 0) GetTopics(topic.IsCollection).TryRemove(new($"{topic.Path}", topic));
        }
    }

    private static bool IsBehind(Topic topic, long version, long count = 0)
    {
        lock (topic) return topic.Versions.Values.DefaultIfEmpty().Max() < version || topic.Versions.Count < count;
    }

    private static bool RecordVersion(Topic topic, string path, long version)
    {
        if (topic.Versions.TryGetValue(path, out var knownVersion) && knownVersion >= version) return false;
        topic.Versions[path] = version;
        if (topic.Versions.Count * path.Length > MaxVersionsLength)
            foreach (var oldest in topic.Versions.OrderBy(static entry => entry.Value).Take(topic.Versions.Count / 8).ToList())
                topic.Versions.Remove(oldest.Key);
        return true;
    }

    private ConcurrentDictionary<string, Topic> GetTopics(bool isCollection) => isCollection ? _collections : _documents;

    private Topic AddListener(CloudPath path, bool isCollection, Listener listener)
    {
        while (true)
        {
            var topic = GetTopics(isCollection).GetOrAdd($"{path}", _ => new(path, isCollection));
            lock (topic)
            {
                // The topic may just have been removed together with its last listener. In that case, try again.
                if (!GetTopics(isCollection).TryGetValue($"{path}", out var current) || current != topic) continue;
                topic.Listeners.Add(listener);
                return topic;
            }
        }
    }

    private void NotifyAll(IReadOnlyList<DocumentChange> changes)
    {
        foreach (var change in changes)
        {
            if (_documents.TryGetValue(change.Path, out var document)) Notify(document, change);
            if (_collections.TryGetValue(change.Collection, out var collection)) Notify(collection, change);
        }
    }

    private void Notify(Topic topic, DocumentChange change)
    {
        if (change.Text is { Length: 0 })
        {
            _ = Refresh(topic);
            return;
        }
        List<Listener> listeners;
        lock (topic)
        {
            if (!RecordVersion(topic, change.Path, change.Version)) return;
            topic.ChangeCount++;
            listeners = topic.Listeners.FindAll(static listener => listener.HasInitialState);
        }
        var text = CloudWire.WriteResponse([change]);
        foreach (var listener in listeners.Where(static listener => listener.CanAlwaysRead)) _ = Send(listener, text);
        foreach (var accountListeners in listeners.Where(static listener => !listener.CanAlwaysRead).GroupBy(static listener => listener.Account))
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
            using var turn = await _limits.WaitForTurn(account, isWriting: false, default);
            var text = CloudWire.WriteResponse(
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
