using Varnolo.Core.Services;

namespace Varnolo.App.Startup;

/// <summary>The services of the startup. They're created again each time the game restarts.</summary>
internal sealed class LoadingSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry) => serviceRegistry.RegisterService(new LoaderService());
}
