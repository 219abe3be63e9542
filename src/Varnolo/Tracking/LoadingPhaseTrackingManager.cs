using System.Diagnostics;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Runs the steps of the startup, and reports how long each of them took. Methods that end in "Delegate" run synchronous steps, and those that end in "Task"
/// run asynchronous ones, on the main thread if requested. Steps that throw aren't reported; the caller gets the exception.
/// </summary>
public interface ILoadingPhaseTrackingManager : IService
{
    /// <summary>Runs a step.</summary>
    void TrackLoadingPhaseDelegate(Action loadingPhase, string loadingPhaseName);

    /// <summary>Runs a step that returns a value.</summary>
    T TrackLoadingPhaseDelegate<T>(Func<T> loadingPhase, string loadingPhaseName);

    /// <summary>Runs a step that returns a value, and parameters for the report.</summary>
    T TrackLoadingPhaseDelegate<T>(Func<(T Value, AnalyticsParameter[] Parameters)> loadingPhase, string loadingPhaseName);

    /// <summary>Runs an asynchronous step.</summary>
    Task TrackLoadingPhaseTask(Func<Task> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);

    /// <summary>Runs an asynchronous step that returns parameters for the report.</summary>
    Task TrackLoadingPhaseTask(Func<Task<AnalyticsParameter[]>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);

    /// <summary>Runs an asynchronous step that returns a value.</summary>
    Task<T> TrackLoadingPhaseTask<T>(Func<Task<T>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);

    /// <summary>Runs an asynchronous step that returns a value, and parameters for the report.</summary>
    Task<T> TrackLoadingPhaseTask<T>(
        Func<Task<(T Value, AnalyticsParameter[] Parameters)>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);
}

/// <summary>Reports startup steps on the main thread. Must be created on that thread.</summary>
internal sealed partial class LoadingPhaseTrackingManager() : BaseService(autoInitialize: false), ILoadingPhaseTrackingManager
{
    private readonly SynchronizationContext _mainThread = SynchronizationContext.Current ?? new();

    [Injected] private partial ITrackingManager TrackingManager { get; }

    public T TrackLoadingPhaseDelegate<T>(Func<T> loadingPhase, string loadingPhaseName)
    {
        var watch = new Watch();
        var value = loadingPhase();
        Report(loadingPhaseName, watch, []);
        return value;
    }

    public T TrackLoadingPhaseDelegate<T>(Func<(T Value, AnalyticsParameter[] Parameters)> loadingPhase, string loadingPhaseName)
    {
        var watch = new Watch();
        var (value, parameters) = loadingPhase();
        Report(loadingPhaseName, watch, parameters);
        return value;
    }

    public void TrackLoadingPhaseDelegate(Action loadingPhase, string loadingPhaseName)
    {
        var watch = new Watch();
        loadingPhase();
        Report(loadingPhaseName, watch, []);
    }

    public Task<T> TrackLoadingPhaseTask<T>(
        Func<Task<(T Value, AnalyticsParameter[] Parameters)>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false)
    {
        var mustSwitchThread = forceRunOnMainThread && SynchronizationContext.Current != _mainThread;
        return mustSwitchThread ? RunOnMain(Track) : Track();

        async Task<T> Track()
        {
            var watch = new Watch();
            var (value, parameters) = await loadingPhase();
            Report(loadingPhaseName, watch, parameters);
            return value;
        }
    }

    public Task<T> TrackLoadingPhaseTask<T>(Func<Task<T>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false) =>
        TrackLoadingPhaseTask<T>(async () => (await loadingPhase(), []), loadingPhaseName, forceRunOnMainThread);

    public Task TrackLoadingPhaseTask(Func<Task<AnalyticsParameter[]>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false) =>
        TrackLoadingPhaseTask<Unit>(async () => (Unit.Value, await loadingPhase()), loadingPhaseName, forceRunOnMainThread);

    public Task TrackLoadingPhaseTask(Func<Task> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false)
    {
        return TrackLoadingPhaseTask<Unit>(RunWithoutResult, loadingPhaseName, forceRunOnMainThread);

        async Task<(Unit, AnalyticsParameter[])> RunWithoutResult()
        {
            await loadingPhase();
            return (Unit.Value, []);
        }
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    // Reports on the main thread without blocking the caller.
    private void Report(string loadingPhaseName, Watch watch, AnalyticsParameter[] parameters)
    {
        var duration = watch.Elapsed;
        _mainThread.Post(_ => TrackingManager.LogLoadingPhaseCompleted(loadingPhaseName, duration, watch.Started, parameters), null);
    }

    private Task<T> RunOnMain<T>(Func<Task<T>> work)
    {
        var completion = new TaskCompletionSource<Task<T>>(TaskCreationOptions.RunContinuationsAsynchronously);
        _mainThread.Post(_ => completion.SetResult(work()), null);
        return completion.Task.Unwrap();
    }

    /// <summary>Measures elapsed time in seconds. Not affected by changes to the system's clock.</summary>
    private sealed class Watch
    {
        private readonly long _start = Stopwatch.GetTimestamp();

        public double Started { get; } = LoadingTime.Now;
        public double Elapsed => Stopwatch.GetElapsedTime(_start).TotalSeconds;
    }
}
