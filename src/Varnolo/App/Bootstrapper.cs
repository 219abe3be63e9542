using Varnolo.App.Startup;
using Varnolo.Boards;
using Varnolo.Core.Services;

namespace Varnolo.App;

/// <summary>Creates the global services when the game starts, and each scene's services when that scene is loaded.</summary>
internal sealed class Bootstrapper : ServicesConfigurationBootstrapper<GlobalApplicationServices>
{
    /// <summary>Called before any scene is loaded.</summary>
    public Task BoostrapLoading() => Initialize();

    protected override void RegisterSceneScopedServiceConfigurations()
    {
        RegisterSceneScopedServicesConfiguration<LoadingSceneInitializer>(LoadingScene.BuildIndex);
        RegisterSceneScopedServicesConfiguration<MainSceneInitializer>(MainScene.BuildIndex);
        RegisterSceneScopedServicesConfiguration<AvatarSceneInitializer>(GameScenes.Avatar);
        RegisterSceneScopedServicesConfiguration<DialogueSceneInitializer>(GameScenes.Dialogue);
        RegisterSceneScopedServicesConfiguration<BoardSceneInitializer>(BoardScene.BuildIndex);
        RegisterSceneScopedServicesConfiguration<HUDSceneInitializer>(GameScenes.Hud);
    }
}
