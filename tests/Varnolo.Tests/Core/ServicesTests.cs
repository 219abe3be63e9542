/*
 * Tests how services are registered, injected, initialised and disposed, both for the whole
 * application and per scene. TestBootstrapper sets up the global signal service and links
 * SceneServices to a test scene; loading that scene injects a sender and a counter into
 * TestReceiver, whose Start sends one signal. The signal counts thus show which services are
 * alive. Create the HeadlessHost before the bootstrapper, because its constructor uses
 * Stage.Current. Other tests skip the stage and drive services, a registry or a Configuration
 * directly.
 */
using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tests.Core;

/// <summary>Each test scene has a service that sends a signal, one that counts the signals, and a component that uses both.</summary>
public class ServicesTests
{
    private const int SceneIndex = 2;

    private sealed class TestSignal : Signal;

    /// <summary>
    /// The signal service lives here and not in the scene, so a counter of a closed scene would
    /// still hear later signals if it weren't disposed.
    /// </summary>
    private sealed class GlobalServices : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry) =>
            serviceRegistry.RegisterService<ISignalService>(new SignalService());
    }

    private sealed class SignalSender() : BaseService(autoInitialize: false)
    {
        private ISignalService _signals = null!;

        public void Send() => _signals.Emit(new TestSignal());

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _signals);

        protected override Task OnInitialize() => Task.CompletedTask;
    }

    /// <summary>Counts signals until its scene ends.</summary>
    private sealed class SignalCounter() : BaseService(autoInitialize: true), IDisposable
    {
        private ISignalService _signals = null!;

        /// <summary>The task that every counter awaits while it initialises.</summary>
        public static Task InitializationTask { get; set; } = Task.CompletedTask;

        public int Count { get; private set; }

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _signals);

        /// <summary>
        /// Subscribes before it returns the task, so signals are counted even while initialisation
        /// is still pending. Own ties the subscription to this service, which ends it on disposal.
        /// </summary>
        protected override Task OnInitialize()
        {
            Own(_signals.Listen<TestSignal>(_ => Count++));
            return InitializationTask;
        }
    }

    private sealed class SceneServices : ServicesConfiguration
    {
        /// <summary>
        /// Collects the counter of each scene whose services became ready, in that order. It is
        /// static because the bootstrapper takes this configuration as a type, which leaves the
        /// tests no instance to ask.
        /// </summary>
        public static List<SignalCounter> Initialized { get; } = [];

        protected override void ConfigureServices(IServiceRegistry serviceRegistry)
        {
            serviceRegistry.RegisterService(new SignalSender());
            serviceRegistry.RegisterService(new SignalCounter());
        }

        protected override void OnInitialized(IServiceRegistry serviceRegistry) => Initialized.Add(serviceRegistry.GetService<SignalCounter>()!);
    }

    private sealed class TestBootstrapper : ServicesConfigurationBootstrapper<GlobalServices>
    {
        /// <summary>
        /// Resets the static state that an earlier test may have left, then registers the scene.
        /// Waiting for Initialize makes sure that the global services are ready before a test loads
        /// the scene.
        /// </summary>
        public TestBootstrapper()
        {
            SignalCounter.InitializationTask = Task.CompletedTask;
            SceneServices.Initialized.Clear();
            Stage.Current.Scenes.Register(SceneIndex, "Test", () => [new("Receiver") { new TestReceiver() }]);
            Initialize().Wait();
        }

        protected override void RegisterSceneScopedServiceConfigurations() => RegisterSceneScopedServicesConfiguration<SceneServices>(SceneIndex);
    }

    private sealed class TestReceiver : StageletServiceReceiver
    {
        public int TimesReceived { get; private set; }
        public SignalSender Sender { get; private set; } = null!;
        public SignalCounter Counter { get; private set; } = null!;

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
        {
            // Counts the injections, so that a receiver served twice is noticed.
            TimesReceived++;
            Sender = dependencyResolver.GetDependency<SignalSender>();
            Counter = dependencyResolver.GetDependency<SignalCounter>();
        }

        /// <summary>
        /// Relies on injection having happened before Start; otherwise Sender would still be null.
        /// </summary>
        protected override void Start() => Sender.Send();
    }

    /// <summary>
    /// Steps two frames after loading, so the returned receiver has its services and has already
    /// sent its signal.
    /// </summary>
    private static TestReceiver LoadScene(HeadlessHost host)
    {
        host.Stage.Scenes.Load(SceneIndex);
        host.Step(2);
        return host.Stage.Scenes.FindFirst<TestReceiver>()!;
    }

    private static void UnloadScene(HeadlessHost host)
    {
        host.Stage.Scenes.Unload(host.Stage.Scenes.Find(SceneIndex)!);
        host.Step();
    }

    [Fact]
    public void Each_loaded_scene_gets_its_own_services()
    {
        using var log = new ErrorLog();
        using var host = new HeadlessHost();
        using var bootstrapper = new TestBootstrapper();

        var first = LoadScene(host);
        Assert.Equal([first.Counter], SceneServices.Initialized);
        Assert.Equal(1, first.Counter.Count);

        var added = new TestReceiver();
        // The scene is already running, so the new receiver must get its services at once, without
        // another frame.
        first.Node.Add(added);
        Assert.Same(first.Counter, added.Counter);

        UnloadScene(host);
        var second = LoadScene(host);
        Assert.Equal([first.Counter, second.Counter], SceneServices.Initialized);
        Assert.Equal(1, first.TimesReceived);
        Assert.Equal(1, added.TimesReceived);
        // The first counter has one signal from each of the two receivers in its scene. The signal
        // of the second scene passed through the same global service but no longer reached it.
        Assert.Equal(2, first.Counter.Count);
        Assert.Equal(1, second.Counter.Count);
        Assert.Empty(log.Errors);
    }

    private sealed class SpawningReceiver : StageletServiceReceiver
    {
        public TestReceiver Child { get; } = new();

        /// <summary>
        /// Adds another receiver while injection is under way, so the set of receivers changes in
        /// the middle of the process.
        /// </summary>
        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => Node.Add(new Stagenode("Child") { Child });
    }

    [Fact]
    public void Receivers_added_before_or_during_injection_get_their_services()
    {
        using var log = new ErrorLog();
        using var host = new HeadlessHost();
        using var bootstrapper = new TestBootstrapper();
        var spawner = new SpawningReceiver();
        var existing = new TestReceiver();
        var parent = new Stagenode("Parent") { spawner, new Stagenode("Existing") { existing } };
        // The node isn't in a scene yet, so registering fails. This early attempt must not keep
        // the receiver from being served exactly once later on.
        Assert.Throws<ArgumentOutOfRangeException>(existing.RegisterServiceReceiver);
        host.Stage.Scenes.Loaded += scene => Assert.Equal(SceneIndex, scene.BuildIndex);
        // Adds the nodes after loading but before the first frame, so they are in place when the
        // scene gets its services.
        host.Stage.Scenes.Load(SceneIndex).Scene.Add(parent);
        host.Step(2);
        Assert.Equal(1, spawner.Child.TimesReceived);
        Assert.Equal(1, existing.TimesReceived);
        Assert.Empty(log.Errors);
    }

    private sealed class MutualService() : BaseService(autoInitialize: false)
    {
        public MutualService Peer { get; set; } = null!;
        public int StartCount { get; private set; }
        public Task? PeerTask { get; private set; }

        /// <summary>
        /// Starting one starts two, which calls back into one before its first call has returned.
        /// That second call must not start it again, or the two would recurse without end. The
        /// peer's task is stored and not awaited, since two services awaiting each other would
        /// never finish.
        /// </summary>
        protected override Task OnInitialize()
        {
            StartCount++;
            PeerTask = Peer.Initialize();
            return Task.CompletedTask;
        }
    }

    [Fact]
    public async Task Services_that_initialise_each_other_start_only_once()
    {
        var one = new MutualService();
        var two = new MutualService();
        one.Peer = two;
        two.Peer = one;
        await one.Initialize();
        // This is the task that two received for the half-started one. It has to complete as well;
        // the time limit turns a hang into a failed test.
        await two.PeerTask!.WaitAsync(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken);
        Assert.Equal(1, one.StartCount);
        Assert.Equal(1, two.StartCount);
    }

    private sealed class FailingService(string reason) : BaseService(autoInitialize: true)
    {
        protected override Task OnInitialize() => throw new InvalidOperationException(reason);
    }

    [Fact]
    public async Task Every_failed_service_is_reported_with_its_name_and_scene()
    {
        var scene = new Configuration(registry =>
        {
            registry.RegisterService(new FailingService("first"));
            // Registered under another type than the first, so the registry holds both failing
            // instances.
            registry.RegisterService<IService>(new FailingService("second"));
        });
        scene.ConfigureServicesAndDependencies(null);
        var failure = await Assert.ThrowsAsync<AggregateException>(() => scene.Initialize("the test scene"));
        // The second service is started although the first one throws, and both errors are kept in
        // order of registration, each wrapped in one that names the service and the scene.
        Assert.Equal(["first", "second"], failure.InnerExceptions.Select(static inner => inner.InnerException!.Message));
        Assert.All(failure.InnerExceptions, static inner => Assert.Equal("[FailingService] failed to initialise in the test scene", inner.Message));
    }

    [Fact]
    public void A_closed_scene_is_not_notified_when_its_services_are_ready()
    {
        using var host = new HeadlessHost();
        using var bootstrapper = new TestBootstrapper();
        // Keeps the first scene's counter initialising until SetResult, which comes after that
        // scene has been closed.
        var initialization = new TaskCompletionSource();
        SignalCounter.InitializationTask = initialization.Task;
        LoadScene(host);
        UnloadScene(host);
        // The second scene must not wait for the pending task, so this is replaced before loading
        // it.
        SignalCounter.InitializationTask = Task.CompletedTask;
        var second = LoadScene(host);
        initialization.SetResult();
        host.Step(2);
        Assert.Equal([second.Counter], SceneServices.Initialized);
    }

    [Fact]
    public void Closing_the_application_disposes_the_services_of_open_scenes()
    {
        using var host = new HeadlessHost();
        TestReceiver receiver;
        // The bootstrapper is disposed at the end of this statement while the scene is still open.
        // The count of 1 comes from the receiver's Start; the signal sent afterwards must not be
        // counted.
        using (new TestBootstrapper()) receiver = LoadScene(host);
        receiver.Sender.Send();
        Assert.Equal(1, receiver.Counter.Count);
    }

    [Fact]
    public async Task A_local_service_replaced_by_an_inherited_one_is_still_disposed()
    {
        var signals = new SignalService();
        var local = new SignalCounter();
        var inherited = new SignalCounter();
        var application = new Configuration(registry =>
        {
            registry.RegisterService<ISignalService>(signals);
            registry.RegisterService(inherited);
        });
        var scene = new Configuration(registry => registry.RegisterService(local));
        application.ConfigureServicesAndDependencies(null);
        // The application has to be configured first, because its registry is handed over here.
        // For a type found in both, the inherited service wins over the local one.
        scene.ConfigureServicesAndDependencies(application.Registry);
        Assert.Same(inherited, scene.Registry.GetService<SignalCounter>());

        await Task.WhenAll(local.Initialize(), inherited.Initialize());
        // The registry no longer returns the local counter, yet Clear must still dispose it. The
        // inherited counter belongs to the application and goes on counting.
        scene.Clear();
        signals.Emit(new TestSignal());
        Assert.Equal(0, local.Count);
        Assert.Equal(1, inherited.Count);
    }

    private sealed class Configuration(Action<IServiceRegistry> configure) : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry) => configure(serviceRegistry);
    }

    [Fact]
    public void Missing_services_and_wrong_service_types_cause_different_errors()
    {
        var registry = new ServiceRegistry();
        registry.RegisterService<ISignalService>(new SignalService());
        // A type registered with null counts as known: asking for it gives null, whereas an
        // unregistered type throws.
        registry.RegisterService<IStagixHooksProvider>(null);
        Assert.Null(registry.Resolver.GetDependency<IStagixHooksProvider>());
        // The service was registered by its interface, so asking for its class fails with a
        // message naming the type to ask for.
        Assert.Contains(
            $"registered by another type {typeof(ISignalService).FullName}!",
            Assert.Throws<ArgumentException>(() => registry.Resolver.GetDependency<SignalService>()).Message);
        Assert.Contains("is not a registered dependency!", Assert.Throws<ArgumentException>(() => registry.Resolver.GetDependency<SignalSender>()).Message);

        // Resolving closes the registry; a service added later would miss the injection, so
        // registering throws.
        registry.ResolveServiceDependencies(null);
        Assert.Throws<InvalidOperationException>(() => registry.RegisterService(new SignalSender()));
    }
}
