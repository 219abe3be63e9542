using Stagix;

namespace Varnolo.Core.Services;

/// <summary>A component that needs services. It gets those of its scene.</summary>
public abstract class StageletServiceReceiver : Stagelet, IServiceReceiver
{
    private bool _registered;

    protected ServicesConfiguration? ServicesConfiguration { get; private set; }

    /// <summary>The build index of the scene whose services it gets.</summary>
    protected virtual int SceneIndex => Node.Scene?.BuildIndex ?? -1;

    /// <summary>Registers once; displays that are set up before they were ever active call it themselves.</summary>
    public void RegisterServiceReceiver()
    {
        if (_registered) return;
        ServicesConfiguration = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(SceneIndex);
        // Only now: whoever comes before its node has joined a scene tries again when it wakes.
        _registered = true;
        ServicesConfiguration.Registry.RegisterServiceReceiver(this);
    }

    public virtual void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override void Awake() => RegisterServiceReceiver();
}
