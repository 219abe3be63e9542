/*
 * Wires the real loading and saving services to a test cloud, a folder and a fixed clock. The
 * constructor registers the services, resolves their dependencies, runs the initialization and
 * waits for the first saves, so a new Machine has already loaded its progress. Tests then change
 * Wallet and Progress, call Settle if they need the saves finished, and dispose of the machine to
 * quit. Machines with the same folder continue from each other's local save, and those with the
 * same TestCloud share its document.
 */
using Stagix;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Providers;
using Varnolo.Tracking;

namespace Varnolo.Tests.Save;

/// <summary>One run of the game on one machine, reduced to loading and saving.</summary>
sealed class Machine : IDisposable
{
    private readonly HeadlessHost _host = new();

    /// <summary>How long loading waits for providers.</summary>
    public static TimeSpan ProviderTimeout { get; set; } = TimeSpan.FromSeconds(20);

    /// <param name="now">The time on this machine's clock, in seconds.</param>
    public Machine(string folder, TestCloud cloud, int now = 0, Disk? disk = null, params IService[] extraServices)
    {
        // The timeout is static, so each machine sets it anew. A cloud with a delay gets only half
        // a second, which lets a test with a delay of one second exceed it without a long wait.
        GameStateService.CloudTimeout = TimeSpan.FromSeconds(cloud.Delay > TimeSpan.Zero ? .5 : 20);
        // One connection serves as gateway, Firestore provider and source of the player's ID, so
        // all three depend on the same test cloud.
        var connection = new TestConnection(cloud);
        var registry = new ServiceRegistry();
        registry.RegisterService<IStagixHooksProvider>(new StagixHooksService());
        // The services registered as null are those that this reduced run does without.
        registry.RegisterService<INetworkTime>(null);
        registry.RegisterService<ICloud>(null);
        registry.RegisterService(new TimeService(new Clock(now)));
        registry.RegisterService<IGatewayService>(connection);
        registry.RegisterService<IFirestoreProvider>(connection);
        registry.RegisterService<IPlayerIdProvider>(connection);
        registry.RegisterService<IFirebaseAuthInitializer>(null);
        registry.RegisterService<ICrashReporter>(null);
        registry.RegisterService<NewPlayer>(null);
        registry.RegisterService<PlayerIdentity>(null);
        registry.RegisterService<IFeaturesConfigProvider>(new TestFeatures(areOn: false));
        registry.RegisterService(new SaveTracker());
        registry.RegisterService<ILocalFileSaveModule>(new LocalFileSaveModule(folder, disk));
        registry.RegisterService<ICloudSaveModule>(new CloudFirestoreSaveModule(folder, disk));
        registry.RegisterService<ISaveGameService>(new SaveGameService());
        // The assignment makes the property and the registry share one instance.
        registry.RegisterService<IGameStateService>(Saves = new());
        registry.RegisterService(Wallet);
        registry.RegisterService<INewUserWallet>(Wallet);
        registry.RegisterService(Progress);
        // Registered under the runtime type, because the type argument would otherwise be inferred
        // as IService.
        foreach (var service in extraServices) registry.RegisterService(service.GetType(), service);
        // The timeout is read here, so a test has to change ProviderTimeout before it creates the
        // machine.
        var initializer = new GameStateServiceInitializer(ProviderTimeout);
        registry.RegisterService(initializer);
        // Must follow all registrations, since the services get their dependencies from what the
        // registry holds.
        registry.ResolveServiceDependencies(null);
        _host.Run(() => Task.WhenAll(registry.GetService<IStagixHooksProvider>()!.Initialize(), initializer.Initialize()));
        Settle();
    }

    public HeadlessHost Host => _host;
    public GameStateService Saves { get; }
    /// <summary>
    /// Initialized before the constructor's body runs, which registers this instance.
    /// </summary>
    public TestWallet Wallet { get; } = new();
    public ProgressDataProvider Progress { get; } = new();

    /// <summary>The player's gems and completed tutorials, such as "5 a,b".</summary>
    public string State => $"{Wallet.Gems} {string.Join(',', Progress.GetCompletedBoardRuleTutorials())}".Trim();

    public void Step() => _host.Step();

    /// <summary>Waits until all saves and uploads have finished.</summary>
    public void Settle() => _host.Run(Saves.SaveGameState);

    /// <summary>Sets the player's gems and completes a tutorial.</summary>
    public void Play(int gems, string tutorial)
    {
        // Neither line waits for a save. Call Settle or Dispose before checking the disk or the
        // cloud.
        Wallet.Gems = gems;
        Progress.PlayerCompletedABoardRuleTutorial(tutorial);
    }

    /// <summary>Quits the game as a player would.</summary>
    public void Dispose() => _host.Dispose();

    /// <summary>
    /// Stands still for the whole run, at the given number of seconds after the start of 2030.
    /// </summary>
    private sealed class Clock(int now) : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => new DateTimeOffset(2030, 1, 1, 0, 0, 0, TimeSpan.Zero).AddSeconds(now);
    }
}
