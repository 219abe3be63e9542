namespace Varnolo.Core.Services;

/// <summary>The services of the application or of one scene. They're registered, resolved and initialised together.</summary>
public abstract class ServicesConfiguration
{
    private ServiceRegistry? _inheritedRegistry;
    private int _timesCleared;

    public bool Locked => Registry.Locked;

    internal ServiceRegistry Registry { get; } = new();

    private IServiceRegistry VisibleServices => _inheritedRegistry == null ? Registry : new CompoundServiceRegistry(Registry, _inheritedRegistry);

    /// <summary>Creates and registers the services. They can't be registered anywhere else.</summary>
    protected abstract void ConfigureServices(IServiceRegistry serviceRegistry);

    protected virtual void DependencyResolutionComplete(IServiceRegistry serviceRegistry) { }

    /// <summary>Called after all services with automatic initialisation have been initialised.</summary>
    protected virtual void OnInitialized(IServiceRegistry serviceRegistry) { }

    internal void ConfigureServicesAndDependencies(ServiceRegistry? inheritedRegistry)
    {
        RegisterServices(inheritedRegistry);
        ResolveDependencies();
    }

    internal void RegisterServices(ServiceRegistry? inheritedRegistry)
    {
        _inheritedRegistry = inheritedRegistry;
        ConfigureServices(VisibleServices);
    }

    internal void ResolveDependencies()
    {
        Registry.ResolveServiceDependencies(_inheritedRegistry);
        DependencyResolutionComplete(VisibleServices);
    }

    /// <param name="ownerName">The scene or application to which the services belong, for error messages.</param>
    internal async Task Initialize(string ownerName)
    {
        var timesCleared = _timesCleared;
        var services = Registry.AllServices.Distinct().Where(static service => service.AutoInitialize);
        var initializations = Task.WhenAll(services.Select(service => InitializeService(service, ownerName)).ToArray());
        await initializations.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        // Throw all failures, because awaiting the task would only throw the first.
        if (initializations.Exception != null) throw initializations.Exception.Flatten();
        // The scene may have been unloaded during initialisation, or even loaded again with other services.
        if (timesCleared == _timesCleared) OnInitialized(Registry);
    }

    /// <summary>Removes all services and disposes of those that this configuration owns. Inherited ones stay alive.</summary>
    internal void Clear()
    {
        _timesCleared++;
        var inheritedServices = _inheritedRegistry?.AllServices ?? [];
        foreach (var service in Registry.OwnServices.Except(inheritedServices).OfType<IDisposable>())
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

    private static async Task InitializeService(IService service, string ownerName)
    {
        try
        {
            await service.Initialize().ConfigureAwait(false);
        }
        catch (Exception exception)
        {
            throw new InvalidOperationException($"[{service.GetType().Name}] failed to initialise in {ownerName}", exception);
        }
    }
}
