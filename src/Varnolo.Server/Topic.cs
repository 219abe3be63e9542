using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Referee;

namespace Varnolo.Server;

/// <summary>A document or collection that games listen to, and its latest known changes.</summary>
sealed class Topic(CloudPath path, bool isCollection)
{
    /// <summary>
    /// The maximum total length of the paths in <see cref="_versions"/>, in characters. The largest collections (the longest duel and all sessions of a player)
    /// stay below it, so it's only reached if many documents have been deleted.
    /// </summary>
    private const int MaxVersionsLength = 64 * DuelDocument.MaxRecordLength;

    private readonly Lock _lock = new();
    private readonly List<Listener> _listeners = [];

    /// <summary>The latest known version of each document by its path, including deleted ones.</summary>
    private readonly Dictionary<string, long> _versions = [];

    private int _changeCount;
    private bool _isClosed;

    public CloudPath Path => path;
    public bool IsCollection => isCollection;

    /// <summary>The number of changes reported so far.</summary>
    public int ChangeCount
    {
        get
        {
            lock (_lock) return _changeCount;
        }
    }

    /// <returns>False if the topic has closed.</returns>
    public bool TryAdd(Listener listener)
    {
        lock (_lock)
        {
            if (_isClosed) return false;
            _listeners.Add(listener);
            return true;
        }
    }

    /// <summary>Removes a listener. The topic closes with its last one.</summary>
    /// <returns>Whether the topic has closed.</returns>
    public bool Remove(Listener listener)
    {
        lock (_lock)
        {
            _listeners.Remove(listener);
            _isClosed = _listeners.Count == 0;
            return _isClosed;
        }
    }

    /// <summary>From now on, notifies a listener that gets the current documents.</summary>
    /// <param name="changeCount">The <see cref="ChangeCount"/> from before the documents were read.</param>
    /// <returns>False if there has been a change since. It wasn't sent to this listener, so the documents must be read again.</returns>
    public bool TryBegin(Listener listener, Delivery delivery, IReadOnlyList<DocumentChange> documents, int changeCount)
    {
        lock (_lock)
        {
            if (_changeCount != changeCount) return false;
            listener.Delivery = delivery;
            // This listener has just read these changes, so they needn't be sent to it. Recording them prevents that, but for all listeners. So only do it if
            // there are no others, which may still be waiting for the changes.
            var hasOtherListeners = _listeners.Exists(other => other != listener);
            if (!hasOtherListeners)
                foreach (var document in documents) TryRecord(document);
            return true;
        }
    }

    /// <summary>Records a change.</summary>
    /// <returns>The listeners to notify, or none if the change is already known.</returns>
    public List<Listener> Record(DocumentChange change)
    {
        lock (_lock)
        {
            if (!TryRecord(change)) return [];
            _changeCount++;
            return _listeners.FindAll(static listener => listener.Delivery != Delivery.None);
        }
    }

    /// <summary>Whether changes in the database haven't been reported yet.</summary>
    /// <param name="version">The highest version in the database.</param>
    /// <param name="count">The number of documents in the database.</param>
    public bool IsBehind(long version, long count = 0)
    {
        lock (_lock)
        {
            var hasNewerVersion = version > _versions.Values.DefaultIfEmpty().Max();
            // The known versions include those of deleted documents, and there is room for all existing ones. So there are only fewer if a document is unknown.
            var hasUnknownDocument = count > _versions.Count;
            return hasNewerVersion || hasUnknownDocument;
        }
    }

    /// <summary>Remembers the version of a changed document. Returns false if it's already known.</summary>
    private bool TryRecord(DocumentChange change)
    {
        if (_versions.TryGetValue(change.Path, out var knownVersion) && knownVersion >= change.Version) return false;
        _versions[change.Path] = change.Version;
        // All paths in a collection have about the same length.
        if (_versions.Count * change.Path.Length > MaxVersionsLength) RemoveOldestVersions();
        return true;
    }

    private void RemoveOldestVersions()
    {
        var oldest = _versions.OrderBy(static entry => entry.Value).Take(_versions.Count / 8).ToList();
        foreach (var (path, _) in oldest) _versions.Remove(path);
    }
}
