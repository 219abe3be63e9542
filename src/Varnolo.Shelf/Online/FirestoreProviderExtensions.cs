using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Writes documents without checking their current content.</summary>
internal static class FirestoreProviderExtensions
{
    extension(IFirestoreProvider provider)
    {
        /// <summary>Writes several fields of one document at once, and keeps its other fields.</summary>
        /// <returns>True once the cloud has confirmed the write. A write that times out may still arrive later.</returns>
        public async Task<bool> SaveDataBatchAsync(string collection, string documentId, IReadOnlyDictionary<string, object?> data) =>
            (await provider.TrySaveDataBatch(collection, documentId, data, static _ => true)).IsSuccess;

        /// <summary>Updates a field of an existing document and its "LastUpdated" time.</summary>
        /// <inheritdoc cref="SaveDataBatchAsync" path="/returns"/>
        public async Task<bool> SaveDataIndividualAsync(string collection, string documentId, string fieldName, object? data)
        {
            var store = (await provider.TryGetFirebaseFirestore()).Data;
            if (store == null)
            {
                Log.Warning(FirestoreProvider.NotOnline);
                return false;
            }
            var fields = new Dictionary<string, object?> { [fieldName] = data, ["LastUpdated"] = ServerTime.Now };
            var timeout = FirestoreProvider.Timeout;
            try
            {
                await store.Update(CloudPath.Of(collection, documentId), fields).WaitAsync(timeout, GameClock.Instance);
                Log.Info($"[FirestoreProvider] Individual save operation successful for field: {fieldName}");
                return true;
            }
            catch (TimeoutException)
            {
                Log.Warning($"[FirestoreProvider] Individual save operation timed out after {timeout.TotalMilliseconds}ms. Field: {fieldName}");
            }
            catch (CloudException exception) when (exception.Code is CloudError.PermissionDenied or CloudError.FailedPrecondition or CloudError.Unavailable)
            {
                Log.Warning($"[FirestoreProvider] Individual save operation failed for field {fieldName}: {exception.Message}");
            }
            catch (Exception exception)
            {
                Log.Error($"[FirestoreProvider] Individual save operation failed for field {fieldName}: {exception.Message}");
            }
            return false;
        }
    }
}
