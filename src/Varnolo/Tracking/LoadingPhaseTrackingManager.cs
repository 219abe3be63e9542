using System.Diagnostics;
using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Times the steps of the start.</summary>
public interface ILoadingPhaseTrackingManager : IService
{
    /// <summary>Runs a step and logs how long it took, unless it fails.</summary>
    Task TrackLoadingPhaseTask(Func<Task> loadingPhase, string loadingPhaseName);
}

public sealed class LoadingPhaseTrackingManager() : BaseService(autoInitialize: false), ILoadingPhaseTrackingManager
{
    public async Task TrackLoadingPhaseTask(Func<Task> loadingPhase, string loadingPhaseName)
    {
        var start = Stopwatch.GetTimestamp();
        await loadingPhase();
        Log.Info($"[LoadingPhaseTrackingManager] {loadingPhaseName} took {Stopwatch.GetElapsedTime(start).TotalMilliseconds:F0} ms");
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
