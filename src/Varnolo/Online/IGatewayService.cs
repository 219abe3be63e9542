using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>A service that needs the network. The gateway connects it, and reconnects it when necessary.</summary>
public interface IOnlineService
{
    string ServiceId { get; }

    /// <summary>Set by the gateway after each attempt.</summary>
    bool IsOnline { get; set; }

    /// <summary>Connects if necessary, and returns whether the service can be used now. It can be called any number of times.</summary>
    Task<bool> TryConnect();
}

/// <summary>Runs work that needs the network. Callers provide offline work as a fallback.</summary>
public interface IGatewayService : IService
{
    /// <summary>
    /// Registers a service under its id and tries to connect it once. Completes after that attempt, whether or not it succeeded.
    /// </summary>
    Task RegisterServiceInitializer(string serviceId, IOnlineService onlineService);

    /// <summary>Runs the online work, or the offline work when the service cannot be reached or the online work fails.</summary>
    Task<T> ExecuteOnlineTask<T>(string serviceId, Func<Task<T>> onlineTask, Func<Task<T>> offlineTask);

    /// <inheritdoc cref="ExecuteOnlineTask{T}"/>
    Task ExecuteOnlineTask(string serviceId, Func<Task> onlineTask, Func<Task> offlineTask);

    /// <summary>Whether the service is online. If it isn't, tries to connect it first.</summary>
    Task<bool> ServiceIsAvailable(string serviceId);

    /// <summary>Checks whether the game is online.</summary>
    Task<bool> IsOnlineAsync();

    /// <summary>Whether the game was online at the last check.</summary>
    bool IsOnline();

    /// <summary>Checks whether the server for playing with others is reachable. It may be a friend's server.</summary>
    Task<bool> CanPlayOnlineAsync();

    /// <summary>Whether a check is in progress.</summary>
    bool IsCheckingConnectivity { get; }
}
