/*
 * Builds a scene around SettingsManager for tests that start from stored settings text. The
 * constructor stores the text, registers the services through ConfigureServices, initializes the
 * characters and shows the scene, in that order. Tests then read the results through Manager,
 * Haptics, Set and Stored. The services configuration and the settings manager are reached through
 * static members, so a scene should be disposed before the next one is created.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Economy.StandIns;
using Varnolo.Languages;
using Varnolo.Match.Session.Flow;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Settings;
using Varnolo.Settings.Device;
using Varnolo.Sound;
using Varnolo.Tests.Tracking;
using Varnolo.Tracking;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Popups;

namespace Varnolo.Tests.Settings;

/// <summary>A scene with sounds, settings and the nodes that a test adds, but without a cloud.</summary>
sealed class SettingsScene : ServicesConfiguration, IDisposable
{
    public SettingsScene(string stored, params IEnumerable<Stagenode> extraNodes)
    {
        // Comes first, so that the text is in place before a service or node of this scene can
        // read it.
        Host.Stage.Prefs.Set(Key, stored);
        ServicesConfigurationProvider.Instance.RegisterSceneScopedServicesConfiguration(this, -1);
        ConfigureServicesAndDependencies(null);
        // Needs the registry that the previous call has filled, and runs before the scene's nodes
        // exist.
        Host.Run(Registry.GetService<CharacterManager>()!.Initialize);
        Host.Stage.Scenes.Show("Test", [NoiseManager.Build(), new("Managers") { new Initializer(), new SettingsManager() }, .. extraNodes]);
        Host.Step();
    }

    public const string Key = "GAME_SETTINGS";

    /// <summary>
    /// Property initializers run before the constructor body, and ConfigureServices relies on that
    /// when it passes Host.Stage and Haptics to the services.
    /// </summary>
    public HeadlessHost Host { get; } = new();
    public NoHaptics Haptics { get; } = new();
    public SettingsManager Manager => SettingsManager.Instance!;
    public UIService Ui => Registry.GetService<UIService>()!;
    public string Stored => Host.Stage.Prefs.GetString(Key);

    /// <summary>
    /// Single throws if no set or more than one has this name, so a misspelled name fails at once.
    /// </summary>
    public NoiseSet Set(string name) => NoiseManager.GetNoiseSets().Single(set => set.Node.Name == name);

    public void Dispose()
    {
        Host.Dispose();
        // The provider is static. Without the reset, this scene's configuration would still be
        // registered when the next test starts.
        ServicesConfigurationProvider.Reset();
    }

    private sealed class FixedLevel() : BaseService(autoInitialize: false), INextLevelProvider
    {
        public int NextLevel => 8;
        protected override Task OnInitialize() => Task.CompletedTask;
    }

    protected override void ConfigureServices(IServiceRegistry serviceRegistry)
    {
        // Created before the crash reporter, which takes it as an argument.
        var consent = serviceRegistry.RegisterService<IUserConsent>(new UserConsent(Host.Stage.Prefs))!;
        serviceRegistry.RegisterService<ICrashReporter>(new CrashReporter(null, consent));
        serviceRegistry.RegisterService<ITrackingManager>(new RecordedTracking());
        serviceRegistry.RegisterService<ILoadingPhaseTrackingManager>(new LoadingPhaseTrackingManager());
        // A null registration names the type to the registry without offering an implementation,
        // here and for the other services that this scene does without.
        serviceRegistry.RegisterService<IStagixHooksProvider>(null);
        serviceRegistry.RegisterService<GameEvent>(null);
        serviceRegistry.RegisterService<IPlayerIdProvider>(null);
        serviceRegistry.RegisterService<IFirebaseInitializer>(null);
        serviceRegistry.RegisterService<IFirebaseAuthInitializer>(null);
        serviceRegistry.RegisterService<IDevicePlatformConfigProvider>(null);
        serviceRegistry.RegisterService<IFeaturesConfigProvider>(null);
        serviceRegistry.RegisterService<INextLevelProvider>(new FixedLevel());
        serviceRegistry.RegisterService<ISaveGame>(null);
        serviceRegistry.RegisterService<IConsentFlow>(new ConsentFlow());
        serviceRegistry.RegisterService<IResourceLoadTask<AssetRepository>>(new ResourceLoadTask<AssetRepository>("Data", "asset_repository"));
        serviceRegistry.RegisterService(new LocalizationService(Host.Stage.Prefs));
        // Takes the scene's own Haptics, so a test can tell from IsEnabled whether the vibration
        // setting was applied.
        serviceRegistry.RegisterService(new GameSettings(Haptics));
        serviceRegistry.RegisterService(new DeviceService(Host.Stage));
        serviceRegistry.RegisterService(new EMailManager());
        serviceRegistry.RegisterService(new CharacterManager());
        serviceRegistry.RegisterService(new UIService());
        serviceRegistry.RegisterService(new StandInAnswers(Host.Stage.Prefs));
    }
}
