/*
 * Takes the running game through one tour of the shop and times 60 frames of each stage. Run
 * prepares the save and the shop's services, then calls the local Measure repeatedly. Each call
 * continues where the previous one left the game, so their order matters: scrolling needs the open
 * shop.
 */
using Stagix;
using Varnolo.Economy.Offers;
using Varnolo.Economy.StandIns;
using Varnolo.Economy.Store;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Store;
using static Gallery.RunningGame;

namespace Bench;

/// <summary>Opens the shop from the map, scrolls through it, and prints the frame times: <c>dotnet Bench.dll shop</c>.</summary>
static class ShopBench
{
    public static void Run()
    {
        using var painted = PaintedHost.OpenMap();
        var host = painted.Host;
        Get<StandInAnswers>().HasTestStore = true;
        Get<SaveGameManager>().MainSagaProgression.NextLevel = 20;
        Get<SaveGameManager>().InterstitialNoAdsData.SavedFirstWatchedInterstitial();
        host.Run(() => Task.WhenAll(Get<IIAPService>().Initialize(), Get<StoreChests>().Initialize(), Get<NoAdsShopOffer>().Initialize()));
        // Drops these frame times, so that work left from the start doesn't count towards the
        // first visit.
        painted.Frames(180);

        Measure("first visit", () => Get<UIService>().GoToMenu(GameMenu.Store), 60);
        Measure("stays", static () => { }, 60);
        Measure("scrolls", () => host.Stage.Scenes.FindFirst<StoreMenu>()!.Node.GetBelow<ScrollView>()!.ScrollTo(default), 60);
        Measure("leaves", () => Get<UIService>().GoToMenu(GameMenu.Saga), 60);
        Measure("next visit", () => Get<UIService>().GoToMenu(GameMenu.Store), 60);

        void Measure(string moment, Action begin, int count)
        {
            host.Stage.MainThread.Post(begin);
            // In ascending order, the median of 60 frames is at index 30 and the longest is last.
            var frames = painted.Frames(count).Order().ToArray();
            Console.WriteLine($"{moment,-12} median {frames[frames.Length / 2]:F1} ms, longest {frames[^1]:F1} ms");
        }
    }
}
