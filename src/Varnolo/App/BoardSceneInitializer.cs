using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Tracking.Game;

namespace Varnolo.App;

/// <summary>The services of the board's scene: the match and everything that takes part in it.</summary>
internal sealed class BoardSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        EngineServices.RegisterBoard(serviceRegistry);
        AiServices.RegisterBoard(serviceRegistry);
        OnlineMatchServices.RegisterBoard(serviceRegistry);
        SessionServices.RegisterBoard(serviceRegistry);
        BoardsServices.RegisterBoard(serviceRegistry);
        GameTrackingServices.RegisterBoard(serviceRegistry);
    }
}
