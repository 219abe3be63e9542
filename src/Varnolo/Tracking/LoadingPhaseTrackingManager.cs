using System.Diagnostics;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Measures how long each startup step takes, and reports the ones that succeed. Exceptions are passed on to the caller unchanged. A
/// step can return a value, parameters for its report, or both.
/// </summary>
public interface ILoadingPhaseTrackingManager : IService
{
    // Steps that run synchronously.
    T TrackLoadingPhaseDelegate<T>(Func<T> loadingPhase, string loadingPhaseName);
    T TrackLoadingPhaseDelegate<T>(Func<(T Value, AnalyticsParameter[] Parameters)> loadingPhase, string loadingPhaseName);
    void TrackLoadingPhaseDelegate(Action loadingPhase, string loadingPhaseName);

    // Steps that run asynchronously.

    /// <param name="forceRunOnMainThread">Whether to run the step on the main thread even if the caller is on another one.</param>
    Task<T> TrackLoadingPhaseTask<T>(
        Func<Task<(T Value, AnalyticsParameter[] Parameters)>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);

    /// <inheritdoc cref="TrackLoadingPhaseTask{T}(Func{Task{ValueTuple{T, AnalyticsParameter[]}}}, string, bool)"/>
    Task<T> TrackLoadingPhaseTask<T>(Func<Task<T>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);

    /// <inheritdoc cref="TrackLoadingPhaseTask{T}(Func{Task{ValueTuple{T, AnalyticsParameter[]}}}, string, bool)"/>
    Task TrackLoadingPhaseTask(Func<Task<AnalyticsParameter[]>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);

    /// <inheritdoc cref="TrackLoadingPhaseTask{T}(Func{Task{ValueTuple{T, AnalyticsParameter[]}}}, string, bool)"/>
    Task TrackLoadingPhaseTask(Func<Task> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);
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
