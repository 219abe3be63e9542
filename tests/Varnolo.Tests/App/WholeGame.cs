using Stagix;
using Varnolo.App;
using Varnolo.Config;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Flow;
using Varnolo.Ui.Navigation;
using static Gallery.RunningGame;

namespace Varnolo.Tests.App;

/// <summary>Starts the game as players do, on either board.</summary>
static class WholeGame
{
    public static void SetNewerBoard(bool isOn) => FeaturesConfig.Instance.Data.FeaturesFlags.Find(static flag => flag.Id == "boardRebuild")?.Enabled = isOn;

    /// <summary>Starts the game. Tables outlive a run, so a test that switches off the newer board must switch it on again.</summary>
    public static HeadlessHost Launch(string folder, bool isOlderBoard)
    {
        GameOptions.Current = new(Screen: GameMenu.None);
        var host = new HeadlessHost(dataFolder: folder);
        host.Stage.Scenes.Show("Game", Game.Build());
        host.Await(() =>
        {
            // Change the flag as soon as its table has loaded, before the scenes read it.
            if (isOlderBoard) SetNewerBoard(false);
            return HasMenus(host);
        });
        host.Run(() => Task.WhenAll(Get<GameEvent>().Initialize(), Get<IBoardGameService>().Initialize()));
        return host;
    }
}
