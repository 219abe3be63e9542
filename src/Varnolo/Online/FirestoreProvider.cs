/*
 * Reads, merges and deletes single documents, and turns outages, timeouts and refusals into return
 * values. Requests run through the gateway, which connects the cloud if necessary and switches to
 * the fallback when a request throws. Saving catches its own exceptions to keep the reason for the
 * failure, whereas reading and deleting let them reach the gateway and end in one general
 * alternative. OnInitialize has to finish first, since it obtains the service id that the gateway
 * looks up.
 */
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>
/// Reads and writes cloud documents through <see cref="ICloud"/>, which is called "Firebase" here. Failures are returned, never thrown.
/// </summary>
public sealed partial class FirestoreProvider(TimeProvider? clock = null) : BaseService(autoInitialize: false), IFirestoreProvider
{
    /// <summary>The reasons why a document can't be read or written.</summary>
    public const string NotFound = "NotFound", Unavailable = "Unavailable", NotAllowed = "NotAllowed", NotReplaced = "NotReplaced";

    internal const string NotOnline = "[FirestoreProvider] Firebase is not online";

    /// <summary>
    /// Limits how long a caller waits, not the request itself: WaitAsync gives up without
    /// cancelling the underlying task. Saving waits twice this, 10 seconds.
    /// </summary>
    internal static readonly TimeSpan Timeout = TimeSpan.FromMilliseconds(5000);

    /// <summary>
    /// Drives the timeouts of WaitAsync, so a supplied clock decides when they elapse.
    /// </summary>
    private readonly TimeProvider _clock = clock ?? GameClock.Instance;

    [Injected] private partial IFirebaseInitializer FirebaseInitializer { get; }
    [Injected] private partial IGatewayService GatewayService { get; }

    /// <summary>The name under which the gateway knows the cloud. Known after the initialisation.</summary>
    private string _firebaseServiceId = "";

    /// <summary>
    /// Read this only inside a task that the gateway runs. There the exception leads to the
    /// fallback; elsewhere it would reach the caller.
    /// </summary>
    private IDocumentStore Store => FirebaseInitializer.AvailableCloud?.Documents
        ?? throw new InvalidOperationException("[FirestoreProvider] FirebaseFirestore has not been initialized");

    public Task<Result<IDocumentStore>> TryGetFirebaseFirestore() => GatewayService.ExecuteOnlineTask(
        _firebaseServiceId,
        onlineTask: () => Task.FromResult(Result<IDocumentStore>.Success(Store)),
        offlineTask: static () => Task.FromResult(Result<IDocumentStore>.Failure(NotOnline)));

    public Task<Result<bool>> TrySaveDataBatch(
        string collection, string documentId, IReadOnlyDictionary<string, object?> data, Func<IReadOnlyDictionary<string, object?>?, bool> mayReplace)
    {
        var fieldNames = string.Join(", ", data.Keys);
        // The alternative is used if the cloud can't be connected, or if Save throws outside its
        // try block, as when Store has no cloud.
        return IfOnline(Save, otherwise: Result<bool>.Failure(Unavailable));

        async Task<Result<bool>> Save()
        {
            // Fetched once the gateway has found the service online, because AvailableCloud is set
            // by the connection attempt.
            var store = Store;
            try
            {
                // The transaction needs two requests, because it reads the document before it writes.
                await store.RunTransaction(WriteIfAllowed).WaitAsync(2 * Timeout, _clock);
                Log.Info("[FirestoreProvider] Commit operation successfull");
                return Result<bool>.Success(true);
            }
            catch (TimeoutException)
            {
                Log.Warning($"[FirestoreProvider] Commit operation timed out. Data fields: {fieldNames}");
                return Result<bool>.Failure(Unavailable);
            }
            catch (CloudException exception) when (exception.Code is CloudError.PermissionDenied or CloudError.FailedPrecondition or CloudError.Unavailable)
            {
                Log.Warning($"[FirestoreProvider] Commit operation failed: {exception.Message}");
                // Only these three codes are expected here, so they are logged as warnings.
                // FailedPrecondition is also what WriteIfAllowed throws when the callback refuses,
                // which is how a refusal becomes NotReplaced.
                return Result<bool>.Failure(exception.Code switch
                {
                    CloudError.PermissionDenied => NotAllowed,
                    CloudError.FailedPrecondition => NotReplaced,
                    _ => Unavailable,
                });
            }
            catch (Exception exception)
            {
                Log.Error($"[FirestoreProvider] Commit operation failed: {exception.Message}");
                // Callers see an unexpected error as Unavailable too; only the log level tells the
                // two apart.
                return Result<bool>.Failure(Unavailable);
            }
        }

        async Task<bool> WriteIfAllowed(IDocumentTransaction transaction)
        {
            var path = CloudPath.Of(collection, documentId);
            var current = await transaction.Read(path);
            // Throwing leaves the transaction before anything is written. The callback runs on the
            // state read in this transaction, not on an older copy of the caller's.
            if (!mayReplace(current.Fields)) throw new CloudException(CloudError.FailedPrecondition, $"{path} must not be replaced");
            transaction.Write(DocumentWrite.Merge(path, data));
            return true;
        }
    }

    public Task<Result<T>> ReadDocument<T>(string collection, string documentId)
    {
        return IfOnline(Read, otherwise: Result<T>.Failure(Unavailable));

        async Task<Result<T>> Read()
        {
            if (FirebaseInitializer.AvailableCloud?.Documents is not { } store) return Result<T>.Failure(Unavailable);
            var document = await store.Read(CloudPath.Of(collection, documentId)).WaitAsync(Timeout, _clock);
            // A missing document is a normal answer, so it is returned rather than thrown. If the
            // conversion to T throws, the gateway runs the fallback and the result is Unavailable.
            return document.Exists ? Result<T>.Success(document.ConvertTo<T>()) : Result<T>.Failure(NotFound);
        }
    }

    public Task<bool> DeleteDocument<T>(string collection, string documentId, Func<T, bool> mayDelete)
    {
        // False therefore covers a refusal by mayDelete, a timeout, an error and being offline
        // alike.
        return IfOnline(() => Store.RunTransaction(DeleteIfAllowed).WaitAsync(Timeout, _clock), otherwise: false);

        async Task<bool> DeleteIfAllowed(IDocumentTransaction transaction)
        {
            var document = await transaction.Read(CloudPath.Of(collection, documentId));
            // The goal is already reached if the document is gone, so deleting twice succeeds and
            // mayDelete isn't asked.
            if (!document.Exists) return true;
            if (!mayDelete(document.ConvertTo<T>())) return false;
            transaction.Write(DocumentWrite.Delete(document.Path));
            return true;
        }
    }

    protected override async Task OnInitialize()
    {
        await FirebaseInitializer.Initialize();
        await GatewayService.Initialize();
        // The cast requires an initializer that also implements IOnlineService. The id comes from
        // the service itself, so it can't drift from the one it goes by.
        _firebaseServiceId = ((IOnlineService)FirebaseInitializer).ServiceId;
    }

    /// <summary>Returns the result of the request. If the game is offline or the request throws an exception, logs that and returns the alternative.</summary>
    private Task<T> IfOnline<T>(Func<Task<T>> request, T otherwise) => GatewayService.ExecuteOnlineTask(_firebaseServiceId, request, () =>
    {
        // Runs both when the service can't be connected and when the request threw. In the second
        // case the gateway has already logged the exception's message.
        Log.Warning(NotOnline);
        return Task.FromResult(otherwise);
    });
}
