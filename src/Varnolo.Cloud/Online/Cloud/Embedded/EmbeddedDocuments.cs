using Microsoft.Data.Sqlite;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>The documents for whoever is signed in.</summary>
internal sealed class EmbeddedDocuments(CloudLink link) : IDocumentStore
{
    private const int TransactionAttempts = 5;

    private readonly Lock _lock = new();
    private DocumentListener[] _listeners = [];

    public Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) =>
        link.Ask((_, access) => access.Read(path), cancellation);

    public Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) =>
        link.Ask((_, access) => access.Find(query), cancellation);

    public Task Write(IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation = default) => Commit([], writes, cancellation);

    public async Task<T> RunTransaction<T>(Func<IDocumentTransaction, Task<T>> work, CancellationToken cancellation = default)
    {
        for (var attempt = 1; ; attempt++)
        {
            var transaction = new Transaction(this, cancellation);
            var result = await work(transaction);
            if (await Commit(transaction.Reads, transaction.Writes, cancellation)) return result;
            if (attempt == TransactionAttempts) throw new CloudException(CloudError.Aborted, "Others change the same documents all the time");
        }
    }

    public IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null)
    {
        var listener = new DocumentListener(path, onChange, onFailure, Remove);
        Change(listeners => [.. listeners, listener]);
        // Any work wakes the database's thread, which then looks after its listeners.
        _ = link.Database.Run(static _ => true);
        return listener;
    }

    /// <summary>Answers whether the documents still were as they had been read; only then are the writes done.</summary>
    private Task<bool> Commit(IReadOnlyList<CloudDocument> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation) => link.Ask(
        (session, access) =>
        {
            var documents = new DocumentTable(session);
            if (reads.Any(read => documents.ReadVersion(read.Path) != read.Version)) return false;
            foreach (var write in writes) access.Write(write);
            return true;
        },
        cancellation);

    private void Remove(DocumentListener listener) => Change(listeners => [.. listeners.Where(other => other != listener)]);

    private void Change(Func<DocumentListener[], DocumentListener[]> change)
    {
        lock (_lock)
        {
            _listeners = change(_listeners);
            link.Database.Watch = _listeners.Length > 0 ? LookForChanges : null;
        }
    }

    private void LookForChanges()
    {
        if (!link.IsOpen) return;
        foreach (var listener in _listeners) listener.Look(link);
    }

    private sealed class Transaction(EmbeddedDocuments documents, CancellationToken cancellation) : IDocumentTransaction
    {
        public List<CloudDocument> Reads { get; } = [];
        public List<DocumentWrite> Writes { get; } = [];

        public async Task<CloudDocument> Read(CloudPath path)
        {
            var document = await documents.Read(path, cancellation);
            Reads.Add(document);
            return document;
        }

        public void Write(DocumentWrite write) => Writes.Add(write);
    }
}

/// <summary>One who wants to know about a document. It is told on the thread on which it began to listen, if that has a queue.</summary>
internal sealed class DocumentListener(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure, Action<DocumentListener> end) : IDisposable
{
    private readonly SynchronizationContext _home = SynchronizationContext.Current ?? new();
    private long _version = -1;
    private volatile bool _hasEnded;

    /// <summary>Called on the database's thread.</summary>
    public void Look(CloudLink link)
    {
        try
        {
            if (_version >= 0 && link.Database.RunNow(session => new DocumentTable(session).ReadVersion(path)) == _version) return;
            var document = link.AskNow(access => access.Read(path));
            _version = document.Version;
            Tell(() => onChange(document));
        }
        catch (SqliteException)
        {
            // Another game may keep the file busy; the next look comes soon.
        }
        catch (Exception exception)
        {
            Log.Warning($"[DocumentListener] Nothing more comes from {path}: {exception.Message}");
            var failure = exception as CloudException ?? new(CloudError.Internal, exception.Message, exception);
            Tell(() => onFailure?.Invoke(failure));
            end(this);
        }
    }

    public void Dispose()
    {
        _hasEnded = true;
        end(this);
    }

    private void Tell(Action news) => _home.Post(
        _ =>
        {
            if (!_hasEnded) news();
        },
        null);
}
