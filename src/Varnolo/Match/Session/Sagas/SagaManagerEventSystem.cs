namespace Varnolo.Match.Session.Sagas;

/// <summary>Notifies subscribers of changes on the map.</summary>
public static class SagaManagerEventSystem
{
    /// <summary>Raised when the page of any saga has opened.</summary>
    public static event Action? OnSagaDisplayOpened;

    /// <summary>Raised when the main map comes into view.</summary>
    public static event Action? OnSagaMapLoaded;

    /// <summary>Raised when the player has won the last unlocked level, which unlocks the next one.</summary>
    public static event Action? OnMainSagaLevelUp;

    public static void RaiseSagaDisplayOpened() => OnSagaDisplayOpened?.Invoke();

    public static void RaiseSagaMapLoaded() => OnSagaMapLoaded?.Invoke();

    public static void RaiseMainSagaLevelUp() => OnMainSagaLevelUp?.Invoke();
}
