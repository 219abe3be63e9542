using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Tells the loading scene whether the start found a connection.</summary>
public interface IConnectionService : IService
{
    bool IsConnected { get; }

    /// <summary>Goes back to the loading scene, which then says that there is no connection.</summary>
    void LoadNoConnection();
}

internal sealed class ConnectionService() : BaseService(autoInitialize: true), IConnectionService
{
    private const int NoConnectionSceneIndex = 0;

    /// <summary>Whoever lets the player try again sets it back.</summary>
    public bool IsConnected { get; set; } = true;

    public void LoadNoConnection()
    {
        IsConnected = false;
        Stage.Current.Scenes.Load(NoConnectionSceneIndex, additive: false);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>A step of the start needs a connection that is not there.</summary>
public sealed class NoConnectionException(string message) : Exception(message);
