using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Reads and writes cloud documents through <see cref="ICloud"/>. Failures are returned, never thrown.</summary>
public sealed partial class FirestoreProvider(TimeProvider? clock = null) : BaseService(autoInitialize: false), IFirestoreProvider
{
    /// <summary>The reasons why a document can't be read or written.</summary>
    public const string NotFound = "NotFound", Unavailable = "Unavailable", NotAllowed = "NotAllowed", NotReplaced = "NotReplaced";

    private const string NotOnline = "[FirestoreProvider] Firebase is not online", LastUpdated = "LastUpdated";

    private static readonly TimeSpan Timeout = TimeSpan.FromMilliseconds(5000);

    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial IFirebaseInitializer FirebaseInitializer { get; }
    [Injected] private partial IGatewayService GatewayService { get; }

    private string _firebaseServiceId = "";

    private IDocumentStore Store => FirebaseInitializer.FirebaseFirestore
        ?? throw new InvalidOperationException("[FirestoreProvider] FirebaseFirestore has not been initialized");

    public Task<Result<IDocumentStore>> TryGetFirebaseFirestore() => GatewayService.ExecuteOnlineTask(
        _firebaseServiceId,
        () => Task.FromResult(Result<IDocumentStore>.Success(Store)),
        static () => Task.FromResult(Result<IDocumentStore>.Failure(NotOnline)));

    public async Task<bool> SaveDataBatchAsync(string collection, string documentId, IReadOnlyDictionary<string, object?> data) =>
        (await TrySaveDataBatch(collection, documentId, data, static _ => true)).IsSuccess;

    public Task<Result<bool>> TrySaveDataBatch(
            string collection, string documentId, IReadOnlyDictionary<string, object?> data, Func<IReadOnlyDictionary<string, object?>?, bool> mayReplace) =>
        TryWrite(
            store => store.RunTransaction(async transaction =>
            {
                var path = CloudPath.Of(collection, documentId);
                if (!mayReplace((await transaction.Read(path)).Fields)) throw new CloudException(CloudError.FailedPrecondition, $"{path} must not be replaced");
                transaction.Write(DocumentWrite.Merge(path, data));
                return true;
            }),
            successMessage: "Commit operation successfull",
            timeoutMessage: $"Commit operation timed out. Data fields: {string.Join(", ", data.Keys)}",
            failureMessage: "Commit operation failed: ",
            // Allow time for two calls, because the transaction reads the document before it writes.
            calls: 2);

    public async Task<bool> SaveDataIndividualAsync(string collection, string documentId, string fieldName, object? data) => (await TryWrite(
        store => store.Update(CloudPath.Of(collection, documentId), new Dictionary<string, object?> { { fieldName, data }, { LastUpdated, ServerTime.Now } }),
        successMessage: $"Individual save operation successful for field: {fieldName}",
        timeoutMessage: $"Individual save operation timed out after {Timeout.TotalMilliseconds}ms. Field: {fieldName}",
        failureMessage: $"Individual save operation failed for field {fieldName}: ")).IsSuccess;

    public Task<Result<T>> ReadDocument<T>(string collection, string documentId) => GatewayService.ExecuteOnlineTask(
        _firebaseServiceId,
        async () =>
        {
            if (FirebaseInitializer.FirebaseFirestore is not { } store) return Result<T>.Failure(Unavailable);
            var document = await store.Read(CloudPath.Of(collection, documentId)).WaitAsync(Timeout, _clock);
            return document.Exists ? Result<T>.Success(document.ConvertTo<T>()) : Result<T>.Failure(NotFound);
        },
        static () =>
        {
            Log.Warning(NotOnline);
            return Task.FromResult(Result<T>.Failure(Unavailable));
        });

    public Task<bool> DeleteDocument<T>(string collection, string documentId, Func<T, bool> mayDelete) => GatewayService.ExecuteOnlineTask(
        _firebaseServiceId,
        () => Store.RunTransaction(async transaction =>
        {
            var document = await transaction.Read(CloudPath.Of(collection, documentId));
            if (!document.Exists) return true;
            if (!mayDelete(document.ConvertTo<T>())) return false;
            transaction.Write(DocumentWrite.Delete(document.Path));
            return true;
        }).WaitAsync(Timeout, _clock),
        RefuseOffline);

    protected override async Task OnInitialize()
    {
        await FirebaseInitializer.Initialize();
        await GatewayService.Initialize();
        _firebaseServiceId = ((IOnlineService)FirebaseInitializer).ServiceId;
    }

    /// <summary>Writes, and waits for the cloud's confirmation until a timeout. A write that times out may still arrive later.</summary>
    private Task<Result<bool>> TryWrite(
        Func<IDocumentStore, Task> write, string successMessage, string timeoutMessage, string failureMessage, int calls = 1)
    {
        return GatewayService.ExecuteOnlineTask(_firebaseServiceId, WriteOnline, RefuseWrite);

        async Task<Result<bool>> WriteOnline()
        {
            // Without a store, this throws an exception, and the gateway then calls RefuseWrite.
            var store = Store;
            try
            {
                await write(store).WaitAsync(calls * Timeout, _clock);
                Log.Info($"[FirestoreProvider] {successMessage}");
                return Result<bool>.Success(true);
            }
            catch (TimeoutException)
            {
                Log.Warning($"[FirestoreProvider] {timeoutMessage}");
            }
            catch (CloudException exception) when (exception.Code is CloudError.PermissionDenied or CloudError.FailedPrecondition or CloudError.Unavailable)
            {
                Log.Warning($"[FirestoreProvider] {failureMessage}{exception.Message}");
                return Result<bool>.Failure(exception.Code switch
                {
                    CloudError.PermissionDenied => NotAllowed,
                    CloudError.FailedPrecondition => NotReplaced,
                    _ => Unavailable,
                });
            }
            catch (Exception exception)
            {
                Log.Error($"[FirestoreProvider] {failureMessage}{exception.Message}");
            }
            return Result<bool>.Failure(Unavailable);
        }

        static Task<Result<bool>> RefuseWrite()
        {
            Log.Warning(NotOnline);
            return Task.FromResult(Result<bool>.Failure(Unavailable));
        }
    }

    private static Task<bool> RefuseOffline()
    {
        Log.Warning(NotOnline);
        return Task.FromResult(false);
    }
}
