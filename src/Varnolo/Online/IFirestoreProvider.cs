using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>
/// Whole documents of the cloud, for whoever has a way on without them: failures are answers here, never exceptions.
/// Await its initialisation first.
/// </summary>
public interface IFirestoreProvider : IService
{
    Task<Result<IDocumentStore>> TryGetFirebaseFirestore();

    /// <summary>Puts the fields in place at one stroke and leaves the document's others.</summary>
    /// <returns>True once the cloud has confirmed it; a write that takes too long may still arrive later.</returns>
    Task<bool> SaveDataBatchAsync(string collection, string documentId, IReadOnlyDictionary<string, object?> data);

    /// <summary>The same, but only over a document that may be written over, and nobody can change it in between.</summary>
    /// <param name="mayReplace">Is given the document as it is then, null for a missing one.</param>
    /// <returns>
    /// The failure is <see cref="FirestoreProvider.NotReplaced"/> if it may not, and <see cref="FirestoreProvider.NotAllowed"/> for what is
    /// somebody else's.
    /// </returns>
    Task<Result<bool>> TrySaveDataBatch(
        string collection, string documentId, IReadOnlyDictionary<string, object?> data, Func<IReadOnlyDictionary<string, object?>?, bool> mayReplace);

    /// <summary>Changes one field of an existing document, and its "LastUpdated".</summary>
    Task<bool> SaveDataIndividualAsync(string collection, string documentId, string fieldName, object? data);

    /// <returns>The document as a record, or the failure <see cref="FirestoreProvider.NotFound"/> or <see cref="FirestoreProvider.Unavailable"/>.</returns>
    Task<Result<T>> ReadDocument<T>(string collection, string documentId);

    /// <param name="isOver">Whether nobody needs what lies there now. It may have changed since it was read.</param>
    /// <returns>False while it stays there.</returns>
    Task<bool> DeleteDocument<T>(string collection, string documentId, Func<T, bool> isOver);
}

public interface IFirebaseFunctionsProvider : IService
{
    /// <summary>Calls a function of the cloud that answers a map.</summary>
    /// <param name="onComplete">Told on the main thread whether it worked, and if not, a code for the reason.</param>
    /// <returns>Empty after a failed call, null when there was no call or no map.</returns>
    Task<IReadOnlyDictionary<string, object?>?> CallFirebaseFunction(
        string functionName, IReadOnlyDictionary<string, object?> requestData, Action<bool, string?>? onComplete = null);
}
