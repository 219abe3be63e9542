namespace Varnolo.Core.Services;

/// <summary>The services of the application or of one scene: registered, wired and initialised together.</summary>
public abstract class ServicesConfiguration
{
    private ServiceRegistry? _inheritedRegistry;
    private int _timesCleared;

    public bool Locked => Registry.Locked;

    internal ServiceRegistry Registry { get; } = new();

    private IServiceRegistry SeenWhileRegistering => _inheritedRegistry == null ? Registry : new CompoundServiceRegistry(Registry, _inheritedRegistry);

    /// <summary>Constructs the services and registers them; only here does the registry accept them.</summary>
    protected abstract void ConfigureServices(IServiceRegistry serviceRegistry);

    protected virtual void DependencyResolutionComplete(IServiceRegistry serviceRegistry) { }

    /// <summary>Called when every service that starts by itself has initialised.</summary>
    protected virtual void OnInitialized(IServiceRegistry serviceRegistry) { }

    internal void ConfigureServicesAndDependencies(ServiceRegistry? inheritedRegistry)
    {
        ConfigureServices(inheritedRegistry);
        ResolveDependencies();
    }

    internal void ConfigureServices(ServiceRegistry? inheritedRegistry)
    {
        _inheritedRegistry = inheritedRegistry;
        ConfigureServices(SeenWhileRegistering);
    }

    internal void ResolveDependencies()
    {
        Registry.ResolveServiceDependencies(_inheritedRegistry);
        DependencyResolutionComplete(SeenWhileRegistering);
    }

    /// <param name="place">Whose services they are, for the log.</param>
    internal async Task Initialize(string place)
    {
        var timesCleared = _timesCleared;
        var starts = Task.WhenAll([.. Registry.AllServices.Distinct()
            .Where(static service => service.AutoInitialize)
            .Select(service => Start(service, place))]);
        await starts.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        // Awaiting alone would tell of the first failure only.
        if (starts.Exception is { } failures) throw failures.Flatten();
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

    private static async Task Start(IService service, string place)
    {
        try
        {
            await service.Initialize().ConfigureAwait(false);
        }
        catch (Exception exception)
        {
            throw new InvalidOperationException($"[{service.GetType().Name}] failed to initialise in {place}", exception);
        }
    }
}
