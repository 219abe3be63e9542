using System.Diagnostics;
using Stagix;
using Varnolo.App;
using Varnolo.Debug;
using Varnolo.Debug.Cheats;
using Varnolo.Debug.Diagnostics;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Session;
using Varnolo.Online;
using Varnolo.Players;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Store;

namespace Bench;

/// <summary>
/// Presses random buttons throughout the game, beginning with the first start, and sometimes resizes the window.
/// Prints every error and every dead end. The same seed gives the same presses.
/// </summary>
static class SoakBench
{
    private const int MaxFramesBetweenPresses = 40, PressesPerResize = 10, PressesPerWin = 150;

    private static readonly (int Width, int Height)[] WindowSizes = [(1280, 720), (540, 960), (1300, 1080), (2560, 1080)];

    private static readonly int[] Levels = [1, 4, 7, 9, 12, 20, 22, 32, 60, 250];

    private static readonly TimeSpan DeadEndTimeout = TimeSpan.FromSeconds(20);

    /// <summary>Returns the number of errors and dead ends.</summary>
    public static int Run(int presses, int seed)
    {
        Console.WriteLine($"Seed {seed}");
        var random = new Random(seed);
        var faults = new Faults(8);
        var folder = Directory.CreateTempSubdirectory("soak").FullName;
        using var log = Log.AddSink(faults);
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        GameOptions.Current = new(Tools: new TesterTools());
        using (var host = new HeadlessHost(1280, 720, folder))
        {
            host.Stage.Scenes.Show("Game", Game.Build());
            var buttons = new List<Stagenode>();
            var lastPress = Stopwatch.GetTimestamp();
            var pressed = 0;
            while (pressed < presses)
            {
                host.Step(random.Next(1, MaxFramesBetweenPresses));
                SimpleSoaker.ScanForOnScreenButtons(host.Stage, buttons);
                if (buttons.Count == 0)
                {
                    // Wait, because a bot is thinking or something is being saved. Both take real time.
                    Thread.Sleep(1);
                    if (host.Stage.Scenes.FindFirst<PaymentPendingPopup>() is { } pending) pending.Timeout = TimeSpan.Zero;
                    if (Stopwatch.GetElapsedTime(lastPress) < DeadEndTimeout) continue;
                    host.SavePicture(Path.Combine(Path.GetTempPath(), $"soak-{seed}-{pressed}.png"));
                    faults.Report($"DEAD END after {pressed} presses, at {Describe()}");
                    break;
                }
                var button = buttons[random.Next(buttons.Count)];
                faults.AddStep($"{button.Parent?.Name}/{button.Name}");
                host.Tap(button);
                if (random.Next(PressesPerResize) == 0)
                {
                    var (width, height) = WindowSizes[random.Next(WindowSizes.Length)];
                    host.Stage.View.Resize(width, height);
                }
                lastPress = Stopwatch.GetTimestamp();
                pressed++;
                // Win a match now and then, because random presses alone would never get far.
                var isPlaying = GameServices.Find<IBoardGameService>() is { IsMatchRunning: true };
                if (pressed % PressesPerWin == 0 && isPlaying) host.Run(static () => CheatBook.Call("win"));

                // Continue at another level after a tenth of the presses, because each part of the map has different screens.
                if (pressed % (presses / Levels.Length) != 0) continue;
                Console.WriteLine($"{pressed} presses: {Describe()}");
                if (pressed == presses) break;
                var nextLevel = Levels[pressed * Levels.Length / presses];
                host.Run(() => CheatBook.Call($"level {nextLevel}, gems 2000, boosts 3, lives 5"));
            }
        }
        Directory.Delete(folder, recursive: true);
        Console.WriteLine($"{faults.Count} errors and dead ends");
        return faults.Count;
    }

    private static string Describe()
    {
        var ui = GameServices.Find<UIService>();
        return $"level {GameServices.Find<PlayerState>()?.NextLevel}, {ui?.CurrentMenu}, popup {ui?.CurrentPopup}";
    }
}
