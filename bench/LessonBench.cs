using System.Diagnostics;
using Stagix;
using Varnolo.App;
using Varnolo.Boards;
using Varnolo.Debug.Visits;
using Varnolo.Online;
using Varnolo.Tutorial;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Widgets;

namespace Bench;

/// <summary>
/// Plays the first three levels like people who have never seen such a game: they follow the pointing hand and the marks, and think for two seconds before each
/// move. Prints how many taps, seconds and words they needed.
/// </summary>
sealed class LessonBench
{
    private const float ThinkSeconds = 2, SecondsAfterTap = .3f;
    private const int Levels = 3, Newcomers = 9;

    private static readonly (string Name, string Goal)[] Milestones =
        [
            ("the hand appears", ""),
            ("first free move", "1 tap, 9 s, 4 words"),
            ("end of level 1", ""),
            ("end of level 2", ""),
            ("end of level 3", "4 taps, 150 s, 30 words"),
        ];

    /// <summary>Nodes whose text isn't counted as read: names and numbers around the board and in the results, and screens rendered in advance.</summary>
    private static readonly string[] IgnoredNodes = ["Header", "Turn", "Target", "Level", "ScoreBoard", "Rehearsal", "First picture", "Loading"];

    private static double? _startupSeconds;

    private readonly HeadlessHost _host;
    private readonly List<(int Taps, double Seconds, int Words)> _results = [];

    /// <summary>All texts read so far. Repeated texts only count once.</summary>
    private readonly List<string> _readTexts = [];

    private double _startTime;
    private int _guidedTaps;

    private LessonBench(HeadlessHost host) => _host = host;

    private static bool IsOver => ScreenState.Now.Screen == $"{GameMenu.GameOver}";

    private GuidingHand? Hand => field ??= _host.Stage.Scenes.FindFirst<InGameTutorialController>()?.Node.GetBelow<GuidingHand>(onlyActive: false);

    public static void Run()
    {
        var newcomers = Enumerable.Range(0, Newcomers).Select(static _ => Play(static newcomer => newcomer.PlayLevels())).ToArray();
        using (var process = GameProcess.Start("lessons", "--start"))
            Console.WriteLine($"program start to the first tap that counts: {process.StandardOutput.ReadToEnd().Trim()} s   goal: 2.5 s");
        Console.WriteLine($"{"",-24}taps seconds words   (medians of {Newcomers} newcomers)");
        for (var i = 0; i < Milestones.Length; i++)
        {
            var (name, goal) = Milestones[i];
            Console.WriteLine(
                $"{name,-24}{Median(static passed => passed.Taps),4} {Median(static passed => passed.Seconds),7:F1} {Median(static passed => passed.Words),5}"
                + (goal == "" ? "   " : $"   goal: {goal}"));

            double Median(Func<(int Taps, double Seconds, int Words), double> value) =>
                newcomers.Select(newcomer => value(newcomer._results[i])).Order().ElementAt(Newcomers / 2);
        }
        Console.WriteLine($"read: {string.Join(" · ", newcomers[0]._readTexts)}");
    }

    /// <summary>Prints only the time from the program's start until a tap first has an effect.</summary>
    public static void PrintStart() => Console.WriteLine($"{Play(static newcomer => newcomer.TapAtOnce())._results[0].Seconds:F1}");

    private static LessonBench Play(Action<LessonBench> play)
    {
        OnlineOptions.Current = new(null, AsksTimeServers: false);
        var folder = Directory.CreateTempSubdirectory("lessons").FullName;
        using var host = new HeadlessHost(dataFolder: folder);
        var newcomer = new LessonBench(host);
        host.Stage.Scenes.Show("Game", Game.Build());
        play(newcomer);
        host.Dispose();
        Directory.Delete(folder, recursive: true);
        return newcomer;
    }

    /// <summary>Runs frames in real time until the game has loaded. The measured time includes the start of the program.</summary>
    private void Load(Func<bool> isReady)
    {
        while (!isReady())
        {
            Thread.Sleep(TimeSpan.FromSeconds(HeadlessHost.FrameTime));
            Step();
        }
        // The program starts only once, so measure the startup with the first newcomer and add it to the others' times too.
        _startupSeconds ??= (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;
        _startTime = _host.Stage.Clock.Time - _startupSeconds.Value;
        RecordMilestone();
    }

    /// <summary>Keeps tapping the pit to play until a tap counts. The game remembers a tap while stones are still falling into the pit.</summary>
    private void TapAtOnce() => Load(() =>
    {
        if (FindAll<SlotAgent>().FirstOrDefault(static slot => slot.SlotIndex == 2) is not { } pit) return false;
        _host.Tap(pit.Node);
        return pit.EarlyTap?.Active == true || OwnMoves.Count > 0;
    });

    private void PlayLevels()
    {
        Load(() => Hand?.Target != null);
        for (var level = 1; level <= Levels;)
        {
            if (_results.Count == 1 && OwnMoves.IsPossible && Hand!.Target == null) RecordMilestone();
            if (FindNextTarget() is not { } target)
            {
                Step();
                continue;
            }
            Wait(ThinkSeconds);
            if (Hand!.Target == target) _guidedTaps++;
            if (IsOver)
            {
                RecordMilestone();
                level++;
            }
            _host.Tap(target);
            Wait(SecondsAfterTap);
        }
    }

    private void RecordMilestone() => _results.Add((_guidedTaps, _host.Stage.Clock.Time - _startTime, _readTexts.Sum(static text => text.Split(' ').Length)));

    /// <summary>
    /// Returns what to tap next: the target of the pointing hand, otherwise a pit (preferably a marked one), or the green button after a match.
    /// </summary>
    private Stagenode? FindNextTarget()
    {
        if (Hand!.Target is { } target) return target;
        if (IsOver) return FindAll<MainButton>().FirstOrDefault()?.Node;
        if (!OwnMoves.IsPossible) return null;
        var pits = FindAll<SlotAgent>().Where(static slot => slot.SlotIndex < 6 && slot.GetAllStoneIds().Count > 0).ToArray();
        return (pits.LastOrDefault(static pit => pit.ExtraMoveHint?.Active == true)
            ?? pits.FirstOrDefault(static pit => pit.CaptureHint?.Active == true)
            ?? pits.LastOrDefault())?.Node;
    }

    private IEnumerable<T> FindAll<T>() where T : class => _host.Stage.Scenes.Roots.SelectMany(static root => root.AllBelow<T>());

    private void Wait(float seconds)
    {
        for (var end = _host.Stage.Clock.Time + seconds; _host.Stage.Clock.Time < end;) Step();
    }

    private void Step()
    {
        _host.Step();
        foreach (var label in FindAll<Label>())
        {
            var text = label.Text.Trim('!').ToUpperInvariant();
            if (text.Any(char.IsLetter) && !_readTexts.Contains(text) && IsRead(label.Node)) _readTexts.Add(text);
        }
    }

    /// <summary>Whether the label is visible, and is neither on a button nor part of the score.</summary>
    private static bool IsRead(Stagenode? node)
    {
        for (; node != null; node = node.Parent)
            if (IgnoredNodes.Contains(node.Name)
                    || node.Get<Button>() != null
                    || node.Get<Group>() is { Alpha: < .1f }
                    || node.DrawScale < .1f
                    || node.Scale.X < .1f)
                return false;
        return true;
    }
}
