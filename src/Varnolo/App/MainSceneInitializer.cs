/*
 * Registers the main scene's services for players, results, map and tutorial, then, once the
 * registry is initialized, tunes the device and labels crash reports with the scene.
 */
using Varnolo.Core.Services;
using Varnolo.Players;
using Varnolo.Settings.Device;
using Varnolo.Tracking;
using Varnolo.Tutorial;
using Varnolo.Ui.Map;
using Varnolo.Ui.Menus;
using Varnolo.Ui.Results;

namespace Varnolo.App;

/// <summary>The services that live as long as the menus.</summary>
internal sealed class MainSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        PlayersServices.RegisterMain(serviceRegistry);
        ResultsServices.RegisterMain(serviceRegistry);
        // Tools may be null; this step then registers nothing and the ones after it still run.
        GameOptions.Current.Tools?.RegisterMain(serviceRegistry);
        MapServices.RegisterMain(serviceRegistry);
        TutorialServices.RegisterMain(serviceRegistry);
        serviceRegistry.RegisterService<IUiReferenceStoreService>(new UiReferenceStoreService());
    }

    protected override void OnInitialized(IServiceRegistry serviceRegistry)
    {
        // Both lookups accept a missing service: null only skips its own call.
        serviceRegistry.GetService<DeviceService>()?.TryApplyOptimizations();
        serviceRegistry.GetService<ICrashReporter>()?.SetCustomKey("Scene", "Main");
    }
}
