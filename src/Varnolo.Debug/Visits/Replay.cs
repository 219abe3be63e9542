using Stagix;
using Varnolo.App;
using Varnolo.Languages;
using Varnolo.Online;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Debug.Visits;

/// <summary>The result of a replay.</summary>
/// <param name="Failure">
/// Null if everything was as recorded. Otherwise three lines: the step, what was expected, and what was found.
/// </param>
/// <param name="Picture">The path of a screenshot taken at the failure, or null.</param>
public sealed record ReplayResult(string? Failure, string? Picture, int Frames)
{
    public bool IsGood => Failure == null;
}

/// <summary>
/// Replays a visit without a window, as fast as possible, with a copy of its data. No frame runs while there is work in the
/// background, so a busy machine only makes the replay slower.
/// </summary>
public static class Replay
{
    /// <summary>Only a safeguard against work that never ends.</summary>
    private static readonly TimeSpan LongestWork = TimeSpan.FromMinutes(1);

    /// <param name="language">Overrides the recorded language.</param>
    /// <param name="window">Overrides the recorded window size, in pixels.</param>
    public static ReplayResult Run(TestSequence visit, Locale? language = null, (int Width, int Height)? window = null)
    {
        var data = Directory.CreateTempSubdirectory("visit").FullName;
        var options = GameOptions.Current;
        var online = OnlineOptions.Current;
        var source = GameClock.Source;
        var shift = GameClock.Shift;
        try
        {
            visit.CopyData(data);
            var tools = new TesterTools();
            tools.Play(visit);
            GameOptions.Current = new(Tools: tools, Language: language ?? Locale.Find(visit.Language));
            OnlineOptions.Current = new(null, AsksTimeServers: false);
            GameClock.Source = new StageTime(visit.StartTime);
            GameClock.Shift = TimeSpan.Zero;
            return Play(visit, data, window ?? visit.Window);
        }
        finally
        {
            GameOptions.Current = options;
            OnlineOptions.Current = online;
            GameClock.Source = source;
            GameClock.Shift = shift;
            Directory.Delete(data, recursive: true);
        }
    }

    private static ReplayResult Play(TestSequence visit, string data, (int Width, int Height) window)
    {
        // The caller may itself run on the thread pool. Other work there must end first, because it can't be distinguished from the game's.
        var others = Thread.CurrentThread.IsThreadPoolThread ? 1 : 0;
        WaitForQuiet(others);
        using var host = new HeadlessHost(window.Width, window.Height, data);
        host.Stage.Scenes.Show("Game", Game.Build());
        host.Step();
        var manager = AutomatedTestManager.Instance!;
        var isOver = false;
        manager.Ended = () => isOver = true;
        while (!isOver)
        {
            WaitForQuiet(others);
            host.Step();
        }
        var frames = (int)host.Stage.Clock.Frame;
        if (manager.Failure == null) return new(null, null, frames);
        var picture = Path.Combine(Path.GetTempPath(), $"{visit.TestName}-{Environment.ProcessId}.png");
        host.SavePicture(picture);
        return new(manager.Failure, picture, frames);
    }

    /// <summary>Waits until no thread has any work left that the game depends on.</summary>
    /// <param name="others">The number of pool threads that are busy with something else.</param>
    internal static void WaitForQuiet(int others = 0)
    {
        for (var (wait, since) = (new SpinWait(), Environment.TickCount64); !(CountWorking() <= others
            && ThreadPool.PendingWorkItemCount == 0
            && CloudDatabase.Unfinished == 0) && Environment.TickCount64 - since < LongestWork.TotalMilliseconds; wait.SpinOnce(sleep1Threshold: 20)) { }
    }

    private static int CountWorking()
    {
        ThreadPool.GetMaxThreads(out var most, out _);
        ThreadPool.GetAvailableThreads(out var free, out _);
        return most - free;
    }
}
