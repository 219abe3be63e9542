using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Online;

namespace Varnolo.Match.Session;

public interface IMatchController : IService
{
    void StartMatch(MatchParameters matchParameters);
}

/// <summary>Starts a match with all who take part: the rules, the bot and the far machine.</summary>
public sealed class MatchController(bool autoInitialize) : BaseService(autoInitialize), IMatchController
{
    private IVarnoloCoreService _varnoloCoreService = null!;
    private IAIService _aiService = null!;
    private IBoardGameService _boardGameService = null!;
    private IPvPService? _pvpService;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _varnoloCoreService);
        dependencyResolver.Inject(out _aiService);
        dependencyResolver.Inject(out _boardGameService);
        _pvpService = dependencyResolver.GetDependency<IPvPService>();
    }

    protected override async Task OnInitialize()
    {
        await _varnoloCoreService.Initialize();
        await _aiService.Initialize();
        if (_pvpService != null) await _pvpService.Initialize();
    }

    public void StartMatch(MatchParameters matchParameters)
    {
        Log.Info("[MatchController] Starting Match");
        if (_boardGameService.StartMatch(matchParameters)) _pvpService?.StartMatch();
    }
}
