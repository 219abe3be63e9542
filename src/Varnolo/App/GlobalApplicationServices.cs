/*
 * Fills the global registry through one call per module, then hands the same registry to three
 * shared instances that code without injection can reach. Start options are read while
 * registering, so changing GameOptions.Current afterwards doesn't alter what was passed here. When
 * dependencies are resolved, the tracking manager is told. Game looks this configuration up by its
 * type to get the registry when it runs without menus.
 */
using Varnolo.Avatars;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy;
using Varnolo.Economy.Offers;
using Varnolo.Languages;
using Varnolo.LiveOps;
using Varnolo.LiveOps.Consent;
using Varnolo.Match.Online;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Save;
using Varnolo.Settings;
using Varnolo.Tracking;
using Varnolo.Tracking.Game;
using Varnolo.Tutorial;
using Varnolo.Ui.Match;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;
using Varnolo.Ui.Store;

namespace Varnolo.App;

/// <summary>
/// Services that live as long as the program. Scene services depend on them. Each module registers its own, starting with the most basic.
/// </summary>
internal sealed class GlobalApplicationServices : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        CoreServices.RegisterGlobal(serviceRegistry);
        TrackingServices.RegisterGlobal(serviceRegistry);
        OnlineServices.RegisterGlobal(serviceRegistry);
        ConfigServices.RegisterGlobal(serviceRegistry);
        SaveServices.RegisterGlobal(serviceRegistry, keepsNothing: GameOptions.Current.SavesNothing);
        // Null leaves the player's own choice of language in effect.
        LanguagesServices.RegisterGlobal(serviceRegistry, GameOptions.Current.Language);
        SettingsServices.RegisterGlobal(serviceRegistry);
        PlayersServices.RegisterGlobal(serviceRegistry);
        AvatarsServices.RegisterGlobal(serviceRegistry);
        EconomyServices.RegisterGlobal(serviceRegistry);
        LiveOpsServices.RegisterGlobal(serviceRegistry);
        // Like OnlineMatchServices and GameTrackingServices below, this module also has a
        // RegisterBoard method, which BoardSceneInitializer calls. Register here only what must
        // outlive the board's scene.
        SessionServices.RegisterGlobal(serviceRegistry);
        OnlineMatchServices.RegisterGlobal(serviceRegistry);
        ConsentServices.RegisterGlobal(serviceRegistry);
        GameTrackingServices.RegisterGlobal(serviceRegistry);
        NavigationServices.RegisterGlobal(serviceRegistry);
        PopupsServices.RegisterGlobal(serviceRegistry);
        MatchServices.RegisterGlobal(serviceRegistry);
        StoreServices.RegisterGlobal(serviceRegistry);
        TutorialServices.RegisterGlobal(serviceRegistry);

        // These services are also needed by plain records, into which services can't be injected.
        GlobalAssetRepositoryWorkaround.Instance.SetReference(serviceRegistry);
        GlobalSpriteRepositoryWorkaround.Instance.SetReference(serviceRegistry);
        GlobalPiggyBankWorkaround.Instance.SetReference(serviceRegistry);
    }

    /// <summary>
    /// The result is used without a null check, so ConfigureServices must have led to an
    /// ITrackingManager being registered, or this throws during startup.
    /// </summary>
    protected override void DependencyResolutionComplete(IServiceRegistry serviceRegistry) =>
        serviceRegistry.GetService<ITrackingManager>()!.SetGlobalDependenciesResolved();
}
