using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>A service that needs the network. The gateway connects it, again and again if need be.</summary>
public interface IOnlineService
{
    string ServiceId { get; }

    /// <summary>Written by the gateway after each attempt.</summary>
    bool IsOnline { get; set; }

    /// <summary>Answers whether the service can be used now. It may be called any number of times.</summary>
    Task<bool> TryConnect();
}

/// <summary>The one way to everything that needs the network, with other work to fall back on.</summary>
public interface IGatewayService : IService
{
    /// <summary>Makes a service known under its id and tries to connect it once; it is done when that has ended, however it did.</summary>
    Task RegisterServiceInitializer(string serviceId, IOnlineService onlineService);

    /// <summary>Runs the online work, or the offline work when the service cannot be reached or the online work fails.</summary>
    Task<T> ExecuteOnlineTask<T>(string serviceId, Func<Task<T>> onlineTask, Func<Task<T>> offlineTask);

    /// <inheritdoc cref="ExecuteOnlineTask{T}"/>
    Task ExecuteOnlineTask(string serviceId, Func<Task> onlineTask, Func<Task> offlineTask);

    /// <summary>Whether the service is online. One that is not is connected anew first.</summary>
    Task<bool> ServiceIsAvailable(string serviceId);

    /// <summary>Finds out afresh whether the game is online.</summary>
    Task<bool> IsOnlineAsync();

    /// <summary>Whether the game was online when it last looked.</summary>
    bool IsOnline();

    /// <summary>The same for the place where others are met, which may be a friend's server.</summary>
    Task<bool> CanMeetOthersAsync();

    /// <summary>Whether somebody is finding out just now.</summary>
    bool IsCheckingConnectivity { get; }
}
