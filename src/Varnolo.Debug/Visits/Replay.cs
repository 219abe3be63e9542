using Stagix;
using Varnolo.App;
using Varnolo.Languages;
using Varnolo.Online;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Debug.Visits;

/// <summary>What became of a replay.</summary>
/// <param name="Failure">Three lines: the step, what was expected, what was there; null when all was as recorded.</param>
/// <param name="Picture">The screen at that moment.</param>
public sealed record ReplayResult(string? Failure, string? Picture, int Frames)
{
    public bool IsGood => Failure == null;
}

/// <summary>
/// Plays a visit without a window, as fast as it goes, with a copy of its data. No frame passes while anything works in the
/// background, so a busy machine only takes longer.
/// </summary>
public static class Replay
{
    /// <summary>It only ends a wait for what never comes.</summary>
    private static readonly TimeSpan LongestWork = TimeSpan.FromMinutes(1);

    /// <param name="language">Another than the recorded one.</param>
    /// <param name="window">The size in pixels, if not the recorded one.</param>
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
        // The caller may sit on the pool himself. What others have begun there ends first, else nobody would see when the game works.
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

    /// <summary>Until no thread has anything to do that the game waits for.</summary>
    /// <param name="others">How many threads of the pool work for somebody else.</param>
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
