/*
 * Hands out the connected cloud as a Result, so that callers get a failure value instead of an
 * exception when it is away. The gateway decides which local function runs: GetCloud if the
 * service is or becomes online, otherwise Fail.
 */
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

/// <summary>Provides the cloud, which is called "Firebase" here, to callers that also work without it.</summary>
internal interface IFirebaseAppProvider : IService
{
    Task<Result<ICloud>> TryGetFirebaseApp();
}

/// <inheritdoc cref="IFirebaseAppProvider"/>
internal sealed partial class FirebaseAppProvider() : BaseService(autoInitialize: false), IFirebaseAppProvider
{
    /// <summary>
    /// Must equal the id under which the cloud is registered, because the gateway throws for an
    /// unknown id instead of running Fail.
    /// </summary>
    private const string FirebaseServiceId = "Firebase";

    [Injected] private partial IFirebaseInitializer FirebaseInitializer { get; }
    [Injected] private partial IGatewayService GatewayService { get; }

    public Task<Result<ICloud>> TryGetFirebaseApp()
    {
        return GatewayService.ExecuteOnlineTask(FirebaseServiceId, onlineTask: GetCloud, offlineTask: Fail);

        Task<Result<ICloud>> GetCloud()
        {
            // The gateway catches this exception and runs Fail, so the caller still receives a
            // Result.
            var cloud = FirebaseInitializer.AvailableCloud ?? throw new InvalidOperationException("Firebase App should not be null");
            return Task.FromResult(Result<ICloud>.Success(cloud));
        }

        static Task<Result<ICloud>> Fail() => Task.FromResult(Result<ICloud>.Failure("[FirebaseAppProvider] Firebase is not online"));
    }

    protected override async Task OnInitialize()
    {
        await FirebaseInitializer.Initialize();
        await GatewayService.Initialize();
    }
}
