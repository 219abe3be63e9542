/*
 * Plays three reward animations, each in a host of its own, and prints the median and longest
 * frame time for successive stretches of each. The chest is divided into named moments of
 * different lengths, while the victory screen and the piggy bank are divided into half seconds.
 * The stretches follow each other without a gap, so the frame counts alone decide which part of an
 * animation a printed line describes.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Parts;
using Varnolo.Ui.Results;
using Varnolo.Ui.Results.Chests;
using Varnolo.Ui.Store;

namespace Bench;

/// <summary>
/// Measures frame times at full size, rendered on the CPU, while a chest is
/// opened, a level is won and the piggy bank is broken: <c>dotnet Bench.dll chest</c>.
/// </summary>
static class ChestBench
{
    /// <summary>
    /// Frame counts in playing order, 337 in all. Each moment begins where the one before ends, so
    /// "cards" starts after 25 + 48 + 24 = 97 frames, and changing a count shifts all later
    /// moments.
    /// </summary>
    private static readonly (string Moment, int Frames)[] Moments = [("appears", 25), ("shakes", 48), ("bursts", 24), ("cards", 180), ("idle", 60)];

    public static void Run()
    {
        OpenChest();
        WinLevel();
        BreakPiggyBank();
    }

    private static void WinLevel()
    {
        using var painted = new PaintedHost(1080, 1920);
        var view = new VictoryPvE();
        painted.Host.Stage.Scenes.Show("Screen", [GameOverMenu.BuildEvening(), view.BuildScreen(), new("Menu") { new Menu(view) }]);
        painted.Frames(10);
        // The ten frames above keep the building of the screen out of the figures. The view must
        // be entered before it plays, and it gets its results only in the callback of Play.
        painted.Host.Stage.MainThread.Post(() =>
        {
            view.EnterState();
            view.Play(() => view.Show(
                new PvEResultsData(IsWinner: true, Level: 24, Rank.Three, HasPreviouslyCompleted: false),
                new NodeCharacterProfile { CharacterId = "Mira" },
                gems: 5,
                hasStars: true,
                new FinalScore(Player: 31, Opponent: 18, OpponentName: CombinedText.Untranslated("Mira"))));
        });
        PrintHalfSeconds("victory", painted);
    }

    private static void BreakPiggyBank()
    {
        using var painted = new PaintedHost(1080, 1920);
        painted.Host.Stage.Scenes.Show("Screen", [GameOverMenu.BuildEvening(), new PiggyBankBreakPopup(100, static () => { }).Build()]);
        // No frames run before this, so the first half second also includes the first frames of
        // the new scene.
        PrintHalfSeconds("piggy bank", painted);
    }

    /// <summary>
    /// Runs six groups of 30 frames, three seconds at 60 per second. The printed time is the start
    /// of a group: the fourth is labelled 1.5 s.
    /// </summary>
    private static void PrintHalfSeconds(string label, PaintedHost painted)
    {
        for (var i = 0; i < 6; i++)
        {
            var frames = painted.Frames(30).Order().ToArray();
            Console.WriteLine($"{label} {i * .5:F1} s: median {frames[frames.Length / 2]:F1} ms, longest {frames[^1]:F1} ms");
        }
    }

    /// <summary>
    /// Drives the view from inside the scene, so that the victory screen advances with the frames
    /// being measured.
    /// </summary>
    private sealed class Menu(ResultsView view) : Stagelet
    {
        protected override void Update() => view.UpdateState();
    }

    private static void OpenChest()
    {
        using var painted = new PaintedHost(1080, 1920);
        var host = painted.Host;
        var show = new ChestShow();
        host.Stage.Scenes.Show("Screen", [show.Build()]);
        painted.Frames(10);
        PrizeFace[] prizes =
        [
            new(new(GemArt.Gem, Phrases.NumberPlus(30)), Phrases.PrizeGems.ToUpper(), RarityLook.Common),
            new(new(TreasureArt.EndlessHeart, Phrases.TimeMinutes(15)), Phrases.PrizeFreeLives.ToUpper(), RarityLook.Epic),
            new(new(BoostArt.Swap, Phrases.NumberTimes(3)), Phrases.BoostSwap.ToUpper(), RarityLook.Uncommon),
        ];
        host.Stage.MainThread.Post(() => show.Play(
            [new(ChestGraphicsCollection.GetChestGraphics("boss"), ChestGraphicsCollection.GetBackground("ember"), prizes)],
            null,
            static () => { },
            static () => { }));
        foreach (var (moment, count) in Moments)
        {
            // Continues from the frame where the previous moment stopped. Sorting puts the median
            // in the middle and the longest time at the end.
            var frames = painted.Frames(count).Order().ToArray();
            Console.WriteLine($"{moment,-7} median {frames[frames.Length / 2]:F1} ms, longest {frames[^1]:F1} ms");
        }
    }
}
