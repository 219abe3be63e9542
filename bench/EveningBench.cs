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
/// Plays an evening with the whole game in a large window, painted by the processor. Prints the longest frames of each part, how long
/// garbage collections stop all threads, and the memory in use. The guide uses cheats, so this needs a build with the testers' tools.
/// </summary>
static class EveningBench
{
    private const int Width = 961, Height = 1710, LongestMoment = 3600;
    private const string Beginning = "level 20, gems 3000, boosts 5, lives 5, event streak, event race";

    private static readonly List<double> Frames = [], Stalls = [];
    private static string _moment = "";

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("evening").FullName;
        var tools = new TesterTools();
        tools.TakeOption("--cheat", Beginning);
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        GameOptions.Current = new(Tools: tools, Language: Locale.English);
        var guide = new Guide(Evening);
        using (var painted = new PaintedHost(Width, Height, folder))
        {
            var stage = painted.Host.Stage;
            LoadingScreen.Prepare();
            // The player sees no frames before this.
            Begin("first picture");
            stage.Scenes.Show("Game", Game.Build());
            stage.PaintAhead();
            stage.Scenes.Persistent.Add(new Stagenode("Guide") { guide });
            Watch();
            Begin("launch");
            while (!stage.IsQuitting && Frames.Count < LongestMoment) Watch();
            Begin("");

            void Watch()
            {
                var stood = GC.GetTotalPauseDuration();
                Frames.Add(painted.Frame() - guide.TakeSearchTime());
                Stalls.Add((GC.GetTotalPauseDuration() - stood).TotalMilliseconds);
            }
        }
        Directory.Delete(folder, recursive: true);
        if (!guide.IsDone) Console.WriteLine("THE GUIDE HAS LOST ITS WAY");
    }

    /// <summary>Prints the results of the current part and begins the next one.</summary>
    private static void Begin(string moment)
    {
        if (Frames.Count > 0)
        {
            var busy = Frames.Average() / HeadlessHost.FrameTime / 10;
            var slow = Frames.Count(static ms => ms > 16);
            var longest = string.Join(' ', Frames.OrderDescending().Take(5).Select(static ms => $"{ms:F0}"));
            var megabytes = Process.GetCurrentProcess().WorkingSet64 >> 20;
            Console.WriteLine(
                $"{_moment,-15} {busy,3:F0} % of a core, {slow,2} of {Frames.Count,4} frames above 16 ms, longest {longest}; "
                + $"garbage collections stop all threads for up to {Stalls.Max():F0} ms; {megabytes} MB");
        }
        Frames.Clear();
        Stalls.Clear();
        _moment = moment;
    }

    private static IEnumerator Evening(Guide guide)
    {
        yield return guide.Press("Starting face");
        yield return guide.Press("THIS IS ME");
        yield return guide.PressUntil(() => guide.IsOn("Store"), "Close", "GOT IT", "OK", "SHOP");
        foreach (var time in new[] { "first", "again" })
        {
            foreach (var place in new[] { "STYLE", "BOOSTS", "DUEL", "FRIENDS", "MAP", "SHOP" })
            {
                Begin($"{place}, {time}");
                yield return guide.Press(place);
                yield return Wait.Seconds(2);
            }
        }
        yield return guide.Press("MAP");
        // Wait until the map's PLAY button has stopped pulsing.
        yield return Wait.Seconds(10);
        Begin("map at rest");
        yield return Wait.Seconds(15);
        Begin("before a match");
        yield return guide.Press("PLAY");
        yield return Wait.Seconds(1);
        Begin("match starts");
        yield return guide.Press("Main");
        yield return guide.Until(() => OwnMoves.IsPossible, "own move");
        Begin("match");
        yield return guide.Play(1);
        Begin("boost");
        yield return guide.Use("SWAP");
        yield return guide.Play(1);
        Begin("victory");
        while (!guide.IsOn("GameOver")) yield return guide.Cheat("win");
        yield return Wait.Seconds(5);
        Begin("home");
        yield return guide.PressUntil(() => guide.IsOn("Saga"), "SideButton", "MainButton", "Main");
        yield return Wait.Seconds(3);
        Begin("chest");
        yield return guide.Press("OPEN");
        yield return guide.WatchChest();
    }
}
