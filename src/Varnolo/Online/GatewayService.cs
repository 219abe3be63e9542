/*
 * Keeps the registered online services and runs work against them with a fallback.
 * ExecuteOnlineTask looks up the service, connects it through TryConnectService if it is marked
 * offline, runs the online task, and turns to the offline task if either step fails. The IsOnline
 * flag on each service is the shared state that lets later calls skip connecting. A service must
 * be registered before tasks can run under its id.
 */
using System.Collections.Concurrent;
using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <inheritdoc cref="IGatewayService"/>
internal sealed partial class GatewayService() : BaseService(autoInitialize: false), IGatewayService
{
    /// <summary>
    /// The first registration of an id wins, and entries are never removed.
    /// </summary>
    private readonly ConcurrentDictionary<string, IOnlineService> _services = [];

    [Injected] private partial TimeService TimeService { get; }

    public bool IsCheckingConnectivity { get; private set; }

    public bool IsOnline() => TimeService.GetCurrentConnectedStatus();

    public Task<bool> IsOnlineAsync() => AwaitCheck(TimeService.GetIsConnectedAsync(trySyncTime: true));

    /// <summary>
    /// Rechecks the server for playing with others, which is a different question from the general
    /// connection that IsOnlineAsync checks.
    /// </summary>
    public Task<bool> CanPlayOnlineAsync() => AwaitCheck(TimeService.OnlinePlayMonitor.CheckReachable(recheck: true));

    public async Task RegisterServiceInitializer(string serviceId, IOnlineService onlineService)
    {
        // A repeated registration returns at once: it neither replaces the service nor connects it
        // again.
        if (_services.TryAdd(serviceId, onlineService)) await TryConnectService(serviceId, onlineService);
    }

    public async Task<bool> ServiceIsAvailable(string serviceId) =>
        _services.TryGetValue(serviceId, out var service) && await IsAvailable(serviceId, service);

    public async Task<T> ExecuteOnlineTask<T>(string serviceId, Func<Task<T>> onlineTask, Func<Task<T>> offlineTask)
    {
        // An unknown id is a programming error, so it throws instead of running the offline task.
        if (!_services.TryGetValue(serviceId, out var service))
            throw new InvalidOperationException($"[GatewayService] Service not registered: {serviceId}");
        if (await IsAvailable(serviceId, service))
        {
            try
            {
                var result = await onlineTask();
                // Another task may have marked the service as offline in the meantime.
                service.IsOnline = true;
                return result;
            }
            catch (Exception exception)
            {
                // The service keeps its online mark after a failed task, so the next call goes
                // straight to its online task. The offline task may run after the online one has
                // done part of its work.
                Log.Warning($"[Gateway Service] Failed to execute online task for {serviceId}, trying offline task \n{exception.Message}");
            }
        }
        return await ExecuteOfflineTask(serviceId, offlineTask);
    }

    public Task ExecuteOnlineTask(string serviceId, Func<Task> onlineTask, Func<Task> offlineTask)
    {
        // Wrapping both tasks to return Unit lets them share the generic overload, with the same
        // fallback and error handling.
        return ExecuteOnlineTask(serviceId, WithResult(onlineTask), WithResult(offlineTask));

        static Func<Task<Unit>> WithResult(Func<Task> work) => async () =>
        {
            await work();
            return Unit.Value;
        };
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task<bool> AwaitCheck(Task<bool> check)
    {
        IsCheckingConnectivity = true;
        try
        {
            return await check;
        }
        finally
        {
            // Resets the flag even if the check throws; the exception still reaches the caller.
            IsCheckingConnectivity = false;
        }
    }

    /// <summary>Returns whether the service is online, after trying to connect it if necessary.</summary>
    private static async Task<bool> IsAvailable(string serviceId, IOnlineService service) =>
        service.IsOnline || await TryConnectService(serviceId, service);

    private static async Task<bool> TryConnectService(string serviceId, IOnlineService service)
    {
        Log.Info($"[GatewayService] Trying to connect {serviceId}");
        try
        {
            // TryConnect may report failure by returning false or by throwing. Both end with the
            // service marked offline and a result of false, so callers needn't catch anything.
            // Each later call that finds it offline makes a new attempt.
            service.IsOnline = await service.TryConnect();
            Log.Info($"[GatewayService] Connected {serviceId}: {service.IsOnline}");
            return service.IsOnline;
        }
        catch (Exception exception)
        {
            Log.Warning($"[GatewayService] Failed to connect {serviceId}, setting offline: {exception.Message}");
            service.IsOnline = false;
            return false;
        }
    }

    private static async Task<T> ExecuteOfflineTask<T>(string serviceId, Func<Task<T>> offlineTask)
    {
        try
        {
            return await offlineTask();
        }
        catch (Exception exception)
        {
            Log.Error($"[Gateway Service] {serviceId}: Failed to execute offline task: {exception.Message}");
            // There is no further fallback, so the caller receives the offline task's exception.
            throw;
        }
    }
}
