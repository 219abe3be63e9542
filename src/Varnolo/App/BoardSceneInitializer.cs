using Varnolo.Board;
using Varnolo.Core.Services;
using Varnolo.Match;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Engine.Flow;
using Varnolo.Online;

namespace Varnolo.App;

/// <summary>The services of the board's scene: the match and all who take part in it.</summary>
public sealed class BoardSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        serviceRegistry.RegisterService<IVarnoloCoreService>(new VarnoloCoreService());
        serviceRegistry.RegisterService<IMatchStateService>(new MatchStateService());
        serviceRegistry.RegisterService<IMatchController>(new MatchController(autoInitialize: true));
        serviceRegistry.RegisterService(new BoardViewService(autoInitialize: true));
        serviceRegistry.RegisterService<IStoneLandingService>(new StoneLandingService());
        serviceRegistry.RegisterService<IInputController>(new InputController(autoInitialize: true));
        serviceRegistry.RegisterService<IAIService>(new AIService());
        serviceRegistry.RegisterService<IPvPService>(null);
    }
}
