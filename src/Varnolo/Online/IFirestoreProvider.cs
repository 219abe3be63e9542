using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>
/// Reads and writes whole cloud documents. Failures are returned, never thrown, because callers can continue without the cloud.
/// Must be initialised before it is used.
/// </summary>
public interface IFirestoreProvider : IService
{
    Task<Result<IDocumentStore>> TryGetFirebaseFirestore();

    /// <summary>
    /// Writes several fields of one document at once, and keeps its other fields. Only writes if <paramref name="mayReplace"/> allows it. The check and the
    /// write are atomic.
    /// </summary>
    /// <param name="mayReplace">Receives the current document, or null if it doesn't exist.</param>
    /// <returns>
    /// A success once the cloud has confirmed the write. A write that times out may still arrive later. Fails with
    /// <see cref="FirestoreProvider.NotReplaced"/> if the document may not be replaced, and with <see cref="FirestoreProvider.NotAllowed"/> if it belongs to
    /// someone else.
    /// </returns>
    Task<Result<bool>> TrySaveDataBatch(
        string collection, string documentId, IReadOnlyDictionary<string, object?> data, Func<IReadOnlyDictionary<string, object?>?, bool> mayReplace);

    /// <returns>The document as a record, or the failure <see cref="FirestoreProvider.NotFound"/> or <see cref="FirestoreProvider.Unavailable"/>.</returns>
    Task<Result<T>> ReadDocument<T>(string collection, string documentId);

    /// <param name="mayDelete">Whether to delete the document. Receives its current state, which may have changed since the caller read it.</param>
    /// <returns>False if the document still exists or the cloud didn't confirm that it is gone.</returns>
    Task<bool> DeleteDocument<T>(string collection, string documentId, Func<T, bool> mayDelete);
}

public interface IFirebaseFunctionsProvider : IService
{
    /// <summary>Calls a cloud function that returns a dictionary.</summary>
    /// <param name="onComplete">Called on the main thread with whether the call succeeded and, if not, a code for the reason.</param>
    /// <returns>The function's dictionary. If the call has failed, null or an empty one.</returns>
    Task<IReadOnlyDictionary<string, object?>?> CallFirebaseFunction(
        string functionName, IReadOnlyDictionary<string, object?> requestData, Action<bool, string?>? onComplete = null);
}
