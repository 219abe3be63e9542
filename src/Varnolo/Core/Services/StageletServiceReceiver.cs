using Stagix;

namespace Varnolo.Core.Services;

/// <summary>A component that gets services from its scene.</summary>
public abstract class StageletServiceReceiver : Stagelet, IServiceReceiver
{
    private bool _registered;

    protected ServicesConfiguration? ServicesConfiguration { get; private set; }

    /// <summary>The build index of the scene that provides the services.</summary>
    protected virtual int SceneIndex => Node.Scene?.BuildIndex ?? -1;

    /// <summary>Registers the component once. Displays that are set up before they're first active must call this themselves.</summary>
    public void RegisterServiceReceiver()
    {
        if (_registered) return;
        ServicesConfiguration = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(SceneIndex);
        // Don't set this earlier: the line above throws if the node isn't in a scene yet, and Awake then tries again.
        _registered = true;
        ServicesConfiguration.Registry.RegisterServiceReceiver(this);
    }

    public virtual void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override void Awake() => RegisterServiceReceiver();
}
