/*
 * Registers the services that load and provide configuration, with each table's single instance
 * under its provider interface.
 */
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Config;

internal static class ConfigServices
{
    public static void RegisterGlobal(IServiceRegistry services)
    {
        services.RegisterService<IResourceLoadTask<SpriteRepository>>(new ResourceLoadTask<SpriteRepository>("Data", "sprite_repository"));
        // Without a data folder, ConfigFiles has no file for the last remote values and puts
        // downloaded baselines in the temporary folder.
        services.RegisterService(new ConfigFiles(Stage.Current.DataFolder));
        services.RegisterService(new RemoteConfigManager());
        // Registered ahead of the tables, which add themselves to its list when they receive their
        // services. It then loads that list in parallel.
        services.RegisterService(new ConfigsInitializer());
        services.RegisterService<IFeaturesConfigProvider>(FeaturesConfig.Instance);
        services.RegisterService<IGeneralConfigProvider>(GeneralConfig.Instance);
        services.RegisterService<ISagaLivesConfigProvider>(SagaLivesConfig.Instance);
        services.RegisterService<IIAdParametersConfigProvider>(AdParametersConfigProvider.Instance);
        services.RegisterService<IAvatarConfigProvider>(AvatarConfig.Instance);
        services.RegisterService<IHintMoveConfigProvider>(HintMoveConfig.Instance);
        // Code that gets this table by its interface can draw names, but SuitsBeard and Names
        // exist only on the class.
        services.RegisterService<IBotNamesProvider>(BotNames.Instance);
        services.RegisterService<IBotCurveProvider>(BotCurves.Instance);
        services.RegisterService<ITrackingEventConfigProvider>(TrackingEventConfig.Instance);
        services.RegisterService(new VersionCheckerService());
        services.RegisterService(new ForceUpdaterService());
    }
}
