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

/// <summary>
/// The base of services: however often it is asked for, the initialisation runs once. When its configuration drops it,
/// it gives back what it owns; whoever has more to do at the end overrides <see cref="Dispose"/> and calls this one too.
/// </summary>
public abstract class BaseService(bool autoInitialize) : IService, IDisposable
{
    private Task? _initTask;
    private List<IDisposable>? _owned;

    public bool AutoInitialize { get; } = autoInitialize;

    /// <summary>True once the initialisation has begun, not necessarily ended.</summary>
    public bool Initialized => _initTask != null;

    public Task Initialize() => _initTask ?? Begin(ref _initTask, OnInitialize, TaskExtensions.Unwrap);

    public virtual void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    public virtual void Dispose()
    {
        var owned = _owned;
        _owned = null;
        foreach (var thing in owned ?? [])
        {
            try
            {
                thing.Dispose();
            }
            catch (Exception exception)
            {
                Log.Exception(exception, $"[{GetType().Name}] Something could not be given back");
            }
        }
        GC.SuppressFinalize(this);
    }

    protected abstract Task OnInitialize();

    /// <summary>Gives things back when this service goes: subscriptions, registrations.</summary>
    protected void Own(params ReadOnlySpan<IDisposable> things) => (_owned ??= []).AddRange(things);

    /// <summary>Begins work that shall run once. Whoever asks for it again while it is only beginning gets a task that ends with it.</summary>
    private protected static T Begin<T>(ref T? task, Func<T> work, Func<Task<T>, T> unwrap) where T : Task
    {
        var begun = new TaskCompletionSource<T>();
        task = unwrap(begun.Task);
        // Usually nobody asks, and then nobody would look at its failure either.
        task.ContinueWith(static unasked => unasked.Exception, TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously);
        try
        {
            task = work();
            begun.SetResult(task);
            return task;
        }
        catch
        {
            // Nothing has begun, so the next one who asks tries again.
            task = null;
            begun.SetCanceled();
            throw;
        }
    }
}

public interface IValueInitializationService<TValue>
{
    Task<TValue> Initialize();
}

/// <summary>A service that exists to produce one value, once, for everybody who asks.</summary>
public abstract class ValueInitializationService<TValue>() : BaseService(autoInitialize: false), IValueInitializationService<TValue>
{
    private Task<TValue>? _loadTask;

    public new Task<TValue> Initialize() => _loadTask ?? Begin(ref _loadTask, OnInitializationStep, TaskExtensions.Unwrap);

    protected sealed override Task OnInitialize() => Initialize();

    protected abstract Task<TValue> OnInitializationStep();
}
