namespace Varnolo.Core.Services;

/// <summary>Collects what went wrong while the game was starting.</summary>
public sealed class ExceptionsStore() : BaseService(autoInitialize: false)
{
    private readonly List<Exception> _storedExceptions = [];

    /// <summary>In the order in which they came. Not each is a reason to stop: a bad remote table is listed too.</summary>
    public IReadOnlyList<Exception> StoredExceptions => _storedExceptions;

    /// <summary>Keeps the failure and logs it, with what it prevented.</summary>
    public void StoreException(Exception exception, string message)
    {
        lock (_storedExceptions) _storedExceptions.Add(exception);
        Log.Exception(exception, message);
    }

    public void ClearStoredExceptions()
    {
        lock (_storedExceptions) _storedExceptions.Clear();
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
