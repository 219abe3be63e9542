using System.Collections;
using System.Diagnostics;
using Stagix;
using Varnolo.App;
using Varnolo.Debug;
using Varnolo.Debug.Visits;
using Varnolo.Online;

namespace Bench.Tours;

/// <summary>The tours that the game must always let through, and how to play and to record them.</summary>
static class TourBook
{
    private static readonly (string Name, string Cheats, Func<Guide, IEnumerator> Way)[] Tours =
    [
        ("first steps", "", FirstSteps),
    ];

    /// <summary>In the repository, from wherever it is called there.</summary>
    public static string Folder
    {
        get
        {
            var at = AppContext.BaseDirectory;
            while (!File.Exists(Path.Combine(at, "Varnolo.slnx"))) at = Path.GetDirectoryName(at) ?? throw new DirectoryNotFoundException("There is no Varnolo.slnx above this program");
            return Path.Combine(at, "tests", "Tours");
        }
    }

    /// <summary>Plays all tours so many times, and answers how often one of them failed.</summary>
    public static int Play(string folder, int times)
    {
        var (failures, since) = (0, Stopwatch.GetTimestamp());
        for (var round = 1; round <= times; round++)
        {
            foreach (var name in new TestSequenceCollection(folder).Names)
            {
                var begun = Stopwatch.GetTimestamp();
                var result = Replay.Run(TestSequence.Load(Path.Combine(folder, name)));
                if (!result.IsGood) failures++;
                Console.WriteLine($"{round} {name}: {(result.IsGood ? "all as recorded" : $"{result.Failure}\n{result.Picture}")} ({result.Frames} frames, {Stopwatch.GetElapsedTime(begun).TotalSeconds:F1} s)");
            }
        }
        Console.WriteLine($"{failures} failures in {times} rounds, {Stopwatch.GetElapsedTime(since).TotalSeconds:F1} s");
        return failures;
    }

    /// <summary>Records the tours anew, in a window.</summary>
    public static int Record(string folder, string[] names)
    {
        var failures = 0;
        foreach (var (name, cheats, way) in Tours.Where(tour => names.Length == 0 || names.Contains(tour.Name))) failures += Record(Path.Combine(folder, name), cheats, way) ? 0 : 1;
        return failures;
    }

    private static bool Record(string visit, string cheats, Func<Guide, IEnumerator> way)
    {
        var data = Directory.CreateTempSubdirectory("tour").FullName;
        using var log = Log.AddSink(new ErrorLines());
        var tools = new TesterTools();
        tools.TakeOption("--record", visit);
        if (cheats != "") tools.TakeOption("--cheat", cheats);
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        GameOptions.Current = new(Tools: tools, Language: Varnolo.Languages.Locale.English);
        tools.BeginRecording(null, null);
        var guide = new Guide(way);
        using (var host = new WindowHost("Varnolo", "varnolo", data, static stage => stage.Scenes.Show("Game", Game.Build())))
        {
            host.Stage.MainThread.Post(() => host.Stage.Scenes.Persistent.Add(new Stagenode("Guide") { guide }));
            host.Run(300);
        }
        Directory.Delete(data, recursive: true);
        Console.WriteLine($"{Path.GetFileName(visit)}: {(guide.IsDone ? "recorded" : "THE GUIDE HAS LOST HIS WAY")}");
        return guide.IsDone;
    }

    private sealed class ErrorLines : ILogSink
    {
        public void Write(LogLevel level, string message, Exception? exception)
        {
            if (level >= LogLevel.Error) Console.WriteLine($"{message} {exception?.Message}");
        }
    }

    /// <summary>The very first start: consent, the first level by one's own moves, the second begins.</summary>
    private static IEnumerator FirstSteps(Guide guide)
    {
        yield return guide.PressUntil(() => OwnMoves.IsPossible, "ACCEPT", "Accept", "AGREE", "OK", "PLAY");
        yield return guide.Play();
        yield return guide.PressUntil(() => OwnMoves.IsPossible && OwnMoves.Count == 0, "TRY IT!", "CONTINUE", "NEXT", "PLAY");
    }
}
