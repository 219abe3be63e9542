using Stagix;
using Varnolo.Core.Services;

namespace Varnolo.Tests.Core;

public class ServicesTests
{
    private const int SceneIndex = 2;

    private sealed class Knock : Signal;

    private sealed class GlobalServices : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry) =>
            serviceRegistry.RegisterService<ISignalService>(new SignalService());
    }

    /// <summary>Counts knocks for as long as its scene lives.</summary>
    private sealed class Door() : BaseService(autoInitialize: true), IDisposable
    {
        public static readonly List<Door> Built = [];

        private ISignalService _signals = null!;
        private IDisposable? _subscription;

        public int Knocks { get; private set; }

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _signals);

        protected override Task OnInitialize()
        {
            Built.Add(this);
            _subscription = _signals.Listen<Knock>(_ => Knocks++);
            return Task.CompletedTask;
        }

        public void Dispose() => _subscription?.Dispose();
    }

    private sealed class SceneServices : ServicesConfiguration
    {
        protected override void ConfigureServices(IServiceRegistry serviceRegistry) => serviceRegistry.RegisterService(new Door());
    }

    private sealed class Starter : ServicesConfigurationBootstrapper<GlobalServices>
    {
        public void Start() => Initialize().Wait();

        protected override void RegisterSceneScopedServiceConfigurations() => RegisterSceneScopedServicesConfiguration<SceneServices>(SceneIndex);
    }

    private sealed class Visitor : StageletServiceReceiver
    {
        private ISignalService _signals = null!;

        public Door Door { get; private set; } = null!;

        public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
        {
            dependencyResolver.Inject(out _signals);
            Door = dependencyResolver.GetDependency<Door>();
        }

        protected override void Start() => _signals.Emit(new Knock());
    }

    [Fact]
    public void A_scene_has_its_services_from_its_loading_to_its_end()
    {
        Door.Built.Clear();
        using var host = new HeadlessHost();
        using var starter = new Starter();
        host.Stage.Scenes.Register(SceneIndex, "House", () => [new("Visitor") { new Visitor() }]);
        starter.Start();
        for (var visit = 1; visit <= 2; visit++)
        {
            host.Stage.Scenes.Load(SceneIndex);
            host.Step(2);
            var visitor = host.Stage.Scenes.FindFirst<Visitor>()!;
            Assert.Equal(visit, Door.Built.Count);
            Assert.Same(Door.Built[^1], visitor.Door);
            Assert.All(Door.Built, door => Assert.Equal(1, door.Knocks));
            host.Stage.Scenes.Unload(visitor.Node.Scene!);
            host.Step();
        }
    }
}
