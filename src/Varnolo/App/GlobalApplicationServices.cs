using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;
using Varnolo.Online.Cloud;
using Varnolo.Services;

namespace Varnolo.App;

/// <summary>The services that live as long as the program; those of every scene build on them.</summary>
public sealed class GlobalApplicationServices : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        var folder = Stage.Current.DataFolder ?? Path.GetTempPath();
        serviceRegistry.RegisterService<IStagixHooksProvider>(new StagixHooksService());
        serviceRegistry.RegisterService<ISignalService>(new SignalService());
        serviceRegistry.RegisterService<ILoadingPhaseTrackingManager>(new LoadingPhaseTrackingManager());
        serviceRegistry.RegisterService(new ExceptionsStore());
        serviceRegistry.RegisterService<ICloud>(new LocalCloud(Path.Combine(folder, "cloud")));
        serviceRegistry.RegisterService(new ConfigFiles(folder));
        serviceRegistry.RegisterService(new RemoteConfigManager());
        serviceRegistry.RegisterService(new ConfigsInitializer());
        serviceRegistry.RegisterService<IFeaturesConfigProvider>(FeaturesConfig.Instance);
        serviceRegistry.RegisterService<IBotProfileConfigProvider>(BotProfileConfig.Instance);
        serviceRegistry.RegisterService<IAiDifficultyConfigProvider>(AIDifficultyConfig.Instance);
        serviceRegistry.RegisterService<IBotProfileDataProvider>(new BotProfileDataProvider());
        serviceRegistry.RegisterService<IBoardGameService>(new BoardGameService());
    }
}
