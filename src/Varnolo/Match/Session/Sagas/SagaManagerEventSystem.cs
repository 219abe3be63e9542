namespace Varnolo.Match.Session.Sagas;

/// <summary>Tells whoever wants to know that a map has come.</summary>
public static class SagaManagerEventSystem
{
    /// <summary>The page of any saga has opened.</summary>
    public static event Action? OnSagaDisplayOpened;

    /// <summary>The great map comes into view.</summary>
    public static event Action? OnSagaMapLoaded;

    public static void TellSagaDisplayOpened() => OnSagaDisplayOpened?.Invoke();

    public static void TellSagaMapLoaded() => OnSagaMapLoaded?.Invoke();
}
