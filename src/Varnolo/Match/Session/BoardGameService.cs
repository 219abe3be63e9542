using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Match.Session;

/// <summary>How the rest of the game reaches the match on the board.</summary>
public interface IBoardGameService : IService
{
    IVarnoloCoreService? VarnoloCoreService { get; }
    IStoneLandingService? StoneLandingService { get; }

    /// <summary>The speeds at which stones move in the running match.</summary>
    StoneSpeedConfig StoneSpeedConfig { get; }

    void RegisterVarnolCoreService(IVarnoloCoreService varnoloCoreService);
    void RegisterStoneLandingService(IStoneLandingService stoneLandingService);
}

/// <summary>Holds the services of the board's scene for those who live outside it.</summary>
public sealed class BoardGameService() : BaseService(autoInitialize: false), IBoardGameService
{
    public IVarnoloCoreService? VarnoloCoreService { get; private set; }

    public IStoneLandingService? StoneLandingService { get; private set; }

    public StoneSpeedConfig StoneSpeedConfig => VarnoloCoreService.GetStoneSpeed();

    public void RegisterVarnolCoreService(IVarnoloCoreService varnoloCoreService) => VarnoloCoreService = varnoloCoreService;

    public void RegisterStoneLandingService(IStoneLandingService stoneLandingService) => StoneLandingService = stoneLandingService;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
