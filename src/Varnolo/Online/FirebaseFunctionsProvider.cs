using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Calls cloud functions through <see cref="ICloud"/>.</summary>
internal sealed partial class FirebaseFunctionsProvider() : BaseService(autoInitialize: false), IFirebaseFunctionsProvider
{
    [Injected] private partial ICloud Cloud { get; }

    /// <summary>The reason that is reported if the function couldn't be called.</summary>
    public const string NoConnection = "could_not_connect_to_firebase";

    public async Task<IReadOnlyDictionary<string, object?>?> CallFirebaseFunction(
        string functionName, IReadOnlyDictionary<string, object?> requestData, Action<bool, string?>? onComplete = null)
    {
        object? result;
        try
        {
            result = await Cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, functionName, requestData);
        }
        catch (CloudException exception) when (exception.Code == CloudError.Unavailable)
        {
            Log.Warning($"[Firebase Function] Failed to call function '{functionName}': {exception.Message}");
            onComplete?.Invoke(false, NoConnection);
            return null;
        }
        catch (Exception exception) when (exception is CloudException or OperationCanceledException)
        {
            Log.Error($"[Firebase Function] Did not return a result ({exception.Message})");
            // Only the function that creates rooms is called with a callback, so the reason is about rooms.
            onComplete?.Invoke(false, "room_code_could_not_be_created");
            // Callers treat an empty result like null.
            return new Dictionary<string, object?>();
        }
        onComplete?.Invoke(true, null);
        return result as IReadOnlyDictionary<string, object?>;
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
