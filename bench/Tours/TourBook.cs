using System.Collections;
using System.Diagnostics;
using Stagix;
using Varnolo.App;
using Varnolo.Debug;
using Varnolo.Debug.Visits;
using Varnolo.Languages;
using Varnolo.Online;

namespace Bench.Tours;

/// <summary>Records and replays the tours: scripted sessions that must always work in the game.</summary>
static class TourBook
{
    private const double MaxTourSeconds = 300;

    private static readonly (string Name, string Cheats, Func<Guide, IEnumerator> Way)[] Tours =
    [
        ("first steps", "", FirstSteps),
        ("there and back", "level 20, boosts 3", ThereAndBack),
        ("shopping", "level 22, gems 400", Shopping),
    ];

    /// <summary>The folder of the recorded tours. Works from any folder of the repository.</summary>
    public static string Folder
    {
        get
        {
            var folder = Environment.CurrentDirectory;
            while (!File.Exists(Path.Combine(folder, "Varnolo.slnx")))
                folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("There is no Varnolo.slnx in this folder or above it");
            return Path.Combine(folder, "tests", "Tours");
        }
    }

    /// <summary>Plays all tours this many times, and returns the number of failures.</summary>
    public static int Play(string folder, int times)
    {
        var failures = 0;
        var since = Stopwatch.GetTimestamp();
        for (var round = 1; round <= times; round++)
        {
            foreach (var name in new TestSequenceCollection(folder).Names)
            {
                var begun = Stopwatch.GetTimestamp();
                var result = Replay.Run(TestSequence.Load(Path.Combine(folder, name)));
                if (!result.IsGood) failures++;
                var outcome = result.IsGood ? "all as recorded" : $"{result.Failure}\n{result.Picture}";
                Console.WriteLine($"{round} {name}: {outcome} ({result.Frames} frames, {Stopwatch.GetElapsedTime(begun).TotalSeconds:F1} s)");
            }
        }
        Console.WriteLine($"{failures} failures in {times} rounds, {Stopwatch.GetElapsedTime(since).TotalSeconds:F1} s");
        return failures;
    }

    /// <summary>Records the tours again, in a window like the players'. Returns the number of failures.</summary>
    /// <param name="isTrial">Only checks whether the guide can complete the tours, quickly and without a window.</param>
    public static int Record(string folder, string[] names, bool isTrial = false) =>
        Tours.Where(tour => names.Length == 0 || names.Contains(tour.Name))
            .Count(tour => !Record(Path.Combine(folder, tour.Name), tour.Cheats, new(tour.Way), isTrial));

    private static bool Record(string path, string cheats, Guide guide, bool isTrial)
    {
        var dataFolder = Directory.CreateTempSubdirectory("tour").FullName;
        using var log = Log.AddSink(new ErrorLines());
        var tools = new TesterTools();
        tools.TakeOption("--record", path);
        if (cheats != "" && tools.TakeOption("--cheat", cheats) is { } problem) throw new ArgumentException(problem);
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        GameOptions.Current = new(Tools: tools, Language: Locale.English);
        tools.BeginRecording(null);
        if (isTrial)
        {
            using var host = new HeadlessHost(dataFolder: dataFolder);
            host.Stage.Scenes.Show("Game", Game.Build());
            host.Stage.Scenes.Persistent.Add(new Stagenode("Guide") { guide });
            for (; !host.Stage.IsQuitting; host.Step()) Replay.WaitForBackgroundWork();
            if (!guide.IsDone) host.SavePicture(Path.Combine(Path.GetTempPath(), "lost.png"));
        }
        else
        {
            using var host = new WindowHost("Varnolo", "varnolo", dataFolder, static stage => stage.Scenes.Show("Game", Game.Build()));
            host.Stage.MainThread.Post(() => host.Stage.Scenes.Persistent.Add(new Stagenode("Guide") { guide }));
            host.Run(MaxTourSeconds);
        }
        Directory.Delete(dataFolder, recursive: true);
        Console.WriteLine($"{Path.GetFileName(path)}: {(guide.IsDone ? "recorded" : "FAILED: the guide didn't reach the end")}");
        return guide.IsDone;
    }

    private sealed class ErrorLines : ILogSink
    {
        public void Write(LogLevel level, string message, Exception? exception)
        {
            if (level >= LogLevel.Error) Console.WriteLine($"{message} {exception?.Message}");
        }
    }

    /// <summary>The first launch: consent, the first level played normally, and the beginning of the second.</summary>
    private static IEnumerator FirstSteps(Guide guide)
    {
        yield return guide.PressUntil(() => OwnMoves.IsPossible, "ACCEPT", "Accept", "AGREE", "OK", "PLAY");
        yield return guide.Play();
        yield return guide.PressUntil(() => OwnMoves.IsPossible && OwnMoves.Count == 0, "TRY IT!", "CONTINUE", "NEXT", "PLAY");
    }

    /// <summary>A match with a boost, the way back to the map, the chest after a boss, and the friends page that it unlocks.</summary>
    private static IEnumerator ThereAndBack(Guide guide)
    {
        yield return ChooseFace(guide);
        yield return guide.PressUntil(() => guide.IsOn("Inventory"), "Close", "GOT IT", "OK", "BOOSTS");
        yield return guide.Press("Swap");
        yield return guide.Press("SideButton");
        yield return guide.Press("SideButton");
        yield return guide.Press("MAP");
        yield return guide.Press("PLAY");
        yield return guide.Press("Main");
        yield return guide.Play(1);
        yield return guide.Use("SWAP");
        yield return guide.Play(1);
        while (!guide.IsOn("GameOver")) yield return guide.Cheat("win");
        yield return guide.LeaveVictory();
        yield return guide.Press("OPEN");
        yield return guide.WatchChest();
        yield return guide.PressUntil(() => guide.IsOn("PwFHome"), "GOT IT", "PLAY");
        yield return guide.Press("MAP");
        yield return guide.PressUntil(() => guide.IsOn("Saga PreMatch"), "GOT IT", "OK", "PLAY");
        yield return guide.PressUntil(() => OwnMoves.IsPossible, "GOT IT", "OK", "Main");
    }

    /// <summary>Buys gems for money, cancels a purchase, buys a chest for gems, and equips another board.</summary>
    private static IEnumerator Shopping(Guide guide)
    {
        yield return ChooseFace(guide);
        yield return guide.PressUntil(() => guide.IsOn("Store"), "Close", "GOT IT", "OK", "SHOP");
        yield return guide.Press("$2.99");
        yield return guide.Press("Main");
        yield return guide.Press("CONTINUE");
        yield return guide.Press("$4.99");
        yield return guide.Press("Close");
        yield return guide.Press("500");
        yield return guide.WatchChest();
        yield return guide.Press("STYLE");
        yield return guide.Press("BOARDS");
        yield return guide.Press("Night marble");
        yield return guide.Press("EQUIP");
        yield return guide.Until(() => guide.Shows("EQUIPPED"), "the new board");
    }

    /// <summary>Waits until the map asks the player to choose a face, and chooses one. Continuing immediately would sometimes miss the question.</summary>
    private static IEnumerator ChooseFace(Guide guide)
    {
        yield return guide.Press("Starting face");
        yield return guide.Press("THIS IS ME");
    }
}
