namespace Varnolo.Core.Services;

/// <summary>Anything that needs services: it is handed them once, when its registry is resolved.</summary>
public interface IServiceReceiver
{
    void ResolveDependencies(ServiceDependencyResolver dependencyResolver);
}

/// <summary>A plain object that lives in a registry, is wired there and initialises once.</summary>
public interface IService : IServiceReceiver
{
    Task Initialize();

    /// <summary>Whether its configuration starts it; otherwise the first one who needs it does.</summary>
    bool AutoInitialize { get; }
}

/// <summary>The base of services: however often it is asked for, the initialisation runs once.</summary>
public abstract class BaseService(bool autoInitialize) : IService
{
    private Task? _initTask;

    public bool AutoInitialize { get; } = autoInitialize;

    /// <summary>True once the initialisation has begun, not necessarily ended.</summary>
    public bool Initialized => _initTask != null;

    public Task Initialize() => _initTask ??= OnInitialize();

    public abstract void ResolveDependencies(ServiceDependencyResolver dependencyResolver);

    protected abstract Task OnInitialize();
}

public interface IValueInitializationService<TValue>
{
    Task<TValue> Initialize();
}

/// <summary>A service that exists to produce one value, once, for everybody who asks.</summary>
public abstract class ValueInitializationService<TValue>() : BaseService(autoInitialize: false), IValueInitializationService<TValue>
{
    private Task<TValue>? _loadTask;

    public new Task<TValue> Initialize() => _loadTask ??= OnInitializationStep();

    protected sealed override Task OnInitialize() => Initialize();

    protected abstract Task<TValue> OnInitializationStep();
}
