using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Core.Services;

namespace Gallery;

/// <summary>The game that runs in this process, for whoever looks at it from outside: the gallery, benches and tests.</summary>
static class RunningGame
{
    public static ServiceRegistry Services => ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry;

    public static T Get<T>() where T : class => Services.GetService<T>()!;

    /// <summary>Starts it without menus: its services stand then, and its tables are loaded.</summary>
    public static void StartServices(HeadlessHost host, float withinSeconds = HeadlessHost.Patience)
    {
        var game = new Game();
        host.Stage.Scenes.Persistent.Add(new Stagenode("Game") { game });
        host.Step();
        host.Run(() => game.Started, withinSeconds);
    }

    /// <summary>Whether the player has come to the menus, and nothing lies over them any more.</summary>
    public static bool HasMenus(HeadlessHost host) => host.Stage.Scenes.Find(MainScene.BuildIndex) != null && host.Stage.Scenes.Find(LoadingScene.BuildIndex) == null;
}
