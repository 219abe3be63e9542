using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Config;

internal static class ConfigServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService(new ConfigFiles(Stage.Current.DataFolder ?? Path.GetTempPath()));
        services.RegisterService(new RemoteConfigManager());
        services.RegisterService(new ConfigsInitializer());
        services.RegisterService<IFeaturesConfigProvider>(FeaturesConfig.Instance);
        services.RegisterService<IGeneralConfigProvider>(GeneralConfig.Instance);
    }
}
