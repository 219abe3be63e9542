namespace Varnolo.Online.Cloud;

/// <summary>
/// Documents in collections, at any depth. Fields can be null, booleans, integers, doubles, strings,
/// <see cref="Timestamp"/>s, lists and maps. Writes also accept records, whose properties become fields.
/// Nothing is queued: without the cloud every call fails with <see cref="CloudError.Unavailable"/>.
/// </summary>
public interface IDocumentStore
{
    /// <summary>Returns the current document, which may not exist.</summary>
    Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default);

    Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default);

    Task<int> Count(DocumentQuery query, CancellationToken cancellation = default);

    /// <summary>Executes either all of the writes or none.</summary>
    Task Write(IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation = default);

    /// <summary>Runs the work and executes its writes. If anything it has read has changed in the meantime, the work runs again instead.</summary>
    Task<T> RunTransaction<T>(Func<IDocumentTransaction, Task<T>> work, CancellationToken cancellation = default);

    /// <summary>
    /// Calls back with the current document, even if it doesn't exist, and then after every change until the returned object is disposed.
    /// A listener that was registered on the main thread is called on that thread.
    /// </summary>
    IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null);

    /// <summary>
    /// Calls back with all documents of a small collection, even if there are none. Later calls report new and changed documents in the
    /// order of the writes.
    /// </summary>
    IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null);
}

/// <summary>The operations of a transaction. All reads come first, and the writes are executed together at the end.</summary>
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
