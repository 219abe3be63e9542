using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;

namespace Varnolo.Online;

internal static class OnlineServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<ICloud>(new LocalCloud(Path.Combine(Stage.Current.DataFolder ?? Path.GetTempPath(), "cloud")));
        services.RegisterService<INetworkTime>(null);
        services.RegisterService(new TimeService());
        services.RegisterService<IGatewayService>(new GatewayService());
        services.RegisterService<IPlayerIdProvider>(null);
    }

    public static void RegisterBoard(IServiceRegistry services) => services.RegisterService<IPvPService>(null);
}
