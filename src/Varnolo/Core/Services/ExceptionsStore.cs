namespace Varnolo.Core.Services;

/// <summary>Collects what went wrong while the game was starting.</summary>
public sealed class ExceptionsStore() : BaseService(autoInitialize: false)
{
    private readonly Lock _lock = new();
    private List<Exception> _storedExceptions = [], _harmlessExceptions = [];

    /// <summary>The reasons why the game cannot go on, in the order in which they came.</summary>
    public IReadOnlyList<Exception> StoredExceptions => _storedExceptions;

    /// <summary>What went wrong without keeping the game from starting, such as a bad remote table.</summary>
    public IReadOnlyList<Exception> HarmlessExceptions => _harmlessExceptions;

    /// <summary>Keeps the failure and logs it, with what it prevented.</summary>
    public void StoreException(Exception exception, string message, bool isHarmless = false)
    {
        // Replaced, never changed: failures come from any thread while others read.
        lock (_lock)
        {
            if (isHarmless) _harmlessExceptions = [.. _harmlessExceptions, exception];
            else _storedExceptions = [.. _storedExceptions, exception];
        }
        Log.Exception(exception, message);
    }

    public void ClearStoredExceptions()
    {
        lock (_lock) (_storedExceptions, _harmlessExceptions) = ([], []);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;
}
