using Stagix;
using Varnolo.App.Startup;
using Varnolo.Avatars;
using Varnolo.Boards;
using Varnolo.Core.Services;
using Varnolo.Tutorial;

namespace Varnolo.App;

/// <summary>All scenes of the game. They're drawn on top of each other: the avatar behind the board, the menus in front.</summary>
internal static class GameScenes
{
    public const int Avatar = 2, Dialogue = 3, Hud = 5;

    internal static void Register(SceneSet scenes)
    {
        scenes.Register(LoadingScene.BuildIndex, "Loading", LoadingScene.Build);
        scenes.Register(MainScene.BuildIndex, "Main", MainScene.Build);
        scenes.Register(Avatar, "Avatar", AvatarLoader.BuildScene);
        scenes.Register(Dialogue, "Dialogue", DialogueScene.Build);
        scenes.Register(BoardScene.BuildIndex, "Board", BoardScene.Build);
        // Empty, because the board's scene contains the displays around the board.
        scenes.Register(Hud, "HUD", static () => []);
    }
}

// Each scene has a class that registers its services when it loads, even if it has none yet.

internal sealed class AvatarSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry) { }
}

internal sealed class DialogueSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry) => TutorialServices.RegisterDialogues(serviceRegistry);
}

internal sealed class HUDSceneInitializer : ServicesConfiguration
{
    protected override void ConfigureServices(IServiceRegistry serviceRegistry) { }
}
