namespace Varnolo.Core.Services;

/// <summary>The services of the application or of one scene: registered, wired and initialised together.</summary>
public abstract class ServicesConfiguration
{
    private ServiceRegistry? _inheritedRegistry;
    private int _timesCleared;

    public bool Locked => Registry.Locked;

    internal ServiceRegistry Registry { get; } = new();

    /// <summary>Constructs the services and registers them; only here does the registry accept them.</summary>
    protected abstract void ConfigureServices(IServiceRegistry serviceRegistry);

    protected virtual void DependencyResolutionComplete(IServiceRegistry serviceRegistry) { }

    /// <summary>Called when every service that starts by itself has initialised.</summary>
    protected virtual void OnInitialized(IServiceRegistry serviceRegistry) { }

    internal void ConfigureServicesAndDependencies(ServiceRegistry? inheritedRegistry)
    {
        _inheritedRegistry = inheritedRegistry;
        IServiceRegistry registrationRegistry = inheritedRegistry == null ? Registry : new CompoundServiceRegistry(Registry, inheritedRegistry);
        ConfigureServices(registrationRegistry);
        Registry.ResolveServiceDependencies(inheritedRegistry);
        DependencyResolutionComplete(registrationRegistry);
    }

    internal async Task Initialize()
    {
        var timesCleared = _timesCleared;
        await Task.WhenAll(Registry.AllServices.Where(static service => service.AutoInitialize).Select(static service => service.Initialize()).ToArray());
        // The scene may have ended meanwhile, or even begun again with other services.
        if (timesCleared == _timesCleared) OnInitialized(Registry);
    }

    /// <summary>Drops the services. Own ones that hold subscriptions give them back; inherited ones live on.</summary>
    internal void Clear()
    {
        _timesCleared++;
        foreach (var service in Registry.OwnServices.Except(_inheritedRegistry?.AllServices ?? []).OfType<IDisposable>())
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
        Registry.ClearServices();
    }
}
