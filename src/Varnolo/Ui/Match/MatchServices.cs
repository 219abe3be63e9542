/*
 * Registers the match's popup services, three under their interfaces and two under their own
 * types, by which they must then be requested.
 */
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Ui.Match.KeepPlaying;
using Varnolo.Ui.Match.PreMatch;

namespace Varnolo.Ui.Match;

internal static class MatchServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        // PreMatchPopup casts this service back to PreMatchService, which another implementation
        // of the interface would break.
        services.RegisterService<IPreMatchService>(new PreMatchService());
        services.RegisterService<IBoosterIntroService>(new BoosterIntroService());
        services.RegisterService(new KeepPlayingPayments());
        services.RegisterService(new MatchLastChance());
        services.RegisterService<IKeepPlayingService>(new KeepPlayingService());
    }
}
