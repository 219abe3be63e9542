/*
 * Carries the parts of document access that don't depend on where documents are stored: retrying
 * transactions and delivering change notifications. Subclasses supply reads, queries and TryWrite,
 * on which both Write and RunTransaction rest. A transaction notes the versions it reads and
 * collects its writes, then hands both to TryWrite in one call. CloudListener posts callbacks to
 * the context captured at its construction until it is disposed.
 */
namespace Varnolo.Online.Cloud;

/// <summary>The base class for the document stores of all clouds.</summary>
internal abstract class DocumentStore : IDocumentStore
{
    private const int TransactionAttempts = 5;

    public abstract Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default);

    public abstract Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default);

    public abstract Task<int> Count(DocumentQuery query, CancellationToken cancellation = default);

    public abstract IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null);

    public abstract IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null);

    /// <summary>
    /// With no reads to compare, no version can have changed, so the result of TryWrite is dropped.
    /// </summary>
    public Task Write(IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation = default) => TryWrite([], writes, cancellation);

    public async Task<T> RunTransaction<T>(Func<IDocumentTransaction, Task<T>> work, CancellationToken cancellation = default)
    {
        for (var attempt = 1; ; attempt++)
        {
            // Each attempt starts with empty lists and runs the work again, so the work can run up
            // to five times and its side effects outside the transaction would repeat.
            var transaction = new Transaction(this, cancellation);
            var result = await work(transaction);
            if (await TryWrite(transaction.Reads, transaction.Writes, cancellation)) return result;
            if (attempt == TransactionAttempts) throw new CloudException(CloudError.Aborted, "Other clients keep changing the same documents");
        }
    }

    /// <summary>Executes the writes if none of the documents that were read has changed since. Otherwise returns false.</summary>
    protected internal abstract Task<bool> TryWrite(
        IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation);

    private sealed class Transaction(DocumentStore documents, CancellationToken cancellation) : IDocumentTransaction
    {
        public List<(CloudPath Path, long Version)> Reads { get; } = [];
        public List<DocumentWrite> Writes { get; } = [];

        public async Task<CloudDocument> Read(CloudPath path)
        {
            var document = await documents.Read(path, cancellation);
            // A missing document counts as version 0, so its creation by another client before the
            // commit is noticed too.
            Reads.Add((path, document.Version));
            return document;
        }

        /// <summary>
        /// Only collected here; a later Read in the same transaction still returns the stored
        /// document.
        /// </summary>
        public void Write(DocumentWrite write) => Writes.Add(write);
    }
}

/// <summary>Listens for changes. Callbacks run on the thread that started listening, if it has a synchronisation context.</summary>
internal abstract class CloudListener(Action<CloudException>? onFailure, Action<CloudListener> onEnd) : IDisposable
{
    /// <summary>
    /// Without a current context, the new one posts to the thread pool.
    /// </summary>
    private readonly SynchronizationContext _context = SynchronizationContext.Current ?? new();
    private volatile bool _hasEnded;

    public void Dispose()
    {
        _hasEnded = true;
        onEnd(this);
    }

    protected void Notify(Action callback) => _context.Post(
        _ =>
        {
            // Checked when the callback runs, so notifications still queued at Dispose are
            // dropped.
            if (!_hasEnded) callback();
        },
        null);

    protected void Fail(CloudException failure)
    {
        Log.Warning($"[CloudListener] Stopped listening for changes: {failure.Message}");
        // Leaves _hasEnded unset, as setting it would suppress this callback. A later Dispose
        // calls onEnd again.
        Notify(() => onFailure?.Invoke(failure));
        onEnd(this);
    }
}
