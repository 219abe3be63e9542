/*
 * Initialises the core rules, the bot service and, if there is one, the online match service, and
 * hands matches to the board game service. StartMatch only logs and forwards its parameters; it
 * doesn't wait for the initialisation.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Online;

namespace Varnolo.Match.Session;

public interface IMatchController : IService
{
    void StartMatch(MatchParameters matchParameters);
}

/// <summary>Starts matches, after initialising the rules, the bot and the connection to the opponent.</summary>
internal sealed partial class MatchController(bool autoInitialize) : BaseService(autoInitialize), IMatchController
{
    [Injected] private partial IVarnoloCoreService VarnoloCoreService { get; }
    [Injected] private partial IAIService AIService { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial IPvPMatchService? PvPService { get; }

    protected override async Task OnInitialize()
    {
        // Each service is awaited before the next one begins, so an exception from one keeps the
        // later ones from starting.
        await VarnoloCoreService.Initialize();
        await AIService.Initialize();
        if (PvPService != null) await PvPService.Initialize();
    }

    public void StartMatch(MatchParameters matchParameters)
    {
        Log.Info("[MatchController] Starting Match");
        BoardGameService.StartMatch(matchParameters);
    }
}
