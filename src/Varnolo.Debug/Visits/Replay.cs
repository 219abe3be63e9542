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
/// Replays a session without a window, as fast as possible, with a copy of its data. No frame runs while there is work in the
/// background, so a busy machine only makes the replay slower.
/// </summary>
public static class Replay
{
    /// <summary>How long to wait for background work before each frame. Only a safeguard against work that never ends.</summary>
    private static readonly TimeSpan MaxWait = TimeSpan.FromMinutes(1);

    /// <param name="language">Overrides the recorded language.</param>
    /// <param name="window">Overrides the recorded window size, in pixels.</param>
    public static ReplayResult Run(TestSequence session, Locale? language = null, (int Width, int Height)? window = null)
    {
        var data = Directory.CreateTempSubdirectory("visit").FullName;
        var options = GameOptions.Current;
        var online = OnlineOptions.Current;
        var clockSource = GameClock.Source;
        var clockShift = GameClock.Shift;
        try
        {
            session.CopyData(data);
            var tools = new TesterTools();
            tools.SelectReplay(session);
            GameOptions.Current = new(Tools: tools, Language: language ?? Locale.Find(session.Language));
            OnlineOptions.Current = new OnlineOptions(CloudFile: null, AsksTimeServers: false);
            GameClock.Source = new StageTime(session.StartTime);
            GameClock.Shift = TimeSpan.Zero;
            return Play(session, data, window ?? session.Window);
        }
        finally
        {
            GameOptions.Current = options;
            OnlineOptions.Current = online;
            GameClock.Source = clockSource;
            GameClock.Shift = clockShift;
            Directory.Delete(data, recursive: true);
        }
    }

    private static ReplayResult Play(TestSequence session, string data, (int Width, int Height) window)
    {
        // Also wait for unrelated work on the thread pool, because it can't be distinguished from the game's. Don't count the caller's own thread.
        var otherThreads = Thread.CurrentThread.IsThreadPoolThread ? 1 : 0;
        WaitForBackgroundWork(otherThreads);
        using var host = new HeadlessHost(window.Width, window.Height, data);
        host.Stage.Scenes.Show("Game", Game.Build());
        host.Step();
        var manager = AutomatedTestManager.Instance!;
        var isOver = false;
        manager.Ended = () => isOver = true;
        while (!isOver)
        {
            WaitForBackgroundWork(otherThreads);
            host.Step();
        }
        var frames = (int)host.Stage.Clock.Frame;
        if (manager.Failure == null) return new ReplayResult(Failure: null, Picture: null, frames);
        var picture = Path.Combine(Path.GetTempPath(), $"{session.TestName}-{Environment.ProcessId}.png");
        host.SavePicture(picture);
        return new ReplayResult(manager.Failure, picture, frames);
    }

    /// <summary>Waits until no thread has any work left that the game depends on.</summary>
    /// <param name="otherThreads">The number of pool threads that are busy with something else.</param>
    internal static void WaitForBackgroundWork(int otherThreads = 0)
    {
        var wait = new SpinWait();
        var start = Environment.TickCount64;
        while (IsBusy() && Environment.TickCount64 - start < MaxWait.TotalMilliseconds) wait.SpinOnce(sleep1Threshold: 20);

        bool IsBusy() => CountBusyThreads() > otherThreads || ThreadPool.PendingWorkItemCount > 0 || CloudDatabase.Unfinished > 0;
    }

    private static int CountBusyThreads()
    {
        ThreadPool.GetMaxThreads(out var maxThreads, out _);
        ThreadPool.GetAvailableThreads(out var freeThreads, out _);
        return maxThreads - freeThreads;
    }
}
