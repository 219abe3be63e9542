using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Core.Services;
using Varnolo.Tutorial;

namespace Gallery;

/// <summary>Gives the gallery, benchmarks and tests access to the game that runs in this process.</summary>
static class RunningGame
{
    public static ServiceRegistry Services => ServicesConfigurationProvider.Instance.GetServicesConfiguration<GlobalApplicationServices>().Registry;

    public static T Get<T>() where T : class => Services.GetService<T>()!;

    /// <summary>Starts the game without menus, and waits until its services are available and its tables are loaded.</summary>
    public static void StartServices(HeadlessHost host, float withinSeconds = HeadlessHost.Timeout)
    {
        var game = new Game();
        host.Stage.Scenes.Persistent.Add(new Stagenode("Game") { game });
        host.Step();
        host.Run(() => game.Started, withinSeconds);
    }

    /// <summary>Closes the cards that some levels show before the match.</summary>
    public static void CloseCards()
    {
        var cards = Get<TutorialService>();
        cards.PlayPressed();
        cards.GoalDismissed();
    }

    /// <summary>Whether the menus have loaded and the loading screen has gone.</summary>
    public static bool HasMenus(HeadlessHost host) =>
        host.Stage.Scenes.Find(MainScene.BuildIndex) != null && host.Stage.Scenes.Find(LoadingScene.BuildIndex) == null;
}
