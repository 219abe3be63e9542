namespace Varnolo.Core.Services;

/// <summary>An object that needs services. They are injected once, when its registry is resolved.</summary>
public interface IServiceReceiver
{
    void ResolveDependencies(ServiceDependencyResolver dependencyResolver);
}

/// <summary>An object in a service registry, which injects its dependencies. It's initialised only once.</summary>
public interface IService : IServiceReceiver
{
    Task Initialize();

    /// <summary>Whether the service is initialised together with the other services of its scene, rather than on demand.</summary>
    bool AutoInitialize { get; }
}

/// <summary>
/// The base class of services. Initialisation runs once, however often it's requested. Disposing a service also disposes
/// everything it owns, so overrides of <see cref="Dispose"/> must call the base method.
/// </summary>
public abstract class BaseService(bool autoInitialize) : IService, IDisposable
{
    private Task? _initTask;
    private List<IDisposable>? _ownedResources;

    public bool AutoInitialize { get; } = autoInitialize;

    /// <summary>True once initialisation has begun, even if it hasn't finished.</summary>
    public bool Initialized => _initTask != null;

    /// <summary>Starts the initialisation when first called. Later calls return the same task.</summary>
    public Task Initialize() => StartOnce(ref _initTask, start: OnInitialize, unwrap: TaskExtensions.Unwrap);

    public virtual void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    public virtual void Dispose()
    {
        var resources = _ownedResources;
        _ownedResources = null;
        foreach (var resource in resources ?? [])
        {
            try
            {
                resource.Dispose();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[{GetType().Name}] Could not dispose a resource");
            }
        }
        GC.SuppressFinalize(this);
    }

    protected abstract Task OnInitialize();

    /// <summary>Disposes these objects, such as subscriptions and registrations, together with this service.</summary>
    protected void Own(params ReadOnlySpan<IDisposable> resources) => (_ownedResources ??= []).AddRange(resources);

    /// <summary>Starts work that must run only once, and keeps its task in a field. If it has already been started, returns that task.</summary>
    /// <param name="task">The field. It's null until the work has started.</param>
    /// <param name="start">Starts the work. It may already request this service itself, and then gets a task that completes with the work.</param>
    /// <param name="unwrap">
    /// Makes a single task of a task that results in another. Always <see cref="TaskExtensions.Unwrap(Task{Task})"/>, in the version for this type of task.
    /// </param>
    private protected static T StartOnce<T>(ref T? task, Func<T> start, Func<Task<T>, T> unwrap) where T : Task
    {
        if (task is { } existingTask) return existingTask;
        // Until the work has been started, the field contains a task that will complete with it.
        var startedWork = new TaskCompletionSource<T>();
        task = unwrap(startedWork.Task);
        ObserveException(task);
        try
        {
            task = start();
            startedWork.SetResult(task);
            return task;
        }
        catch
        {
            // Forget the task if the work couldn't be started, so that the next caller tries again.
            task = null;
            startedWork.SetCanceled();
            throw;
        }
    }

    /// <summary>Marks the task's exception as observed, so that it isn't reported again if the task is never awaited.</summary>
    private static void ObserveException(Task task) =>
        task.ContinueWith(static failedTask => failedTask.Exception, TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously);
}

public interface IValueInitializationService<TValue>
{
    Task<TValue> Initialize();
}

/// <summary>A service that loads a value once for all callers.</summary>
public abstract class ValueInitializationService<TValue>() : BaseService(autoInitialize: false), IValueInitializationService<TValue>
{
    private Task<TValue>? _loadTask;

    /// <summary>Starts to load the value when first called. Later calls return the same task.</summary>
    public new Task<TValue> Initialize() => StartOnce(ref _loadTask, start: OnInitializationStep, unwrap: TaskExtensions.Unwrap);

    protected sealed override Task OnInitialize() => Initialize();

    protected abstract Task<TValue> OnInitializationStep();
}
