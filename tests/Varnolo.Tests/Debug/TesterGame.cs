/*
 * Starts the game as a tester would get it and returns only once the menus are there, so tests can
 * use the services at once. Options, clock and config tables are static and are shared by all
 * games in the process. The constructor therefore sets the options before building the scenes,
 * Dispose puts the shared state back, and two of these games must not exist at the same time.
 */
using Stagix;
using Varnolo.App;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Core.Utilities;
using Varnolo.Debug;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Overlay;
using Varnolo.Ui.Navigation;
using static Gallery.RunningGame;

namespace Varnolo.Tests.Debug;

/// <summary>The complete game with the testers' tools, starting with an empty data folder.</summary>
sealed class TesterGame : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("varnolo").FullName;

    public TesterGame(string cheats = "", GameMenu screen = GameMenu.None)
    {
        Varnolo.Save.GameStateService.CloudTimeout = TimeSpan.FromSeconds(20);
        var tools = new TesterTools();
        // A null result means that the text was understood; otherwise the error fails the test
        // here.
        if (cheats != "") Assert.Null(tools.TakeOption("--cheat", cheats));
        GameOptions.Current = new(screen) { Tools = tools };
        Host = new(dataFolder: _folder);
        Host.Stage.Scenes.Show("Game", Game.Build());
        WaitForMenus();
    }

    public HeadlessHost Host { get; }

    /// <summary>
    /// Inactive nodes are included so that the overlay is also found while closed.
    /// </summary>
    public DebugScreenManager Overlay => Host.Stage.Scenes.FindFirst<DebugScreenManager>(onlyActive: false)!;

    public static T Get<T>() where T : class, IService => GameServices.Find<T>()!;

    public void Cheat(string cheats)
    {
        Host.Run(() => CheatBook.Call(cheats));
        // A cheat may restart the menus. Without these steps, the wait could be satisfied by the
        // old ones.
        Host.Step(3);
        WaitForMenus();
    }

    public void PressShortcut()
    {
        Host.Stage.Input.PressKey(Key.F12, KeyModifiers.Control);
        Host.Step(2);
    }

    public void Dispose()
    {
        // Tables outlive this game, and other tests need the newer board.
        Get<IFeaturesConfigProvider>().Data.FeaturesFlags.Find(static flag => flag.Id == "boardRebuild")!.Enabled = true;
        // The flag above needs the running services, so the host goes after it, and the folder is
        // deleted last, when the game no longer uses its files.
        Host.Dispose();
        GameOptions.Current = new();
        GameClock.Shift = TimeSpan.Zero;
        TestFolder.Delete(_folder);
    }

    private void WaitForMenus() => Host.Await(() => HasMenus(Host));
}
