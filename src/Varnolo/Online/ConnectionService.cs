using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Online;

/// <summary>Lets the loading scene know whether a connection was found at startup.</summary>
public interface IConnectionService : IService
{
    bool IsConnected { get; }

    /// <summary>Returns to the loading scene, which then reports that there is no connection.</summary>
    void LoadNoConnection();
}

internal sealed class ConnectionService() : BaseService(autoInitialize: true), IConnectionService
{
    private const int NoConnectionSceneIndex = 0;

    /// <summary>Whether a connection was found at startup. Once false, it stays false until the program is restarted.</summary>
    public bool IsConnected { get; set; } = true;

    public void LoadNoConnection()
    {
        IsConnected = false;
        Stage.Current.Scenes.Load(NoConnectionSceneIndex, additive: false);
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>Thrown if a startup step needs a connection and there is none.</summary>
public sealed class NoConnectionException(string message) : Exception(message);
