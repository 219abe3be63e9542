using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Tracking.Game;

namespace Varnolo.App;

/// <summary>The services of the board's scene: the match and all who take part in it.</summary>
public sealed class BoardSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        OnlineServices.RegisterBoard(serviceRegistry);
        EngineServices.RegisterBoard(serviceRegistry);
        AiServices.RegisterBoard(serviceRegistry);
        SessionServices.RegisterBoard(serviceRegistry);
        BoardsServices.RegisterBoard(serviceRegistry);
        GameTrackingServices.RegisterBoard(serviceRegistry);
    }
}
