using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>A service that needs the network. The gateway connects it, and reconnects it when necessary.</summary>
public interface IOnlineService
{
    string ServiceId { get; }

    /// <summary>Whether the last attempt to connect succeeded. Set by the gateway.</summary>
    bool IsOnline { get; set; }

    /// <summary>Connects if necessary, and returns whether the service can be used now. May be called repeatedly.</summary>
    Task<bool> TryConnect();
}

/// <summary>Runs tasks that need the network. Callers also provide an offline task as a fallback.</summary>
public interface IGatewayService : IService
{
    /// <summary>Registers a service and tries to connect it once. Completes after that attempt, whether or not it succeeded.</summary>
    Task RegisterServiceInitializer(string serviceId, IOnlineService onlineService);

    /// <summary>Runs the online task. Runs the offline task instead if the service can't be reached or the online task fails.</summary>
    Task<T> ExecuteOnlineTask<T>(string serviceId, Func<Task<T>> onlineTask, Func<Task<T>> offlineTask);

    /// <inheritdoc cref="ExecuteOnlineTask{T}"/>
    Task ExecuteOnlineTask(string serviceId, Func<Task> onlineTask, Func<Task> offlineTask);

    /// <summary>Returns whether the service is online, after trying to connect it if necessary.</summary>
    Task<bool> ServiceIsAvailable(string serviceId);

    /// <summary>Checks whether the game is online.</summary>
    Task<bool> IsOnlineAsync();

    /// <summary>Whether the game was online at the last check.</summary>
    bool IsOnline();

    /// <summary>Checks whether the server for playing with others is reachable. It may be a friend's server.</summary>
    Task<bool> CanPlayOnlineAsync();

    /// <summary>Whether a check of the connection is in progress.</summary>
    bool IsCheckingConnectivity { get; }
}
