/*
 * Creates the map's services and hands the instances to the registry that the caller passes in.
 */
using Varnolo.Core.Services;

namespace Varnolo.Ui.Map;

internal static class MapServices
{
    public static void RegisterMain(IServiceRegistry services)
    {
        services.RegisterService(new NodeService());
        services.RegisterService(new IdleMap());
        services.RegisterService(new NextLevelOpener());
    }
}
