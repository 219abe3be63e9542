using Varnolo.Board;
using Varnolo.Core.Services;
using Varnolo.Match;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Engine.Flow;
using Varnolo.Match.Session;
using Varnolo.Online;

namespace Varnolo.App;

/// <summary>The services of the board's scene: the match and all who take part in it.</summary>
public sealed class BoardSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        var (core, landings) = (new VarnoloCoreService(), new StoneLandingService());
        var boardGame = serviceRegistry.GetService<IBoardGameService>()!;
        boardGame.RegisterVarnolCoreService(core);
        boardGame.RegisterStoneLandingService(landings);

        serviceRegistry.RegisterService<IVarnoloCoreService>(core);
        serviceRegistry.RegisterService<IMatchStateService>(new MatchStateService());
        serviceRegistry.RegisterService<IMatchController>(new MatchController(autoInitialize: true));
        serviceRegistry.RegisterService(new BoardViewService(autoInitialize: true));
        serviceRegistry.RegisterService<IStoneLandingService>(landings);
        serviceRegistry.RegisterService<IInputController>(new InputController(autoInitialize: true));
        serviceRegistry.RegisterService<IAIService>(new AIService());
        serviceRegistry.RegisterService<IPvPService>(null);
    }
}
