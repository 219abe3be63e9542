using System.Collections.Concurrent;
using Microsoft.AspNetCore.SignalR;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>
/// Tells games what has changed. News come with the database's own reports; since a process may die between a change and
/// its report, all that somebody listens to is also compared every other second.
/// </summary>
sealed class Switchboard
{
    public static readonly TimeSpan Period = TimeSpan.FromSeconds(2);

    /// <summary>
    /// So many letters the names have that are known of a collection: a little more than those of the longest duel, or of all
    /// sessions that a player may have. What is older has been deleted.
    /// </summary>
    private const int MostKnown = 64 * DuelDocument.LongestRecord;

    /// <summary>Letters in a place's path. All of them are compared again and again, and no game asks for half as much.</summary>
    private const int LongestPath = 300;

    /// <summary>So many letters may wait until a game takes them. Who says that he is there but takes nothing would fill the memory.</summary>
    private const int MostUntaken = 1024 * 1024;

    /// <param name="Right">To listen at one more place; he gives it back when he leaves.</param>
    /// <param name="HangUp">Ends his line. A game calls again, and hears what lies there then.</param>
    private sealed record Listener(string Connection, long Number, string Account, IDisposable Right, Action? HangUp)
    {
        private int _untaken;

        /// <summary>Whether he knows what lay there in the beginning.</summary>
        public bool HasBegun { get; set; }

        /// <summary>Whether he may see all that will ever lie there. Else he is asked for anew each time.</summary>
        public bool IsTrusted { get; set; }

        public async Task Send(IClientProxy game, string text)
        {
            if (_untaken > MostUntaken)
            {
                HangUp?.Invoke();
                return;
            }
            Interlocked.Add(ref _untaken, text.Length);
            await game.SendAsync(CloudWire.Tell, Number, text);
            Interlocked.Add(ref _untaken, -text.Length);
        }
    }

    /// <summary>One document or collection, with what is known of it here.</summary>
    private sealed class Place(CloudPath path, bool isCollection)
    {
        public CloudPath Path => path;
        public bool IsCollection => isCollection;
        public List<Listener> Listeners { get; } = [];

        /// <summary>How often there was something to tell.</summary>
        public int News { get; set; }

        /// <summary>The last version of each document, also of a deleted one.</summary>
        public Dictionary<string, long> Versions { get; } = [];
    }

    private readonly ConcurrentDictionary<string, Place> _documents = [], _collections = [];
    private readonly ConcurrentDictionary<string, ConcurrentDictionary<long, (Place Place, Listener Listener)>> _connections = [];
    private readonly ICloudDatabase _database;
    private readonly IHubContext<CloudHub> _games;
    private readonly Limits _limits;

    public Switchboard(ICloudDatabase database, IHubContext<CloudHub> games, Limits limits)
    {
        _database = database;
        _games = games;
        _limits = limits;
        database.OnChange += Spread;
    }

    /// <summary>Answers what lies there now; all that comes later is told.</summary>
    /// <param name="hangUp">Ends the connection.</param>
    public async Task<IReadOnlyList<DocumentChange>> Listen(
        string connection, long number, string account, CloudPath path, bool isCollection, Action? hangUp = null)
    {
        if ($"{path}".Length > LongestPath) throw new CloudException(CloudError.InvalidArgument, "Nothing has such a long name");
        var listener = new Listener(connection, number, account, _limits.TakePlace(account), hangUp);
        var place = Join(path, isCollection, listener);
        var places = _connections.GetOrAdd(connection, static _ => []);
        // A game may ask again before it has heard the first answer; a number counts for one place only.
        while (!places.TryAdd(number, (place, listener))) End(places, number);
        try
        {
            // Whoever hangs up just now may have been taken off the list before he stood on it.
            if (_connections.GetValueOrDefault(connection) != places) throw new CloudException(CloudError.Unavailable, "The line is gone");
            while (true)
            {
                int news;
                lock (place) news = place.News;
                var (documents, isTrusted) = await _database.Look(session =>
                {
                    var access = new Access(session, account);
                    return (access.ReadTexts(path, isCollection), isCollection || access.OwnsAllThatComes(path));
                });
                lock (place)
                {
                    // What came meanwhile was not told to him, and he may have missed it.
                    if (place.News != news) continue;
                    listener.HasBegun = true;
                    listener.IsTrusted = isTrusted;
                    // Others may have looked before a change whose report is still to come: it must be news then.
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

    /// <summary>Looks for changes of which nobody has told.</summary>
    public async Task Compare()
    {
        var documents = _documents.Values.ToList();
        var collections = _collections.Values.ToList();
        if (documents.Count + collections.Count == 0) return;
        var (versions, extents) = await _database.Look(session =>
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
        if (place.Versions.Count * path.Length > MostKnown)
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
                // The last one may just have left it.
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
        var text = CloudWire.WriteAnswer([change]);
        foreach (var listener in listeners.Where(static listener => listener.IsTrusted)) _ = Send(listener, text);
        foreach (var others in listeners.Where(static listener => !listener.IsTrusted).GroupBy(static listener => listener.Account))
            _ = LookFor(place, others.Key, [.. others]);
    }

    private async Task Refresh(Place place)
    {
        try
        {
            foreach (var change in await _database.Look(session => new DocumentTable(session).ReadTexts(place.Path, place.IsCollection))) Tell(place, change);
        }
        catch (CloudException exception)
        {
            Log.Warning($"[Switchboard] {place.Path} cannot be read: {exception.Message}");
        }
    }

    /// <summary>
    /// One look for each account, in its turn: a crowd that hears of every change would keep the others from reading. Whoever has
    /// been sent too much is hung up on, else a friend who changes himself without end would have the server send to him without end.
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
            var text = CloudWire.WriteAnswer(
                await _database.Look(session => _limits.Measure(account, () => new Access(session, account).ReadTexts(place.Path, place.IsCollection))));
            foreach (var listener in listeners) _ = Send(listener, text);
        }
        catch (CloudException)
        {
            // It is none of his business, or will be told later.
        }
    }

    private async Task Send(Listener listener, string text)
    {
        using var sent = _limits.CountSent(listener.Account, text.Length, listener.HangUp);
        await listener.Send(_games.Clients.Client(listener.Connection), text);
    }
}
