namespace Varnolo.Core.Services;

/// <summary>The services of the application or of one scene: registered, wired and initialised together.</summary>
public abstract class ServicesConfiguration
{
    private readonly ServiceRegistry _serviceRegistry = new();
    private IServiceRegistry? _registrationRegistry;

    public bool Locked => _serviceRegistry.Locked;

    internal ServiceRegistry Registry => _serviceRegistry;

    /// <summary>Constructs the services and registers them; only here does the registry accept them.</summary>
    protected abstract void ConfigureServices(IServiceRegistry serviceRegistry);

    protected virtual void DependencyResolutionComplete(IServiceRegistry serviceRegistry) { }

    /// <summary>Called when every service that starts by itself has initialised.</summary>
    protected virtual void OnInitialized(IServiceRegistry serviceRegistry) { }

    internal void ConfigureServicesAndDependencies(ServiceRegistry? inheritedRegistry)
    {
        _registrationRegistry = inheritedRegistry == null ? _serviceRegistry : new CompoundServiceRegistry(_serviceRegistry, inheritedRegistry);
        ConfigureServices(_registrationRegistry);
        _serviceRegistry.ResolveServiceDependencies(inheritedRegistry);
        DependencyResolutionComplete(_registrationRegistry);
    }

    internal async Task Initialize()
    {
        await Task.WhenAll(_serviceRegistry.AllServices.Where(static service => service.AutoInitialize).Select(static service => service.Initialize()).ToArray());
        OnInitialized(_serviceRegistry);
    }

    /// <summary>Drops the services. Own ones that hold subscriptions give them back.</summary>
    /// <param name="inheritedRegistry">The registry whose services live on.</param>
    internal void Clear(ServiceRegistry? inheritedRegistry = null)
    {
        var inherited = inheritedRegistry?.AllServices.ToHashSet() ?? [];
        foreach (var service in _serviceRegistry.AllServices.Where(service => !inherited.Contains(service)).OfType<IDisposable>())
        {
            try
            {
                service.Dispose();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[ServicesConfiguration] {service.GetType().Name} could not be disposed");
            }
        }
        _serviceRegistry.ClearServices(static receiver => receiver is Stagix.Stageobject { IsDestroyed: true });
    }
}
