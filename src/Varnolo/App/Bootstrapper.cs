using Stagix;
using Varnolo.Boards;
using Varnolo.Core.Services;

namespace Varnolo.App;

/// <summary>The first code of the game that runs: builds the global services, and those of each scene when it loads.</summary>
public sealed class Bootstrapper : ServicesConfigurationBootstrapper<GlobalApplicationServices>
{
    public Task Start() => Initialize();

    protected override void RegisterSceneScopedServiceConfigurations()
    {
        Stage.Current.Scenes.Register(BoardScene.BuildIndex, "Board", BoardScene.Build);
        RegisterSceneScopedServicesConfiguration<BoardSceneInitializer>(BoardScene.BuildIndex);
    }
}
