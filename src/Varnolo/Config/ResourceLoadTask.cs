using Stagix;
using Varnolo.Core.Services;
using Varnolo.Tracking;
using Parameter = Varnolo.Tracking.Constants.Parameters;

namespace Varnolo.Config;

/// <summary>A service that loads one of the game's resources when it's first requested.</summary>
public interface IResourceLoadTask<T> : IService, IValueInitializationService<T?> where T : class
{
    /// <summary>Null if the game ships no resource with this name and type.</summary>
    T? Resource { get; }

    /// <inheritdoc cref="IValueInitializationService{TValue}.Initialize"/>
    new Task<T?> Initialize();
}

public sealed class ResourceLoadTask<T>(string folderName, string assetName) : ValueInitializationService<T?>, IResourceLoadTask<T> where T : class
{
    // Injected, or passed to the second constructor.
    private ILoadingPhaseTrackingManager _loadingPhaseTracker = null!;

    /// <summary>For resources that only one service needs. Nothing is injected then, because they aren't registered as services.</summary>
    public ResourceLoadTask(string folderName, string assetName, ILoadingPhaseTrackingManager loadingPhaseTracker) : this(folderName, assetName) =>
        _loadingPhaseTracker = loadingPhaseTracker;

    // Initialize loads the resource synchronously, so its task is already complete here.
    public T? Resource => Initialize().Result;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) => dependencyResolver.Inject(out _loadingPhaseTracker);

    protected override Task<T?> OnInitializationStep()
    {
        var phaseName = $"asset_bundles_loaded_{assetName.Replace(' ', '_').ToLowerInvariant()}";
        return Task.FromResult(_loadingPhaseTracker.TrackLoadingPhaseDelegate<T?>(Load, phaseName));
    }

    /// <summary>Loads the resource. Returns it with the parameters for the analytics event.</summary>
    private (T? Resource, AnalyticsParameter[] Parameters) Load()
    {
        var resource = Stage.Current.Resources.Find<T>($"{folderName}/{assetName}");
        return (resource, [(Parameter.AssetName, assetName), (Parameter.RamSize, LoadingTime.RamSize)]);
    }
}
