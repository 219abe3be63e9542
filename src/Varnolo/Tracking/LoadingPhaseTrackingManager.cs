using System.Diagnostics;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>
/// Runs the steps of the startup, and reports how long each of them took. A step can return parameters for its report. Steps that throw aren't reported; the
/// caller gets the exception.
/// </summary>
public interface ILoadingPhaseTrackingManager : IService
{
    /// <summary>Runs a synchronous step and returns its value.</summary>
    T TrackLoadingPhaseDelegate<T>(Func<(T Value, AnalyticsParameter[] Parameters)> loadingPhase, string loadingPhaseName);

    /// <summary>Runs an asynchronous step, on the main thread if requested.</summary>
    Task TrackLoadingPhaseTask(Func<Task> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);

    /// <inheritdoc cref="TrackLoadingPhaseTask(Func{Task}, string, bool)"/>
    Task TrackLoadingPhaseTask(Func<Task<AnalyticsParameter[]>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false);
}

/// <summary>Reports startup steps on the main thread. Must be created on that thread.</summary>
internal sealed partial class LoadingPhaseTrackingManager() : BaseService(autoInitialize: false), ILoadingPhaseTrackingManager
{
    private readonly SynchronizationContext _mainThread = SynchronizationContext.Current ?? new();

    [Injected] private partial ITrackingManager TrackingManager { get; }

    public T TrackLoadingPhaseDelegate<T>(Func<(T Value, AnalyticsParameter[] Parameters)> loadingPhase, string loadingPhaseName)
    {
        var watch = new Watch();
        var (value, parameters) = loadingPhase();
        Report(loadingPhaseName, watch, parameters);
        return value;
    }

    public Task TrackLoadingPhaseTask(Func<Task> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false)
    {
        return TrackLoadingPhaseTask(RunWithoutParameters, loadingPhaseName, forceRunOnMainThread);

        async Task<AnalyticsParameter[]> RunWithoutParameters()
        {
            await loadingPhase();
            return [];
        }
    }

    public Task TrackLoadingPhaseTask(Func<Task<AnalyticsParameter[]>> loadingPhase, string loadingPhaseName, bool forceRunOnMainThread = false)
    {
        var mustSwitchThread = forceRunOnMainThread && SynchronizationContext.Current != _mainThread;
        return mustSwitchThread ? RunOnMain(Track) : Track();

        async Task Track()
        {
            var watch = new Watch();
            var parameters = await loadingPhase();
            Report(loadingPhaseName, watch, parameters);
        }
    }

    protected override Task OnInitialize() => Task.CompletedTask;

    // Reports on the main thread without blocking the caller.
    private void Report(string loadingPhaseName, Watch watch, AnalyticsParameter[] parameters)
    {
        var duration = watch.Elapsed;
        _mainThread.Post(_ => TrackingManager.LogLoadingPhaseCompleted(loadingPhaseName, duration, watch.Started, parameters), null);
    }

    private Task RunOnMain(Func<Task> work)
    {
        var completion = new TaskCompletionSource<Task>(TaskCreationOptions.RunContinuationsAsynchronously);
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
