using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tests.Core;

/// <summary>Uses a house as the example: visitors ring the bell, and the door receives the signal.</summary>
public class ServicesTests
{
    private const int SceneIndex = 2;

    private sealed class Knock : Signal;

    private sealed class GlobalServices : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry) =>
            serviceRegistry.RegisterService<ISignalService>(new SignalService());
    }

    private sealed class Bell() : BaseService(autoInitialize: false)
    {
        private ISignalService _signals = null!;

        public void Ring() => _signals.Emit(new Knock());

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _signals);

        protected override Task OnInitialize() => Task.CompletedTask;
    }

    /// <summary>Counts knocks until its scene ends.</summary>
    private sealed class Door() : BaseService(autoInitialize: true), IDisposable
    {
        private ISignalService _signals = null!;

        /// <summary>The task that every door awaits while it initialises.</summary>
        public static Task Key { get; set; } = Task.CompletedTask;

        public int Knocks { get; private set; }

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _signals);

        protected override Task OnInitialize()
        {
            Own(_signals.Listen<Knock>(_ => Knocks++));
            return Key;
        }
    }

    private sealed class SceneServices : ServicesConfiguration
    {
        public static List<Door> Opened { get; } = [];

        protected override void ConfigureServices(IServiceRegistry serviceRegistry)
        {
            serviceRegistry.RegisterService(new Bell());
            serviceRegistry.RegisterService(new Door());
        }

        protected override void OnInitialized(IServiceRegistry serviceRegistry) => Opened.Add(serviceRegistry.GetService<Door>()!);
    }

    private sealed class Starter : ServicesConfigurationBootstrapper<GlobalServices>
    {
        public Starter()
        {
            Door.Key = Task.CompletedTask;
            _ = SceneServices.Opened.RemoveAll(static _ => true);
            Stage.Current.Scenes.Register(SceneIndex, "House", () => [new("Visitor") { new Visitor() }]);
            Initialize().Wait();
        }

        protected override void RegisterSceneScopedServiceConfigurations() => RegisterSceneScopedServicesConfiguration<SceneServices>(SceneIndex);
    }

    private sealed class Visitor : StageletServiceReceiver
    {
        public int TimesReceived { get; private set; }
        public Bell Bell { get; private set; } = null!;
        public Door Door { get; private set; } = null!;

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
        {
            TimesReceived++;
            Bell = dependencyResolver.GetDependency<Bell>();
            Door = dependencyResolver.GetDependency<Door>();
        }

        protected override void Start() => Bell.Ring();
    }

    private static Visitor Enter(HeadlessHost host)
    {
        host.Stage.Scenes.Load(SceneIndex);
        host.Step(2);
        return host.Stage.Scenes.FindFirst<Visitor>()!;
    }

    private static void Leave(HeadlessHost host)
    {
        host.Stage.Scenes.Unload(host.Stage.Scenes.Find(SceneIndex)!);
        host.Step();
    }

    [Fact]
    public void Each_loaded_scene_gets_its_own_services()
    {
        using var log = new ErrorLog();
        using var host = new HeadlessHost();
        using var starter = new Starter();

        var first = Enter(host);
        Assert.Equal([first.Door], SceneServices.Opened);
        Assert.Equal(1, first.Door.Knocks);

        var late = new Visitor();
        first.Node.Add(late);
        Assert.Same(first.Door, late.Door);

        Leave(host);
        var second = Enter(host);
        Assert.Equal([first.Door, second.Door], SceneServices.Opened);
        Assert.Equal((1, 1), (first.TimesReceived, late.TimesReceived));
        Assert.Equal((2, 1), (first.Door.Knocks, second.Door.Knocks));
        Assert.Empty(log.Errors);
    }

    private sealed class Host : StageletServiceReceiver
    {
        public Visitor Guest { get; } = new();

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => Node.Add(new Stagenode("Guest") { Guest });
    }

    [Fact]
    public void Receivers_added_before_or_during_injection_get_services_too()
    {
        using var log = new ErrorLog();
        using var host = new HeadlessHost();
        using var starter = new Starter();
        var inviting = new Host();
        var early = new Visitor();
        var room = new Stagenode("Room") { inviting, new Stagenode("Early") { early } };
        Assert.Throws<ArgumentOutOfRangeException>(early.RegisterServiceReceiver);
        host.Stage.Scenes.Loaded += scene => Assert.Equal(SceneIndex, scene.BuildIndex);
        host.Stage.Scenes.Load(SceneIndex).Scene.Add(room);
        host.Step(2);
        Assert.Equal((1, 1), (inviting.Guest.TimesReceived, early.TimesReceived));
        Assert.Empty(log.Errors);
    }

    private sealed class Twin() : BaseService(autoInitialize: false)
    {
        public Twin Other { get; set; } = null!;
        public int Starts { get; private set; }
        public Task? Seen { get; private set; }

        protected override Task OnInitialize()
        {
            Starts++;
            Seen = Other.Initialize();
            return Task.CompletedTask;
        }
    }

    [Fact]
    public async Task Services_that_initialise_each_other_start_only_once()
    {
        var one = new Twin();
        var two = new Twin();
        one.Other = two;
        two.Other = one;
        await one.Initialize();
        await two.Seen!.WaitAsync(TimeSpan.FromMinutes(1), TestContext.Current.CancellationToken);
        Assert.Equal((1, 1), (one.Starts, two.Starts));
    }

    private sealed class Ghost(string reason) : BaseService(autoInitialize: true)
    {
        protected override Task OnInitialize() => throw new InvalidOperationException(reason);
    }

    [Fact]
    public async Task Every_failed_service_is_reported_with_its_name_and_scene()
    {
        var scene = new Configuration(registry =>
        {
            registry.RegisterService(new Ghost("cold"));
            registry.RegisterService<IService>(new Ghost("dark"));
        });
        scene.ConfigureServicesAndDependencies(null);
        var failure = await Assert.ThrowsAsync<AggregateException>(() => scene.Initialize("the cellar"));
        Assert.Equal(["cold", "dark"], failure.InnerExceptions.Select(static inner => inner.InnerException!.Message));
        Assert.All(failure.InnerExceptions, static inner => Assert.Equal("[Ghost] failed to initialise in the cellar", inner.Message));
    }

    [Fact]
    public void A_closed_scene_is_not_notified_when_its_services_are_ready()
    {
        using var host = new HeadlessHost();
        using var starter = new Starter();
        var key = new TaskCompletionSource();
        Door.Key = key.Task;
        Enter(host);
        Leave(host);
        Door.Key = Task.CompletedTask;
        var second = Enter(host);
        key.SetResult();
        host.Step(2);
        Assert.Equal([second.Door], SceneServices.Opened);
    }

    [Fact]
    public void Closing_the_application_disposes_the_services_of_open_scenes()
    {
        using var host = new HeadlessHost();
        Visitor visitor;
        using (new Starter()) visitor = Enter(host);
        visitor.Bell.Ring();
        Assert.Equal(1, visitor.Door.Knocks);
    }

    [Fact]
    public async Task An_inherited_service_replaces_a_local_one_which_is_still_disposed()
    {
        var signals = new SignalService();
        var own = new Door();
        var inherited = new Door();
        var application = new Configuration(registry =>
        {
            registry.RegisterService<ISignalService>(signals);
            registry.RegisterService(inherited);
        });
        var scene = new Configuration(registry => registry.RegisterService(own));
        application.ConfigureServicesAndDependencies(null);
        scene.ConfigureServicesAndDependencies(application.Registry);
        Assert.Same(inherited, scene.Registry.GetService<Door>());

        await Task.WhenAll(own.Initialize(), inherited.Initialize());
        scene.Clear();
        signals.Emit(new Knock());
        Assert.Equal((0, 1), (own.Knocks, inherited.Knocks));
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
        registry.RegisterService<IStagixHooksProvider>(null);
        Assert.Null(registry.Resolver.GetDependency<IStagixHooksProvider>());
        Assert.Contains(
            $"registered by another type {typeof(ISignalService).FullName}!",
            Assert.Throws<ArgumentException>(() => registry.Resolver.GetDependency<SignalService>()).Message);
        Assert.Contains("is not a registered dependency!", Assert.Throws<ArgumentException>(() => registry.Resolver.GetDependency<Bell>()).Message);

        registry.ResolveServiceDependencies(null);
        Assert.Throws<InvalidOperationException>(() => registry.RegisterService(new Bell()));
    }
}
