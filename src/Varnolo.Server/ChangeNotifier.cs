using System.Collections.Concurrent;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>
/// Tells games what has changed. The database reports its changes. Because a process may die between a change and its
/// report, everything that games listen to is also compared every two seconds.
/// </summary>
sealed class ChangeNotifier
{
    public static readonly TimeSpan Period = TimeSpan.FromSeconds(2);

    /// <summary>
    /// The total length of the document names that are remembered for a collection, in characters. It is slightly more than
    /// those of the longest duel, or of all sessions that a player may have. Older documents have been deleted.
    /// </summary>
    private const int MaxKnown = 64 * DuelDocument.MaxRecordLength;

    /// <summary>
    /// The maximum length of a path, in characters. All paths are compared again and again, and no game needs half as much.
    /// </summary>
    private const int LongestPath = 300;

    /// <summary>
    /// How many characters may wait until a game receives them. A client that stays connected but receives
    /// nothing would fill the memory.
    /// </summary>
    private const int MaxUntaken = 1024 * 1024;

    /// <param name="Right">The reservation of one place to listen to. Disposed when the listener leaves.</param>
    /// <param name="HangUp">Closes the connection. The game reconnects, and then gets the current state.</param>
    private sealed record Listener(string Connection, long Number, string Account, IDisposable Right, Action? HangUp)
    {
        private int _untaken;

        /// <summary>Whether the game has received the initial state.</summary>
        public bool HasBegun { get; set; }

        /// <summary>
        /// Whether the player may see everything that will ever be stored there. Otherwise access is checked for every change.
        /// </summary>
        public bool IsTrusted { get; set; }

        public async Task Send(IClientProxy game, string text)
        {
            if (_untaken > MaxUntaken)
            {
                HangUp?.Invoke();
                return;
            }
            Interlocked.Add(ref _untaken, text.Length);
            await game.SendAsync(CloudWire.Tell, Number, text);
            Interlocked.Add(ref _untaken, -text.Length);
        }
    }

    /// <summary>One document or collection, and what is known about it here.</summary>
    private sealed class Place(CloudPath path, bool isCollection)
    {
        public CloudPath Path => path;
        public bool IsCollection => isCollection;
        public List<Listener> Listeners { get; } = [];

        /// <summary>The number of changes reported so far.</summary>
        public int News { get; set; }

        /// <summary>The latest version of each document, including deleted ones.</summary>
        public Dictionary<string, long> Versions { get; } = [];
    }

    private readonly ConcurrentDictionary<string, Place> _documents = [], _collections = [];
    private readonly ConcurrentDictionary<string, ConcurrentDictionary<long, (Place Place, Listener Listener)>> _connections = [];
    private readonly ICloudDatabase _database;
    private readonly IHubContext<CloudHub> _games;
    private readonly Limits _limits;

    public ChangeNotifier(ICloudDatabase database, IHubContext<CloudHub> games, Limits limits)
    {
        _database = database;
        _games = games;
        _limits = limits;
        database.OnChange += Spread;
    }

    /// <summary>Returns the current state. All later changes are sent to the game.</summary>
    /// <param name="hangUp">Closes the connection.</param>
    public async Task<IReadOnlyList<DocumentChange>> Listen(
        string connection, long number, string account, CloudPath path, bool isCollection, Action? hangUp = null)
    {
        if ($"{path}".Length > LongestPath) throw new CloudException(CloudError.InvalidArgument, "The name is too long");
        var listener = new Listener(connection, number, account, _limits.TakePlace(account), hangUp);
        var place = Join(path, isCollection, listener);
        var places = _connections.GetOrAdd(connection, static _ => []);
        // A game may ask again before it has received the first answer. Each number is only valid for one place.
        while (!places.TryAdd(number, (place, listener))) End(places, number);
        try
        {
            // If the game is just disconnecting, it may have been removed from the list before it was added.
            if (_connections.GetValueOrDefault(connection) != places) throw new CloudException(CloudError.Unavailable, "The connection is closed");
            while (true)
            {
                int news;
                lock (place) news = place.News;
                var (documents, isTrusted) = await _database.Query(session =>
                {
                    var access = new Access(session, account);
                    return (access.ReadTexts(path, isCollection), isCollection || access.OwnsAllThatComes(path));
                });
                lock (place)
                {
                    // Changes in the meantime weren't sent to this game, and it may have missed them.
                    if (place.News != news) continue;
                    listener.HasBegun = true;
                    listener.IsTrusted = isTrusted;
                    // Others may have read the state before a change whose report is still to come. It must count as new then.
                    if (place.Listeners.Count > 1) return documents;
                    foreach (var document in documents) Learn(place, document.Path, document.Version);
                }
                return documents;
            }
        }
        catch
        {
            End(places, number);
            throw;
        }
    }

    public void End(string connection, long number)
    {
        if (_connections.TryGetValue(connection, out var places)) End(places, number);
    }

    public void EndAll(string connection)
    {
        if (!_connections.TryRemove(connection, out var places)) return;
        foreach (var number in places.Keys) End(places, number);
    }

