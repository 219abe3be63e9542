/*
 * Runs a scripted evening of the game in a temporary folder and prints a line of measurements for
 * each part. Run sets the options and cheats, shows the game and then draws frame after frame. The
 * guide works through the steps of Evening during these frames, and Evening calls BeginPart to
 * close one part and open the next. The static lists hold only the current part's frames, so
 * BeginPart links the script to the measuring loop.
 */
using System.Collections;
using System.Diagnostics;
using Bench.Tours;
using Stagix;
using Varnolo.App;
using Varnolo.App.Startup;
using Varnolo.Debug;
using Varnolo.Debug.Visits;
using Varnolo.Languages;
using Varnolo.Online;

namespace Bench;

/// <summary>
/// Plays the whole game for an evening in a large window, rendered on the CPU. Prints the longest frames of each part, how long garbage collections stop all
/// threads, and the memory in use. The simulated player uses cheats, so this needs a build with the testers' tools.
/// </summary>
static class EveningBench
{
    private const int Width = 961, Height = 1710, MaxPartFrames = 3600;
    private const string StartCheats = "level 20, gems 3000, boosts 5, lives 5, event streak, event race";

    /// <summary>
    /// Both lists get one entry per frame and are cleared together, so GcPauses isn't empty when
    /// BeginPart takes its maximum.
    /// </summary>
    private static readonly List<double> FrameTimes = [], GcPauses = [];
    private static string _part = "";

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("evening").FullName;
        var tools = new TesterTools();
        tools.TakeOption("--cheat", StartCheats);
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        GameOptions.Current = new(Tools: tools, Language: Locale.English);
        var guide = new Guide(Evening);
        using (var painted = new PaintedHost(Width, Height, folder))
        {
            var stage = painted.Host.Stage;
            LoadingScreen.Prepare();
            // Start measuring here, because the player sees no frames before this.
            BeginPart("first picture");
            stage.Scenes.Show("Game", Game.Build());
            stage.PaintAhead();
            stage.Scenes.Persistent.Add(new Stagenode("Guide") { guide });
            RunFrame();
            // BeginPart empties FrameTimes, so the loop's limit applies to one part, not to the
            // whole evening. If the guide gets stuck, its part grows to 3600 frames, the loop
            // ends, and IsDone shows the failure.
            BeginPart("launch");
            while (!stage.IsQuitting && FrameTimes.Count < MaxPartFrames) RunFrame();
            // Prints the last part, which has no successor in the script to do it.
            BeginPart("");

            void RunFrame()
            {
                // The runtime reports the pauses since the process started, so only the difference
                // belongs to this frame.
                var pausedBefore = GC.GetTotalPauseDuration();
                // The time is added after the frame has run, so a frame in which the guide calls
                // BeginPart already counts towards the new part. The guide's search time is
                // subtracted because it isn't work of the game.
                FrameTimes.Add(painted.Frame() - guide.TakeSearchTime());
                GcPauses.Add((GC.GetTotalPauseDuration() - pausedBefore).TotalMilliseconds);
            }
        }
        Directory.Delete(folder, recursive: true);
        if (!guide.IsDone) Console.WriteLine("FAILED: the guide didn't reach the end of the evening");
    }

    /// <summary>Prints the results of the current part and begins the next one.</summary>
    private static void BeginPart(string part)
    {
        if (FrameTimes.Count > 0)
        {
            // Frame times are in milliseconds and FrameTime is in seconds, so dividing by 10 gives
            // a percentage. With a FrameTime of 1/60 s, an average of 5 ms would give 30 %.
            var busy = FrameTimes.Average() / HeadlessHost.FrameTime / 10;
            var slow = FrameTimes.Count(static ms => ms > 16);
            var longest = string.Join(' ', FrameTimes.OrderDescending().Take(5).Select(static ms => $"{ms:F0}"));
            var megabytes = Process.GetCurrentProcess().WorkingSet64 >> 20;
            Console.WriteLine(
                $"{_part,-15} {busy,3:F0} % of a core, {slow,2} of {FrameTimes.Count,4} frames above 16 ms, longest {longest}; "
                + $"garbage collections stop all threads for up to {GcPauses.Max():F0} ms; {megabytes} MB");
        }
        FrameTimes.Clear();
        GcPauses.Clear();
        _part = part;
    }

    private static IEnumerator Evening(Guide guide)
    {
        yield return guide.Press("Starting face");
        yield return guide.Press("THIS IS ME");
        yield return guide.PressUntil(() => guide.IsOn("Store"), "Close", "GOT IT", "OK", "SHOP");
        // Opens the same pages twice, so that the cost of a first visit can be compared with that
        // of a later one.
        foreach (var visit in new[] { "first", "again" })
        {
            foreach (var page in new[] { "STYLE", "BOOSTS", "DUEL", "FRIENDS", "MAP", "SHOP" })
            {
                BeginPart($"{page}, {visit}");
                yield return guide.Press(page);
                yield return Wait.Seconds(2);
            }
        }
        yield return guide.Press("MAP");
        // Wait until the map's PLAY button has stopped pulsing.
        yield return Wait.Seconds(10);
        BeginPart("map at rest");
        yield return Wait.Seconds(15);
        BeginPart("before a match");
        yield return guide.Press("PLAY");
        yield return Wait.Seconds(1);
        BeginPart("match starts");
        yield return guide.Press("Main");
        // Ends "match starts" only when a move is possible, so the wait for the first turn doesn't
        // count towards "match".
        yield return guide.Until(() => OwnMoves.IsPossible, "the player's turn");
        BeginPart("match");
        yield return guide.Play(1);
        BeginPart("boost");
        yield return guide.Use("SWAP");
        yield return guide.Play(1);
        BeginPart("victory");
        while (!guide.IsOn("GameOver")) yield return guide.Cheat("win");
        yield return Wait.Seconds(5);
        BeginPart("home");
        yield return guide.LeaveVictory();
        yield return Wait.Seconds(3);
        BeginPart("chest");
        yield return guide.Press("OPEN");
        yield return guide.WatchChest();
    }
}
