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
        _registered = true;
        ServicesConfiguration = ServicesConfigurationProvider.Instance.GetSceneScopedServicesConfiguration(SceneIndex);
        ServicesConfiguration.Registry.RegisterServiceReceiver(this);
    }

    public abstract void ResolveDependencies(ServiceDependencyResolver dependencyResolver);

    protected override void Awake() => RegisterServiceReceiver();
}