    /// <summary>Finds changes whose reports were lost.</summary>
    public async Task Compare()
    {
        var documents = _documents.Values.ToList();
        var collections = _collections.Values.ToList();
        if (documents.Count + collections.Count == 0) return;
        var (versions, extents) = await _database.Query(session =>
        {
            var table = new DocumentTable(session);
            return (
                table.ReadVersions(documents.Select(static place => $"{place.Path}")).ToDictionary(),
                table.ReadExtent(collections.Select(static place => $"{place.Path}")));
        });
        var missed = documents.Where(place => IsBehind(place, versions.GetValueOrDefault($"{place.Path}"))).ToList();
        foreach (var (path, count, version) in extents)
            if (_collections.TryGetValue(path, out var place) && IsBehind(place, version, count)) missed.Add(place);
        foreach (var place in missed) await Refresh(place);
    }

    private void End(ConcurrentDictionary<long, (Place Place, Listener Listener)> places, long number)
    {
        if (!places.TryRemove(number, out var known)) return;
        var (place, left) = known;
        left.Right.Dispose();
        lock (place)
        {
            place.Listeners.RemoveAll(listener => ReferenceEquals(listener, left));
            if (place.Listeners.Count == 0) FindMap(place.IsCollection).TryRemove(new($"{place.Path}", place));
        }
    }

    private static bool IsBehind(Place place, long version, long count = 0)
    {
        lock (place) return place.Versions.Values.DefaultIfEmpty().Max() < version || place.Versions.Count < count;
    }

    private static bool Learn(Place place, string path, long version)
    {
        if (place.Versions.TryGetValue(path, out var known) && known >= version) return false;
        place.Versions[path] = version;
        if (place.Versions.Count * path.Length > MaxKnown)
            foreach (var old in place.Versions.OrderBy(static known => known.Value).Take(place.Versions.Count / 8).ToList()) place.Versions.Remove(old.Key);
        return true;
    }

    private ConcurrentDictionary<string, Place> FindMap(bool isCollection) => isCollection ? _collections : _documents;

    private Place Join(CloudPath path, bool isCollection, Listener listener)
    {
        while (true)
        {
            var place = FindMap(isCollection).GetOrAdd($"{path}", _ => new(path, isCollection));
            lock (place)
            {
                // The last listener may just have left it.
                if (!FindMap(isCollection).TryGetValue($"{path}", out var current) || current != place) continue;
                place.Listeners.Add(listener);
                return place;
            }
        }
    }

    private void Spread(IReadOnlyList<DocumentChange> changes)
    {
        foreach (var change in changes)
        {
            if (_documents.TryGetValue(change.Path, out var document)) Tell(document, change);
            if (_collections.TryGetValue(change.Collection, out var collection)) Tell(collection, change);
        }
    }

    private void Tell(Place place, DocumentChange change)
    {
        if (change.Text is { Length: 0 })
        {
            _ = Refresh(place);
            return;
        }
        List<Listener> listeners;
        lock (place)
        {
            if (!Learn(place, change.Path, change.Version)) return;
            place.News++;
            listeners = place.Listeners.FindAll(static listener => listener.HasBegun);
        }
        var text = CloudWire.WriteResponse([change]);
        foreach (var listener in listeners.Where(static listener => listener.IsTrusted)) _ = Send(listener, text);
        foreach (var others in listeners.Where(static listener => !listener.IsTrusted).GroupBy(static listener => listener.Account))
            _ = LookFor(place, others.Key, [.. others]);
    }

    private async Task Refresh(Place place)
    {
        try
        {
            foreach (var change in await _database.Query(session => new DocumentTable(session).ReadTexts(place.Path, place.IsCollection))) Tell(place, change);
        }
        catch (CloudException exception)
        {
            Log.Warning($"[ChangeNotifier] {place.Path} cannot be read: {exception.Message}");
        }
    }

    /// <summary>
    /// Reads the data once for each account, in its turn. Otherwise a crowd that is told of every change would keep others from
    /// reading. Accounts that have been sent too much are disconnected. Otherwise friends who change their data endlessly would
    /// make the server send endlessly.
    /// </summary>
    private async Task LookFor(Place place, string account, List<Listener> listeners)
    {
        if (_limits.WasSentTooMuch(account))
        {
            foreach (var listener in listeners) listener.HangUp?.Invoke();
            return;
        }
        try
        {
            using var turn = await _limits.WaitForTurn(account, isWriting: false, default);
            var text = CloudWire.WriteResponse(
                await _database.Query(session => _limits.Measure(account, () => new Access(session, account).ReadTexts(place.Path, place.IsCollection))));
            foreach (var listener in listeners) _ = Send(listener, text);
        }
        catch (CloudException)
        {
            // The player may not read this, or will be told later.
        }
    }

    private async Task Send(Listener listener, string text)
    {
        using var sent = _limits.CountSent(listener.Account, text.Length, listener.HangUp);
        await listener.Send(_games.Clients.Client(listener.Connection), text);
    }
}
