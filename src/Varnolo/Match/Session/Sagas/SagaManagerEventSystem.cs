namespace Varnolo.Match.Session.Sagas;

/// <summary>Notifies subscribers that a map has opened.</summary>
public static class SagaManagerEventSystem
{
    /// <summary>Raised when the page of any saga has opened.</summary>
    public static event Action? OnSagaDisplayOpened;

    /// <summary>Raised when the main map comes into view.</summary>
    public static event Action? OnSagaMapLoaded;

    public static void RaiseSagaDisplayOpened() => OnSagaDisplayOpened?.Invoke();

    public static void RaiseSagaMapLoaded() => OnSagaMapLoaded?.Invoke();
}
