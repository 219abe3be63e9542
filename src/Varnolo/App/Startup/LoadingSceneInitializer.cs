using Varnolo.Core.Services;

namespace Varnolo.App.Startup;

/// <summary>The services of the start. Each start gets new ones.</summary>
internal sealed class LoadingSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry) => serviceRegistry.RegisterService(new LoaderService());
}
