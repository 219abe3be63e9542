namespace Varnolo.Online.Cloud;

/// <summary>
/// Documents in collections, at any depth. Their fields hold null, booleans, whole numbers, doubles, texts,
/// <see cref="Timestamp"/>s, lists and maps; writes also take records, whose properties become fields.
/// Nothing waits here for better times: without the cloud every call fails with <see cref="CloudError.Unavailable"/>.
/// </summary>
public interface IDocumentStore
{
    /// <summary>The document as it is now, which may be a missing one.</summary>
    Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default);

    Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default);

    Task<int> Count(DocumentQuery query, CancellationToken cancellation = default);

    /// <summary>Carries out all of the writes or none.</summary>
    Task Write(IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation = default);

    /// <summary>
    /// Writes what the work decides on, provided that nothing it read has changed meanwhile; else the work runs again.
    /// </summary>
    Task<T> RunTransaction<T>(Func<IDocumentTransaction, Task<T>> work, CancellationToken cancellation = default);

    /// <summary>
    /// Tells the document at once, also a missing one, and after every change until the answer is disposed. Whoever
    /// listens from the main thread is told there.
    /// </summary>
    IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null);

    /// <summary>
    /// Tells all documents of a small collection at once, also that there are none, and later each that is new or has
    /// changed, in the order in which they were written.
    /// </summary>
    IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null);
}

/// <summary>What a transaction may do. It reads first; its writes happen together at its end.</summary>
public interface IDocumentTransaction
{
    Task<CloudDocument> Read(CloudPath path);
    void Write(DocumentWrite write);
}

public static class DocumentStoreExtensions
{
    extension(IDocumentStore store)
    {
        /// <inheritdoc cref="DocumentWrite.Set"/>
        public Task Set(CloudPath path, object fields) => store.Write([DocumentWrite.Set(path, fields)]);

        /// <inheritdoc cref="DocumentWrite.Merge"/>
        public Task Merge(CloudPath path, object fields) => store.Write([DocumentWrite.Merge(path, fields)]);

        /// <inheritdoc cref="DocumentWrite.Update"/>
        public Task Update(CloudPath path, object fields) => store.Write([DocumentWrite.Update(path, fields)]);

        /// <inheritdoc cref="DocumentWrite.Delete"/>
        public Task Delete(CloudPath path) => store.Write([DocumentWrite.Delete(path)]);
    }
}
