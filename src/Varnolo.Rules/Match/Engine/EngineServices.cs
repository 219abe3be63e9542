/*
 * Registers a new core service and a new match state service under their interfaces.
 */
using Varnolo.Core.Services;

namespace Varnolo.Match.Engine;

internal static class EngineServices
{
    public static void RegisterBoard(IServiceRegistry services)
    {
        services.RegisterService<IVarnoloCoreService>(new VarnoloCoreService());
        services.RegisterService<IMatchStateService>(new MatchStateService());
    }
}
